/*
 * Works out the shape of the land in an IslesPlan and touches no blocks. PlanMainIsle marks each
 * column 0 for the main isle or -1 for void; PlanHills and PlanOuterIsles build on those marks, so
 * it has to come first. Each outer isle gets a direction and a size, then slides along that
 * direction: it is marked, its gaps are measured on the marks, and it is unmarked again if they
 * don't fit. Complete turns false when an isle finds no place.
 */
#include <limits>

#include "games/gloamforge/logic/generation/IslesPlan.h"
#include "games/gloamforge/logic/generation/Noise.h"
#include "games/gloamforge/logic/rules/CraftScale.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

using namespace Platform::Logic;

const float MainRimLeast = CraftScale::M(17.0f), MainRimMost = CraftScale::M(21.0f), PaleRimLeast = CraftScale::M(18.5f);
const float ShardsRimLeast = CraftScale::M(14.0f), ShardsRimMost = CraftScale::M(16.0f);
const float LastRimLeast = MapScale::M(24.0f), LastRimMost = MapScale::M(25.0f);
const int OuterIsleLeast = CraftScale::Cells(4), OuterIsleMost = CraftScale::Cells(6), AxisIsleMost = CraftScale::Cells(5);
const int LastOuterLeast = MapScale::Cells(4), LastOuterMost = MapScale::Cells(5);
const int TowerIsleRadius = CraftScale::Cells(7);
constexpr int OuterOffLeast = 2, OuterOffMost = 3;           ///< heights above or below the plateau
constexpr float IsleGapLeast = 4.0f, IsleGapMost = 10.0f;    ///< Too far to jump, near enough to see.
constexpr int IsleGapLook = 11;
constexpr float Diagonal = 0.70710677f;

int LeastRadius(const IslesPlan& p)
{
    return p.Finale ? LastOuterLeast : OuterIsleLeast;
}

// Claims only void columns, so it never takes land from the main isle or an earlier one. Ground
// stays as written when a mark is removed; Isle alone tells whether there is land.
void MarkOuterIsle(IslesPlan& p, const FarIsle& o, int id, bool on)
{
    const int reach = static_cast<int>(o.R + o.Wobble());
    for (int dz = -reach; dz <= reach; ++dz)
        for (int dx = -reach; dx <= reach; ++dx)
        {
            if (!p.In(o.X + dx, o.Z + dz))
                continue;
            const int column = p.Column(o.X + dx, o.Z + dz);
            if (!on)
            {
                if (p.Isle[column] == id)
                    p.Isle[column] = -1;
                continue;
            }
            const float rim = o.RimToward(dx, dz);
            if (p.Isle[column] == -1 && rim * rim >= static_cast<float>(dx * dx + dz * dz))
            {
                p.Isle[column] = id;
                p.Ground[column] = o.Top;
            }
        }
}

/// The distance from an outer isle to another one, infinite when it is more than the search looks at.
float IsleGap(const IslesPlan& p, const FarIsle& o, int id, int other)
{
    // Squared, from column to column: x = 10 and x = 14 are 4 apart with three columns between.
    // The window is a square, but its corners drop out: (8, 8) gives 128, above 11 * 11 = 121.
    constexpr int Beyond = IsleGapLook * IsleGapLook + 1;
    const int reach = static_cast<int>(o.R + o.Wobble());
    int nearest = Beyond;
    for (int z = o.Z - reach; z <= o.Z + reach; ++z)
        for (int x = o.X - reach; x <= o.X + reach; ++x)
        {
            // The shortest way to another isle starts at an edge, so columns with their own isle
            // on all Sides are skipped.
            if (p.IsleAt(x, z) != id ||
                std::all_of(Sides.begin(), Sides.end(), [&](const Side& side) { return p.IsleAt(x + side.X, z + side.Z) == id; }))
                continue;
            for (int dz = -IsleGapLook; dz <= IsleGapLook; ++dz)
                for (int dx = -IsleGapLook; dx <= IsleGapLook; ++dx)
                    if (dx * dx + dz * dz < nearest && p.IsleAt(x + dx, z + dz) == other)
                        nearest = dx * dx + dz * dz;
        }
    return nearest < Beyond ? std::sqrt(static_cast<float>(nearest)) : std::numeric_limits<float>::infinity();
}

/// How far out the main isle reaches within 30° of a direction.
float MainReach(const IslesPlan& p, const FarIsle& o)
{
    float reach = 0.0f;
    for (int z = 0; z < p.Sz; ++z)
        for (int x = 0; x < p.Sx; ++x)
        {
            if (p.Isle[p.Column(x, z)] != 0)
                continue;
            const float away = p.FromBeacon(x, z);
            // 0.866 is the cosine of 30°, so comparing the dot product with it times the distance
            // needs no angle.
            if (away > reach && o.Ux * static_cast<float>(x - p.Cx) + o.Uz * static_cast<float>(z - p.Cz) >= 0.866f * away)
                reach = away;
        }
    return reach;
}

/// Moves an isle in and out until its gap to the main isle is right.
bool PlaceOuterIsle(IslesPlan& p, FarIsle& o, int id, float gap)
{
    const float reach = MainReach(p, o);
    float shift = 0.0f;
    for (int tries = 0; tries < 6; ++tries)
    {
        const float distance = shift + (reach + o.R + o.Wobble() + gap);
        const int x = p.Cx + RoundToInt(distance * o.Ux), z = p.Cz + RoundToInt(distance * o.Uz);
        const int r = static_cast<int>(o.R + o.Wobble());
        // The isle spans x - r to x + r, so this keeps two columns free at either border.
        o.X = std::max(r + 2, std::min(p.Sx - r - 3, x));
        o.Z = std::max(r + 2, std::min(p.Sz - r - 3, z));
        const bool atEdge = x != o.X || z != o.Z;

        // IsleGap reads the marks, so the isle must be on the plan while it is measured. After a
        // failed try it is unmarked before its place or R changes, or some of its columns would
        // keep the id.
        MarkOuterIsle(p, o, id, true);
        const float toMain = IsleGap(p, o, id, 0);
        bool clear = true;
        for (int other = 1; other < id && clear; ++other)
            clear = IsleGap(p, o, id, other) >= IsleGapLeast;
        if (clear && toMain >= IsleGapLeast && toMain <= IsleGapMost)
            return true;
        MarkOuterIsle(p, o, id, false);

        if (!clear)
            return false;
        // Too far: with a gap of 6 wanted and 11 measured, it moves in by 5; an infinite gap tells
        // no distance, so it moves in by 1.5. Too near: 3 measured moves it out by 1.3. At the
        // border it shrinks instead, but not from LeastRadius or below, and a tower isle not at
        // all.
        if (toMain > IsleGapMost)
            shift -= std::isinf(toMain) ? 1.5f : toMain - gap;
        else if (!atEdge)
            shift += IsleGapLeast - toMain + 0.3f;
        else if (o.Tower || o.R <= static_cast<float>(LeastRadius(p)))
            return false;
        else
            o.R -= 1.0f;
    }
    return false;
}

/// Grows from east over north, west and south.
float Turn(float ux, float uz)
{
    // Orders unit vectors like their angle, without trigonometry: east gives 0, north 1, west 2,
    // south 3, and the way back to east stays below 4.
    return uz >= 0.0f ? 1.0f - ux : ux + 3.0f;
}

/// Directions for the outer isles, in the order of their turn.
std::vector<FarIsle> DrawDirections(const IslesPlan& p, SimRandom& rng)
{
    const bool shards = p.Spec.Biome == Biome::Shards;
    std::vector<FarIsle> isles(4);
    const std::array<Side, 4> corners{{{1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};
    for (size_t i = 0; i < isles.size(); ++i)
    {
        isles[i].Ux = Diagonal * static_cast<float>(corners[i].X);
        isles[i].Uz = Diagonal * static_cast<float>(corners[i].Z);
    }
    const size_t keep = p.Finale ? 2 : shards || p.Spec.Biome == Biome::Spires ? 4 : 3;
    while (isles.size() > keep)
        isles.erase(isles.begin() + rng.Range(0, static_cast<int>(isles.size())));
    if (shards)
    {
        isles[rng.Range(0, static_cast<int>(isles.size()))].Tower = true;
        const bool alongX = rng.Chance(0.5f);
        for (float way : {1.0f, -1.0f})
        {
            FarIsle& axis = isles.emplace_back();
            axis.Ux = alongX ? way : 0.0f;
            axis.Uz = alongX ? 0.0f : way;
            axis.Axis = true;
        }
    }
    // PlanOuterIsles alternates high and low by index, so neighbours in the list must be
    // neighbours around the main isle.
    std::sort(isles.begin(), isles.end(), [](const FarIsle& a, const FarIsle& b) { return Turn(a.Ux, a.Uz) < Turn(b.Ux, b.Uz); });
    return isles;
}

}

void PlanMainIsle(IslesPlan& p, SimRandom& rng)
{
    float least = MainRimLeast, most = MainRimMost;
    if (p.Finale)
    {
        least = LastRimLeast;
        most = LastRimMost;
    }
    else if (p.Spec.Biome == Biome::PaleIsles)
        least = PaleRimLeast;
    else if (p.Spec.Biome == Biome::Shards)
    {
        least = ShardsRimLeast;
        most = ShardsRimMost;
    }
    const uint64_t wide = rng.NextULong(), fine = rng.NextULong();
    for (int z = 0; z < p.Sz; ++z)
        for (int x = 0; x < p.Sx; ++x)
        {
            const float away = p.FromBeacon(x, z);
            // The noise is sampled on a circle around (9, 9), so the rim closes without a seam. At
            // distance zero the direction is taken as (1, 0) to avoid dividing by it.
            const float c = away > 0.0f ? static_cast<float>(x - p.Cx) / away : 1.0f;
            const float e = away > 0.0f ? static_cast<float>(z - p.Cz) / away : 0.0f;
            const float a = Noise(c * 1.7f + 9.0f, e * 1.7f + 9.0f, 1.0f, wide),
                        b = Noise(c * 3.6f + 9.0f, e * 3.6f + 9.0f, 1.0f, fine);
            // Maps 0..1 to -1..1. With a rim of 17 to 21, t = 0.5 gives 19 + 2 * 1.8 * 0.5 = 20.8,
            // while t = 0.6 gives 21.16 and is cut to 21.
            const float t = (a + b * 0.5f) / 1.5f * 2.0f - 1.0f;
            // Noise seldom reaches its ends: stretched, it fills the range.
            const float rim = std::max(least, std::min(most, (least + most) * 0.5f + (most - least) * 0.5f * 1.8f * t));
            p.Rim[p.Column(x, z)] = rim;
            p.Isle[p.Column(x, z)] = away <= rim ? 0 : -1;
        }
}

void PlanHills(IslesPlan& p, SimRandom& rng)
{
    constexpr int Low = IslesPlateau - IslesHills, High = IslesPlateau + IslesHills;
    constexpr float Base = IslesPlateau;
    const HillNoise noise = HillNoise::Draw(rng);
    const float hills = p.Spec.Hills * Biomes::HillScale(p.Spec.Biome);
    std::array<std::vector<Side>, High - Low + 1> byHeight;
    for (int z = 0; z < p.Sz; ++z)
        for (int x = 0; x < p.Sx; ++x)
        {
            if (p.Isle[p.Column(x, z)] != 0)
                continue;
            const float level = Smooth((p.FromBeacon(x, z) - 5.0f) / 5.0f);
            const int h = std::clamp(RoundToInt(level * (hills * noise.At(x, z) * 1.6f + Base - Base) + Base), Low, High);
            p.Ground[p.Column(x, z)] = h;
            byHeight[h - Low].push_back({x, z});
        }

    // No step higher than one: from the lowest up, each column pulls down what towers over it.
    for (int h = Low; h < High; ++h)
        for (size_t i = 0; i < byHeight[h - Low].size(); ++i)
        {
            const Side at = byHeight[h - Low][i];
            // A column pulled down stays listed at its old height too, and that entry is stale.
            if (p.GroundAt(at.X, at.Z) != h)
                continue;
            for (const Side& side : Sides)
                if (const int x = at.X + side.X, z = at.Z + side.Z; p.IsleAt(x, z) == 0 && p.GroundAt(x, z) > h + 1)
                {
                    // Listed at its new height, it pulls down its own neighbours in the next pass:
                    // 2, 5, 6 in a row become 2, 3, 4. Ground only sinks here, so a column is
                    // settled once its height comes up.
                    p.Ground[p.Column(x, z)] = h + 1;
                    byHeight[h + 1 - Low].push_back({x, z});
                }
        }
}

void PlanOuterIsles(IslesPlan& p, SimRandom& rng)
{
    const bool shards = p.Spec.Biome == Biome::Shards;
    const std::vector<FarIsle> directions = DrawDirections(p, rng);
    const bool firstLow = rng.Chance(0.5f);
    for (size_t i = 0; i < directions.size() && p.Complete; ++i)
    {
        // Its id is its index plus one, as 0 is the main isle. An isle that finds no place stays
        // in Outer and ends the loop.
        FarIsle& o = p.Outer.emplace_back(directions[i]);
        int off = rng.Range(OuterOffLeast, OuterOffMost + 1);
        if (shards)
            off = OuterOffMost;
        const int most = p.Finale ? LastOuterMost : o.Axis ? AxisIsleMost : OuterIsleMost;
        o.R = static_cast<float>(o.Tower ? TowerIsleRadius : rng.Range(LeastRadius(p), most + 1));
        // With firstLow set and off at 2, the first isle lies 2 below the plateau; the second lies
        // above it, the third below again.
        o.Top = IslesPlateau + ((i % 2 == 0) != firstLow ? off : -off);
        o.Depth = o.Tower ? 8.0f : rng.Range(5.0f, 7.5f);
        o.RimSeed = rng.NextULong();
        const float drawn = rng.Range(4.4f, 6.2f);
        // Squeezes 4.4 to 6.2 into 3.2 to 3.92 for Shards. This is only the gap aimed for;
        // PlaceOuterIsle still accepts none measured below IsleGapLeast.
        const float gap = shards ? (drawn - 4.4f) * 0.4f + 3.2f : drawn;
        p.Complete = PlaceOuterIsle(p, o, static_cast<int>(i) + 1, gap);
    }
}

}
