#pragma once

#include <filesystem>

#include "base/Task.h"
#include "engine/world/Component.h"

namespace Zuvo
{
class Camera;
}

namespace Zuvo::Shell
{

/// Takes a picture of the game every few seconds, as its player sees it, for as long as the process runs. For bots with an
/// interface: "-zuvo-bot-ui -zuvo-shots FOLDER".
class GameScreens final : public Component
{
public:
    explicit GameScreens(std::filesystem::path folder);

    void Started() override;

private:
    Task<> Run();
    Task<> Capture(Camera* camera, std::string name);

    const std::filesystem::path _folder;
    double _every;     ///< Seconds.
    int _most;
    int _count = 0;    ///< Also the next picture's number, whatever the game.
};

}
