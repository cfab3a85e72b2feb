#include "games/gloamforge/hud/effects/NightMood.h"

#include "games/gloamforge/mobs/CraftMobViews.h"
#include "platform/audio/AudioDirector.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Games::Gloamforge::NightMood
{

using namespace Logic;
using namespace Platform;

namespace
{

struct Land
{
    const char *Song, *Ambience;
};

/// By `Biome`.
constexpr Land Lands[] = {
    {"craft", "amb.cavern"}, {"gallery", "amb.forest"}, {"home", "amb.mist"},   {"frost", "amb.frost"}, {"tomb", "amb.desert"},
    {"sewers", "amb.swamp"}, {"museum", "amb.desert"},  {"attic", "amb.mist"},  {"decay", "amb.boiler"}, {"chapel", "amb.mist"},
    {"ember", "amb.ember"},  {"crimson", "amb.woods"},  {"warped", "amb.woods"}, {"soul", "amb.soul"},   {"deltas", "amb.deltas"},
    {"isles", "amb.isles"},  {"echo", "amb.echo"},      {"spires", "amb.spires"}, {"shards", "amb.void"}, {"hollows", "amb.void"},
    {"last", "amb.last"},
};
static_assert(std::size(Lands) == static_cast<size_t>(Biome::LastIsle) + 1);

/// 1 up to `full` metres, and less and less over the next `over`.
float Closeness(float distance, float full, float over) { return 1.0f - Clamp01((distance - full) / over); }

float FearOfElder(const CreatureWatch& creatures)
{
    const auto& elder = creatures.TheElder;
    return elder ? Closeness(elder->Distance, 6, 20) * (elder->IsLoose() ? 1.0f : 0.5f) : 0.0f;
}

struct Hunters
{
    float Weight = 0.0f;    ///< A hisser that doesn't fuse is half a hunter.
    int Near = 0;
    float Nearest = std::numeric_limits<float>::max();
};

bool Hunts(const MobNet& mob)
{
    if (mob.State == MobState::Crumble || mob.State == MobState::Burn || mob.State == MobState::Sink || mob.State == MobState::Rise)
        return false;
    return mob.Kind == MobKind::EmberBoar ? mob.State == MobState::Rush
           : mob.Kind == MobKind::Watcher ? mob.State == MobState::Angry
                                          : MobKinds::IsHostile(mob.Kind);
}

Hunters Count(const CraftMoment& m)
{
    constexpr float Reach = 12.0f;
    Hunters hunters;
    for (const MobNet& mob : m.Session.Mobs)
    {
        if (!m.Me || !Hunts(mob))
            continue;
        const float distance = m.DistanceTo(mob.Position());
        const bool isHalf = mob.Kind == MobKind::Hisser && mob.State != MobState::Fuse;
        hunters.Weight += distance < Reach ? (isHalf ? 0.5f : 1.0f) : 0.0f;
        if (isHalf)
            continue;
        hunters.Near += distance < Reach;
        hunters.Nearest = std::min(hunters.Nearest, distance);
    }
    return hunters;
}

float Tension(const CraftMoment& m, const Hunters& hunters, bool quietHere)
{
    const bool isDark = m.Clock.IsDark(), isDay = m.Clock.Part == DayPart::Day;
    float tension = 0.35f * m.Clock.Darkness + (isDark ? 0.25f * CraftWeather::FogOn(m.Spec, m.Clock.Night) : 0.0f);
    if (m.Is(Realm::EmberDeep) && isDay && m.Clock.Night > 1)
        tension += 0.12f;
    if (m.IsFinale())
        tension += isDark ? 0.12f * static_cast<float>(m.Clock.Night) : 0.0f;
    else if (m.Is(Realm::FarIsles) && isDay)
        tension += 0.05f;
    return tension + (quietHere ? 0.15f : 0.0f) + 0.3f * std::min(1.0f, 0.5f * hunters.Weight);
}

/// Each stage has its own song, and each night of the finale another.
std::string SongOf(const CraftMoment& m, const Land& land)
{
    constexpr int Seeds = 500000, ByNight = 1000;
    const int night = m.IsFinale() && m.IsPlaying() && m.Clock.IsDark() ? m.Clock.Night : 0;
    return std::string("song.") + land.Song + "." + std::to_string(m.Spec.Stage + ByNight * night + Seeds);
}

/// The first sound of a fall or a gate must not wait until it is made. One after the other, so that nothing stutters.
void Prepare(const CraftMoment& m)
{
    for (const char* sound : {"void.fall", "gate.through", m.IsFinale() ? "beacon.chime" : "echo.blink"})
        if (!SoundBank::Clip(sound))
            return;
}

}

float Fear(const CraftMoment& m, const CreatureWatch& creatures)
{
    if (!m.IsPlaying() || !m.Me)
        return 0.0f;
    const float silent = CraftMobViews::SilentAt ? Closeness(m.DistanceTo(*CraftMobViews::SilentAt), 5, 22) : 0.0f;
    return std::max(silent, 0.8f * FearOfElder(creatures));
}

void Play(const CraftMoment& m, const CreatureWatch& creatures, bool quietHere, float hush)
{
    AudioDirector* const audio = AudioDirector::Instance();
    if (!audio)
        return;
    if (m.Is(Realm::FarIsles))
        Prepare(m);
    const Land& land = Lands[static_cast<size_t>(m.Spec.Biome)];
    audio->SetPlace(SongOf(m, land), land.Ambience);
    const Hunters hunters = m.IsPlaying() ? Count(m) : Hunters();
    const float danger = Closeness(hunters.Nearest, 3, 12) * (0.75f + 0.25f * std::min(1.0f, static_cast<float>(hunters.Near) / 3.0f));
    audio->SetTension(m.IsPlaying() ? Tension(m, hunters, quietHere) : 0.0f);
    audio->SetDanger(m.IsPlaying() ? std::max(danger, FearOfElder(creatures)) : 0.0f);
    audio->SetHush(hush);
}

void FallSilent()
{
    if (AudioDirector* audio = AudioDirector::Instance())
    {
        audio->SetTension(0.0f);
        audio->SetHush(0.0f);
    }
}

}
