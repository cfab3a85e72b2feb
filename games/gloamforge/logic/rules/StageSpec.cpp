/*
 * Derives all the rules of a stage from its number. For first fixes the clamped stage, kind, realm
 * and biome, then turns the number into progress values that the Set functions blend into counts,
 * times and strengths. Those functions share the one spec and read what earlier ones wrote, so
 * their order matters: the number of nights from SetTime is needed by SetCreatures, SetSilent and
 * SetNights. The methods at the end answer for a given night or number of players.
 */
#include "games/gloamforge/logic/rules/StageSpec.h"

#include <algorithm>

#include "games/gloamforge/logic/rules/CraftScale.h"
#include "platform/logic/GameIds.h"
#include "platform/logic/MapIds.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

int Clamped(int stage)
{
    return std::clamp(stage, 1, StageSpec::MaxStage);
}

void SetLand(StageSpec& s, int a, float h)
{
    const bool finale = s.Stage == StageSpec::FinaleStage;
    const bool isles = s.Realm == Realm::FarIsles;
    const int deep = s.Kind == StageKind::Deep || s.Kind == StageKind::DeepDark;
    // 5, but 1 in the finale. Counts of things spread over the ground grow with its square, so 25
    // times or once.
    const int wide = CraftScale::WidthOf(s.Stage);
    const int byArea = CraftScale::ByArea(s.Stage, 1);

    s.SizeX = s.SizeZ = StageSpec::SizeOf(s.Stage);
    s.SizeY = isles ? StageSpec::IslesHeight : s.Realm == Realm::EmberDeep ? StageSpec::RealmHeight : s.Stage < 25 ? 28 : 32;
    s.Hills = 2.5f + 3.0f * h;
    s.Caves = isles ? 2 : wide * wide * (a / 4 + 4 * deep + 3) * 3;
    s.Trees = wide * wide * (3 * (a / 5) + 48);
    s.CoalVeins = wide * wide * (3 * (a / 3) + 36);
    s.IronVeins = byArea * std::min(20, s.Stage / 6 + 6);
    s.DiamondVeins = byArea * std::min(8, s.Stage / 15 + 2);
    s.Dungeons = isles ? 0 : StageSpec::DungeonsOf(s.Stage);
    // Integer steps on purpose of the order: multiplying by 8 before dividing by 100 keeps the
    // slow growth past stage 50. Stage 75 needs 2 + 9 + 3 = 14.
    s.CrystalsNeeded = finale ? StageSpec::FinaleCrystals
                              : 8 * std::max(0, s.Stage - 50) / 100 + static_cast<int>(0.18f * static_cast<float>(a)) + 3;
    // NeededFor reads CrystalsNeeded, so this must come after it. It plans for four players: stage
    // 1 needs 6, which gives 25 * (3 * 9 + 9) = 900 ores.
    s.CrystalOres = wide * wide * (3 * static_cast<int>(1.6f * static_cast<float>(s.NeededFor(4))) + 9);
    s.CrystalDepth = isles ? 0.0f : std::min(1.0f, 0.3f + 0.7f * h + 0.3f * static_cast<float>(deep));
    s.CrystalTier = StageSpec::CrystalTierOf(s.Stage);
    s.Animals = isles ? 0 : wide * wide * (3 * (StageSpec::FirstSize(s.Stage) / 16) + 15);
    s.StartTorches = s.Stage < 6 ? 6 : s.Stage < 21 ? 4 : 3;
}

void SetTime(StageSpec& s, float h, float g)
{
    s.Nights = s.Stage <= 3 ? 1 : s.Stage <= 15 ? 2 : 3;
    s.DuskSeconds = 12.0f;
    s.DawnSeconds = 8.0f;
    // Better pickaxes take longer to make: the first day grows where crystals begin to need them.
    s.FirstDaySeconds = (s.Stage >= 21 ? 25.0f : 0.0f) + (120.0f - 40.0f * h) + (s.Stage >= 41 ? 25.0f : 0.0f);
    s.DaySeconds = 90.0f - 30.0f * h;
    s.NightSeconds = 100.0f + 60.0f * h + 20.0f * g;
}

// The isles replace the usual count by one that grows every 8 stages: 3 from stage 76, 4 from 84,
// 5 from 92. Shards and WarpedWood add one more.
int WatchersOf(const StageSpec& s)
{
    int watchers = s.Stage < StageSpec::WatchersFrom ? 0 : s.Stage < StageSpec::TwoWatchersFrom ? 1 : 2;
    if (s.Realm == Realm::FarIsles)
        watchers = s.Kind == StageKind::Finale ? 2 : (s.Stage - StageSpec::IslesFrom) / 8 + 3;
    const bool theirs = s.Biome == Biome::Shards || s.Biome == Biome::WarpedWood;
    return theirs && watchers > 0 ? watchers + 1 : watchers;
}

void SetCreatures(StageSpec& s, float h, float g)
{
    const bool overworld = s.Realm == Realm::Overworld, ember = s.Realm == Realm::EmberDeep, isles = s.Realm == Realm::FarIsles;
    const bool finale = s.Kind == StageKind::Finale;

    s.ZombieSpeed = 2.3f + 0.9f * h + 0.3f * g;
    s.ZombieDamage = 10.0f + 6.0f * h + 3.0f * g;
    s.ZombieHealth = 100.0f + 60.0f * h + 30.0f * g;
    s.ArcherShare = s.Stage >= StageSpec::ArchersFrom ? 0.2f : 0.0f;
    s.HisserShare = s.Stage < StageSpec::HissersFrom || ember ? 0.0f : isles ? 0.15f : 0.2f;
    s.WeaverShare = s.Stage >= StageSpec::WeaversFrom && overworld ? 0.15f : 0.0f;
    s.BlackBoneShare = ember ? 0.15f : 0.0f;
    s.WailersPerNight = !ember ? 0 : s.Stage < 61 ? 1 : 2;
    s.WatchersPerNight = WatchersOf(s);
    s.DayWatchers = !isles || finale ? 0 : s.Stage < 88 ? 1 : 2;
    // Flyers need a stage of three nights, so Nights must be set by now.
    s.FlyersLastNight = s.Stage < StageSpec::FlyersFrom || ember || s.Nights != 3 ? 0
                        : finale                                                  ? 3
                                                                                  : std::min(5, s.Stage / 30 + 2);
}

void SetSilent(StageSpec& s, float h, float g)
{
    const bool silent = s.Kind == StageKind::Silent;
    // Sets bits on a mask that starts at 0. Stage 4 has two nights and gets mask 2, its last night
    // only; stage 20 gets 7, all three. The finale skips the loop and keeps 0.
    for (int night = 1; night <= s.Nights && s.Kind != StageKind::Finale; ++night)
        if (silent || s.Stage >= 15 || (night == s.Nights && s.Stage >= 2) || (night >= 2 && s.Stage >= 8))
            s.SilentNights |= 1 << (night - 1);
    s.SilentStepSeconds = (5.5f - 2.5f * h - 0.5f * g) * (silent ? 0.75f : 1.0f);
    s.SilentStepMeters = 5.0f + 4.0f * h;
    s.SilentCreepsWatched = s.Stage >= 30;
    s.SilentSnuffsTorches = s.Stage >= 20;
    s.LastNightTorchScale = 1.0f - 0.25f * h - 0.1f * g;
}

void SetNights(StageSpec& s, int a, float h)
{
    for (int i = 0; i < s.Nights; ++i)
    {
        // A horde is one and a half times the usual number, rounded down, before the cap of 14:
        // stage 10 gets 6 and 9 instead of 4 and 6.
        const int zombies = s.Kind == StageKind::Horde ? (3 * (a / 4) + 6 + 6 * i) / 2 : a / 4 + 2 + 2 * i;
        s.ZombiesPerNight[i] = std::min(14, zombies);
        // Each night adds 0.12 up to the cap: a fog stage of three nights has 0.65, 0.77 and 0.85.
        s.FogPerNight[i] = std::min(0.85f, (s.Kind == StageKind::Fog ? 0.65f : 0.1f + 0.2f * h) + 0.12f * static_cast<float>(i));
    }
    if (s.Kind == StageKind::Finale)
        s.ZombiesPerNight = {9, 11, 13};
}

}

StageSpec StageSpec::For(int stage)
{
    StageSpec s;
    s.Stage = Clamped(stage);
    s.Kind = KindOf(s.Stage);
    s.Realm = RealmOf(s.Stage);
    s.Seed = Platform::Logic::SimRandom::SeedFrom(MapIdFor(s.Stage));
    s.Biome = Biomes::For(s.Stage);
    s.BiomeVisit = Biomes::VisitOf(s.Stage);

    // The values a and h stop growing at stage 50, where g starts to rise from 0.
    const int a = std::min(s.Stage, 50);
    const float h = FirstHalf(s.Stage), g = SecondHalf(s.Stage);
    SetLand(s, a, h);
    SetTime(s, h, g);
    SetCreatures(s, h, g);
    SetSilent(s, h, g);
    SetNights(s, a, h);
    return s;
}

std::string StageSpec::MapIdFor(int stage)
{
    return Platform::Logic::MapIds::Stage(Platform::Logic::GameIds::Gloamforge, Clamped(stage));
}

int StageSpec::StageOfMap(std::string_view mapId)
{
    return Platform::Logic::MapIds::StageOf(Platform::Logic::GameIds::Gloamforge, mapId, MaxStage);
}

// The first match wins, so the order sets the priority: 20 fits both Horde and Fog and is a Horde.
// DeepDark must come before Deep, because a number with remainder 7 by 8 also has remainder 3 by
// 4.
StageKind StageSpec::BaseKind(int stage)
{
    if (stage % 10 == 0)
        return StageKind::Horde;
    if (stage % 5 == 0)
        return StageKind::Silent;
    if (stage >= 6 && stage % 7 == 6)
        return StageKind::Fog;
    if (stage >= DeepDarkFrom && stage % 8 == 7)
        return StageKind::DeepDark;
    return stage >= 12 && stage % 4 == 3 ? StageKind::Deep : StageKind::Normal;
}

// Fits the base kind to the realm: 63 is DeepDark by number but Deep in the ember realm, and 79
// becomes Normal in the isles.
StageKind StageSpec::KindOf(int stage)
{
    if (stage == FinaleStage)
        return StageKind::Finale;
    const StageKind base = BaseKind(stage);
    const bool deep = base == StageKind::Deep || base == StageKind::DeepDark;
    switch (RealmOf(stage))
    {
    // Inside StageSpec the plain name Realm means the field, so the enum needs its namespace.
    case Logic::Realm::FarIsles: return deep ? StageKind::Normal : base;
    case Logic::Realm::EmberDeep: return deep ? StageKind::Deep : base;
    case Logic::Realm::Overworld: break;
    }
    return base;
}

// Asks BaseKind, not KindOf, which calls this function and would recurse without end. Silent
// stages leave their realm's range for the overworld, as 55 does.
Realm StageSpec::RealmOf(int stage)
{
    if (stage == FinaleStage)
        return Logic::Realm::FarIsles;
    if (BaseKind(stage) == StageKind::Silent)
        return Logic::Realm::Overworld;
    if (stage >= EmberFrom && stage <= EmberTo)
        return Logic::Realm::EmberDeep;
    return stage >= IslesFrom && stage <= IslesTo ? Logic::Realm::FarIsles : Logic::Realm::Overworld;
}

ToolTier StageSpec::CrystalTierOf(int stage)
{
    return stage <= 20 ? ToolTier::Wood : stage <= 40 ? ToolTier::Stone : ToolTier::Iron;
}

int StageSpec::DungeonsOf(int stage)
{
    // One step per 25 stages, 75 dungeons each: 75 at stage 3, 150 at 25, and from 75 on the cap
    // of 300.
    return stage < DungeonsFrom ? 0 : std::min(MaxDungeons, CraftScale::ByArea(stage / 25 + 1));
}

int StageSpec::FirstSize(int stage)
{
    // Truncating before doubling keeps the size even, from 40 at stage 1 to 64 from stage 50.
    return 2 * static_cast<int>(12.0f * FirstHalf(stage)) + 40;
}

int StageSpec::SizeOf(int stage)
{
    // Scales half the size and doubles it again, so the result stays even.
    return Platform::Logic::MapScale::Cells(FirstSize(stage) / 2) * 2 * CraftScale::WidthOf(stage);
}

float StageSpec::FirstHalf(int stage)
{
    // 49 steps lie between stages 1 and 50, so these give exactly 0 and 1.
    return std::min(1.0f, static_cast<float>(std::max(1, stage) - 1) / 49.0f);
}

float StageSpec::SecondHalf(int stage)
{
    return static_cast<float>(std::max(0, std::min(MaxStage, stage) - 50)) / 50.0f;
}

int StageSpec::NeededFor(int players) const
{
    // Each player after the first adds one crystal, up to three; 0 players count as one.
    return CrystalsNeeded + std::clamp(players - 1, 0, 3);
}

bool StageSpec::SilentOn(int night) const
{
    // The limit of 31 keeps the shift within the bits of an int.
    return night >= 1 && night <= 31 && (SilentNights >> (night - 1) & 1) != 0;
}

int StageSpec::ZombiesOn(int night) const
{
    return night >= 1 && night <= MostNights ? ZombiesPerNight[night - 1] : 0;
}

float StageSpec::FogOn(int night) const
{
    return night >= 1 && night <= MostNights ? FogPerNight[night - 1] : 0.0f;
}

int StageSpec::FlyersOn(int night) const
{
    return night == Nights ? FlyersLastNight : 0;
}

float StageSpec::TorchScaleOn(int night) const
{
    // With a single night the division below would be by zero.
    if (Nights < 2)
        return 1.0f;
    // Falls in equal steps to the last night's scale: 1, 0.875 and 0.75 at stage 50.
    return 1.0f - (1.0f - LastNightTorchScale) * static_cast<float>(std::max(1, night) - 1) / static_cast<float>(Nights - 1);
}

float StageSpec::TotalSeconds() const
{
    // The first day replaces one ordinary day, and dawns count only between nights, not after the
    // last. Stage 1 lasts 120 + 12 + 100 = 232 s.
    return FirstDaySeconds + (DaySeconds + DawnSeconds) * static_cast<float>(Nights - 1) +
           (DuskSeconds + NightSeconds) * static_cast<float>(Nights);
}

}
