#include "backend/DownloadPage.h"

#include "base/Text.h"
#include "engine/world/Files.h"

namespace Zuvo::Backend
{

namespace
{

struct Part
{
    std::string_view Path, Resource, Type;
};

/// The page's picture and fonts.
constexpr Part Parts[] = {{"/download/zuvo.jpg", "Zuvo/GameArt/hub.jpg", "image/jpeg"},
                          {"/download/regular.ttf", "Zuvo/Fonts/Vazirmatn-Regular.ttf", "font/ttf"},
                          {"/download/bold.ttf", "Zuvo/Fonts/Vazirmatn-ExtraBold.ttf", "font/ttf"}};

}

std::optional<WebAnswer> DownloadPage::Answer(std::string_view path, const std::filesystem::path& app)
{
    for (const Part& part : Parts)
        if (part.Path == path)
            return WebAnswer{.Type = std::string(part.Type), .File = Resources::Folder() / part.Resource};

    const bool wantsApp = path == "/download/zuvo.apk";
    if (!wantsApp && path != "/")
        return std::nullopt;
    std::error_code missing;
    const bool hasApp = std::filesystem::is_regular_file(app, missing);
    if (wantsApp && hasApp)
        return WebAnswer{.Type = "application/vnd.android.package-archive", .File = app};
    return WebAnswer{.Status = wantsApp ? 404 : 200,
                     .Body = Replace(Resources::Text("backend/download.html").value_or(""), "{state}", hasApp ? "ready" : "missing"),
                     .Type = "text/html; charset=utf-8"};
}

}
