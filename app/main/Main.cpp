#include <memory>

#include "app/AppRoot.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/World.h"

using namespace Zuvo;

/// One program for every role. `AppRoot` chooses, by the launch options.
int main(int count, char** arguments)
{
    Device::GiveBackFreedMemory();
    Device::SetArguments(count, arguments);
    const bool isSeen = Shell::AppRoot::NeedsWindow();
    Device::SetHeadless(!isSeen);

    World world;
    const auto window = isSeen && !Shell::AppRoot::IsStudio() ? std::make_unique<Window>(world) : nullptr;
    const auto graphics = isSeen ? std::make_unique<GraphicsDevice>(world) : nullptr;
    world.LoadScene(Shell::AppRoot::BootScene);
    return world.Run();
}
