/*
 * Takes a fresh picture of the room for each frame and answers questions about the other players
 * from it. Look must come first, as both searches go through the list that it rebuilds.
 */
#include "games/quillnap/bot/EggBotView.h"

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float ClearlyNearer = 3.0f;    ///< Metres.

}

void EggBotView::Look(const EggAgent& me)
{
    Me = &me;
    Now = Room.ServerNow();
    Position = me.Owner().Position();
    Space = Spaces::Of(Position);
    Plot = me.PlotIndex();
    SpeedStat = me.SpeedStat;
    Farm = me.Farm;
    Others.clear();
    for (const EggAgent* other : EggAgent::All())
        if (other != &me && other->IsSpawned())
            Others.push_back(other);
}

bool EggBotView::SomeoneNearer(const Vec3& spot, float trip) const
{
    // In a straight line for both: two bots with long ways around would otherwise leave it to each other.
    const float mine = Spaces::Of(spot) == Space ? DistanceXZ(Position, spot) : trip;
    // If the bot has 20 m to go, a free player at 16 m counts as nearer, one at 18 m doesn't. At a
    // near tie neither gives way.
    return std::ranges::any_of(Others,
                               [&](const EggAgent* other) { return IsAble(*other) && mine > DistanceXZ(other->Feet(), spot) + ClearlyNearer; });
}

const EggAgent* EggBotView::PlayerOf(uint64_t client) const
{
    const auto found = std::ranges::find(Others, client, &EggAgent::OwnerClientId);
    return found == Others.end() ? nullptr : *found;
}

}
