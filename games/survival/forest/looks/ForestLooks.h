#pragma once

#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/forest/ShrinePlan.h"
#include "platform/scenery/Scenery.h"

/// The parts of the forest's scenery, each in a file of its own. Those that take a `Scenery` add to it.
namespace Zuvo::Games::Survival::ForestLooks
{

// GroundLook.cpp
void ShowGround(Object& root);
void AddPaths(Platform::Scenery& scenery);
void AddSnow(Platform::Scenery& scenery);
/// Small things wherever nothing else stands. Grass and ferns are seen from both sides, so they are drawn apart.
void AddUndergrowth(Platform::Scenery& scenery, Platform::Scenery& grass, const SurvivalWorldBuilder& forest);

// PropLooks.cpp
void AddProps(Platform::Scenery& scenery, uint64_t seed);

// HouseLooks.cpp: all but the walls, which are solid, and what is above them
void AddBuilding(Platform::Scenery& scenery, const BuildingSpec& building);
void AddDen(Platform::Scenery& scenery, const ScoutDen& den);
void AddShrine(Platform::Scenery& scenery, const ShrineSpec& shrine);
void AddCamp(Platform::Scenery& scenery);
void AddRadioTower(Platform::Scenery& scenery);
/// Over the walls of a house whose middle is the object's.
void ShowRoof(Object& object, const BuildingSpec& house, const Color& tint, float pitch);
/// The den as a house, for those who ask whether somebody is inside.
BuildingSpec HouseOf(const ScoutDen& den);

// WaterLooks.cpp
void AddWaters(Platform::Scenery& scenery, uint64_t seed);

/// Where lamps and lit windows shine.
std::vector<Vec3> Lamps(uint64_t seed);

/// Flat and round, with an edge that wanders.
std::shared_ptr<Mesh> Patch(float radius, uint64_t seed);
/// A ball of flat faces: stones, bushes and hills.
const std::shared_ptr<Mesh>& Boulder();

}
