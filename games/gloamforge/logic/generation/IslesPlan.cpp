/*
 * Plans an isles world as maps of columns, in up to 24 attempts that each draw from their own
 * seed. PlanIsles fills one IslesPlan by calling the planning steps in a fixed order; they share
 * its maps, so later steps build on what earlier ones wrote. Hold marks columns as taken and may
 * fix their ground, while FixedReach, Unheld and IsleAround tell later steps what is still
 * possible.
 */
#include "games/gloamforge/logic/generation/IslesPlan.h"

#include "games/gloamforge/logic/generation/Noise.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr int IslesTries = 24;
constexpr uint64_t IslesTryMix = 0x9E3779B97F4A7C15;
constexpr uint64_t IslesLayoutStream = 0x983E5152EE66DFAB, IslesLandStream = 0xBF597FC7BEEF0EE4,
                   IslesSiteStream = 0xB00327C898FB213F;

IslesPlan PlanIsles(const StageSpec& spec, int attempt)
{
    const uint64_t seed = spec.Seed ^ ((attempt + 1) * IslesTryMix);
    IslesPlan p(spec);
    SimRandom layout(seed ^ IslesLayoutStream), ground(seed ^ IslesGroundStream), land(seed ^ IslesLandStream),
        site(seed ^ IslesSiteStream);
    PlanMainIsle(p, layout);
    PlanHills(p, ground);
    for (int z = p.Cz - 4; z <= p.Cz + 4; ++z)
        for (int x = p.Cx - 4; x <= p.Cx + 4; ++x)
            p.Hold(x, z, HeldClearing, IslesPlateau);
    PlanOuterIsles(p, layout);
    if (p.Complete)
        PlanGates(p);
    // The test of Complete matters here and for the cracks, as PlanPits and PlanCracks assign it
    // outright and would turn an earlier false back into true.
    if (p.Complete && spec.Biome == Biome::Hollows)
        PlanPits(p, land);
    if (p.Complete && !p.Finale)
        PlanTowers(p, site);
    if (p.Complete && spec.Biome == Biome::Shards)
        PlanCracks(p, land);
    if (p.Complete)
        PlanPillars(p, site);
    return p;
}

}

float FarIsle::RimToward(int dx, int dz) const
{
    const float x = static_cast<float>(dx), z = static_cast<float>(dz), length = std::sqrt(x * x + z * z);
    // Walks a circle of radius 1.3 through the noise, so the rim closes without a jump after a
    // full turn. The middle itself has no direction and counts as due +x, which avoids a division
    // by zero.
    const float u = length > 0.0f ? x / length * 1.3f + 4.0f : 5.3f, v = length > 0.0f ? z / length * 1.3f + 4.0f : 4.0f;
    const float n = 2.0f * Noise(u, v, 1.0f, RimSeed) - 1.0f;
    // With n in −1..1 the rim runs from R + 0.13 to R + 0.35, or from R + 0.2 to R + 0.4 with a
    // tower; Wobble gives these upper ends.
    return n * (Tower ? 0.1f : 0.11f) + (R + (Tower ? 0.3f : 0.24f));
}

std::vector<Side> TowerSite::Columns() const
{
    std::vector<Side> columns;
    for (int z = Z - 3; z <= Z + 3; ++z)
        for (int x = X - 3; x <= X + 3; ++x)
            columns.push_back({x, z});
    for (int step = 4; step <= 6; ++step)
        columns.push_back({X + step * Fx, Z + step * Fz});
    return columns;
}

IslesPlan::IslesPlan(const StageSpec& spec)
    : Spec(spec), Finale(spec.Kind == StageKind::Finale), Sx(spec.SizeX), Sz(spec.SizeZ), Cx(Sx / 2), Cz(Sz / 2),
      Isle(static_cast<size_t>(Sx) * Sz), Held(Isle.size()), Ground(Isle.size()), Fixed(Isle.size()), Rim(Isle.size())
{
}

float IslesPlan::FromBeacon(int x, int z) const
{
    return std::sqrt(static_cast<float>((x - Cx) * (x - Cx) + (z - Cz) * (z - Cz)));
}

void IslesPlan::Hold(int x, int z, WorldGen::Held what, int ground)
{
    const int column = Column(x, z);
    Held[column] |= what;
    if (ground < 1 || Fixed[column] != 0)
        return;
    Fixed[column] = ground;
    _fixedLow = FixedColumns.empty() ? ground : std::min(_fixedLow, ground);
    _fixedHigh = FixedColumns.empty() ? ground : std::max(_fixedHigh, ground);
    FixedColumns.push_back({x, z});
}

int IslesPlan::FixedReach() const
{
    if (FixedColumns.empty())
        return -1;
    // A fixed ground farther off than this can't narrow the heights. With fixed ground only at 26
    // it is 29 − 23 − 1 = 5: even a ground of 23 allows 29 six columns away.
    return std::max(_fixedHigh, IslesPlateau + IslesHills) - std::min(_fixedLow, IslesPlateau - IslesHills) - 1;
}

bool IslesPlan::Unheld(int x, int z, int margin, int what) const
{
    for (int nz = std::max(0, z - margin); nz <= std::min(Sz - 1, z + margin); ++nz)
        for (int nx = std::max(0, x - margin); nx <= std::min(Sx - 1, x + margin); ++nx)
            if (Held[Column(nx, nz)] & what)
                return false;
    return true;
}

bool IslesPlan::IsleAround(int x, int z, int margin, int isle) const
{
    for (int nz = z - margin; nz <= z + margin; ++nz)
        for (int nx = x - margin; nx <= x + margin; ++nx)
            if (IsleAt(nx, nz) != isle)
                return false;
    return true;
}

IslesPlan PlanFarIsles(const StageSpec& spec)
{
    // The last attempt comes back even when it failed, so the caller has to look at Complete.
    for (int attempt = 0;; ++attempt)
        if (IslesPlan p = PlanIsles(spec, attempt); p.Complete || attempt == IslesTries - 1)
            return p;
}

}
