#pragma once

#include <functional>

#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Platform
{

/// What a bot owes the people in its match. Bots are there so that nobody plays alone: they stay near, call out what they find, and
/// leave the deciding deed to people. Among themselves they play as well as they can.
class BotCompany
{
public:
    /// Counts who plays now. Whoever asks is `me`: a bot, or a person played by a pilot, who doesn't count as their own company.
    static BotCompany Now(const NetPlayer* me = NetPlayer::Local());

    /// At a device of a kind that people have.
    static bool IsPerson(const NetPlayer& player) { return player.Input != InputKind::Bot && player.Input != InputKind::Unknown; }

    int People = 0, Bots = 0;
    bool HasPeople() const { return People > 0; }

    /// The person next to the bot, over the ground; none without people, or when `counts` takes none of them.
    const NetPlayer* Nearest() const { return _nearest; }
    /// Metres to them; very far without one.
    float NearestDistance() const { return _distance; }
    const NetPlayer* Nearest(const std::function<bool(const NetPlayer&)>& counts) const;

    /// Of `whole` pieces of common work, those that this bot may do: all of them among bots, else its part of what bots do together,
    /// which is at most half. People have the rest.
    int ShareOf(int whole) const;
    /// The same for all bots together.
    int BotsShareOf(int whole) const { return HasPeople() ? whole / 2 : whole; }

    /// Says one of the chat's quick phrases, such as "resources_here", to everybody in the session.
    static void CallOut(std::string_view phrase);

private:
    const NetPlayer* _me = nullptr;
    const NetPlayer* _nearest = nullptr;
    float _distance = 1e9f;
    int _before = 0;    ///< Bots ahead of this one when they share what can't be split evenly. All of them count alike.
};

}
