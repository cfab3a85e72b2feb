/*
 * Builds the valley layout from a map id, working in whole centimetres on a per-biome record of
 * nests, home, lava, props and arena, and converting to metres as results go into the layout.
 * Nests come first and everything random later is tested against them. Most placers draw a limited
 * number of random candidates and keep those that fit, some with a fallback when the draws run
 * out. Build sets the order, which matters because a placer sees just what the ground record holds
 * when it is called. The blocker grid is filed at the very end from the finished props, pools and
 * sides.
 */
#include <algorithm>

#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/map/ValleyFeatures.h"
#include "games/quillnap/logic/map/ValleyGround.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

// How a map id becomes a valley. Each step draws from a stream of its own, so that a change to one leaves the others alone,
// and keeps off what earlier steps have placed.
namespace Zuvo::Games::Quillnap::Logic
{

using Platform::Logic::SimRandom;

namespace
{

constexpr int NestCandidates = 64, LavaCandidates = 48, PropCandidates = 320, ShrineCandidates = 400;
constexpr int NestMinAbsX = 1800, NestMaxAbsX = 15000, NestNearInset = 1500, NestFarInset = 1000;
constexpr int NestSpacing = 1400, NestPropClearance = 600;
constexpr int PropRoadClearance = 1000, PropMaxAbsX = 15800;
constexpr int LavaPoolCount = 6;
constexpr int ArenaCm = static_cast<int>(ValleyLayout::ArenaRadius * 100.0f);
constexpr int ArenaClearance = 300, ArenaLavaMargin = 500;
constexpr int ArenaKeep = ArenaCm + ArenaClearance;    ///< from an arena's middle to everything that stands about
constexpr int ArenaGridCm = 100;
constexpr int ShrineCm = 800;
// Five points about 450 cm from the shrine, 50 degrees apart from -100 to 100, where 0 degrees
// points to the road. The remaining 160 degrees are the open side.
constexpr Cm ShrineRockOffsetsCm[] = {{-78, -443}, {289, -345}, {450, 0}, {289, 345}, {-78, 443}};

// The seed comes from the joined text, so the same map id and key repeat the same numbers. Two
// steps with the same key would draw the same sequence.
SimRandom Stream(const std::string& mapId, const std::string& key) { return SimRandom(SimRandom::SeedFrom(mapId + key)); }

SimRandom Stream(const std::string& mapId, const std::string& step, int biome)
{
    return Stream(mapId, step + std::string(ValleyLayout::Biomes[biome].Id));
}

bool NestFits(int biome, const std::vector<Cm>& placed, int x, int z)
{
    if (InPondCm(biome, x, z, 400))
        return false;
    if (biome == ValleyLayout::ForestBiome && (InBrookCm(x, z, 400) || !ClearOf(ForestFixedCm(), x, z, 650)))
        return false;
    if (biome == ValleyLayout::TempleBiome && !ClearOf(StatuesCm(), x, z, 600))
        return false;
    return ClearOf(placed, x, z, NestSpacing);
}

std::vector<Cm> PlaceNests(const std::string& mapId, int biome)
{
    std::vector<Cm> nests;
    const auto full = [&] { return nests.size() == ValleyLayout::NestsPerBiome; };
    const auto add = [&](int x, int z) {
        // The check for a full list stands inside as well, so that the scan can't push the count
        // past NestsPerBiome. The return value says whether the list is complete.
        if (!full() && NestFits(biome, nests, x, z))
            nests.push_back({x, z});
        return full();
    };

    const RoadSides area{NestMinAbsX, NestMaxAbsX, NearCm(biome) + NestNearInset, FarCm(biome) - NestFarInset};
    SimRandom rng = Stream(mapId, "/nests/", biome);
    for (int i = 0; i < NestCandidates && !full(); ++i)
    {
        const Cm nest = area.Draw(rng);
        add(nest.X, nest.Z);
    }
    // When the random draws leave gaps, a scan over the same area tries to fill them under the
    // same rules. If that finds too little room as well, the biome ends up with fewer nests.
    if (!full())
        ScanSides(area, 700, add);
    return nests;
}

std::vector<Cm> PlaceLava(const std::string& mapId, const BiomeGround& crater)
{
    std::vector<Cm> pools;
    const RoadSides area{1600, 14200, NearCm(ValleyLayout::LavaBiome) + 600, FarCm(ValleyLayout::LavaBiome) - 400};
    SimRandom rng = Stream(mapId, "/lava");
    for (int i = 0; i < LavaCandidates && pools.size() < LavaPoolCount; ++i)
    {
        Cm pool = area.Draw(rng);
        // The radius is drawn before the tests, so a rejected candidate uses up its roll too.
        // Range leaves out its upper end: 450 to 850 cm.
        const int r = pool.R = rng.Range(450, 851);
        const int fromRoad = std::abs(pool.X);
        // The rim is tested, not the middle: a pool of radius 500 needs its centre at least 1900
        // cm from the road's middle line. There is no scan afterwards, so fewer than LavaPoolCount
        // pools can result.
        if (fromRoad - r >= 1400 && fromRoad + r <= 15000 && pool.Z - r >= area.MinZ && pool.Z + r <= area.MaxZ &&
            ClearOf(crater.Home, pool.X, pool.Z, r + 2600) && ClearOf(crater.Nests, pool.X, pool.Z, r + 1000) &&
            ClearOf(pools, pool.X, pool.Z, r + 800))
            pools.push_back(pool);
    }
    return pools;
}

Cm PlaceShrine(const std::string& mapId, const std::vector<Cm>& nests)
{
    const RoadSides area{11000, 14600, NearCm(ValleyLayout::HillBiome) + 2500, FarCm(ValleyLayout::HillBiome) - 2500};
    SimRandom rng = Stream(mapId, "/shrine");
    for (int i = 0; i < ShrineCandidates; ++i)
        if (const Cm spot = area.Draw(rng); ClearOf(nests, spot.X, spot.Z, 1500))
            return {spot.X, spot.Z, ShrineCm};
    // After the last failed draw the shrine goes to the outer edge at half depth without a look at
    // the nests, so that there is one in each valley.
    return {area.MaxX, (area.MinZ + area.MaxZ) / 2, ShrineCm};
}

/// On a circle that opens away from the road.
std::array<Cm, 5> ShrineRocksCm(const Cm& shrine)
{
    // The offsets have x pointing to the road, so they are mirrored for a shrine on the positive
    // side.
    const int toRoad = shrine.X < 0 ? 1 : -1;
    std::array<Cm, 5> rocks;
    std::transform(std::begin(ShrineRockOffsetsCm), std::end(ShrineRockOffsetsCm), rocks.begin(), [&](const Cm& offset) {
        return Cm{shrine.X + toRoad * offset.X, shrine.Z + offset.Z, BaseRadiusCmOf(PropKind::ShrineRock)};
    });
    return rocks;
}

/// Any free point of a one-metre grid; where none is free, the one that touches least.
Cm PlaceArena(const std::string& mapId, int biome, const BiomeGround& ground, std::vector<Cm> keepOff)
{
    // Growing the circles beforehand turns the search into a test of single points. Circles that
    // the caller hands over in keepOff aren't grown here and must include ArenaKeep already.
    const auto add = [&](const std::vector<Cm>& circles, int gap) {
        for (const Cm& c : circles)
            keepOff.push_back({c.X, c.Z, c.R + gap});
    };
    add(ground.Nests, ArenaKeep);
    // Empty for the hill and the forest, whose arenas are placed before their props.
    add(ground.Props, ArenaKeep);
    add(ground.Lava, ArenaKeep + ArenaLavaMargin);
    add({ground.Home}, ArenaKeep + static_cast<int>(ValleyLayout::PatrolRadius * 100.0f));

    constexpr int Inner = 2700, Outer = 14100;
    const int zMin = NearCm(biome) + 2000, zMax = FarCm(biome) - 2000;
    const auto eachPoint = [&](auto visit) {
        // From -2700 the next x is 2700, which leaves out the road. The jump needs x to hit -2700
        // exactly, so Outer minus Inner must remain a multiple of the grid step.
        for (int z = zMin; z <= zMax; z += ArenaGridCm)
            for (int x = -Outer; x <= Outer; x = x == -Inner ? Inner : x + ArenaGridCm)
                visit(x, z);
    };

    std::vector<Cm> free;
    eachPoint([&](int x, int z) {
        if (ClearOf(keepOff, x, z, 0) && !InPondCm(biome, x, z, ArenaKeep))
            free.push_back({x, z, ArenaCm});
    });
    if (!free.empty())
        return free[Stream(mapId, "/arena/", biome).Range(0, static_cast<int>(free.size()))];

    Cm best{Inner, (zMin + zMax) / 2, ArenaCm};
    int64_t fewest = std::numeric_limits<int64_t>::max();
    eachPoint([&](int x, int z) {
        // Counts how many grown circles the point lies in, with the pond as one more. How deep it
        // lies in them makes no difference.
        const int64_t touched =
            InPondCm(biome, x, z, ArenaKeep) +
            std::count_if(keepOff.begin(), keepOff.end(), [&](const Cm& c) { return !ClearOf(c, x, z, 0); });
        // The strict comparison keeps the first of equal points, in order of z and then x, so the
        // result doesn't depend on chance.
        if (touched < fewest)
        {
            fewest = touched;
            best = {x, z, ArenaCm};
        }
    });
    return best;
}

/// Places that some biomes keep free of props, and the props that always stand there.
struct FixedPieces
{
    // Null means that the biome has no such piece to respect. The pointers borrow from variables
    // in Build, which outlive the call to PlaceProps.
    const Cm* Shrine = nullptr;
    const Cm* Arena = nullptr;
    const ForestPieces* Forest = nullptr;
};

/// Returns the circles of what it adds to the valley's props.
std::vector<Cm> PlaceProps(const std::string& mapId, int biome, const BiomeGround& ground, const FixedPieces& fixed,
                           std::vector<Prop>& into)
{
    // The first list is counted and returned; the second holds only what blocks, for the spacing
    // between solid props.
    std::vector<Cm> all, blocking;
    const auto add = [&](PropKind kind, const Cm& place, bool blocks, float yaw, float scale) {
        if (blocks)
            blocking.push_back(place);
        all.push_back(place);
        into.push_back({kind, biome, place.ToMetres(), place.Radius(), yaw, scale});
    };
    // Fixed pieces go in first and untested. They count toward PropsPerBiome, so a biome with many
    // of them gets fewer random props.
    if (biome == ValleyLayout::TempleBiome)
        for (const Cm& statue : StatuesCm())
            add(PropKind::GiantStatue, statue, true, 180.0f, 1.0f);
    if (fixed.Shrine)
    {
        float yaw = 0.0f;
        for (const Cm& rock : ShrineRocksCm(*fixed.Shrine))
        {
            add(PropKind::ShrineRock, rock, true, yaw, 1.0f);
            yaw += 70.0f;
        }
    }
    if (fixed.Forest)
        for (const ForestPieces::Piece& piece : fixed.Forest->Fixed)
            add(piece.Kind, piece.Place, piece.Place.R >= BlockingCm, piece.Yaw, 1.0f);

    const int near = NearCm(biome);
    const RoadSides area{PropRoadClearance, PropMaxAbsX, near + 150, FarCm(biome) - 150};
    SimRandom rng = Stream(mapId, "/props/", biome);
    for (int i = 0; i < PropCandidates && all.size() < ValleyLayout::PropsPerBiome; ++i)
    {
        const auto [x, z, none] = area.Draw(rng);
        // Position, kind, yaw and scale are rolled before the first rejection. A candidate
        // therefore keeps its numbers when a clearance below is changed.
        const int roll = rng.Range(0, 100), yaw = rng.Range(0, 360), scale = rng.Range(80, 121);
        const PropKind kind = KindFor(ValleyLayout::PropTable(biome), roll);
        // In whole centimetres, rounded down: an oak of 120 at scale 85 gets 102, and its centre
        // must then be at least 1102 cm from the road's middle line.
        const int r = BaseRadiusCmOf(kind) * scale / 100, fromRoad = std::abs(x);
        const bool blocks = r >= BlockingCm;

        if (fromRoad - r < area.MinX || fromRoad + r > area.MaxX)
            continue;
        if (std::abs(z - near) < r + 400 && fromRoad < r + 2400)    // the mouth of the gate
            continue;
        if (!ClearOf(ground.Nests, x, z, r + NestPropClearance) || InPondCm(biome, x, z, r + 100) ||
            !ClearOf(ground.Lava, x, z, r + 150))
            continue;
        // Solid props keep 120 cm between their rims. Those too small to block skip this and may
        // lie under others.
        if (blocks && !ClearOf(blocking, x, z, r + 120))
            continue;
        // Only the hill and the forest have an arena at this point; in the other biomes the arena
        // is fitted in after the props.
        if (fixed.Arena && !ClearOf(*fixed.Arena, x, z, r + 300))
            continue;
        // Measured from the shrine's middle. Its rocks reach out to about 570 cm, so the 600 keeps
        // solid props outside the ring, while flat ones may come closer.
        if (fixed.Shrine && DistSq(x, z, fixed.Shrine->X, fixed.Shrine->Z) < Sq(r + (blocks ? 600 : 300)))
            continue;
        if (fixed.Forest && (!ClearOf(fixed.Forest->PropKeep, x, z, r) || InBrookCm(x, z, r + 100)))
            continue;
        add(kind, {x, z, r}, blocks, static_cast<float>(yaw), static_cast<float>(scale) / 100.0f);
    }
    return all;
}

/// Everything solid, the sides last.
BlockerGrid FileBlockers(const ValleyLayout& layout, int& sidesFrom)
{
    std::vector<Blocker> blockers;
    const auto add = [&](const Vec3& centre, float radius, bool lava) {
        // A blocker's number is its index in the list, which is what lets one number divide the
        // sides from the rest.
        blockers.push_back({static_cast<int>(blockers.size()), centre.x, centre.z, radius, lava});
    };
    const auto addProps = [&](const std::vector<Prop>& props) {
        for (const Prop& prop : props)
            if (prop.Blocks())
                add(prop.Position, prop.Radius, false);
    };
    addProps(layout.Props);
    // The grid knows circles only, so a pool blocks with the larger of its two radii.
    for (const Pool& pool : layout.LavaPools)
        add(pool.Centre, std::max(pool.RadiusX, pool.RadiusZ), true);
    // Must be taken after the props and lava and before the sides: blockers from this index on
    // belong to the sides.
    sidesFrom = static_cast<int>(blockers.size());
    addProps(layout.Sides.Props);
    for (const LandformPart& part : layout.Sides.Parts)
        add(part.Centre, part.Radius, false);
    return BlockerGrid(std::move(blockers), {-1655.0f, 1655.0f, ValleyLayout::MinZ, ValleyLayout::MaxZ});
}

}

ValleyLayout ValleyLayout::Build(std::string_view mapId)
{
    ValleyLayout layout;
    const std::string id = layout.Id = mapId;
    ValleyGround ground;

    for (int b = 0; b < BiomeCount; ++b)
    {
        // The home is the middle of the nests, so it can't be worked out before them. Lava and
        // arenas later keep off both.
        ground[b].Nests = PlaceNests(id, b);
        ground[b].Home = Centroid(ground[b].Nests);
        for (const Cm& nest : ground[b].Nests)
            layout.Nests.push_back({NestIndex(b, static_cast<int>(&nest - ground[b].Nests.data())), b, nest.ToMetres()});
    }
    BiomeGround &crater = ground[LavaBiome], &hill = ground[HillBiome], &wood = ground[ForestBiome];
    crater.Lava = PlaceLava(id, crater);
    for (const Cm& pool : crater.Lava)
        layout.LavaPools.push_back({pool.ToMetres(), pool.Radius(), pool.Radius(), true});

    // On the hill and in the forest the props make room for the arena, elsewhere the arena finds room between them.
    const Cm shrine = PlaceShrine(id, hill.Nests);
    // The shrine isn't part of the ground record, so its circle is handed over separately, already
    // grown by ArenaKeep.
    hill.Arena = PlaceArena(id, HillBiome, hill, {{shrine.X, shrine.Z, shrine.R + ArenaKeep}});
    const ForestPieces forest = PlaceForest(id, wood.Nests);
    wood.Arena = PlaceArena(id, ForestBiome, wood, forest.ArenaKeep);
    // Needs the hill's and the forest's arenas, the shrine and the forest pieces to be settled,
    // since the props are fitted around them.
    for (int b = 0; b < BiomeCount; ++b)
    {
        FixedPieces fixed;
        if (b == HillBiome)
            fixed = {&shrine, &hill.Arena, nullptr};
        if (b == ForestBiome)
            fixed = {nullptr, &wood.Arena, &forest};
        ground[b].Props = PlaceProps(id, b, ground[b], fixed, layout.Props);
    }
    // Runs after the props, which these arenas must avoid. It must not reach the hill or the
    // forest, where a second arena would land among props laid out around the first.
    for (int b = 0; b < HillBiome; ++b)
        ground[b].Arena = PlaceArena(id, b, ground[b], {});

    for (int b = 0; b < BiomeCount; ++b)
    {
        layout.GuardianHomes[b] = ground[b].Home.ToMetres();
        layout.Arenas[b] = {b, ground[b].Arena.ToMetres(), ground[b].Arena.Radius()};
    }
    layout.ShrineSpot = shrine.ToMetres();
    layout.MushroomRingSpot = forest.Ring.ToMetres();
    layout.LuteSpot = forest.Lute.ToMetres();

    // Comes after the arenas and props, so that the ground handed over is complete. The index in
    // the key, as in "/crate/0" and "/crate/1", gives each spot its own stream.
    const auto spot = [&](const std::string& key, int biome) { return PlaceSpot(id, key, biome, ground[biome]).ToMetres(); };
    for (int k = 0; k < VaultRules::LostPartCount; ++k)
        layout.LostPartSpots[k] = spot("/lostpart/" + std::to_string(k), VaultRules::LostPartBiomes[k]);
    layout.VaultSpot = spot("/vault", VaultRules::VaultBiome);
    for (int k = 0; k < ChompyRules::CrateCount; ++k)
        layout.CrateSpots[k] = spot("/crate/" + std::to_string(k), ChompyRules::CrateBiomes[k]);

    const auto toMetres = [](const auto& from, auto& into) {
        // Writes over existing elements and adds none, so the target must already have room for as
        // many as the source holds.
        std::transform(from.begin(), from.end(), into.begin(), [](const Cm& c) { return c.ToMetres(); });
    };
    toMetres(PlaceWisp(id, ground), layout.WispSpots);
    const RacePieces race = PlaceRace(id, ground[0]);
    layout.RaceStart = race.Start.ToMetres();
    toMetres(race.Rings, layout.RaceRings);
    toMetres(race.Pads, layout.RacePads);

    layout.Sides = ValleySides::Build(id);
    // Reads the props, lava pools and sides of the layout, so it has to stay last: something added
    // afterwards would be in the layout but block nobody. The same call fills SideBlockersFrom.
    layout.Grid = FileBlockers(layout, layout.SideBlockersFrom);
    return layout;
}

}
