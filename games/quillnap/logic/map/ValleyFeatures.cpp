/*
 * Draws the valley's single places from the map id: forest pieces, quest spots, wisp stops and the
 * race course. Each placement takes a random stream seeded by the map id and its own key, then
 * tries places against its distance rules, so extra draws in one don't shift another's stream.
 * Results still lean on earlier ones: the lute keeps away from the ring, a wisp stop may measure
 * from the one before, and race pads lie on legs of the finished course. Ground passed in must be
 * filled before the placement that reads it.
 */
#include "games/quillnap/logic/map/ValleyFeatures.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/MushroomGame.h"
#include "games/quillnap/logic/events/NitroRace.h"

namespace Zuvo::Games::Quillnap::Logic
{

using Platform::Logic::SimRandom;

namespace
{

// Random draws for one spot; when they run out, FindSpot turns to a grid.
constexpr int FeatureCandidates = 300, SpotCandidates = 200;
constexpr int RaceCandidates = 400, PadTries = 8;

constexpr int RingOuterCm = 470;         ///< to the outer edge of the mushrooms
// The roots' middles lie within 260 of the lute (130² + 225² = 67525, just under 260²), so this
// leaves 65 beyond them.
constexpr int LuteRootsReachCm = 325;
constexpr Cm LuteRootOffsetsCm[] = {{130, -225}, {260, 0}, {130, 225}};
constexpr int ArenaCm = 2050;            ///< an arena's radius and some room

SimRandom Stream(const std::string& mapId, std::string_view key)
{
    return SimRandom(SimRandom::SeedFrom(mapId + std::string(key)));
}

/// From middle to middle, whatever their sizes.
bool Apart(const Cm& a, int x, int z, int way) { return DistSq(a.X, a.Z, x, z) >= Sq(way); }

// Reads Tree and Shrine from the pieces, so both must be set first.
Cm PlaceRingSpot(const std::string& mapId, const std::vector<Cm>& nests, const ForestPieces& pieces)
{
    constexpr int Forest = ValleyLayout::ForestBiome;
    const RoadSides area{3000, 13000, NearCm(Forest) + 2000, FarCm(Forest) - 2000};
    return FindSpot(Stream(mapId, "/mushrooms"), FeatureCandidates, area, [&](int x, int z) {
        // The brook margin counts from the bank: 870 leaves 400 beyond the mushrooms' outer 470.
        return ClearOf(nests, x, z, 1200) && Apart(pieces.Tree, x, z, 1800) && Apart(pieces.Shrine, x, z, 1500) &&
               !InBrookCm(x, z, 870);
    });
}

// Also reads Ring, so it must follow PlaceRingSpot. Its brook margin of 725 is LuteRootsReachCm
// plus 400.
Cm PlaceLuteSpot(const std::string& mapId, const std::vector<Cm>& nests, const ForestPieces& pieces)
{
    constexpr int Forest = ValleyLayout::ForestBiome;
    const RoadSides area{10500, 14800, NearCm(Forest) + 1500, FarCm(Forest) - 1500};
    return FindSpot(Stream(mapId, "/lute"), FeatureCandidates, area, [&](int x, int z) {
        return ClearOf(nests, x, z, 1200) && Apart(pieces.Tree, x, z, 3000) && Apart(pieces.Shrine, x, z, 3000) &&
               Apart(pieces.Ring, x, z, 3000) && !InBrookCm(x, z, 725);
    });
}

/// They spread toward the road.
std::array<Cm, 3> LuteRootsCm(const Cm& lute)
{
    // Only x is mirrored. A lute at x = -12000 gets roots at -11870 and -11740, one at 12000 gets
    // them at 11870 and 11740.
    const int toRoad = lute.X < 0 ? 1 : -1;
    std::array<Cm, 3> roots;
    std::transform(std::begin(LuteRootOffsetsCm), std::end(LuteRootOffsetsCm), roots.begin(), [&](const Cm& offset) {
        return Cm{lute.X + toRoad * offset.X, lute.Z + offset.Z, BaseRadiusCmOf(PropKind::LuteRoot)};
    });
    return roots;
}

/// Circles so close together along the brook that an arena's middle stays off all of it.
void KeepOffBrook(std::vector<Cm>& keep)
{
    for (size_t i = 1; i < BrookCm.size(); ++i)
    {
        const Cm &a = BrookCm[i - 1], &b = BrookCm[i];
        // Steps stay under a metre, and the 1 keeps n above zero for the division below. The first
        // stretch is about 2692 long, so n = 27 and 28 circles go in. Joints between stretches get
        // two equal circles, which changes nothing.
        const int n = IntSqrt(DistSq(a, b)) / 100 + 1;
        for (int k = 0; k <= n; ++k)
            keep.push_back(
                {a.X + static_cast<int>(int64_t(b.X - a.X) * k / n), a.Z + static_cast<int>(int64_t(b.Z - a.Z) * k / n), 2360});
    }
}

}

ForestPieces PlaceForest(const std::string& mapId, const std::vector<Cm>& nests)
{
    ForestPieces pieces;
    const auto [tree, shrine] = ForestFixedCm();
    pieces.Tree = tree;
    pieces.Shrine = shrine;
    pieces.Ring = PlaceRingSpot(mapId, nests, pieces);
    pieces.Lute = PlaceLuteSpot(mapId, nests, pieces);

    pieces.Fixed = {{PropKind::EnchantedTree, tree, 0.0f}, {PropKind::EnchantShrine, shrine, 180.0f}};
    float yaw = 0.0f;
    for (const Cm& offset : MushroomRing::OffsetsCm)
    {
        pieces.Fixed.push_back({PropKind::RingMushroom, {pieces.Ring.X + offset.X, pieces.Ring.Z + offset.Z}, yaw});
        yaw += 72.0f;
    }
    yaw = 0.0f;
    for (const Cm& root : LuteRootsCm(pieces.Lute))
    {
        pieces.Fixed.push_back({PropKind::LuteRoot, root, yaw});
        yaw += 120.0f;
    }

    const auto grown = [](const Cm& c, int r) { return Cm{c.X, c.Z, c.R + r}; };
    // Ring and lute are bare points from FindSpot, so their reach has to be added here, while tree
    // and shrine already carry their base radius.
    pieces.PropKeep = {grown(tree, 300), grown(shrine, 300), grown(pieces.Ring, RingOuterCm + 300), grown(pieces.Lute, 250)};
    pieces.ArenaKeep = {grown(tree, ArenaCm), grown(shrine, ArenaCm), grown(pieces.Ring, RingOuterCm + ArenaCm),
                        grown(pieces.Lute, LuteRootsReachCm + ArenaCm)};
    // Only arenas get the brook's circles; PropKeep says nothing about the brook.
    KeepOffBrook(pieces.ArenaKeep);
    return pieces;
}

// The key is part of the seed, so two calls with the same key, biome and ground give the same
// spot. Different things need different keys.
Cm PlaceSpot(const std::string& mapId, const std::string& key, int biome, const BiomeGround& ground)
{
    constexpr int SpotRoadCm = 2000, SpotPropCm = 100;
    // Small props may stand at the spot. The list is built once, since the test below can run for
    // every draw and grid point.
    const std::vector<Cm> blocking = ground.BlockingProps();
    return FindSpot(
        Stream(mapId, key), SpotCandidates, {SpotRoadCm, 15400, NearCm(biome) + 1200, FarCm(biome) - 1000}, [&](int x, int z) {
            return ClearOf(ground.Nests, x, z, 600) && ClearOf(blocking, x, z, SpotPropCm) && !InPondCm(biome, x, z, 300) &&
                   ClearOf(ground.Lava, x, z, 300) && ClearOf(ground.Arena, x, z, 500);
        });
}

std::array<Cm, 7> PlaceWisp(const std::string& mapId, const ValleyGround& valley)
{
    std::array<Cm, 7> stops;
    for (int i = 0; i < WispTrail::SpotCount; ++i)
    {
        const int biome = WispTrail::BiomeOf(i);
        const BiomeGround& ground = valley[biome];
        const std::vector<Cm> blocking = ground.BlockingProps();
        // The trail begins where players come out of the temple; each next stop lies in sight of the one before.
        const RoadSides area = i == 0 ? RoadSides{3500, 12000, FarCm(biome) - 1400, FarCm(biome) - 600}
                                      : RoadSides{2000, 15000, NearCm(biome) + 1200, FarCm(biome) - 1200};
        // The first stop in a biome is free of the one before, as that lies in another biome.
        // Later stops must be 40 to 110 m from their predecessor. Testing i first also keeps
        // stops[i - 1] in range.
        const bool follows = i > 0 && WispTrail::BiomeOf(i - 1) == biome;
        stops[i] = FindSpot(Stream(mapId, "/wisp/" + std::to_string(i)), FeatureCandidates, area, [&](int x, int z) {
            if (!ClearOf(ground.Nests, x, z, 300) || !ClearOf(blocking, x, z, 150) || !ClearOf(ground.Lava, x, z, 400) ||
                !ClearOf(ground.Arena, x, z, 300))
                return false;
            if (!follows)
                return true;
            const int64_t way = DistSq(x, z, stops[i - 1].X, stops[i - 1].Z);
            return way >= Sq(4000) && way <= Sq(11000);
        });
    }
    return stops;
}

namespace
{

/// Where a ring of the course is drawn.
struct RaceZone
{
    int MinX, MaxX, MinZ, MaxZ;
};
using RaceZones = std::array<RaceZone, 9>;

/// The course keeps to the side of the meadow that its arena leaves free.
constexpr RaceZones RaceZonesWestCm{{
    {7000, 13500, 2600, 5000},
    {10000, 14600, 18000, 23200},
    {4500, 8500, 10000, 14000},
    {1200, 4000, 19000, 23200},
    {-2000, 2000, 10000, 13000},
    {-6000, -2500, 20000, 23200},
    {-14600, -11500, 19500, 23200},
    {-14600, -12000, 9500, 12000},
    {-5800, -3500, 2400, 3200},
}};
// The western course mirrored and run backwards: its second to eighth zones appear here in reverse
// with x negated, such as {10000, 14600} becoming {-14600, -10000}. First and last are the same in
// both, so either course leaves to the east and returns from the west.
constexpr RaceZones RaceZonesEastCm{{
    {7000, 13500, 2600, 5000},
    {12000, 14600, 9500, 12000},
    {11500, 14600, 19500, 23200},
    {2500, 6000, 20000, 23200},
    {-2000, 2000, 10000, 13000},
    {-4000, -1200, 19000, 23200},
    {-8500, -4500, 10000, 14000},
    {-14600, -10000, 18000, 23200},
    {-5800, -3500, 2400, 3200},
}};

using Rings = std::array<Cm, RaceRules::RingCount>;

// Keeps its own copies of what a course must avoid, then draws rings and pads against them. The
// meadow's arena must be placed before, because its side chooses the zones.
class RaceCourse
{
public:
    explicit RaceCourse(const BiomeGround& meadow)
        : _nests(meadow.Nests), _blockers(meadow.BlockingProps()), _arena(meadow.Arena)
    {
        // The order of StallKind decides which stalls count as obstacles, so a new kind placed
        // before RaceGate joins them.
        for (const Stall& stall : ValleyLayout::Stalls)
            if (stall.Kind <= StallKind::RaceGate)
            {
                // Metres times 50 are half sizes in centimetres, and the circle goes round the
                // corners: a 4 by 3 m stall gives 200 and 150, so a radius of 250.
                const int w = RoundToInt(stall.Width * 50.0f), d = RoundToInt(stall.Depth * 50.0f);
                _stalls.push_back({ToCm(stall.Position.x), ToCm(stall.Position.z), IntSqrt(Sq(w) + Sq(d))});
            }
        const int halfArch = static_cast<int>(ValleyLayout::GateArchWidth * 50.0f);
        _pillars = {{{-halfArch, NearCm(0)}, {halfArch, NearCm(0)}}};

        const Stall& gate = ValleyLayout::StallOf(StallKind::RaceGate);
        _start = {ToCm(gate.Position.x), ToCm(gate.Position.z + gate.Depth * 0.5f + RaceRules::StartAhead)};
    }

    const Cm& Start() const { return _start; }

    Rings DrawRings(SimRandom& rng) const
    {
        // The zones' middles stand if no candidate passes Fits.
        Rings best = Middles();
        int fewest = std::numeric_limits<int>::max();
        for (int attempt = 0; attempt < RaceCandidates; ++attempt)
        {
            Rings rings;
            for (size_t k = 0; k < Zones().size(); ++k)
            {
                const RaceZone& zone = Zones()[k];
                // Range leaves out its upper bound, hence the 1. All of a course is drawn before
                // it is judged, so DrawRings makes the same 7200 calls whichever course wins, and
                // the pads' draws start from there.
                rings[k].X = rng.Range(zone.MinX, zone.MaxX + 1);
                rings[k].Z = rng.Range(zone.MinZ, zone.MaxZ + 1);
            }
            rings.back() = _start;
            if (!Fits(rings))
                continue;
            // Strictly fewer, so the earliest course wins a tie: counts of 3, 1 and 1 keep the
            // second.
            if (const int inTheWay = BlockersOn(rings); inTheWay < fewest)
            {
                fewest = inTheWay;
                best = rings;
            }
        }
        return best;
    }

    std::array<Cm, RaceRules::PadCount> DrawPads(SimRandom& rng, const Rings& rings) const
    {
        std::array<int, RaceRules::RingCount> legs;
        std::iota(legs.begin(), legs.end(), 0);
        // A shuffle written out by hand depends on the drawn numbers alone, whereas std::shuffle
        // may differ between standard libraries and so between server and client.
        for (int k = RaceRules::RingCount - 1; k > 0; --k)
            std::swap(legs[k], legs[rng.Range(0, k + 1)]);
        // The first six shuffled legs get one pad each, sorted so that pads follow the order of
        // the course.
        std::sort(legs.begin(), legs.begin() + RaceRules::PadCount);

        std::array<Cm, RaceRules::PadCount> pads;
        for (int i = 0; i < RaceRules::PadCount; ++i)
        {
            const Cm &a = From(rings, legs[i]), &b = rings[legs[i]];
            // The middle of the leg stays if no try fits.
            pads[i] = {a.X + (b.X - a.X) / 2, a.Z + (b.Z - a.Z) / 2};
            bool found = false;
            // No early exit: every try draws even after a find, so a change to PadFits can't shift
            // the draws of later legs.
            for (int attempt = 0; attempt < PadTries; ++attempt)
            {
                // Pads keep to the middle part of a leg. From x = 1000 to 5000, a t of 300 gives
                // 2200 and 700 gives 3800.
                const int64_t t = rng.Range(300, 701);    // thousandths of the leg
                const Cm pad{a.X + static_cast<int>((b.X - a.X) * t / 1000), a.Z + static_cast<int>((b.Z - a.Z) * t / 1000)};
                if (found || !PadFits(pad, rings))
                    continue;
                pads[i] = pad;
                found = true;
            }
        }
        return pads;
    }

private:
    const RaceZones& Zones() const { return _arena.X < 0 ? RaceZonesWestCm : RaceZonesEastCm; }

    // Leg k ends at ring k. The last ring is the start again, so the legs close into a loop.
    const Cm& From(const Rings& rings, int leg) const { return leg == 0 ? _start : rings[leg - 1]; }

    Rings Middles() const
    {
        Rings rings;
        std::transform(Zones().begin(), Zones().end(), rings.begin(),
                       [](const RaceZone& zone) { return Cm{(zone.MinX + zone.MaxX) / 2, (zone.MinZ + zone.MaxZ) / 2}; });
        rings.back() = _start;
        return rings;
    }

    bool RingFits(const Cm& ring) const
    {
        return ClearOf(_blockers, ring.X, ring.Z, 400) && ClearOf(_nests, ring.X, ring.Z, 500) &&
               ClearOf(_stalls, ring.X, ring.Z, 500) && ClearOf(_pillars, ring.X, ring.Z, 600) &&
               ClearOf(_arena, ring.X, ring.Z, 1000);
    }

    // Arena, stalls and pillars rule a leg out, while props in its way are merely counted by
    // BlockersOn.
    bool LegFits(const Cm& a, const Cm& b) const
    {
        const auto meets = [&](const Cm& c, int gap) { return SegmentWithin(a, b, c, c.R + gap); };
        return !meets(_arena, 600) &&
               std::none_of(_stalls.begin(), _stalls.end(), [&](const Cm& c) { return meets(c, 150); }) &&
               std::none_of(_pillars.begin(), _pillars.end(), [&](const Cm& c) { return meets(c, 300); });
    }

    bool Fits(const Rings& rings) const
    {
        // The last ring is left out because it is the fixed start, which no draw could move.
        if (!std::all_of(rings.begin(), rings.end() - 1, [this](const Cm& ring) { return RingFits(ring); }))
            return false;
        int length = 0;
        for (int leg = 0; leg < RaceRules::RingCount; ++leg)
        {
            if (!LegFits(From(rings, leg), rings[leg]))
                return false;
            length += IntSqrt(DistSq(From(rings, leg), rings[leg]));
        }
        return length >= RaceRules::MinLengthCm && length <= RaceRules::MaxLengthCm;
    }

    // Counts per leg, so a prop near two legs weighs twice.
    int BlockersOn(const Rings& rings) const
    {
        int count = 0;
        for (int leg = 0; leg < RaceRules::RingCount; ++leg)
            count += static_cast<int>(std::count_if(_blockers.begin(), _blockers.end(), [&](const Cm& c) {
                return SegmentWithin(From(rings, leg), rings[leg], c, c.R + 250);
            }));
        return count;
    }

    // Arena and pillars need no test here: a pad lies on a leg, and LegFits has kept the legs of a
    // fitting course away from both.
    bool PadFits(const Cm& pad, const Rings& rings) const
    {
        return ClearOf(_blockers, pad.X, pad.Z, 300) && ClearOf(_nests, pad.X, pad.Z, 400) &&
               ClearOf(_stalls, pad.X, pad.Z, 300) && ClearOf(rings, pad.X, pad.Z, 400);
    }

    std::vector<Cm> _nests, _blockers, _stalls;
    std::array<Cm, 2> _pillars;
    Cm _arena, _start;
};

}

RacePieces PlaceRace(const std::string& mapId, const BiomeGround& meadow)
{
    const RaceCourse course(meadow);
    SimRandom rng = Stream(mapId, "/race");
    RacePieces pieces;
    pieces.Start = course.Start();
    pieces.Rings = course.DrawRings(rng);
    // Rings come first, as the pads lie on their legs and go on with the same random stream.
    pieces.Pads = course.DrawPads(rng, pieces.Rings);
    return pieces;
}

}
