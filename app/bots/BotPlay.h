#pragma once

#include <memory>
#include <random>
#include <string>
#include <utility>

#include "app/Names.h"
#include "base/Random.h"
#include "engine/world/Ref.h"
#include "platform/core/MotorInput.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Platform
{
class GameRunner;
}

namespace Zuvo::Shell
{

/// A bot's hands in a game. The game's own pilot says what it wants; here that becomes the stick, the heading and the buttons of a
/// person's controls, and reaches the game on the same ways. Where a game has no pilot it wanders about.
class BotPlay
{
public:
    explicit BotPlay(App& app) : _app(app) {}

    /// Each frame. False while there is nothing to play yet.
    bool Tick();
    /// How the game went, by its pilot; empty while it goes on, and without one.
    std::string Outcome() const { return _pilot ? _pilot->Outcome() : std::string(); }
    /// The next game has a new pilot, even where it goes on in the same room.
    void Reset();

private:
    class BotInput final : public IMotorInput
    {
    public:
        Vec2 MoveValue{0.0f};    ///< Right and forward, 1 long or 0.
        float Yaw = 0.0f;        ///< Degrees. What `MoveValue` is relative to.
        bool Sprint = false;
        bool JumpRequested = false;

        Vec2 Move() override { return MoveValue; }
        bool SprintHeld() override { return Sprint; }
        bool ConsumeJump() override { return std::exchange(JumpRequested, false); }
        float CameraYaw() override { return Yaw; }
    };

    void Steer();
    void Wander();

    App& _app;
    const std::shared_ptr<BotInput> _input = std::make_shared<BotInput>();
    BotHands _hands;
    Ref<GameRunner> _pilotRunner;    ///< The session that `_pilot` was made for.
    std::unique_ptr<IBotPilot> _pilot;

    // The wanderer
    Random _random{std::random_device{}()};
    double _nextTurn = 0.0;
};

}
