#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/Task.h"
#include "platform/logic/Cheats.h"
#include "platform/net/PlayerIdentity.h"

namespace Zuvo::Platform
{

/// A session as its server runs it. The game's runner makes and owns it, and answers the worker through it: `GameRunner` says what each
/// call means.
class GameRoom
{
public:
    virtual ~GameRoom() = default;

    /// Each frame.
    virtual void Tick() = 0;

    // Players
    virtual bool HasSeat() const = 0;
    virtual void PlayerApproved(const PlayerIdentity&) {}
    virtual void PlayerJoined(const PlayerIdentity& player) = 0;
    virtual void PlayerDisconnected(const PlayerIdentity&) {}
    virtual void PlayerLeft(const PlayerIdentity& player) = 0;
    virtual Task<> PlayerSaved(std::string /*userId*/) { co_return; }
    virtual std::optional<float> EmptyTimeout() const { return std::nullopt; }
    virtual Task<> BeforeClose() { co_return; }
    virtual bool CanHear(std::string_view /*speaker*/, std::string_view /*listener*/) const { return true; }

    // Cheats
    virtual void CheatGod(const PlayerIdentity&, bool /*on*/) {}
    virtual void CheatSpeed(const PlayerIdentity&, bool /*on*/) {}
    virtual bool CheatItems(const PlayerIdentity&) { return false; }
    virtual bool CheatFinish(const PlayerIdentity&) { return false; }
    virtual void CheatUsed(const PlayerIdentity&, Logic::CheatFlags /*kinds*/) {}
};

}
