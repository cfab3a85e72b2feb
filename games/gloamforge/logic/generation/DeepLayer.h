#pragma once

#include "games/gloamforge/logic/generation/AirPieces.h"
#include "games/gloamforge/logic/generation/CellSet.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Turns the bottom of an overworld island into the deep layer: deepslate, geodes, pools of lava, icicles, glow lichen.
void PlaceDeep(Site& site, AirPieces& air);

/// The dungeons with their ways and a margin: what later steps must leave alone.
CellSet DeepKeepOut(const Site& site);
/// Adds a box, made larger by gap on all sides.
void KeepBox(const VoxelGrid& grid, CellSet& keep, const Cell& lo, const Cell& hi, int gap);

inline constexpr int DeepslateBelow = 8;

/// Cells of lava pools and icicles that a stage wants.
int LavaCellsOf(int stage);
int IciclesOf(int stage);
constexpr bool HasGeodes(StageKind kind) { return kind == StageKind::Deep || kind == StageKind::DeepDark; }

/// Whether one of the world's lava pools comes this close on all three axes.
bool NearLava(const StageWorld& world, const Cell& at, int gap);

}
