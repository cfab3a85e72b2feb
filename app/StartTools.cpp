#include "app/StartTools.h"

#include <map>

#include "engine/world/Files.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"

namespace Zuvo::Shell::StartTools
{

namespace
{

std::map<std::string, Run, std::less<>>& Table()
{
    static std::map<std::string, Run, std::less<>> table;
    return table;
}

}

bool Register(std::string option, Run run)
{
    return Table().emplace(std::move(option), std::move(run)).second;
}

bool Start(std::string_view option, const ToolStart& start)
{
    const auto found = Table().find(option);
    if (found == Table().end())
    {
        Log::Error("This build has no tool for " + std::string(option) + ".");
        return false;
    }
    found->second(start);
    return true;
}

std::filesystem::path RequestedDir(std::string_view option)
{
    const std::string folder = LaunchArgs::Get(option);
    return folder.empty() || option == "-zuvo-audio-studio" ? std::filesystem::path(folder) : DataFolder() / folder;
}

}
