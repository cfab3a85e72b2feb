#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "games/gloamforge/logic/rules/Biomes.h"
#include "games/gloamforge/logic/rules/Item.h"

namespace Zuvo::Games::Gloamforge::Logic
{

enum class StageKind : uint8_t { Normal, Fog, Silent, Horde, Deep, DeepDark, Finale };

/// Everything that tells one of the 100 stages from another. All of it follows from the stage's number, so a client and a
/// server that agree on the number agree on every rule. Sizes are cells, times seconds; nights count from 1.
struct StageSpec
{
    static constexpr int MaxStage = 100;
    static constexpr int MostNights = 3;
    static constexpr std::string_view MapPrefix = "gloamforge.stage.";
    static constexpr int DungeonsFrom = 3, ArchersFrom = 4, HissersFrom = 6, WeaversFrom = 10, WatchersFrom = 12,
                         FlyersFrom = 16, DeepDarkFrom = 30, TwoWatchersFrom = 40;
    static constexpr int EmberFrom = 51, EmberTo = 74, IslesFrom = 76, IslesTo = 99, FinaleStage = 100;
    static constexpr int RealmHeight = 40, IslesHeight = 48;
    static constexpr int MaxDungeons = 300, FinaleCrystals = 8;

    int Stage = 1;
    StageKind Kind = StageKind::Normal;
    Logic::Realm Realm = Logic::Realm::Overworld;
    uint64_t Seed = 0;    ///< of the island, from the map id
    Logic::Biome Biome = Logic::Biome::Meadow;
    int BiomeVisit = 0;

    // What the island is made of. Counts are what its builder tries for.
    int SizeX = 0, SizeY = 0, SizeZ = 0;
    float Hills = 0.0f;
    int Caves = 0;
    int Trees = 0;    ///< before the biome's own density
    int CoalVeins = 0, IronVeins = 0, DiamondVeins = 0;
    int CrystalOres = 0;
    ToolTier CrystalTier = ToolTier::Wood;    ///< the pickaxe that crystal ore needs
    int Animals = 0;
    int Dungeons = 0;
    int CrystalsNeeded = 0;       ///< by one player; ask NeededFor
    float CrystalDepth = 0.0f;    ///< 0 at the surface, 1 near bedrock
    int StartTorches = 0;

    int Nights = 0;
    float FirstDaySeconds = 0.0f, DaySeconds = 0.0f, DuskSeconds = 0.0f, NightSeconds = 0.0f, DawnSeconds = 0.0f;

    std::array<int, MostNights> ZombiesPerNight{};
    float ZombieSpeed = 0.0f, ZombieDamage = 0.0f, ZombieHealth = 0.0f;
    float ArcherShare = 0.0f, HisserShare = 0.0f, WeaverShare = 0.0f, BlackBoneShare = 0.0f;    ///< of the night's creatures
    int WatchersPerNight = 0, DayWatchers = 0, FlyersLastNight = 0, WailersPerNight = 0;

    int SilentNights = 0;    ///< bit n − 1: the Silent stalker walks on night n
    float SilentStepSeconds = 0.0f, SilentStepMeters = 0.0f;
    bool SilentCreepsWatched = false;    ///< a look slows it instead of stopping it
    bool SilentSnuffsTorches = false;
    std::array<float, MostNights> FogPerNight{};
    float LastNightTorchScale = 1.0f;

    /// The rules of a stage; numbers outside 1..100 count as the nearest.
    static StageSpec For(int stage);

    static std::string MapIdFor(int stage);
    /// The stage of a map id, or 0 when it isn't a stage's.
    static int StageOfMap(std::string_view mapId);

    static StageKind BaseKind(int stage);
    static StageKind KindOf(int stage);
    static Logic::Realm RealmOf(int stage);
    static ToolTier CrystalTierOf(int stage);
    static int DungeonsOf(int stage);
    static int FirstSize(int stage);
    static int SizeOf(int stage);
    /// Progress over stages 1 to 50 and 50 to 100, 0..1.
    static float FirstHalf(int stage);
    static float SecondHalf(int stage);

    /// Crystals that this many players must bring to the beacon.
    int NeededFor(int players) const;
    bool SilentOn(int night) const;
    int ZombiesOn(int night) const;
    float FogOn(int night) const;
    int FlyersOn(int night) const;
    /// How far torches shine: 1 on the first night, less on each later one.
    float TorchScaleOn(int night) const;
    float TotalSeconds() const;
};

}
