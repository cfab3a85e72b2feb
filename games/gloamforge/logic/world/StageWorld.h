#pragma once

#include <array>
#include <vector>

#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// A buried room with a cage that makes creatures.
struct Dungeon
{
    Cell Spawner;
    MobKind Kind = MobKind::Zombie;
    std::vector<Cell> Chests;
    Cell Min, Max;                ///< the room with its walls, 7 × 5 × 7
    std::vector<Cell> Tunnel;     ///< the stair that was dug with it
    std::vector<Cell> Passage;    ///< what was dug later to let people out on foot

    bool Contains(const Cell& c) const
    {
        return c.X >= Min.X && c.Y >= Min.Y && c.Z >= Min.Z && c.X <= Max.X && c.Y <= Max.Y && c.Z <= Max.Z;
    }
};

/// A tower of the far isles.
struct Tower
{
    Cell Min, Max;
    Cell Door;                  ///< the lower of its two cells
    std::vector<int> Floors;    ///< where one stands on each storey
};

struct IsleInfo
{
    float CenterX = 0.0f, CenterZ = 0.0f, Radius = 0.0f;
    int Top = 0;
};

/// Two linked gates: the lower cell of each, and where a traveller steps out in front of it.
struct GatewayPair
{
    Cell A, B;
    Cell OutA, OutB;

    friend bool operator==(const GatewayPair&, const GatewayPair&) = default;
};

/// A stage's island as it was made: its blocks, and the places that play needs to know.
struct StageWorld
{
    explicit StageWorld(VoxelGrid world) : World(std::move(world)) {}

    VoxelGrid World;
    Logic::Realm Realm = Logic::Realm::Overworld;
    Cell Beacon;
    std::array<Cell, 4> Spawns;
    int Plateau = 0;    ///< where one stands beside the beacon
    std::vector<Cell> Crystals;
    std::vector<Cell> AnimalSpots;
    std::vector<Dungeon> Dungeons;
    std::vector<Cell> Pumpkins;
    std::vector<Cell> Lava;    ///< pools, not the ember realm's sea
    std::vector<Cell> Icicles;
    std::vector<Cell> Ears, Screamers;
    bool HasHeart = false;
    Cell Heart;                ///< of the pale garden
    std::vector<Cell> Gate;    ///< the ember realm's ruin behind the beacon

    // The far isles.
    std::vector<IsleInfo> Isles;
    std::vector<int> IsleOf;    ///< by column, as in IslesMap
    std::vector<GatewayPair> Gateways;
    std::vector<Cell> Pillars;    ///< on top of each
    std::vector<Tower> Towers;
    std::vector<Cell> ShellSpots;
    std::vector<Cell> FinaleHearts;
};

}
