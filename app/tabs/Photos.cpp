#include "app/tabs/Photos.h"

#include "app/Names.h"
#include "base/Text.h"
#include "engine/world/Files.h"
#include "platform/core/Log.h"

namespace Zuvo::Shell
{

namespace fs = std::filesystem;

namespace
{

/// Photos younger than this empty file are new.
fs::path Mark() { return DataFolder() / "photos/.set-aside"; }

}

std::optional<fs::path> Photos::Newest()
{
    std::optional<fs::path> newest;
    fs::file_time_type at;
    std::error_code missing;
    for (const fs::directory_entry& file : fs::directory_iterator(DataFolder() / "photos", missing))
    {
        const std::string kind = ToLowerAscii(file.path().extension().string());
        if (!file.is_regular_file() || (kind != ".png" && kind != ".jpg" && kind != ".jpeg"))
            continue;
        if (const auto written = file.last_write_time(); !newest || written > at)
        {
            newest = file.path();
            at = written;
        }
    }
    return newest;
}

bool Photos::IsNew(const fs::path& photo)
{
    std::error_code none;
    const auto mark = fs::last_write_time(Mark(), none);
    return none || fs::last_write_time(photo, none) > mark;
}

void Photos::SetAside()
{
    if (!Newest())
        return;
    try
    {
        WriteFile(Mark(), "");
    }
    catch (const fs::filesystem_error& failure)
    {
        Log::Warn(std::string("Photos not set aside: ") + failure.what());
    }
}

}
