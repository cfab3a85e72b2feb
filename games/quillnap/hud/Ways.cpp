#include "games/quillnap/hud/Ways.h"

#include "games/quillnap/hud/HudMoment.h"
#include "games/quillnap/texts/Reckoning.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float AtGate = 3.0f, AtRaceGate = 6.0f;    ///< Metres from which no arrow is needed any more.

/// `place` gives where an entry lies, or nothing for one that doesn't count. Of two as near, the first.
template <typename List, typename Place>
std::optional<int> Nearest(const HudMoment& m, const List& list, const Place& place)
{
    std::optional<int> nearest;
    float least = std::numeric_limits<float>::infinity();
    for (int i = 0; i < list.Count(); ++i)
        if (const std::optional<Vec3> at = place(list[i], i))
            if (const float metres = Platform::Logic::Flat::DistanceXZ(m.Feet, *at); metres < least)
            {
                least = metres;
                nearest = i;
            }
    return nearest;
}

template <typename List, typename Place>
Way WayToNearest(const HudMoment& m, const List& list, const Place& place)
{
    const std::optional<int> nearest = Nearest(m, list, place);
    return nearest ? WayTo(m, *place(list[*nearest], *nearest)) : Way();
}

std::optional<Vec3> If(bool counts, const Vec3& place) { return counts ? std::optional(place) : std::nullopt; }

/// No fence of a farm can be jumped: in and out it goes through the gate, and between farms and valley along the road there.
class WayOnFoot
{
public:
    explicit WayOnFoot(const Vec3& from) : _at(from) {}

    void Take(const Vec3& goal)
    {
        const int left = ValleyLayout::PlotAt(_at), entered = ValleyLayout::PlotAt(goal);
        if (left != entered && left >= 0)
            Walk(BeforeGate(left));
        else if (InLane(_at) && !InLane(goal))
            Walk({std::copysign(Street, _at.x), 0.0f, _at.z});
        const Vec3 last = left != entered && entered >= 0 ? BeforeGate(entered) : goal;
        AroundFarms(last);
        Walk(last);
        if (last != goal)
            Walk(goal);
    }

    void Walk(const Vec3& to)
    {
        _metres += Platform::Logic::Flat::DistanceXZ(_at, to);
        _next = _next.value_or(to);
        _at = to;
    }

    Vec3 Next() const { return _next.value_or(_at); }
    float Metres() const { return _metres; }

private:
    static constexpr float Street = 17.0f;    ///< Half the width of the road and its grass between the farms' gates.

    /// Between the side fences of two farms.
    static bool InLane(const Vec3& at)
    {
        const PlotSpec &first = ValleyLayout::Plot(0), &last = ValleyLayout::Plot(ValleyLayout::PlotCount - 1);
        const float depth = std::abs(at.x) - std::abs(first.FenceX);
        return depth > 0.0f && depth < PlotSpec::Depth && at.z > first.MinZ && at.z < last.MaxZ && ValleyLayout::PlotAt(at) < 0;
    }
    static Vec3 BeforeGate(int plot)
    {
        constexpr float Outside = -1.5f;
        return ValleyLayout::Plot(plot).Local(Outside, 0.0f);
    }
    void AroundFarms(const Vec3& goal)
    {
        const float north = ValleyLayout::Plot(ValleyLayout::PlotCount - 1).MaxZ;
        if ((_at.z > north) == (goal.z > north))
            return;
        const float crossing = Lerp(_at.x, goal.x, InverseLerp(_at.z, goal.z, north));
        if (std::abs(crossing) > std::abs(ValleyLayout::Plot(0).FenceX))
            Walk({std::copysign(Street, crossing), 0.0f, north});
    }

    Vec3 _at;
    std::optional<Vec3> _next;
    float _metres = 0.0f;
};

Way WayHome(const HudMoment& m)
{
    if (!m.Me.Carrying() || m.Plot < 0 || m.Space == EggSpace::Hollow)
        return {};
    if (m.Space == EggSpace::Dimension)
        return WayTo(m, EggRunner::PortalOf(m.Space));
    const Vec3 gate = ValleyLayout::Plot(m.Plot).Gate;
    const bool isThere = ValleyLayout::PlotAt(m.Feet) == m.Plot || Platform::Logic::Flat::DistanceXZ(m.Feet, gate) < AtGate;
    return isThere ? Way() : WayTo(m, gate);
}

Way WayToRoad(const HudMoment& m, bool isShown)
{
    if (!ValleySides::FarOut(m.Feet, isShown))
        return {};
    return {WayTo(m, ValleySides::RoadPoint(m.Feet)).Sector, EggHudFormat::RoadMetres(ValleySides::MetresToRoad(m.Feet))};
}

Way WayToNextEgg(const HudMoment& m)
{
    const auto& nests = ValleyLayout::Current().Nests;
    if (m.Loading || m.Me.Carrying() || m.Room.Racing(&m.Me))
        return {};
    const HudMoment::Incubators eggs = m.IncubatorsNow();
    if (m.Farm.Hatched == 0 && eggs.Full > 0)
        return WayToNearest(m, m.Room.Incubators, [&](const IncubatorNet& egg, int i)
        { return If(i / PlotSpec::IncubatorSpots == m.Plot && egg.ReadyBy(m.Now), ValleyLayout::Plot(m.Plot).Incubators[i % PlotSpec::IncubatorSpots]); });
    if (eggs.Full >= eggs.Owned)
        return {};
    const int open = EggHudFormat::OpenTo(&m.Me);
    return WayToNearest(m, m.Room.Nests, [&](const NestNet& nest, int i)
    { return i < static_cast<int>(nests.size()) ? If(nest.HasEgg() && nests[i].Biome <= open, nests[i].Position) : std::nullopt; });
}

Way WayToRare(const HudMoment& m)
{
    const int nest = m.Room.RareNest;
    const auto& nests = ValleyLayout::Current().Nests;
    if (nest < 0 || nest >= m.Room.Nests.Count() || nest >= static_cast<int>(nests.size()) || m.Me.Carrying())
        return {};
    const NestNet& egg = m.Room.Nests[nest];
    return egg.HasEgg() && egg.Rare() && EggHudFormat::Opens(&m.Me, nests[nest].Biome) ? WayTo(m, nests[nest].Position) : Way();
}

/// To the arena's edge: inside, the boss is hard to miss.
Way WayToRift(const HudMoment& m)
{
    const RiftNet& rift = m.Room.Rift;
    const bool isOn = rift.Open() && rift.StageKind() <= RiftStage::Fight;
    if (!isOn || !EggHudFormat::Opens(&m.Me, rift.Arena) || rift.InArena(m.Feet, 0.0f))
        return {};
    const float metres = Platform::Logic::Flat::DistanceXZ(m.Feet, rift.ArenaCentre()) - rift.ArenaRadius();
    return {WayTo(m, rift.ArenaCentre()).Sector, std::max(0, RoundToInt(metres))};
}

Way WayToRace(const HudMoment& m)
{
    const RaceNet& race = m.Room.Race;
    if (const int ring = race.NextRingOf(m.Me.ObjectId()); ring >= 0)
        return WayTo(m, RaceNet::RingAt(ring));
    const bool mayJoin = race.Joining() && !race.InIt(m.Me.ObjectId()) && m.Me.Riding();
    return mayJoin && Platform::Logic::Flat::DistanceXZ(m.Feet, RaceRules::Gate()) > AtRaceGate ? WayTo(m, RaceRules::Gate()) : Way();
}

Way WayToTrainDoor(const HudMoment& m)
{
    const int station = m.Space == EggSpace::Hollow ? TrainRules::HollowStation : TrainRules::DimensionStation;
    const bool mayBoard = !m.Me.OnTrain() && m.Room.HasBegun() && m.Room.TrainBoardingStation() == station;
    return mayBoard ? WayTo(m, TrainRules::DoorOf(station)) : Way();
}

void FindInValley(const HudMoment& m, const Ways& before, Ways& ways)
{
    const int open = EggHudFormat::OpenTo(&m.Me);
    ways.Road = WayToRoad(m, bool(before.Road));
    ways.NextEgg = WayToNextEgg(m);
    ways.Rare = WayToRare(m);
    if (m.Farm.Hatched > 0 && ways.NextEgg == ways.Rare)
        ways.NextEgg = {};    // the same egg, told once
    ways.Rift = WayToRift(m);
    ways.Race = WayToRace(m);
    if (m.Me.Wisp->Showing())
        ways.Wisp = WayTo(m, m.Me.Wisp->Spot());
    if (m.Room.BloomOn())
        ways.Crystal = WayToNearest(m, m.Room.Crystals, [&](const CrystalNet& crystal, int)
        { return If(crystal.Here() && ValleyLayout::BiomeAt(crystal.Position()) <= open, crystal.Position()); });
    if (m.Room.Raid->On())
        ways.Drone = WayToNearest(m, m.Room.Drones, [&](const DroneNet& drone, int)
        { return If(drone.Flying() && drone.Biome <= open, drone.PositionAt(m.Now)); });
    if (m.Room.ButterfliesOn() && m.Farm.Net)
        ways.Butterfly = WayToNearest(m, m.Room.Butterflies, [&](const ButterflyNet& butterfly, int i)
        { return If(butterfly.Here() && butterfly.Biome <= open, m.Room.ButterflyAt(i, m.Now)); });

    const auto lying = [&](const StarNet& star, int) { return If(star.Lying(m.Now) && star.Biome <= open, star.Position()); };
    if (const std::optional<int> star = Nearest(m, m.Room.Stars, lying))
    {
        ways.Star = WayTo(m, m.Room.Stars[*star].Position());
        ways.StarSeconds = WholeSeconds(m.Room.Stars[*star].SecondsLeft(m.Now));
    }
}

}

Way WayTo(const HudMoment& m, const Vec3& point)
{
    WayOnFoot way(m.Feet);
    m.InValley() ? way.Take(point) : way.Walk(point);
    return {Platform::ArrowSector(m.View, Platform::Logic::Flat::OnGround(way.Next() - m.Feet)), RoundToInt(way.Metres())};
}

Ways Ways::Find(const HudMoment& m, const Ways& before)
{
    Ways ways;
    ways.Home = WayHome(m);
    if (m.InValley())
        FindInValley(m, before, ways);
    else
        ways.TrainDoor = WayToTrainDoor(m);
    if (!m.InValley() || m.Room.PumpkinsOn())
        ways.Portal = WayTo(m, EggRunner::PortalOf(m.Space));
    if (m.Space == EggSpace::Dimension && m.Room.PumpkinsOn())
        ways.Pumpkin = WayToNearest(m, m.Room.Pumpkins, [open = EggHudFormat::DimensionOpenTo(&m.Me)](const PumpkinNet& pumpkin, int)
        { return If(pumpkin.Here() && pumpkin.Biome <= open, pumpkin.Position()); });
    return ways;
}

}
