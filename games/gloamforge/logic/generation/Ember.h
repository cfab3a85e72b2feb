#pragma once

#include "games/gloamforge/logic/generation/CellSet.h"
#include "games/gloamforge/logic/generation/Site.h"

// The ember realm: islands of stone in a sea of lava, under a roof of rock. Built in the order of this file by BuildEmber.
namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

inline constexpr int SeaLevel = 8;         ///< the sea's highest cell; land begins above
inline constexpr int EmberPlateau = 17;    ///< where one stands beside the beacon
inline constexpr int EmberBucket = 8;      ///< how finely `Near` files what stands about
inline constexpr int RoofClear = 8;        ///< cells of air that the roof leaves over land and sea

struct EmberSite : Site
{
    using Site::Site;

    std::vector<int> Roof;     ///< per column: the roof's lowest cell
    std::vector<char> Home;    ///< per column: land that one can walk to from the beacon
    bool EmberWoods = Spec.Biome == Biome::CrimsonWood || Spec.Biome == Biome::WarpedWood;

    bool IsLand(int column) const { return Height[column] > SeaLevel; }
    bool IsLand(int x, int z) const { return IsLand(Column(x, z)); }
    int RoofAt(int x, int z) const { return Roof[Column(x, z)]; }
    /// The lowest that whatever hangs from the roof may reach.
    int EmberClearOf(int column) const { return std::max(Height[column], SeaLevel + 1) + RoofClear; }
    int EmberClearOf(int x, int z) const { return EmberClearOf(Column(x, z)); }
};

// The land.
void EmberHeights(EmberSite& site);
void LayEmber(EmberSite& site);
/// The columns of land that one can walk to from the beacon.
std::vector<char> EmberHome(const EmberSite& site);

// What grows and stands on it.
void EmberCoal(EmberSite& site);
void EmberCrystals(EmberSite& site);
void EmberFungi(EmberSite& site);
/// The ruined gate behind the beacon.
void EmberGate(EmberSite& site);
void EmberBoarSpots(EmberSite& site);
/// Dungeons, kept away from the sea.
void EmberFortresses(EmberSite& site);

// What only some of its lands have, and the roof.
void EmberSoulValley(EmberSite& site, const CellSet& keep, SimRandom& rng);
void EmberDeltas(EmberSite& site, const CellSet& keep, SimRandom& rng);
void EmberRoofDetail(EmberSite& site);

}
