#include "platform/ui/session/Photo.h"

#include <ctime>
#include <filesystem>

#include <fmt/chrono.h>

#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

void Photo::Take(App& app)
{
    UiRoot& ui = *UiRoot::Instance();
    const std::filesystem::path folder = DataFolder() / "photos";
    try
    {
        std::filesystem::create_directories(folder);
        GraphicsDevice::CaptureWorld(folder / fmt::format("zuvo-{:%Y%m%d-%H%M%S}.png", fmt::localtime(std::time(nullptr))));
    }
    catch (const std::exception& failure)
    {
        Log::Warn(std::string("Photo failed: ") + failure.what());
        return ui.Toast(app.Loc.T("social.photo_failed"), true);
    }
    ui.Toast(app.Loc.T("social.photo_saved"));
}

}
