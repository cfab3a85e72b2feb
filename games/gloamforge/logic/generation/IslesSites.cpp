/*
 * Places pits, towers, cracks and pillars on the main isle once its land and hills are planned.
 * Each step draws candidates from its generator, tests them against the shared maps of the plan,
 * and records what it accepts through Hold, so that whatever comes later keeps clear of it. Pits
 * and cracks also turn their columns of Isle into void. Towers and pillars first ask FitHeight for
 * a level ground that the slopes around them can reach. A step that can't place enough sets
 * Complete to false, which makes the whole plan void.
 */
#include <optional>

#include "games/gloamforge/logic/generation/ColumnCounts.h"
#include "games/gloamforge/logic/generation/IslesPlan.h"
#include "games/gloamforge/logic/rules/CraftScale.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

using namespace Platform::Logic;

// Bounds the draws for pits and for pillars alike; a rejected draw uses up a try too.
constexpr int MostTries = CraftScale::ByArea(600);
constexpr int PitsLeast = 225, PitsMost = 450;
constexpr float PitRadiusLeast = 1.5f, PitRadiusMost = 3.0f;
const float PitFromBeacon = CraftScale::M(10.0f);

const float TowerFromBeacon = CraftScale::M(12.0f), TowerBand = CraftScale::M(4.0f);
constexpr int TowerApart = 16;

const int CracksLeast = CraftScale::Cells(2), CracksMost = CraftScale::Cells(3), CrackTries = CraftScale::Cells(400);
const int CrackLengthLeast = MapScale::Cells(4), CrackLengthMost = MapScale::Cells(7);
constexpr int CrackApart = 6;

constexpr int PillarLeast = 7, PillarMost = 16, PillarApart = 6;
const float PillarFromBeacon = CraftScale::M(10.0f);
const int HeartPillarOffset = MapScale::Cells(10);
constexpr int CagedAbove = 13;    ///< Hearts this high can't be shot from the ground; a cage keeps arrows off them.

int TowersOf(Biome biome)
{
    return biome == Biome::Shards ? 5 : biome == Biome::Spires ? 20 : 10;
}

int PillarsOf(Biome biome)
{
    return CraftScale::ByArea(biome == Biome::PaleIsles ? 6 : biome == Biome::Shards ? 3 : 4);
}

/// The ground for something that needs level columns, as near to `wanted` as fixed ground around it allows.
std::optional<int> FitHeight(const IslesPlan& p, const std::vector<Side>& columns, int wanted)
{
    // Slopes change by one a column, so a fixed ground of 26 two steps away allows 24 to 28, and a
    // wanted 29 becomes 28. A fixed column among the given ones is 0 away and forces its own
    // height. Without fixed ground the reach is −1, the loops over x and z stay empty and the
    // whole band of 23 to 29 is open.
    const int reach = p.FixedReach();
    int low = IslesPlateau - IslesHills, high = IslesPlateau + IslesHills;
    for (const Side& c : columns)
        for (int z = std::max(0, c.Z - reach); z <= std::min(p.Sz - 1, c.Z + reach); ++z)
            for (int x = std::max(0, c.X - reach); x <= std::min(p.Sx - 1, c.X + reach); ++x)
                if (const int fixed = p.Fixed[p.Column(x, z)]; fixed != 0)
                {
                    const int away = std::abs(x - c.X) + std::abs(z - c.Z);
                    low = std::max(low, fixed - away);
                    high = std::min(high, fixed + away);
                }
    // Two fixed grounds can contradict each other, such as 23 and 29 that are both two steps from
    // one column: low is 27 and high 25. This has to be ruled out before the clamp, which needs
    // low ≤ high.
    return high < low ? std::nullopt : std::optional(std::clamp(wanted, low, high));
}

struct Pit
{
    int X, Z;
    float R;
};

bool PitFits(const IslesPlan& p, const std::vector<Pit>& pits, const Pit& pit)
{
    // The square of this half width holds the whole circle of land tested below: a radius of 1.5
    // gives 4 columns each way and a circle of 4.0. Gates get one column more of distance than
    // other held columns.
    const int whole = static_cast<int>(pit.R), around = whole + 3;
    if (p.IsleAt(pit.X, pit.Z) != 0 || p.FromBeacon(pit.X, pit.Z) < pit.R + PitFromBeacon ||
        !p.Unheld(pit.X, pit.Z, whole + 2, HeldAny) || !p.Unheld(pit.X, pit.Z, around, HeldGate))
        return false;
    // Land must reach 2.5 columns beyond the pit on every side, so that a pit never breaks through
    // to the void or into another hole.
    const float land = (pit.R + 2.5f) * (pit.R + 2.5f);
    for (int dz = -around; dz <= around; ++dz)
        for (int dx = -around; dx <= around; ++dx)
            if (static_cast<float>(dx * dx + dz * dz) <= land && p.IsleAt(pit.X + dx, pit.Z + dz) != 0)
                return false;
    return std::none_of(pits.begin(), pits.end(), [&](const Pit& other) {
        const float dx = static_cast<float>(other.X - pit.X), dz = static_cast<float>(other.Z - pit.Z);
        // Measured between the middles: pits with radii 1.5 and 2 need 7.5, so 7 columns apart is
        // too near and 8 is enough.
        return std::sqrt(dx * dx + dz * dz) < other.R + pit.R + 4.0f;
    });
}

/// Every place for a tower: in a ring around the beacon, on free and whole land, its door towards the beacon.
std::vector<TowerSite> TowerPlaces(const IslesPlan& p, const ColumnCounts& notMain)
{
    // Counted anew on each call, because every tower placed adds held columns.
    ColumnCounts held(p.Sx, p.Sz);
    held.Count({p.Held.begin(), p.Held.end()}, 0);
    const auto free = [&](int x, int z, int margin) {
        return notMain.NoneAround(x, z, margin, true) && held.NoneAround(x, z, margin, false);
    };
    std::vector<TowerSite> places;
    for (int z = 0; z < p.Sz; ++z)
        for (int x = 0; x < p.Sx; ++x)
        {
            const float away = p.FromBeacon(x, z);
            // A margin of 5 asks for a free square of 11 × 11, two columns more on each side than
            // the tower's own 7 × 7.
            if (p.Isle[p.Column(x, z)] != 0 || away < TowerFromBeacon || away > TowerFromBeacon + TowerBand || !free(x, z, 5))
                continue;
            const int dx = p.Cx - x, dz = p.Cz - z;
            TowerSite site{x, z};
            // The door faces along the longer offset, and along x on a tie. A place 20 columns
            // east and 5 south of the beacon has dx = −20 and dz = −5 and so faces west.
            if (std::abs(dx) >= std::abs(dz) && dx != 0)
                site.Fx = dx > 0 ? 1 : -1;
            else
                site.Fz = dz > 0 ? 1 : -1;
            // The path leads over steps 4 to 6 and needs a free column on either side as well; its
            // far end lies outside the square tested above.
            const bool path = free(x + 4 * site.Fx, z + 4 * site.Fz, 1) && free(x + 5 * site.Fx, z + 5 * site.Fz, 1) &&
                              free(x + 6 * site.Fx, z + 6 * site.Fz, 1);
            const auto tooNear = [&](const TowerSite& other) {
                return (other.X - x) * (other.X - x) + (other.Z - z) * (other.Z - z) < TowerApart * TowerApart;
            };
            if (path && std::none_of(p.Towers.begin(), p.Towers.end(), tooNear))
                places.push_back(site);
        }
    return places;
}

/// Whether one can still walk from the beacon to all of the main isle.
bool MainInOnePiece(const IslesPlan& p)
{
    // A flood fill from the beacon. Nothing is taken out of the queue, so its final size is the
    // number of columns reached, and that must equal the number of all main isle columns.
    std::vector<char> seen(p.Isle.size());
    std::vector<Side> queue{{p.Cx, p.Cz}};
    seen[p.Column(p.Cx, p.Cz)] = true;
    for (size_t next = 0; next < queue.size(); ++next)
        for (const Side& side : Sides)
        {
            const Side to{queue[next].X + side.X, queue[next].Z + side.Z};
            if (p.IsleAt(to.X, to.Z) != 0 || seen[p.Column(to.X, to.Z)])
                continue;
            seen[p.Column(to.X, to.Z)] = true;
            queue.push_back(to);
        }
    return static_cast<std::ptrdiff_t>(queue.size()) == std::count(p.Isle.begin(), p.Isle.end(), 0);
}

/// A start of a crack: the last column of land in a direction outward.
struct Edge
{
    int X, Z;
    Side Out;
};

std::vector<Edge> FindEdges(const IslesPlan& p)
{
    std::vector<Edge> edges;
    // The step outward must point mostly away from the beacon. At an offset of 17 and 10 the
    // distance is about 19.7, and 17 ≥ 16.8 lets east pass; at 10 and 10 no direction does. Off
    // the map counts as void, so land at the border can be an edge too.
    for (int z = 0; z < p.Sz; ++z)
        for (int x = 0; x < p.Sx; ++x)
            for (const Side& out : EastFirst)
                if (p.Isle[p.Column(x, z)] == 0 && p.IsleAt(x + out.X, z + out.Z) == -1 &&
                    static_cast<float>((x - p.Cx) * out.X + (z - p.Cz) * out.Z) >= 0.85f * p.FromBeacon(x, z))
                    edges.push_back({x, z, out});
    return edges;
}

/// The columns of a cut two wide and `length` long, or none when something stands in its way.
std::optional<std::vector<Side>> CrackColumns(const IslesPlan& p, const ColumnCounts& cracks, const Edge& edge, bool left,
                                              int length)
{
    // A quarter turn of the outward direction; it tells on which side of the edge column the
    // second column of the cut lies.
    const Side out = edge.Out, aside = left ? Side{-out.Z, out.X} : Side{out.Z, -out.X};
    std::vector<Side> columns;
    for (int i = 0; i < length; ++i)
        for (int j = 0; j < 2; ++j)
        {
            const int x = edge.X - i * out.X + j * aside.X, z = edge.Z - i * out.Z + j * aside.Z;
            // Each of the two columns looks at its outer neighbour, which must be land, so that
            // the cut keeps a bank on both sides. The first row is exempt, since the coast may
            // already end beside it.
            const int flank = j == 0 ? -1 : 1;
            if (p.IsleAt(x, z) != 0 || std::max(std::abs(x - p.Cx), std::abs(z - p.Cz)) <= 6 ||
                !p.Unheld(x, z, 2, HeldClearing | HeldPillar | HeldBuild | HeldTower | HeldHole) ||
                !p.Unheld(x, z, 3, HeldGate) || (i > 0 && p.IsleAt(x + flank * aside.X, z + flank * aside.Z) != 0) ||
                !cracks.NoneAround(x, z, CrackApart - 1, false))
                return std::nullopt;
            columns.push_back({x, z});
        }
    // On through whatever land is left outside, so that it opens to the void.
    for (int step = 1; step <= 6; ++step)
        for (int j = 0; j < 2; ++j)
        {
            const int x = edge.X + step * out.X + j * aside.X, z = edge.Z + step * out.Z + j * aside.Z;
            // Columns out here that are not main isle are passed over rather than refused. Thus
            // the result holds main isle columns alone, which PlanCracks relies on when it takes a
            // cut back.
            if (p.IsleAt(x, z) != 0)
                continue;
            if (!p.Unheld(x, z, 3, HeldGate))
                return std::nullopt;
            columns.push_back({x, z});
        }
    return columns;
}

/// The column beside a pillar from which players build themselves up, towards the beacon if that is free.
std::optional<Side> BuildSide(const IslesPlan& p, int x, int z, SimRandom& rng)
{
    // Drawn even if the side towards the beacon turns out free, so each call takes exactly one
    // number from the generator.
    const int first = rng.Range(0, 4);
    const int dx = p.Cx - x, dz = p.Cz - z;
    const int towards = std::abs(dx) >= std::abs(dz) ? (dx < 0 ? 1 : 0) : (dz < 0 ? 3 : 2);
    // The first pass tries the side towards the beacon, the other four go once around from a
    // random start: first = 2 gives 3, 0, 1, 2. The preferred side comes up twice, which does no
    // harm.
    for (int i = 0; i <= 4; ++i)
    {
        const Side way = EastFirst[i == 0 ? towards : (first + i) % 4];
        // The pillar is 3 × 3, so two columns from its middle is right beside it. Its own columns
        // must not be held yet, or they would lie within the margin of 2 and block every side.
        const Side build{x + 2 * way.X, z + 2 * way.Z};
        if (p.IsleAround(build.X, build.Z, 2, 0) && p.Unheld(build.X, build.Z, 2, HeldAny))
            return build;
    }
    return std::nullopt;
}

std::vector<Side> PillarColumns(int x, int z, const Side& build)
{
    // FitHeight and HoldPillar both use this list, so the ground that was tested is the ground
    // that gets fixed.
    std::vector<Side> columns;
    for (int dz = -1; dz <= 1; ++dz)
        for (int dx = -1; dx <= 1; ++dx)
            columns.push_back({x + dx, z + dz});
    columns.push_back(build);
    return columns;
}

void HoldPillar(IslesPlan& p, const PillarSite& site)
{
    const Side build{site.BuildX, site.BuildZ};
    for (const Side& c : PillarColumns(site.X, site.Z, build))
        p.Hold(c.X, c.Z, c.X == build.X && c.Z == build.Z ? HeldBuild : HeldPillar, site.Ground);
    p.Pillars.push_back(site);
}

/// The finale's four, one towards each corner, each of another height.
void PlanHeartPillars(IslesPlan& p, SimRandom& rng)
{
    std::vector<int> heights{10, 12, 14, 16};
    for (const Side& corner : {Side{1, 1}, Side{-1, 1}, Side{-1, -1}, Side{1, -1}})
    {
        // The height is read before erase, which makes the iterator invalid. Taking it out of the
        // list keeps the four heights different.
        const auto drawn = heights.begin() + rng.Range(0, static_cast<int>(heights.size()));
        PillarSite site;
        site.Height = *drawn;
        heights.erase(drawn);
        const bool alongX = rng.Chance(0.5f);
        site.X = p.Cx + corner.X * HeartPillarOffset;
        site.Z = p.Cz + corner.Z * HeartPillarOffset;
        site.BuildX = site.X - (alongX ? 2 * corner.X : 0);
        site.BuildZ = site.Z - (alongX ? 0 : 2 * corner.Z);
        // These places follow from the corner alone, so there is nothing to draw again and one
        // blocked pillar fails the whole plan.
        if (!p.IsleAround(site.X, site.Z, 2, 0) || !p.Unheld(site.X, site.Z, 2, HeldAny) ||
            !p.IsleAround(site.BuildX, site.BuildZ, 2, 0))
        {
            p.Complete = false;
            return;
        }
        site.Ground = IslesPlateau;
        site.Heart = true;
        // Of the four heights, 14 and 16 get a cage, 10 and 12 don't.
        site.Caged = site.Height > CagedAbove;
        HoldPillar(p, site);
    }
}

}

void HoldTower(IslesPlan& p, const TowerSite& site)
{
    // Hold indexes without a check, so the whole site must lie on the map. Columns off the main
    // isle are marked but get ground 0, which fixes no height there.
    for (const Side& c : site.Columns())
        p.Hold(c.X, c.Z, HeldTower, p.IsleAt(c.X, c.Z) == 0 ? site.Ground : 0);
    p.Towers.push_back(site);
}

void PlanPits(IslesPlan& p, SimRandom& rng)
{
    const size_t wanted = rng.Range(PitsLeast, PitsMost + 1);
    std::vector<Pit> pits;
    for (int tries = 0; tries < MostTries && pits.size() < wanted; ++tries)
    {
        Pit pit;
        pit.X = rng.Range(2, p.Sx - 2);
        pit.Z = rng.Range(2, p.Sz - 2);
        pit.R = rng.Range(PitRadiusLeast, PitRadiusMost);
        if (!PitFits(p, pits, pit))
            continue;
        const int whole = static_cast<int>(pit.R);
        for (int dz = -whole; dz <= whole; ++dz)
            for (int dx = -whole; dx <= whole; ++dx)
                if (static_cast<float>(dx * dx + dz * dz) <= pit.R * pit.R)
                {
                    // The void has to be written at once, since PitFits reads Isle for the next
                    // pit. With a radius of 1.5 the corners at 2 ≤ 2.25 still count, so the
                    // smallest pit is a full 3 × 3.
                    p.Isle[p.Column(pit.X + dx, pit.Z + dz)] = -1;
                    p.Hold(pit.X + dx, pit.Z + dz, HeldHole, 0);
                }
        pits.push_back(pit);
    }
    // Running out of tries below the drawn number is fine as long as the least number was reached.
    p.Complete = static_cast<int>(pits.size()) >= PitsLeast;
}

void PlanTowers(IslesPlan& p, SimRandom& rng)
{
    ColumnCounts notMain(p.Sx, p.Sz);
    // Counted only once, as placing towers doesn't change Isle.
    notMain.Count(p.Isle, 0);
    // Towers already in the plan count towards the number for the biome.
    for (int left = TowersOf(p.Spec.Biome) - static_cast<int>(p.Towers.size()); left > 0; --left)
    {
        std::vector<TowerSite> places = TowerPlaces(p, notMain);
        std::optional<int> ground;
        TowerSite site;
        // A place whose ground can't be levelled is struck from the list, so the loop ends with a
        // fit or with no places left. Earlier towers are not moved to make room.
        while (!places.empty() && !ground)
        {
            const auto drawn = places.begin() + rng.Range(0, static_cast<int>(places.size()));
            site = *drawn;
            places.erase(drawn);
            ground = FitHeight(p, site.Columns(), p.GroundAt(site.X, site.Z));
        }
        if (!ground)
        {
            p.Complete = false;
            return;
        }
        site.Ground = *ground;
        HoldTower(p, site);
    }
}

void PlanCracks(IslesPlan& p, SimRandom& rng)
{
    const int wanted = rng.Range(CracksLeast, CracksMost + 1);
    // Found once for all cracks. An edge that a later crack has cut away is no longer main isle,
    // and CrackColumns then refuses it.
    const std::vector<Edge> edges = FindEdges(p);
    std::vector<int> cracked(p.Isle.size());
    ColumnCounts cracks(p.Sx, p.Sz);
    int made = 0;
    for (int tries = 0; tries < CrackTries && made < wanted && !edges.empty(); ++tries)
    {
        const Edge& edge = edges[rng.Range(0, static_cast<int>(edges.size()))];
        const bool left = rng.Chance(0.5f);
        const int length = rng.Range(CrackLengthLeast, CrackLengthMost + 1);
        const std::optional<std::vector<Side>> columns = CrackColumns(p, cracks, edge, left, length);
        if (!columns)
            continue;
        // Cut on trial, because MainInOnePiece reads Isle. Hold waits until the cut is accepted,
        // as it can only add marks and not take them back.
        for (const Side& c : *columns)
            p.Isle[p.Column(c.X, c.Z)] = -1;
        if (!MainInOnePiece(p))
        {
            for (const Side& c : *columns)
                p.Isle[p.Column(c.X, c.Z)] = 0;
            continue;
        }
        for (const Side& c : *columns)
        {
            p.Hold(c.X, c.Z, HeldHole, 0);
            cracked[p.Column(c.X, c.Z)] = 1;
        }
        // Counted again so that CrackColumns keeps the next crack at a distance from this one too.
        cracks.Count(cracked, 0);
        ++made;
    }
    p.Complete = made >= CracksLeast;
}

void PlanPillars(IslesPlan& p, SimRandom& rng)
{
    if (p.Finale)
        return PlanHeartPillars(p, rng);
    const int wanted = PillarsOf(p.Spec.Biome);
    std::vector<Side> places;
    for (int z = 0; z < p.Sz; ++z)
        for (int x = 0; x < p.Sx; ++x)
            if (p.Isle[p.Column(x, z)] == 0 && p.FromBeacon(x, z) >= PillarFromBeacon)
                places.push_back({x, z});

    // Places stay in the list after a draw; one that already carries a pillar is turned down by
    // tooNear.
    for (int tries = 0; tries < MostTries && static_cast<int>(p.Pillars.size()) < wanted && !places.empty(); ++tries)
    {
        const Side at = places[rng.Range(0, static_cast<int>(places.size()))];
        const auto tooNear = [&](const PillarSite& other) {
            return (other.X - at.X) * (other.X - at.X) + (other.Z - at.Z) * (other.Z - at.Z) < PillarApart * PillarApart;
        };
        if (!p.IsleAround(at.X, at.Z, 2, 0) || !p.Unheld(at.X, at.Z, 3, HeldAny) ||
            std::any_of(p.Pillars.begin(), p.Pillars.end(), tooNear))
            continue;
        const std::optional<Side> build = BuildSide(p, at.X, at.Z, rng);
        if (!build)
            continue;
        const std::optional<int> ground = FitHeight(p, PillarColumns(at.X, at.Z, *build), p.GroundAt(at.X, at.Z));
        if (!ground)
            continue;
        // Range leaves out its upper end, hence the + 1. On ground 29 the ceiling of 44 leaves 15,
        // so heights run from 7 to 15; on ground 26 the full 16 is possible.
        const int height = rng.Range(PillarLeast, std::min(PillarMost, IslesCeiling - *ground) + 1);
        HoldPillar(p, {at.X, at.Z, *ground, height, build->X, build->Z});
    }
    if (static_cast<int>(p.Pillars.size()) < wanted)
    {
        p.Complete = false;
        return;
    }
    // Half of the pillars, rounded down, become crystals: 2 of 5. A pillar drawn twice adds
    // nothing, which is why it is counted before its mark is set.
    for (int crystals = 0; crystals < wanted / 2;)
    {
        PillarSite& pillar = p.Pillars[rng.Range(0, wanted)];
        crystals += !pillar.Crystal;
        pillar.Crystal = true;
    }
}

}
