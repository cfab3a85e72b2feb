/*
 * Turns a map id into nests, props, memory spots and a grid of solid circles. The order counts:
 * props keep clear of their biome's nests, and a biome's memory spot keeps clear of both.
 * Candidates are drawn and tested in whole centimetres, and those that do not fit are dropped.
 * Nests and memory spots fall back to a fixed scan when the draws run out, while props may simply
 * end up fewer. The result hangs on the sequence of draws, so adding, removing or reordering one
 * moves things on the map.
 */
#include <algorithm>
#include <functional>

#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/SimRandom.h"

// How a map id becomes a dimension. As in the valley, each step draws from a stream of its own.
namespace Zuvo::Games::Quillnap::Logic
{

using Platform::Logic::SimRandom;

namespace
{

constexpr int NestCandidates = 64, PropCandidates = 320, SpotCandidates = 200;
constexpr int NestSpacing = 1400;
constexpr int RoadCm = static_cast<int>(DimensionLayout::RoadX) * 100;

// The same key and step give the same draws, so a change to how one biome's props are drawn leaves
// its nests where they were.
SimRandom Stream(const std::string& key, const std::string& step) { return SimRandom(SimRandom::SeedFrom(key + step)); }

// The cast comes before the multiplication, so a fraction of a metre in the table would be
// dropped.
int NearCm(int biome) { return static_cast<int>(DimensionLayout::Spec(biome).Near) * 100; }
int FarCm(int biome) { return static_cast<int>(DimensionLayout::Spec(biome).Far) * 100; }

Cm ManorCm()
{
    return {ToCm(DimensionLayout::ManorSpot.x), ToCm(DimensionLayout::ManorSpot.z), BaseRadiusCmOf(PropKind::ManorHouse)};
}

std::vector<Cm> PlaceNests(const std::string& key, int biome)
{
    constexpr int NestMinOffset = 1800, NestMaxOffset = 13500, Step = 700;
    const int south = NearCm(biome) + 1500, north = FarCm(biome) - 1000;
    std::vector<Cm> nests;
    const auto full = [&] { return nests.size() == DimensionLayout::NestsPerBiome; };
    // The check for a full list is repeated here because the scan below adds two points in a row.
    // One nest too many would make `full`, which tests for equality, false for good. Nests have
    // radius 0, so the spacing is 14 m from centre to centre; the manor's own radius is added to
    // its 650.
    const auto add = [&](int x, int z) {
        if (!full() && ClearOf(nests, x, z, NestSpacing) &&
            (biome != DimensionLayout::LastBiome || ClearOf(ManorCm(), x, z, 650)))
            nests.push_back({x, z});
    };

    SimRandom rng = Stream(key, "/nests/" + std::string(DimensionLayout::Spec(biome).Id));
    for (int i = 0; i < NestCandidates && !full(); ++i)
    {
        const int side = rng.Range(0, 2) == 1 ? 1 : -1;
        const int offset = rng.Range(NestMinOffset, NestMaxOffset + 1);
        const int z = rng.Range(south, north + 1);
        add(RoadCm + side * offset, z);
    }
    // When the draws leave nests missing, a 7 m lattice is tried from south to north, outward from
    // the road and west before east. It uses no random numbers, and its points must pass the same
    // test.
    for (int z = south; z <= north && !full(); z += Step)
        for (int offset = NestMinOffset; offset <= NestMaxOffset && !full(); offset += Step)
        {
            add(RoadCm - offset, z);
            add(RoadCm + offset, z);
        }
    return nests;
}

/// Returns the circles of what it adds to the dimension's props.
std::vector<Cm> PlaceProps(const std::string& key, int biome, const std::vector<Cm>& nests, std::vector<Prop>& into)
{
    constexpr int Inner = 1000, Outer = 14300;
    const int near = NearCm(biome);
    const bool manor = biome == DimensionLayout::LastBiome;
    std::vector<Cm> all, blocking;
    const auto add = [&](PropKind kind, const Cm& place, float yaw, float scale) {
        // Solid circles are also kept apart in `blocking`, because only those must leave room to
        // walk between them. Thin props may overlap one another and solid ones, but still count
        // toward the biome's number.
        if (place.R >= BlockingCm)
            blocking.push_back(place);
        all.push_back(place);
        into.push_back({kind, biome, place.ToMetres(), place.Radius(), yaw, scale});
    };
    // The manor goes in first, so it takes one of the biome's places and later solid props see it
    // in `blocking`.
    if (manor)
        add(PropKind::ManorHouse, ManorCm(), 270.0f, 1.0f);

    SimRandom rng = Stream(key, "/props/" + std::string(DimensionLayout::Spec(biome).Id));
    for (int i = 0; i < PropCandidates && all.size() < DimensionLayout::PropsPerBiome; ++i)
    {
        // All six values are drawn before any test can reject the candidate. A rejected one thus
        // uses up as many draws as an accepted one, and a changed rule does not shift the
        // candidates after it.
        const int side = rng.Range(0, 2) == 1 ? 1 : -1;
        const int offset = rng.Range(Inner, Outer + 1);
        const int z = rng.Range(near + 150, FarCm(biome) - 149);
        const int roll = rng.Range(0, 100), yaw = rng.Range(0, 360), scale = rng.Range(80, 121);
        const PropKind kind = KindFor(DimensionLayout::PropTable(biome), roll);
        // Whole-number division rounds down, and the scale can decide whether a prop blocks: a
        // base of 70 at scale 85 gives 59, which is walked through, and at 86 gives 60, which
        // blocks.
        const int r = BaseRadiusCmOf(kind) * scale / 100, x = RoadCm + side * offset;

        // The whole circle, not just its centre, must lie between 10 m and 143 m from the middle
        // of the road.
        if (offset - r < Inner || offset + r > Outer)
            continue;
        if (std::abs(z - near) < r + 400 && offset < r + 2400)    // the mouth of the gate
            continue;
        // Nests keep 6 m from the rim of any prop, while the 1.2 m gap holds between solid props
        // alone.
        if (!ClearOf(nests, x, z, r + 600) || (r >= BlockingCm && !ClearOf(blocking, x, z, r + 120)))
            continue;
        // The manor needs this wider gap of 3 m, and it applies to thin props too, which the test
        // above lets through.
        if (manor && !ClearOf(ManorCm(), x, z, r + 300))
            continue;
        add(kind, {x, z, r}, static_cast<float>(yaw), static_cast<float>(scale) / 100.0f);
    }
    return all;
}

// Bounds in centimetres, both ends included.
struct Area
{
    int MinX, MaxX, MinZ, MaxZ;
};

/// The first point that fits, of the drawn ones, else of a one-metre grid.
Vec3 PlaceSpot(SimRandom rng, const Area& area, const std::function<bool(int x, int z)>& fits, const Cm& fallback)
{
    for (int i = 0; i < SpotCandidates; ++i)
    {
        const int x = rng.Range(area.MinX, area.MaxX + 1), z = rng.Range(area.MinZ, area.MaxZ + 1);
        rng.NextFloat();    // once turned the thing; without it, later draws would differ
        if (fits(x, z))
            return Cm{x, z}.ToMetres();
    }
    for (int z = area.MinZ; z <= area.MaxZ; z += 100)
        for (int x = area.MinX; x <= area.MaxX; x += 100)
            if (fits(x, z))
                return Cm{x, z}.ToMetres();
    // The fallback is returned without being tested, so it has to be chosen by hand to suit the
    // area.
    return fallback.ToMetres();
}

// Distance to the stall's rectangle, not to a circle. Metres times 50 is half the side in
// centimetres: a stall 7 m wide reaches 350 from its centre, so a point 600 away along x has dx
// 250 and fails a gap of 300, while one 650 away just passes.
bool ClearOfStall(const Stall& stall, int x, int z, int gap)
{
    const int dx = std::max(0, std::abs(x - ToCm(stall.Position.x)) - RoundToInt(stall.Width * 50.0f));
    const int dz = std::max(0, std::abs(z - ToCm(stall.Position.z)) - RoundToInt(stall.Depth * 50.0f));
    return Sq(dx) + Sq(dz) >= Sq(gap);
}

/// Not where players come out of something.
bool ClearOfPoint(const Vec3& p, int x, int z, int gap) { return ClearOf(Cm{ToCm(p.x), ToCm(p.z)}, x, z, gap); }

Vec3 MemoryInPlaza(const std::string& key)
{
    return PlaceSpot(Stream(key, "/memory/0"), {-5500, 5500, 2400, 6600}, [](int x, int z) {
        return std::abs(x) >= 1000 && ClearOfPoint(PortalRules::IntoMain, x, z, 400) &&
               std::all_of(ValleyLayout::Stalls.begin(), ValleyLayout::Stalls.end(),
                           [&](const Stall& stall) { return ClearOfStall(stall, x, z, 300); });
    }, {-5000, 3000});
}

Vec3 MemoryInBiome(const std::string& key, int biome, const std::vector<Cm>& nests, std::vector<Cm> props)
{
    // The list is taken by value, so this trims a copy. A spot may lie on a prop that players walk
    // through.
    std::erase_if(props, [](const Cm& c) { return c.R < BlockingCm; });
    // The x bounds are the road's 215000 less and plus 13500, the same reach as the nests have.
    const Area area{201500, 228500, NearCm(biome) + 1200, FarCm(biome) - 1000};
    // Biomes 10 to 12 give the steps 1 to 3, between the plaza's 0 and the hollow's 4.
    return PlaceSpot(Stream(key, "/memory/" + std::to_string(biome - 9)), area, [&](int x, int z) {
        return std::abs(x - RoadCm) >= 2000 && ClearOf(nests, x, z, 600) && ClearOf(props, x, z, 100);
    }, {218000, (area.MinZ + area.MaxZ) / 2});
}

Vec3 MemoryInHollow(const std::string& key)
{
    return PlaceSpot(Stream(key, "/memory/4"), {259000, 263500, 2000, 7000}, [](int x, int z) {
        for (StallKind kind : {StallKind::GiantPumpkin, StallKind::HollowPortal})
            if (!ClearOfStall(DimensionLayout::StallOf(kind), x, z, 300))
                return false;
        // Checked for each seat, since passengers are set down at a place that depends on it.
        for (int seat = 0; seat < TrainRules::Seats; ++seat)
            if (!ClearOfPoint(TrainRules::SetDownAt(TrainRules::HollowStation, seat), x, z, 500))
                return false;
        return ClearOfPoint(TrainRules::HollowDoor, x, z, 500);
    }, {262000, 6500});
}

}

DimensionLayout DimensionLayout::Build(std::string_view mapId)
{
    DimensionLayout layout;
    layout.Id = mapId;
    const std::string key = layout.Id + "/dimension";
    // The centimetre circles are kept per biome because the memory spots are placed after this
    // loop and test against them.
    std::array<std::vector<Cm>, BiomeCount> nests, props;

    for (int i = 0; i < BiomeCount; ++i)
    {
        const int biome = FirstBiome + i;
        nests[i] = PlaceNests(key, biome);
        // The nest's place is found from its address, so the loop variable must stay a reference
        // into `nests[i]`; a copy would give a meaningless difference.
        for (const Cm& nest : nests[i])
            layout.Nests.push_back({biome * NestsPerBiome + static_cast<int>(&nest - nests[i].data()), biome, nest.ToMetres()});
        layout.GuardianHomes[i] = Centroid(nests[i]).ToMetres();
        props[i] = PlaceProps(key, biome, nests[i], layout.Props);
    }

    layout.MemorySpots.front() = MemoryInPlaza(key);
    for (int i = 0; i < BiomeCount; ++i)
        layout.MemorySpots[i + 1] = MemoryInBiome(key, FirstBiome + i, nests[i], props[i]);
    layout.MemorySpots.back() = MemoryInHollow(key);

    std::vector<Blocker> blockers;
    // The index is the size before the push, so it is the place among the blockers and not among
    // the props.
    for (const Prop& prop : layout.Props)
        if (prop.Blocks())
            blockers.push_back({static_cast<int>(blockers.size()), prop.Position.x, prop.Position.z, prop.Radius, false});
    layout.Grid = BlockerGrid(std::move(blockers), {MinX, MaxX, MinZ, MaxZ});
    return layout;
}

}
