#pragma once

#include <array>
#include <span>
#include <string_view>
#include <vector>

#include "games/quillnap/logic/map/BiomeRoad.h"
#include "games/quillnap/logic/map/PlotSpec.h"
#include "games/quillnap/logic/map/ValleySides.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The valley: farms at its south end, the plaza, then ten biomes along one road. Server, clients and bots build the same
/// one from the map id, so nothing of it travels.
struct ValleyLayout : BiomeRoad
{
    static constexpr std::string_view MapId = "quillnap.darudove";

    static constexpr float StripMinX = -165.0f, StripMaxX = 165.0f;    ///< of the biomes; the sides lie beyond
    static constexpr float StripBoundX = 160.0f;
    static constexpr float WorldMinX = -1650.0f, WorldMaxX = 1650.0f;
    static constexpr float WorldBoundX = 1645.0f;    ///< how far out players can walk
    static constexpr float MinZ = -100.0f, MaxZ = 1700.0f;
    static constexpr float BoundMinZ = -95.0f, BoundMaxZ = 1695.0f;
    static constexpr float RoadStartZ = -95.0f;
    static constexpr float FarmsteadMinZ = -95.0f, FarmsteadMaxZ = 20.0f;
    static constexpr float PlazaMinX = -60.0f, PlazaMaxX = 60.0f;
    static constexpr int PlotCount = 8;
    static constexpr float ArenaRadius = 17.0f;
    static constexpr float BrookHalfWidth = 2.5f;
    static constexpr float SpiritArchHalfSpan = 8.5f;
    static constexpr float TempleStairWidth = 34.0f, TempleStairDepth = 10.0f;

    static constexpr int BiomeCount = 10;
    static constexpr int PondBiome = 2, LavaBiome = 5, BlossomBiome = 6, TempleBiome = 7, HillBiome = 8, ForestBiome = 9;

    static const std::array<BiomeSpec, BiomeCount> Biomes;
    static const std::array<Stall, 12> Stalls;
    static const Pool Pond;       ///< of the lake shore
    static const Pool KoiPond;    ///< of the blossom garden
    static const std::array<Vec3, 7> Brook;
    static const std::array<float, 7> SpiritArchZ;
    static const std::array<Vec3, 2> StatuePositions;
    static const Vec3 TempleStairCentre;
    static const Vec3 TreeSpot;           ///< the enchanted tree
    static const Vec3 EnchantShrineSpot;

    /// The valley that every room plays in, built at its first use.
    static const ValleyLayout& Current();
    static ValleyLayout Build(std::string_view mapId);

    static int BiomeAt(float z) { return BiomeRoad::BiomeAt(Biomes, z); }
    static int BiomeAt(const Vec3& p) { return BiomeAt(p.z); }
    static int ReachedAt(float z) { return BiomeRoad::ReachedAt(Biomes, z); }
    /// The speed stat that opens a biome; infinite past the last.
    static double GateOf(int biome);
    static const PlotSpec& Plot(int plot);
    /// The farm plot that holds the point, or -1.
    static int PlotAt(const Vec3& p);
    static bool InPlaza(const Vec3& p);
    static bool OnRoad(const Vec3& p);
    static bool InBounds(const Vec3& p);
    static Vec3 ClampToBounds(const Vec3& p);
    static const Stall& StallOf(StallKind kind) { return BiomeRoad::StallOf(Stalls, kind); }
    static const Vec3& FrogPosition() { return StallOf(StallKind::Frog).Position; }
    static bool AtStall(const Vec3& p, StallKind kind, float slack);
    static constexpr int NestIndex(int biome, int i) { return biome * NestsPerBiome + i; }
    static std::span<const PropShare> PropTable(int biome);
    /// All kinds that can stand in a biome, the dimension's included.
    static std::vector<PropKind> PropKindsOf(int biome);
    /// Null for a biome without a pond.
    static const Pool* PondOf(int biome);
    static bool InBrook(const Vec3& p, float margin);

    std::vector<Pool> LavaPools;
    std::array<Vec3, BiomeCount> GuardianHomes{};
    std::array<RiftArena, BiomeCount> Arenas{};
    Vec3 ShrineSpot{};
    std::array<Vec3, 2> LostPartSpots{};
    Vec3 VaultSpot{};
    std::array<Vec3, 3> CrateSpots{};
    Vec3 MushroomRingSpot{}, LuteSpot{};
    std::array<Vec3, 7> WispSpots{};
    Vec3 RaceStart{};
    std::array<Vec3, 10> RaceRings{};    ///< the last is the finish, where the race started
    std::array<Vec3, 6> RacePads{};
    ValleySides Sides;
    int SideBlockersFrom = 0;    ///< blockers from here on belong to the sides: first their props, then parts of landforms

    const Nest& NestAt(int index) const { return Nests.at(index); }
    const RiftArena& ArenaOf(int biome) const { return Arenas.at(biome); }
    Vec3 PatrolPoint(int biome, float angle) const { return BiomeRoad::PatrolPoint(GuardianHomes.at(biome), angle); }
    bool InLava(const Vec3& p, float margin) const;
    bool InArena(const Vec3& p, float margin) const;
    /// The five rocks around the hill's shrine.
    std::vector<Prop> ShrineRocks() const;
};

}
