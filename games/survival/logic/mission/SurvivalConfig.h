#pragma once

#include <cstdint>
#include <vector>

#include "games/survival/logic/sky/DayPhase.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class FogLevel : uint8_t { None, Light, Heavy };
/// Travels. `Clearing`: thicker than it should be, and thinning.
enum class FogState : uint8_t { Clear, LightFog, HeavyFog, Clearing };

/// A camp's difficulty. Travels and is saved; `DifficultyRules` says what it changes.
enum class Difficulty : uint8_t { Normal, Hard, Nightmare };

/// Fog that is due. Seconds after the phase begins.
struct FogWindow
{
    int Cycle;
    DayPhase Phase;
    float StartOffset;
    float Duration;
    FogLevel Peak;
};

/// A gust that is due, and blows at the fire.
struct OutageEvent
{
    int Cycle;
    DayPhase Phase;
    float StartOffset;
};

/// Everything that tells one kind of mission from another. As it stands: the rescue. `SurvivalCamp::Config` and
/// `SurvivalTutorial::Config` change it for the other two. Metres, seconds, metres a second.
struct SurvivalConfig
{
    static constexpr float MissionDaySeconds = 135.0f;

    // What there is
    int Cycles = 5;    ///< number of the last cycle, not how many there are
    int FirstCycle = 1;
    bool Camp = false;
    Logic::Difficulty Difficulty = Logic::Difficulty::Normal;
    bool AllChests = false;    ///< otherwise a good part of them is missing
    bool Scouts = false;
    bool Peddler = true;
    bool Raids = true;
    bool Weather = true;

    // Time
    float BriefingSeconds = 20;
    float DaySeconds = MissionDaySeconds;
    float DuskSeconds = 10;
    float NightSeconds = 80;
    float DawnSeconds = 10;

    // Fog. Densities are 0 to 1.
    int FogFromCycle = 3;
    float LightFogDensity = 0.45f;
    float HeavyFogDensity = 0.85f;
    float FogRampPerSecond = 0.06f;
    std::vector<FogWindow> FogSchedule = DefaultFogSchedule(MissionDaySeconds);
    float ClearVisibility = 45;
    float MinVisibility = 9;

    // Fire
    float FireStartFill = 0.6f;
    float FireHealInLight = 1;    ///< health a second
    float FireHealNear = 3;
    float FireHealNearRadius = 4;
    float FireBurnDayPerSecond = 1.0f / 45.0f;
    float FireBurnNightPerSecond = 0.05f;
    float FireGustDrain = 0.4f;         ///< share of the fuel that a gust blows away
    float FireGustBurnFactor = 1.5f;    ///< until the next day
    float EmberLightRadius = 3;         ///< of a fire that went out
    int FireStartLevel = 1;
    std::vector<OutageEvent> OutageSchedule = DefaultOutages();
    float CampLightRadius = 14;    ///< follows the fire's level

    // Survivors
    float MaxHealth = 100;
    float MaxStamina = 100;
    float WalkSpeed = 4;
    float SprintSpeed = 6.5f;
    float SprintDrainPerSecond = 16;
    float StaminaRegenPerSecond = 20;
    float StaminaRegenDelay = 1;
    float MaxHunger = 100;
    float HungerDrainPerSecond = 5.0f / 27.0f;    ///< a full stomach lasts nine minutes
    float StarvingDamagePerSecond = 0.2f;
    float DownedBleedOutSeconds = 50;
    float DownedCrawlSpeed = 1;
    float ReviveSeconds = 4;
    float ReviveRange = 2.2f;
    float ReviveHealth = 35;
    float ReviveCooldownSeconds = 3;
    float DawnRespawnHealth = 50;
    float StrikeDamage = 25;
    float StrikeRange = 2;
    float StrikeCooldown = 0.8f;
    float StrikeStunSeconds = 0.6f;
    float InteractRange = 2.5f;
    int SackStart = 5;

    // How far one is heard
    float NoiseSprint = 10;
    float NoiseHarvest = 12;
    float NoiseRepair = 8;
    float NoiseStrike = 9;
    float NoiseRadioTransmit = 30;

    // Zombies
    float ZombieHealth = 60;
    float ZombieWanderSpeed = 1.2f;
    float ZombieChaseSpeed = 3.1f;
    float ZombieAttackDamage = 12;
    float ZombieAttackRange = 1.6f;
    float ZombieAttackCooldown = 1.5f;
    float ZombieSightRange = 18;
    float ZombieLanternSightBonus = 10;    ///< toward whoever carries light or stands in it
    float ZombieLoseTargetSeconds = 6;
    float ZombieInvestigateSeconds = 8;
    float ZombieLightSlowFactor = 0.55f;
    float ZombieBarricadeDamage = 10;
    int NightZombiesBase = 3;
    int NightZombiesPerExtraPlayer = 2;
    int NightZombiesPerCycle = 1;
    int DayWanderersPerPlayer = 1;
    int MaxZombiesAlive = 14;
    float SpawnIntervalSeconds = 9;

    // What survivors build
    float BarricadeHealth = 150;    ///< follows the fire's level
    float TrapDamage = 40;
    float TrapStunSeconds = 2;

    // Radio
    int RadioPartsRequired = 3;
    float RadioInstallSeconds = 3;
    float RadioTransmitSeconds = 10;
    int TransmitFromCycle = 3;

    float CycleSeconds() const { return DaySeconds + DuskSeconds + NightSeconds + DawnSeconds; }
    float MissionSeconds() const { return BriefingSeconds + CycleSeconds() * static_cast<float>(Cycles - FirstCycle + 1); }
    int NightZombieCount(int players, int cycle) const;
    /// Metres that one sees in fog of a density.
    float Visibility(float fogDensity) const;

    static std::vector<FogWindow> DefaultFogSchedule(float daySeconds);
    static std::vector<OutageEvent> DefaultOutages() { return {{2, DayPhase::Night, 30}}; }
};

}
