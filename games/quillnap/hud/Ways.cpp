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

/// From the valley, an arrow straight to a gate would lead thieves with an egg into the backs of the farms: first to the road between them.
Way WayAroundFarms(const HudMoment& m, const Vec3& gate)
{
    constexpr float Corner = 17.0f, North = ValleyLayout::FarmsteadMaxZ;
    const float crossing = Lerp(m.Feet.x, gate.x, InverseLerp(m.Feet.z, gate.z, North));
    if (m.Feet.z <= North || std::abs(crossing) <= std::abs(gate.x))
        return WayTo(m, gate);
    const Vec3 corner(std::copysign(Corner, crossing), 0.0f, North);
    Way way = WayTo(m, corner);
    way.Metres += RoundToInt(Platform::Logic::Flat::DistanceXZ(corner, gate));
    return way;
}

Way WayHome(const HudMoment& m)
{
    if (!m.Me.Carrying() || m.Plot < 0 || m.Space == EggSpace::Hollow)
        return {};
    if (m.Space == EggSpace::Dimension)
        return WayTo(m, EggRunner::PortalOf(m.Space));
    const Vec3 gate = ValleyLayout::Plot(m.Plot).Gate;
    const bool isThere = ValleyLayout::PlotAt(m.Feet) == m.Plot || Platform::Logic::Flat::DistanceXZ(m.Feet, gate) < AtGate;
    return isThere ? Way() : WayAroundFarms(m, gate);
}

Way WayToRoad(const HudMoment& m, bool isShown)
{
    if (!ValleySides::FarOut(m.Feet, isShown))
        return {};
    return {WayTo(m, ValleySides::RoadPoint(m.Feet)).Sector, EggHudFormat::RoadMetres(ValleySides::MetresToRoad(m.Feet))};
}

Way WayToFirstEgg(const HudMoment& m)
{
    const auto& nests = ValleyLayout::Current().Nests;
    if (m.Loading || m.Farm.Hatched > 0 || m.Me.Carrying())
        return {};
    if (m.IncubatorsNow().Full > 0)
        return WayToNearest(m, m.Room.Incubators, [&](const IncubatorNet& egg, int i)
        { return If(i / PlotSpec::IncubatorSpots == m.Plot && egg.ReadyBy(m.Now), ValleyLayout::Plot(m.Plot).Incubators[i % PlotSpec::IncubatorSpots]); });
    return WayToNearest(m, m.Room.Nests, [&](const NestNet& nest, int i)
    { return i < static_cast<int>(nests.size()) ? If(nest.HasEgg() && nests[i].Biome == 0, nests[i].Position) : std::nullopt; });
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
    ways.FirstEgg = WayToFirstEgg(m);
    ways.Rare = WayToRare(m);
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
    const Vec3 way = Platform::Logic::Flat::OnGround(point - m.Feet);
    return {Platform::ArrowSector(m.View, way), RoundToInt(glm::length(way))};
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
