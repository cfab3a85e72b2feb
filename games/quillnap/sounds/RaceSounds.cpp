/*
 * Plays the steps of mounts and the race's countdown, rings and finish. Listen derives the
 * countdown from the race's start time and stores the clock that Step uses, since steps arrive as
 * signals from MountRig outside Listen. Rings and finishes come as events, louder for the racer
 * than for those around. While the object lives it also answers the director's question about the
 * ground under a step, so that riders' own feet can be told from walkers'.
 */
#include "games/quillnap/creatures/MountRig.h"
#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/sounds/EggSounds.h"
#include "platform/audio/AudioDirector.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

constexpr double CountLate = 0.4;                               // seconds: a beep that comes later confuses
constexpr float RingStep = 0.055f;                              // each ring sounds higher
constexpr float OwnPause = 0.085f, OthersPause = 0.05f;         // seconds between steps
constexpr float OthersCarry = 30;                               // metres
constexpr float RiderWithin = 1.5f, OwnFeetWithin = 0.8f;       // metres from a mount's step, and from a rider's own

struct Hoof
{
    std::string_view Id;
    float Volume;
};

constexpr Hoof HoofOf(Family family)
{
    switch (family)
    {
    case Family::Big: case Family::Reptile: return {"mount.step.heavy", 0.5f};
    case Family::Hoofed: return {"mount.step.hoof", 0.42f};
    // No name means no step at all; Step returns on it.
    case Family::Spirit: case Family::Fish: return {};
    default: return {"mount.step.light", 0.34f};
    }
}

/// Mounts' steps, and the race that they run.
class RaceSounds final : public EggSound
{
public:
    explicit RaceSounds(const Means& means) : EggSound(means)
    {
        _steps = MountRig::Stepped().Subscribe([this](const Vec3& at, int species) { Step(at, species); });
        AudioDirector::StepSurface = [](const Vec3& at) { return SurfaceUnder(at); };
    }
    // The hook is static and would otherwise stay set after this object is gone.
    ~RaceSounds() override { AudioDirector::StepSurface = nullptr; }

    void Listen(const Hearing& now) override
    {
        _time = now.Time;
        const RaceNet& race = Room.Race;
        if (!race.Joining() && !race.Running())
            return;
        // A new race number starts the countdown afresh; without it the last race's 4 would keep
        // every beep silent.
        if (std::exchange(_race, race.Number) != race.Number)
            _count = 0;
        // 1 to 3 are the beeps, one a second; 4 is the start
        const double left = race.StartsAt - now.Now;
        // 2.5 seconds left give 1, 1.5 give 2, 0.5 gives 3. Once the race no longer takes riders
        // it is 4, even if a little time seems left.
        const int count = left > 3 ? 0 : left > 2 ? 1 : left > 1 ? 2 : left > 0 && race.Joining() ? 3 : 4;
        if (count <= _count)
            return;
        _count = count;
        // How late the beep is: the first is due with 3 seconds left, so at 2.9 it is 0.1 late and
        // sounds, at 2.5 it is 0.5 late and is dropped. _count is already set, so it isn't tried
        // again.
        if (4 - count - left > CountLate)
            return;
        const bool racing = race.InIt(now.MyId());
        const Vec3 gate = RaceRules::Gate() + Up * 3.0f;
        const bool start = count == 4;
        if (racing)
            Out.Play({start ? "race.go" : "race.beep", start ? 0.9f : 0.75f, 1, 0, start});
        else if (Out.Distance(gate) <= Speaker::Carries)
            Out.At(gate, {start ? "race.go" : "race.beep", start ? 0.75f : 0.7f});
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        const bool mine = now.IsMe(e.Who());
        if (e.Kind == EggEventKind::RaceRing && e.Which() >= 0 && e.Which() < RaceRules::RingCount - 1)    // the last one is the finish
        {
            // Ring 0 has tone 1, ring 4 has 1.22.
            const float tone = 1 + RingStep * e.Which();
            mine ? Out.Play({"race.ring", 0.8f, tone}) : Out.Here(e.Point() + Up * 2.5f, {"race.ring", 0.45f, tone});
        }
        if (e.Kind != EggEventKind::RaceFinished)
            return;
        // Others hear a ring cue instead, one step above the last ring before the finish, and
        // nothing if the racer can't be found.
        if (mine)
        {
            Out.Play({"race.finish", 1, 1, 0, true});
            if (e.Earned() > 0)
                Out.Play({"samples", 0.8f, 1, 2.4f});
            if (e.Tokens() >= 1)
                Out.Play({"coin", 0.75f, 1, 3});
        }
        else if (const EggAgent* racer = EggAgent::ById(e.Who()))
            Out.Here(racer->Feet() + Up * 1.0f, {"race.ring", 0.5f, 1 + RingStep * (RaceRules::RingCount - 1)});
    }

private:
    static const EggAgent* RiderAt(const Vec3& at, float metres)
    {
        const EggAgent* rider = nullptr;
        // The limit shrinks to each closer rider, so the nearest one within it is left, or null.
        // Height is ignored.
        for (const EggAgent* a : EggAgent::All())
            if (const float away = DistanceXZ(a->Feet(), at); a->Riding() && away < metres)
            {
                metres = away;
                rider = a;
            }
        return rider;
    }

    /// Riders' own feet are off the ground.
    static std::optional<std::string> SurfaceUnder(const Vec3& at)
    {
        const EggAgent* rider = RiderAt(at, OwnFeetWithin);
        // Distance was measured only across the ground, so height is compared here: a walker on a
        // bridge above or below a rider keeps the usual step.
        return rider && std::abs(rider->Feet().y - at.y) < 2 ? std::optional<std::string>("") : std::nullopt;
    }

    /// Larger mounts sound deeper.
    void Step(const Vec3& at, int species)
    {
        const Species* known = SpeciesCatalog::At(species);
        // An unknown species walks like a small one.
        const Hoof hoof = HoofOf(known ? known->Family : Family::Small);
        const EggAgent* rider = RiderAt(at, RiderWithin);
        // Size 1 gives 1.15 and size 2 gives 0.85, where it stops; small mounts stop at 1.2.
        // Without a rider, or with no size set, the factor is 1.
        const float size = rider && rider->Mount->Size ? rider->Mount->SizeFactor() : 1, tone = std::clamp(1.15f - 0.3f * (size - 1), 0.85f, 1.2f);
        const bool mine = rider && rider == EggAgent::Local();
        // Own steps and those of others have separate timers, so a crowd can't swallow the
        // player's own. The reference lets the chosen one be renewed below, and only by a step
        // that really sounds.
        float& last = mine ? _ownAt : _othersAt;
        if (hoof.Id.empty() || _time - last < (mine ? OwnPause : OthersPause) || (!mine && Out.Distance(at) > OthersCarry))
            return;
        last = _time;
        const Cue step{hoof.Id, hoof.Volume, {0.95f * tone, 1.05f * tone}};
        mine ? Out.Play(step) : Out.At(at + Up * 0.1f, step);
    }

    Subscription _steps;
    float _time = 0, _ownAt = -100, _othersAt = -100;
    int _race = -1, _count = 0;
};

const bool Joined = EggSounds::Join<RaceSounds>();

}

}
