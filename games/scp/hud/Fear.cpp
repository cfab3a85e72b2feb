#include "games/scp/hud/Fear.h"

#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/site/looks/ZoneLook.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

/// 1 up to `full` metres away, 0 from `none` on.
float Closeness(float away, float full, float none) { return Clamp01(1 - (away - full) / (none - full)); }

bool IsScary(const AnomalyNet& a)
{
    switch (a.Kind)
    {
    case AnomalyKind::Ai:
    case AnomalyKind::Mask:
    case AnomalyKind::Egg:
    case AnomalyKind::Vase:
    case AnomalyKind::Malo:
    case AnomalyKind::Bee:
    case AnomalyKind::Startler:
    case AnomalyKind::Volga:
    case AnomalyKind::Jar: return false;
    case AnomalyKind::Staff: return a.State == StaffTraits::Hunting || a.State == StaffTraits::Searching;
    case AnomalyKind::Mannequin: return a.State == MannequinTraits::Possessed;
    case AnomalyKind::Yarn: return a.State == YarnTraits::Asking || a.State == YarnTraits::Playing || a.State == YarnTraits::Hostile;
    case AnomalyKind::Skeleton: return a.State != SkeletonTraits::Dormant;
    case AnomalyKind::Reflection: return a.State != ReflectionTraits::Dark;
    default: return true;
    }
}

float VolgaFear(const ScpMoment& m)
{
    float fear = static_cast<float>(m.Body.UrgeLevel()) / 100;
    for (const AnomalyNet& car : m.Session.Anomalies)
    {
        if (car.Kind != AnomalyKind::Volga || !m.Memory.IsCarsPrey)
            continue;
        const float away = m.DistanceTo(car.Position());
        if (car.State == VolgaTraits::Charging)
            fear = std::max(fear, Closeness(away, 4, 34));
        else if (car.State == VolgaTraits::Following && !m.VolgaSilent())
            fear = std::max(fear, away < 6 ? 0.75f : 0.35f + 0.4f * Closeness(away, 6, 20));
    }
    return fear;
}

float VaseFear(const ScpMoment& m)
{
    const float pot = m.Map.HasPot ? m.VaseStir() * Closeness(m.GroundTo(m.Map.Pot), 3, 15) : 0;
    return std::max(0.5f * static_cast<float>(m.Body.Clung), pot);
}

/// What a game frightens with besides being near.
float OfGame(const ScpMoment& m)
{
    const auto share = [](int percent) { return static_cast<float>(percent) / 100; };
    switch (m.Kind)
    {
    case AnomalyKind::Ai: return m.WatchedByCamera() ? 0.45f : 0;
    case AnomalyKind::Mask: return share(m.Body.UrgeLevel());
    case AnomalyKind::Woods: return static_cast<float>(m.Body.Stalk) / static_cast<float>(WoodsTraits::StepsToTake(m.Spec));
    case AnomalyKind::Malo: return share(m.Body.Exposure - 35) / 0.65f;
    case AnomalyKind::Startler: return share(m.Body.Nerve);
    case AnomalyKind::Volga: return VolgaFear(m);
    case AnomalyKind::Jar: return 0.7f * share(m.Body.Cold);
    case AnomalyKind::Reflection: return std::max(share(m.Body.Glance), 0.8f * share(m.Body.Dots));
    case AnomalyKind::Vase: return VaseFear(m);
    default: return 0;
    }
}

/// A place's own tune in each stage.
std::string SongOf(const SiteSpec& spec)
{
    int seed = 0;
    for (const char digit : spec.Game->Number)
        seed = seed * 10 + (digit - '0');
    return "song." + SiteLooks::For(spec.Zone).Music + "." + std::to_string(seed * 100 + spec.Stage);
}

}

float Fear::Danger(const ScpMoment& m)
{
    if (!m.Me)
        return 0;
    float danger = m.Kind == AnomalyKind::SleepKiller ? 1 - static_cast<float>(m.Body.Rest) / 100 : 0;
    if (!m.IsRunning())
        return danger;
    for (const AnomalyNet& anomaly : m.Session.Anomalies)
        if (IsScary(anomaly))
            danger = std::max(danger, Closeness(m.DistanceTo(anomaly.Position()), 3, 17));
    return Clamp01(std::max(danger, OfGame(m)));
}

void Fear::Play(const ScpMoment& m, float danger)
{
    AudioDirector* const audio = AudioDirector::Instance();
    if (!audio)
        return;
    audio->SetPlace(SongOf(m.Spec), SiteLooks::For(m.Spec.Zone).Ambience);
    audio->SetHush(Clamp01(static_cast<float>(m.Memory.EarsRingUntil - m.Now) / 3));
    const bool isLive = m.IsRunning() && m.Me;
    const float calm = (m.Lights.Blackout ? 0.45f : 0.1f) + std::min(0.06f * static_cast<float>(m.Lights.Phase), 0.3f);
    audio->SetTension(isLive ? Clamp01(0.25f * danger + calm) : 0);
    audio->SetDanger(isLive ? danger : 0);
}

void Fear::FallSilent()
{
    if (AudioDirector* audio = AudioDirector::Instance())
    {
        audio->SetTension(0);
        audio->SetHush(0);
    }
}

}
