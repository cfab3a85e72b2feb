#pragma once

#include <vector>

#include "games/gloamforge/logic/generation/Site.h"

// A far isles world on paper: columns only, no blocks. Planned in the order of this file. A plan may turn out impossible and
// is then drawn anew; IslesLaying.cpp builds the one that works.
namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

inline constexpr int IslesPlateau = 26;    ///< the ground around the beacon and the middle of all heights
inline constexpr int IslesHills = 3;       ///< how far ground lies above or below it
inline constexpr int IslesCeiling = 44;    ///< the highest block on a pillar

inline constexpr uint64_t IslesGroundStream = 0x142929670A0E6E70;

/// What keeps a column free for itself.
enum Held : uint8_t
{
    HeldClearing = 1,    ///< around the beacon
    HeldGate = 2,
    HeldPillar = 4,
    HeldBuild = 8,     ///< from where players build themselves up a pillar
    HeldTower = 16,
    HeldHole = 32,
    HeldAny = 63,
};

/// One of the smaller isles around the main one. Its ground is flat.
struct FarIsle
{
    int X = 0, Z = 0, Top = 0;
    float R = 0.0f;
    float Ux = 0.0f, Uz = 0.0f;    ///< its direction from the beacon
    float Depth = 0.0f;            ///< of its underside, at its middle
    bool Axis = false;             ///< of the shards: due east, west, north or south
    bool Tower = false;            ///< of the shards: carries a tower
    uint64_t RimSeed = 0;

    /// Its rim never lies farther out than `R` and this.
    float Wobble() const { return Tower ? 0.4f : 0.35f; }
    /// The radius towards an offset from its middle.
    float RimToward(int dx, int dz) const;
};

/// A gate: the lower of its two portal cells, and the way one steps out.
struct FarGate
{
    int X = 0, Y = 0, Z = 0;
    int Fx = 0, Fz = 0;

    /// The column `along` steps the way it faces and `across` steps to the side.
    Side At(int along, int across) const { return {X + along * Fx - across * Fz, Z + along * Fz + across * Fx}; }
};

struct TowerSite
{
    int X = 0, Z = 0, Ground = 0;
    int Fx = 0, Fz = 0;    ///< its door's facing

    /// Its 7 × 7 columns and the path in front of its door.
    std::vector<Side> Columns() const;
};

struct PillarSite
{
    int X = 0, Z = 0, Ground = 0, Height = 0;
    int BuildX = 0, BuildZ = 0;
    bool Crystal = false, Heart = false, Caged = false;
};

struct IslesPlan
{
    explicit IslesPlan(const StageSpec& spec);

    const StageSpec& Spec;
    bool Complete = true;    ///< False once a step found no place; later steps are then skipped.
    bool Finale;
    int Sx, Sz;    ///< columns
    int Cx, Cz;    ///< the beacon's

    // Per column, x + Sx × z.
    std::vector<int> Isle;    ///< −1 void, 0 the main isle, else a place in `Outer` counted from 1
    std::vector<uint8_t> Held;
    std::vector<int> Ground;    ///< where one stands
    std::vector<int> Fixed;     ///< the ground that something built here needs, or 0
    std::vector<float> Rim;     ///< the main isle's radius in this direction

    std::vector<Side> FixedColumns;
    std::vector<FarIsle> Outer;
    std::vector<FarGate> Gates;    ///< in pairs, the main isle's first
    std::vector<TowerSite> Towers;
    std::vector<PillarSite> Pillars;

    int Column(int x, int z) const { return x + Sx * z; }
    bool In(int x, int z) const { return x >= 0 && z >= 0 && x < Sx && z < Sz; }
    int IsleAt(int x, int z) const { return In(x, z) ? Isle[Column(x, z)] : -1; }
    int GroundAt(int x, int z) const { return Ground[Column(x, z)]; }
    float FromBeacon(int x, int z) const;

    /// Keeps a column. The first ground of 1 or more that is asked for stays.
    void Hold(int x, int z, WorldGen::Held what, int ground);
    /// How many columns away a fixed ground still bends others: slopes rise one a column.
    int FixedReach() const;

    /// Whether nothing of a kind is held within a square; columns off the map don't count.
    bool Unheld(int x, int z, int margin, int what) const;
    /// Whether a whole square lies on one isle.
    bool IsleAround(int x, int z, int margin, int isle) const;

private:
    int _fixedLow = 0, _fixedHigh = 0;
};

/// The first attempt that works, or the last of 24.
IslesPlan PlanFarIsles(const StageSpec& spec);

void PlanMainIsle(IslesPlan& p, SimRandom& rng);
void PlanHills(IslesPlan& p, SimRandom& rng);
void PlanOuterIsles(IslesPlan& p, SimRandom& rng);
void PlanGates(IslesPlan& p);
void PlanPits(IslesPlan& p, SimRandom& rng);
void PlanTowers(IslesPlan& p, SimRandom& rng);
void PlanCracks(IslesPlan& p, SimRandom& rng);
void PlanPillars(IslesPlan& p, SimRandom& rng);

/// Keeps a tower's columns and adds it to the plan.
void HoldTower(IslesPlan& p, const TowerSite& site);

}
