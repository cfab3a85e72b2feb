/*
 * Gives the guardians their voices: calls on patrol and in a chase, a cry when alerted, snores and
 * footsteps, and lets the frog croak and burp. Listen sends each guardian to Snore or Call,
 * depending on whether it sleeps, and an alert puts off that guardian's next call. Footsteps and
 * the frog arrive as signals from the rigs, outside Listen, so Listen stores the time that Stomp
 * compares with. A guardian's index is its biome's number throughout.
 */
#include "base/Random.h"
#include "engine/world/World.h"
#include "games/quillnap/creatures/FrogRig.h"
#include "games/quillnap/creatures/GuardianRig.h"
#include "games/quillnap/sounds/EggSounds.h"
#include "games/quillnap/sounds/Voices.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Guardians = DimensionLayout::LastBiome + 1;
constexpr float PatrolRange = 34, ChaseRange = 40, SnoreRange = 32, CroakRange = 30;    // metres
constexpr float StompPause = 0.12f, FirstSnore = 1.1f;                                  // seconds
// One tone for each biome. A new biome without an entry would get 0, and so a snore with a pitch
// of 0.
constexpr float SnoreTones[Guardians] = {1.3f, 0.92f, 1.15f, 1.1f, 0.78f, 1, 1.18f, 0.72f, 1, 0.8f, 1.05f, 0.76f, 0.96f};

float Between(float low, float high) { return Random::Shared().Range(low, high); }

/// Stone and wood thunder; ghosts and bones don't.
constexpr std::string_view StompOf(int biome)
{
    return biome == ValleyLayout::ForestBiome ? "treant.step" : biome >= DimensionLayout::FirstBiome ? "" : "golem.stomp";
}

/// Guardians: what they call on their rounds, when they wake, when they hunt and while they sleep. And the frog.
class GuardianSounds final : public EggSound
{
public:
    explicit GuardianSounds(const Means& means) : EggSound(means)
    {
        // Different first calls, or all guardians would speak up together.
        for (float& call : _callAt)
            call = Between(2, 8);
        // The handlers use `this`, so their subscriptions are members and end with the object.
        _heard[0] = GuardianRig::Stomped().Subscribe([this](int biome, const Vec3& at) { Stomp(biome, at); });
        _heard[1] = FrogRig::Croaked().Subscribe([this](const Vec3& mouth)
        {
            if (Out.Distance(mouth) < CroakRange)
                Out.At(mouth, {"frog.croak", 0.55f, {0.94f, 1.04f}});
        });
        _heard[2] = FrogRig::Burped().Subscribe([this](const Vec3& mouth) { Out.Here(mouth, {"frog.burp", 0.9f}); });
    }

    void Listen(const Hearing& now) override
    {
        _time = now.Time;
        for (int i = 0; i < std::min(Room.Guardians.Count(), Guardians); ++i)
        {
            const GuardianNet& guardian = Room.Guardians[i];
            guardian.Asleep(now.Now) ? Snore(i) : Call(i, guardian);
        }
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        const std::optional<Vec3> mouth = e.Kind == EggEventKind::Alerted ? Voices::MouthOf(e.Biome(), Room) : std::nullopt;
        if (!mouth)
            return;
        now.IsMe(e.Who()) ? Out.Near(*mouth, {Voices::AlertOf(e.Biome(), Room), 1}) : Out.Here(*mouth, {Voices::AlertOf(e.Biome(), Room), 0.9f});
        // Keeps Call from talking over the cry for two seconds.
        _callAt[e.Biome()] = now.Time + 2;
    }

private:
    void Call(int i, const GuardianNet& guardian)
    {
        // Awake again: the next sleep starts with a fresh wait in Snore.
        _snoreAt[i] = 0;
        if (_time < _callAt[i])
            return;
        const Vec3 mouth = *Voices::MouthOf(i, Room);
        const float metres = Out.Distance(mouth);
        // A hunter that is stuck says nothing; like one out of range or in another phase it is
        // asked again after a second.
        if (guardian.Phase() == GuardianState::Chase && !guardian.Stuck && metres < ChaseRange)
        {
            Out.At(mouth, {Voices::IdleOf(i, Room), 0.7f, {1.06f, 1.16f}});
            _callAt[i] = _time + Between(2.2f, 3.4f);
        }
        else if (guardian.Phase() == GuardianState::Patrol && metres < PatrolRange)
        {
            Out.At(mouth, {Voices::IdleOf(i, Room), 0.55f, {0.94f, 1.04f}});
            _callAt[i] = _time + Between(6, 11);
        }
        else
            _callAt[i] = _time + 1;
    }

    void Snore(int i)
    {
        // The first pass after falling asleep only plans a snore, 1.1 seconds ahead.
        if (_snoreAt[i] <= 0)
            _snoreAt[i] = _time + FirstSnore;
        if (_time < _snoreAt[i])
            return;
        _snoreAt[i] = _time + Between(1.7f, 2.2f);
        const Vec3 mouth = *Voices::MouthOf(i, Room) - Up * 0.2f;
        // The guardian's own tone, varied by 3 percent: biome 0 snores between 1.261 and 1.339.
        if (Out.Distance(mouth) < SnoreRange)
            Out.At(mouth, {"guardian.snore", 0.65f, {0.97f * SnoreTones[i], 1.03f * SnoreTones[i]}});
    }

    void Stomp(int biome, const Vec3& at)
    {
        // All guardians share this pause, so several walking together give at most one stomp in
        // 0.12 seconds. Distance is tested before the pause is renewed; otherwise a far step would
        // swallow a near one.
        if (_time < _stompAt || StompOf(biome).empty() || Out.Distance(at) > Speaker::Carries)
            return;
        _stompAt = _time + StompPause;
        // The biome comes from the rig's signal and may have no guardian in the room's list; then
        // the step counts as a calm one.
        const bool hunts = biome < Room.Guardians.Count() && Room.Guardians[biome].Phase() == GuardianState::Chase;
        Out.At(at + Up * 0.2f, {StompOf(biome), hunts ? 0.8f : 0.6f, {0.92f, 1.04f}});
    }

    float _time = 0, _stompAt = 0;
    std::array<float, Guardians> _callAt{};
    std::array<float, Guardians> _snoreAt{};    // 0 while awake
    std::array<Subscription, 3> _heard;
};

const bool Joined = EggSounds::Join<GuardianSounds>();

}

}
