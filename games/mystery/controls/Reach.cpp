#include "games/mystery/controls/Reach.h"

#include <boost/describe/enum_to_string.hpp>

#include "games/mystery/logic/StationMap.h"

namespace Zuvo::Games::Mystery
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

template <typename Counts>
int NearestSeat(std::span<const Figure> all, const Vec3& place, float within, const Counts& counts)
{
    int nearest = -1;
    for (const Figure& each : all)
        if (const float distance = DistanceXZ(place, each.Position); distance <= within && counts(each.Seat))
        {
            nearest = each.Seat;
            within = distance;
        }
    return nearest;
}

bool Wanted(const MysteryViewNet& v, const Spot& spot)
{
    switch (spot.Kind)
    {
    case SpotKind::Bell: return v.Emergencies > 0 && v.Sabotage != SabotageKind::Heater;
    case SpotKind::Fix: return v.Sabotage != SabotageKind::None && spot.Id == boost::describe::enum_to_string(v.Sabotage, "");
    case SpotKind::Console: return std::ranges::any_of(v.Tasks, [&](const TaskNet& t) { return !t.Done && t.What().Id == spot.Id; });
    case SpotKind::Chore: return true;
    }
    return false;
}

}

/// Spirits do chores, the living everything else.
bool Reach::IsOpen(const MysteryViewNet& v, const Logic::Spot& spot)
{
    return (spot.Kind == SpotKind::Chore) == v.IsSpirit() && Wanted(v, spot);
}

bool Reach::CanFreeze(const MysteryViewNet& v)
{
    return v.IsSaboteur() && v.State == PlayerState::Active && v.FreezeCooldown <= 0.0f;
}

bool Reach::CouldFreeze(const MysteryViewNet& v, int seat)
{
    return CanFreeze(v) && seat != v.You && !v.IsPartner(seat) && v.IsActive(seat);
}

Reach Reach::From(const Vec3& place, const MysteryViewNet& v, std::span<const Figure> people, std::span<const Figure> statues)
{
    Reach reach;
    const bool canPlay = v.IsSpirit() ? v.Phase != MysteryPhase::Lobby && v.Phase != MysteryPhase::Ended
                                      : v.State == PlayerState::Active && v.Phase == MysteryPhase::Roam;
    if (!canPlay)
        return reach;
    reach.Victim = NearestSeat(people, place, StationMap::FreezeReach, [&](int seat) { return CouldFreeze(v, seat); });
    if (!v.IsSpirit())
        reach.Statue = NearestSeat(statues, place, StationMap::ReportReach, [](int) { return true; });
    if (reach.Statue >= 0)
        return reach;
    const auto& spots = StationMap::Current().Spots;
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < spots.size(); ++i)
        if (const float distance = DistanceXZ(place, spots[i].Position);
            distance <= StationMap::Reach(spots[i]) && distance < nearest && IsOpen(v, spots[i]))
        {
            reach.Spot = static_cast<int>(i);
            nearest = distance;
        }
    return reach;
}

}
