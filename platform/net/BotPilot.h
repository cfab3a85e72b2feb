#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "base/Math.h"

namespace Zuvo::Platform
{

/// What a bot does in a frame, as if it held the controls.
struct BotHands
{
    Vec3 Move = Zero;              ///< Direction over the ground in the world, at most 1 long.
    bool Sprint = false;
    bool Jump = false;
    bool InteractHeld = false;
    bool UsePressed = false;
    std::optional<float> Look;     ///< Heading in degrees; none: the present one stays.

    void Clear() { *this = {}; }
};

/// A game's bot brain. It runs on the bot's own client and sees no more than a player would.
class IBotPilot
{
public:
    virtual ~IBotPilot() = default;
    /// Once a frame, with cleared hands.
    virtual void Tick(BotHands& hands, float dt) = 0;
    /// How it went, in one line; empty while it plays.
    virtual std::string Outcome() const { return {}; }
};

class GameRunner;

/// Brains of games whose sessions don't know their bots.
namespace BotPilots
{

/// None for a session of another game.
using Maker = std::function<std::unique_ptr<IBotPilot>(GameRunner&)>;

bool Register(Maker make);
std::unique_ptr<IBotPilot> Make(GameRunner& session);

/// `static const bool Registered = BotPilots::Register<HouseRunner, HouseBotPilot>();`
template <typename Runner, typename Pilot>
bool Register()
{
    return Register([](GameRunner& session) -> std::unique_ptr<IBotPilot>
    {
        auto* const runner = dynamic_cast<Runner*>(&session);
        return runner ? std::make_unique<Pilot>(*runner) : nullptr;
    });
}

}

}
