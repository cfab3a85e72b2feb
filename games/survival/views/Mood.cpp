#include "games/survival/views/Mood.h"

#include <fmt/format.h>

#include "base/Random.h"
#include "games/survival/session/ZombieAgent.h"
#include "games/survival/views/ForestLifeView.h"
#include "games/survival/views/SurvivalClient.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float ScanEvery = 0.5f, Near = 12;
constexpr int SongFrom = 2, SongBase = 700000;

struct FeedbackSound
{
    FeedbackKind Kind;
    const char* Id;
    float Volume;
    bool IsStinger = false;    ///< Music makes room for it.
    bool IsMine = false;       ///< Only the player it befalls hears it.
};
constexpr FeedbackSound Sounds[] = {
    {FeedbackKind::FireOut, "snuff", 1, true},
    {FeedbackKind::FireLit, "fire.feed", 0.9f},
    {FeedbackKind::BarricadeBroken, "break", 0.8f},
    {FeedbackKind::RadioPart, "pickup", 1},
    {FeedbackKind::SignalSent, "chime", 1, true},
    {FeedbackKind::Downed, "down", 1, true},
    {FeedbackKind::Revived, "revive", 1},
    {FeedbackKind::NightFalls, "gong", 0.7f, true},
    {FeedbackKind::Dawn, "ui.success", 0.6f},
    {FeedbackKind::FogRolling, "gust", 0.8f},
    {FeedbackKind::Victory, "win", 1, true},
    {FeedbackKind::ZombieGroan, "zombie.groan", 0.45f},
    {FeedbackKind::BloodMoon, "gong", 0.9f, true},
    {FeedbackKind::FireLevelUp, "fire.levelup", 0.9f, true},
    {FeedbackKind::CampSaved, "chime", 0.45f},
    {FeedbackKind::CampSaveFailed, "ui.error", 1},
    {FeedbackKind::FireLow, "fire.low", 0.8f},
    {FeedbackKind::Gust, "gust", 1, true},
    {FeedbackKind::ClueFound, "chime", 0.8f},
    {FeedbackKind::ScoutFollowing, "scout.call", 0.9f},
    {FeedbackKind::ScoutRescued, "fanfare", 0.8f, true},
    {FeedbackKind::BenchUpgraded, "powerup", 0.8f},
    {FeedbackKind::DenUnlocked, "door.unlock", 0.9f},
    {FeedbackKind::PeddlerArrived, "peddler.bell", 0.9f},
    {FeedbackKind::BedBuilt, "place", 0.9f},
    {FeedbackKind::WalkerHunts, "walker.hunt", 1, true, true},
    {FeedbackKind::WalkerTook, "down", 1, true, true},
    {FeedbackKind::RaidComing, "cult.chant", 1, true},
    {FeedbackKind::RaidRepelled, "ui.success", 0.8f, true},
};

void Sound(FeedbackKind kind, int number)
{
    const auto sound = std::ranges::find(Sounds, kind, &FeedbackSound::Kind);
    if (sound == std::end(Sounds) || (sound->IsMine && Feedback(kind, number).SurvivorId() != SurvivalClient::MySurvivorId()))
        return;
    const float pitch = kind == FeedbackKind::ZombieGroan ? Random::Shared().Range(0.85f, 1.05f) : 1.0f;
    sound->IsStinger ? AudioDirector::Stinger(sound->Id, sound->Volume) : AudioDirector::Play(sound->Id, sound->Volume, pitch);
}

}

Mood::Mood(SurvivalRunner& runner, const ForestLifeView& life)
    : _runner(runner), _life(life), _told(runner.FeedbackRpc.Heard.Subscribe(Sound))
{
}

void Mood::Show(const Moment& now)
{
    if (!AudioDirector::Instance())
        return;
    if (now.Time >= _nextScan)
    {
        _nextScan = now.Time + ScanEvery;
        _nearZombies = 0;
        _nearest = 1e9f;
        if (now.Me)
            ScanThreats(*now.Me);
    }
    UpdateTension(now);
}

void Mood::ScanThreats(const Vec3& me)
{
    for (const ZombieAgent* zombie : _runner.Zombies())
        if (zombie->State != ZombieState::Dead)
        {
            const float away = glm::distance(zombie->Place(), me);
            _nearest = std::min(_nearest, away);
            _nearZombies += away < Near;
        }
    if (const std::optional<Vec3> hunter = _life.NearestHunter(me))
        _nearest = std::min(_nearest, DistanceXZ(me, *hunter));
    const WalkerNetState& walker = _runner.Walker;
    const bool isAfterMe = walker.Quarry != 0 && walker.Quarry == SurvivalClient::MySurvivorId() &&
                           (walker.State == NightwalkerState::Hunting || walker.State == NightwalkerState::Frozen);
    if (isAfterMe)
        _nearest = std::min(_nearest, std::max(0.0f, DistanceXZ(me, {walker.X, 0, walker.Z}) - 6));
}

void Mood::UpdateTension(const Moment& now)
{
    AudioDirector& director = *AudioDirector::Instance();
    const WeatherKind weather = now.Mission->Weather;
    director.SetPlace(now.Clock.Cycle < SongFrom ? "" : fmt::format("song.forest.{}", now.Clock.Cycle + SongBase),
                      WeatherPlan::IsWet(weather) ? "amb.rain" : WeatherPlan::IsCold(weather) ? "amb.frost" : "");
    const auto zombies = static_cast<float>(_nearZombies);
    director.SetTension(0.45f * now.Darkness + 0.25f * Clamp01((now.Mission->FogDensity - 0.02f) / 0.06f) + 0.3f * std::min(0.5f * zombies, 1.0f));
    director.SetDanger((1 - Clamp01((_nearest - 3) / 12)) * (0.75f + 0.25f * std::min(zombies / 3, 1.0f)));
}

}
