#include "games/scp/views/anomalies/AnomalyReactions.h"

#include <algorithm>

#include "engine/world/Object.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/views/anomalies/AnomalyEffects.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Scp::AnomalyReactions
{

using namespace Platform;
using Kind = SiteEventKind;

namespace
{

/// A sound at an event, `Lift` metres above it.
struct Cue
{
    const char* Sound = nullptr;
    float Lift = 0.0f, Volume = 1.0f;
    float Low = 1.0f, High = 0.0f;    ///< Pitch; without a second one always the same.

    void PlayAt(const Vec3& at) const
    {
        if (Sound)
            AudioDirector::Hit(Sound, at + Up * Lift, Volume, High > 0.0f ? Random::Shared().Range(Low, High) : Low);
    }
};

/// Cues by what happened, by who did it, or by the event's value.
template <typename Key>
struct Cued
{
    Key When;
    Cue Then;
};

constexpr Cued<Kind> Events[] = {
    {Kind::DoorBroken, {"scp096.smash", 1, 1, 0.9f, 1.05f}},
    {Kind::Voice, {"scp939.voice", 1, 0.95f, 0.85f, 1.15f}},
    {Kind::Repelled, {"scp106.hiss", 1, 0.9f}},
    {Kind::Extinguished, {"scp106.hiss", 1, 1, 1.4f}},
    {Kind::Vanished, {"whisper", 1.6f, 0.6f, 1.3f}},
    {Kind::Rang, {"scp513.bell", 1.4f, 1, 0.97f, 1.03f}},
    {Kind::Transformed, {"scp2006.morph", 1, 0.9f, 0.95f, 1.05f}},
    {Kind::Startled, {"scp2006.boo", 1.5f, 1, 0.95f, 1.05f}},
    {Kind::Pleased, {"scp2006.giggle", 1.5f, 0.9f, 0.95f, 1.1f}},
    {Kind::Submerged, {"scp682.roar", 1, 1, 0.8f}},
    {Kind::Emerged, {"scp682.roar", 1}},
    {Kind::Angered, {"scp178.buzz", 1.8f, 1, 1.2f}},
    {Kind::Screamed, {"scp2006.scream", 1.6f, 0.9f, 0.9f, 1.15f}},
    {Kind::Glimpsed, {"scp372.flick", 0.6f, 0.9f, 0.9f, 1.15f}},
    {Kind::Wheezing, {"scp303.wheeze", 1.6f, 0.9f, 0.9f, 1.05f}},
    {Kind::Stolen, {"scp303.snatch", 1, 0.8f}},
    {Kind::Freed, {"whisper", 1.6f, 0.6f, 0.7f}},
    {Kind::CameraSmashed, {"scp079.smash", 3.05f, 1, 0.95f, 1.08f}},
    {Kind::DoorLocked, {"scp079.lock", 1.2f, 0.9f}},
    {Kind::DoorUnlocked, {"scp079.lock", 1.2f, 0.5f, 1.3f}},
    {Kind::Rebooted, {"scp079.boot", 1, 0.9f}},
    {Kind::CameraSpotted, {"scp079.beep", 3.05f, 0.7f}},
    {Kind::Hid, {"scp3008.wardrobe", 1, 0.6f, 0.95f}},
    {Kind::Unhid, {"scp3008.wardrobe", 1, 0.6f, 1.1f}},
    {Kind::StaffCall, {"scp3008.call", 0, 0.95f, 0.92f, 1.04f}},
    {Kind::Sealed, {"scp035.seal", 0.3f, 0.9f}},
    {Kind::Unsealed, {"scp035.crack", 0.3f}},
    {Kind::Possessed, {"scp035.rise", 1.6f, 1, 0.95f, 1.05f}},
    {Kind::Collapsed, {"scp035.fall", 0.5f, 1, 0.9f, 1.05f}},
    {Kind::EggLaid, {"scp3199.lay", 0.6f, 0.9f, 0.92f, 1.06f}},
    {Kind::EggFrozen, {"scp3199.freeze", 0.4f, 0.9f}},
    {Kind::EggCrushed, {"scp3199.crush", 0.3f, 1, 0.92f, 1.06f}},
    {Kind::Hatched, {"scp3199.hatch", 0.5f}},
    {Kind::Murmur, {"scp860.murmur", 1.5f, 0.85f, 0.9f, 1.1f}},
    {Kind::Roused, {"scp250.roar", 2, 1, 0.92f, 1.04f}},
    {Kind::Dormant, {"scp250.settle", 0.6f, 0.8f}},
    {Kind::Leap, {"scp017.leap", 0.5f, 1, 0.92f, 1.06f}},
    {Kind::Held, {"scp017.hiss", 0.5f, 0.9f, 1.15f}},
    {Kind::Loosed, {"scp017.hiss", 0.5f, 0.5f, 0.85f}},
    {Kind::FaceSeen, {"scp087.face", 0, 1, 0.95f, 1.05f}},
    {Kind::Lunge, {"scp087.lunge", 0, 1, 0.95f, 1.08f}},
    {Kind::Fell, {"scp087.fall", 1, 0.9f}},
    {Kind::LedPlaced, {"scp087.led", 1.8f, 0.6f}},
    {Kind::Flood, {"scp019.flood", 1.6f}},
    {Kind::Clung, {"scp019.bite", 1.2f, 0.9f, 0.92f, 1.1f}},
    {Kind::Swatted, {"scp019.crumble", 0.6f, 1, 0.95f, 1.1f}},
    {Kind::Crumbled, {"scp019.crumble", 0.3f, 0.55f, 0.8f}},
    {Kind::Asked, {"scp066.ask", 0.4f, 0.95f}},
    {Kind::Stung, {"scp066.sting", 1.2f, 0.9f, 0.95f, 1.08f}},
    {Kind::Blasted, {"scp066.blast", 0.4f}},
    {Kind::Roared, {"scp432.roar", 1.6f, 1, 0.94f, 1.04f}},
    {Kind::BulbsSmashed, {"scp432.smash", 2.2f, 1, 0.92f, 1.08f}},
    {Kind::EntranceShut, {"scp432.shut", 1.2f}},
    {Kind::EntranceMoved, {"scp432.open", 1.2f, 0.9f}},
    {Kind::ChalkDrawn, {"scp432.chalk", 0.2f, 0.5f, 0.95f, 1.1f}},
    {Kind::VolgaCharges, {"scp265.rev", 0.8f, 1, 0.95f, 1.05f}},
    {Kind::ChillFormed, {"scp244.form", 1, 0.8f}},
    {Kind::Dispersed, {"scp244.burst", 1}},
    {Kind::Froze, {"scp244.freeze", 1, 1, 0.92f, 1.04f}},
    {Kind::FlareLit, {"scp244.flare", 0.3f, 1, 0.95f, 1.05f}},
    {Kind::DotInEye, {"scp125.eye", 0, 0.9f}},
    {Kind::DotJumped, {"scp125.jump", 0, 0.7f, 0.95f, 1.1f}},
    {Kind::MirrorShattered, {"scp125.shatter", 0, 1, 0.95f, 1.05f}},
    {Kind::Spread, {"scp125.spread", 0, 0.6f}},
    {Kind::DotFled, {"scp125.flee", 0, 0.7f}},
};

/// `AnomalyMoved`: forcing a door, or coming closer unseen.
constexpr Cued<AnomalyKind> Moves[] = {
    {AnomalyKind::Sculpture, {"scp173.scrape", 0.3f, 0.9f, 0.85f, 1.1f}},
    {AnomalyKind::ShyGuy, {"scp096.scream", 2, 1, 0.95f, 1.05f}},
    {AnomalyKind::OldMan, {"scp106.laugh", 1, 0.9f}},
    {AnomalyKind::Burning, {"scp457.ignite", 1, 1, 0.7f}},
    {AnomalyKind::Reptile, {"scp682.bash", 1, 1, 0.9f, 1.05f}},
    {AnomalyKind::Breeder, {"scp682.bash", 1, 0.8f, 1.15f, 1.3f}},
    {AnomalyKind::Breeder, {"scp3199.screech", 2.4f, 0.8f, 0.95f, 1.1f}},
    {AnomalyKind::Skeleton, {"scp682.bash", 1, 1, 0.8f, 0.9f}},
    {AnomalyKind::Potling, {"scp019.scratch", 0.5f, 0.8f, 0.9f, 1.1f}},
};
constexpr Cued<AnomalyKind> Arrivals[] = {
    {AnomalyKind::Patient, {"zombie.groan", 1, 0.9f, 0.8f}},
    {AnomalyKind::Plague, {"zombie.groan", 1, 0.9f, 0.8f}},
    {AnomalyKind::Potling, {"scp019.climb", 2, 0.7f, 0.9f, 1.15f}},
};
constexpr Cued<int> YarnEffects[] = {
    {YarnTraits::SongEffect, {"scp066.song", 0.4f, 0.8f}},
    {YarnTraits::CupcakeEffect, {"chime", 0.4f, 0.7f, 1.2f}},
    {YarnTraits::BeeEffect, {"scp066.buzz", 0.8f, 0.9f, 0.9f}},
    {YarnTraits::DarkEffect, {"scp.flicker", 2.5f, 0.9f, 0.7f}},
};

template <typename Key, size_t Count>
void PlayAll(const Cued<Key> (&cues)[Count], Key key, const Vec3& at)
{
    for (const Cued<Key>& cue : cues)
        if (cue.When == key)
            cue.Then.PlayAt(at);
}

void PlayNote(int note, const Vec3& at)
{
    const Tone tone = ToneOf(note);
    AudioDirector::Hit(tone.Clash ? "scp066.clash" : "scp066.note", at + Up * 0.4f, tone.Clash ? 1.0f : 0.9f, tone.Pitch);
}

/// What depends on more than the kind of event.
void PlayFurther(const SiteEventNet& event, const AnomalyView* view)
{
    const Vec3& at = event.At;
    const auto cue = [&](const Cue& is) { is.PlayAt(at); };
    switch (event.Kind)
    {
    case Kind::PlayerTaken:
        if (view && view->Now.Kind == AnomalyKind::Volga)
            Cue{"scp265.slam", 1}.PlayAt(view->Root().Position());
        break;
    case Kind::AnomalyMoved:
        if (view)
            PlayAll(Moves, view->Now.Kind, at);
        break;
    case Kind::Spawned: return PlayAll(Arrivals, event.Value.Shape(), at);
    case Kind::Effect: return PlayAll(YarnEffects, event.Value.Effect(), at);
    case Kind::Note: return PlayNote(event.Value.Note(), at);
    case Kind::Footstep: return cue({"scp860.step", 0.3f, Clamp01(0.35f + 0.13f * static_cast<float>(event.Value.Steps())), 0.85f, 1});
    case Kind::Answered: return cue(event.Value.First() ? Cue{"chime", 0.4f, 0.5f, 1.5f} : Cue{"scp066.clash", 0.4f, 1, 0.75f});
    case Kind::VolgaGone: return event.Value.IntoLake() ? cue({"scp265.splash"}) : void();
    case Kind::VolgaDoor: return cue(event.Value.Opens() ? Cue{"scp265.door", 1, 0.8f} : Cue{"scp265.slam", 1, 0.9f});
    case Kind::AiSpoke: return AudioDirector::Play("scp079.voice", 0.55f, Random::Shared().Range(0.92f, 1.06f));
    default: break;
    }
}

float JawAfter(const SiteEventNet& event, AnomalyKind kind)
{
    switch (event.Kind)
    {
    case Kind::Voice:
    case Kind::Roused:
    case Kind::Roared: return 1.0f;
    case Kind::AnomalyMoved: return kind == AnomalyKind::Reptile ? 1.0f : kind == AnomalyKind::Skeleton ? 0.6f : 0.0f;
    default: return 0.0f;
    }
}

}

Tone ToneOf(int note)
{
    constexpr int Scale[] = {0, 2, 4, 5, 7, 9, 11}, Birthday[] = {-5, -5, -3, -5, 0, -1};
    const auto pitch = [](int semitones) { return std::pow(2.0f, static_cast<float>(semitones) / 12.0f); };
    if (note >= YarnTraits::DissonantNote)
        return {true, 0.85f + 0.08f * static_cast<float>(note - YarnTraits::DissonantNote)};
    if (note >= YarnTraits::BirthdayNote)
        return {false, pitch(Birthday[std::min(note - YarnTraits::BirthdayNote, 5)])};
    return {false, pitch(Scale[std::clamp(note, 0, 6)])};
}

void Play(const SiteEventNet& event, AnomalyView* view, AnomalyEffects& effects, const Vec3& eye)
{
    PlayAll(Events, event.Kind, event.At);
    PlayFurther(event, view);
    if (const float jaw = view ? JawAfter(event, view->Now.Kind) : 0.0f; jaw > 0.0f)
        view->OpenJaw(jaw);
    if (event.Kind == Kind::Murmur)
        effects.Glimpse(event.At, eye);
    else if (event.Kind == Kind::Swatted || event.Kind == Kind::Crumbled)
        effects.Dust(event.At + Up * (event.Kind == Kind::Swatted && event.Value.Clinging() ? 1.0f : 0.3f));
    else if (event.Kind == Kind::DotJumped && view && view->Now.State != ReflectionTraits::Dark)
        effects.Streak(view->Root().Position(), event.At);
}

}
