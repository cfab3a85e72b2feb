#pragma once

#include <functional>
#include <map>
#include <ranges>
#include <string>
#include <string_view>
#include <utility>

#include "engine/world/World.h"
#include "platform/net/PlayerIdentity.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Platform
{

/// The server's list of who plays: a seat for each user, with the player object that belongs to it. `Agent` is the game's own
/// component on that object.
///
///     void ServerPlayerJoined(const PlayerIdentity& player) override
///     {
///         if (!_players.Return(player))
///             _players.Join(InWorld(), player, {PlayerTemplate, SpawnPoint()}, [](DashAgent& agent) { agent.Lives = 3; });
///     }
///     void ServerPlayerDisconnected(const PlayerIdentity& player) override
///     {
///         _players.Find(player.UserId)->Sprints = false;    // The object waits, but what was held pressed is over.
///     }
///     void ServerPlayerLeft(const PlayerIdentity& player) override { _players.Leave(player.UserId); }
template <typename Agent>
class Roster
{
public:
    /// What a new player is made from, and where.
    struct Entrance
    {
        std::string_view Template;
        Vec3 Position;
        Quat Facing = NoRotation;
    };

    /// Gives somebody who dropped their old object back. None for a new player: they `Join`.
    Agent* Return(const PlayerIdentity& player)
    {
        Agent* const agent = Find(player.UserId);
        if (agent)
            agent->Net().ChangeOwnership(player.ClientId);
        return agent;
    }

    /// Makes the object of a new player. `prepare` fills in what everybody should know of it from the first moment.
    Agent& Join(World& world, const PlayerIdentity& player, const Entrance& entrance, const std::function<void(Agent&)>& prepare = {})
    {
        Object& object = *Templates::Create(world, entrance.Template, entrance.Position, entrance.Facing);
        object.Get<NetPlayer>()->ServerInit(player);
        Agent& agent = *object.Get<Agent>();
        _seats[player.UserId] = agent;
        if (prepare)
            prepare(agent);
        agent.Net().Spawn(player.ClientId);
        return agent;
    }

    /// Takes a player out of the session, object and seat. False for somebody who has no seat.
    bool Leave(std::string_view userId)
    {
        const auto seat = _seats.find(userId);
        if (seat == _seats.end())
            return false;
        if (seat->second)
            seat->second->Net().Despawn();
        _seats.erase(seat);
        return true;
    }

    /// None for somebody who has no seat.
    Agent* Find(std::string_view userId) const
    {
        const auto seat = _seats.find(userId);
        return seat == _seats.end() ? nullptr : seat->second.Get();
    }

    /// Seats taken, those of dropped players included.
    int Count() const { return static_cast<int>(_seats.size()); }

    /// Everybody with a seat, by user id: `for (const auto& [userId, agent] : _players.All())`. The order is the same in every run,
    /// whoever came first, so random draws are too. Nobody may join or leave meanwhile.
    auto All() const
    {
        return _seats | std::views::filter([](const auto& seat) { return static_cast<bool>(seat.second); }) |
               std::views::transform([](const auto& seat) { return std::pair<const std::string&, Agent&>(seat.first, *seat.second); });
    }

private:
    std::map<std::string, Ref<Agent>, std::less<>> _seats;
};

}
