#pragma once

#include "platform/core/MotorInput.h"
#include "platform/core/ZuvoInput.h"
#include "platform/logic/GameIds.h"
#include "platform/net/BotPilot.h"
#include "platform/net/Play.h"

namespace Zuvo::Games::Mystery::Testing
{

using namespace Platform::Testing;

/// Lets the game's own pilot hold a client's controls.
class PilotHands final : public Platform::IMotorInput
{
public:
    /// Once a frame. Does nothing until there is somebody to play.
    void Play(Platform::App& app);
    std::string Outcome() const { return _pilot ? _pilot->Outcome() : ""; }

    Vec2 Move() override { return {0.0f, glm::length(_hands.Move)}; }
    bool SprintHeld() override { return _hands.Sprint; }
    bool ConsumeJump() override { return false; }
    float CameraYaw() override { return HeadingOf(_hands.Move); }

private:
    Platform::BotHands _hands;
    std::unique_ptr<Platform::IBotPilot> _pilot;
};

/// A member of the crew, or not: signs in and queues for the game.
bool EnterMatch(Client& client, const std::string& name, const std::string& mapId);

/// This program once more, as somebody who plays a whole match with the game's own pilot. Its log ends with how it went.
class BotProcess : public ChildProcess
{
public:
    static constexpr const char* Option = "-zuvo-test-bot";

    /// The file name is also that of its log.
    BotProcess(const LocalBackend& backend, const std::string& file, const std::string& mapId, const std::string& name,
               std::vector<std::string> options = {})
        : ChildProcess(Words(backend, file, mapId, name, std::move(options)), backend.Folder() / (file + ".log"))
    {
    }

    /// What the process does.
    static int Main();

private:
    static std::vector<std::string> Words(const LocalBackend& backend, const std::string& file, const std::string& mapId, const std::string& name,
                                          std::vector<std::string> options)
    {
        options.insert(options.begin(), {"bot", Option, (backend.Folder() / file).string(), "-zuvo-backend", backend.Url(), "-zuvo-bot-map", mapId,
                                         "-zuvo-bot-name", name});
        return options;
    }
};

}
