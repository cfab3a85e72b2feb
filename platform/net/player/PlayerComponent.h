#pragma once

#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Platform
{

/// A game's own part of a player: what makes them a runner or a thief. It stands on the same object as their identity and their body.
class PlayerComponent : public NetComponent
{
public:
    NetPlayer* Player() const { return _player.Get(); }
    PredictedMotor* Motor() const { return _motor.Get(); }
    /// Empty until it has arrived.
    const std::string& UserId() const { return _player->UserIdString(); }

    void Created() override
    {
        _player = Owner().Get<NetPlayer>();
        _motor = Owner().Get<PredictedMotor>();
    }

protected:
    /// The one of the player at this device, or none.
    template <typename T>
    static T* OfLocalPlayer()
    {
        const NetPlayer* player = NetPlayer::Local();
        return player ? player->Owner().Get<T>() : nullptr;
    }

    Ref<NetPlayer> _player;
    Ref<PredictedMotor> _motor;
};

}
