/*
 * Plays the cues of the pumpkin heads, of the portals and dimension-wide events, and of the lost
 * dog with its memories. Each class joins EggSounds at start-up through the constant at the end,
 * and is then made once per room with the shared runner and speaker. Listen polls the room's state
 * and compares it with what was kept from earlier frames, so that a cue sounds on a change or when
 * a timer runs out; OnEvent answers single pieces of news. Both use device time for pauses, while
 * leaps are timed on the server's clock.
 */
#include "base/Random.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/sounds/EggSounds.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using Kind = EggEventKind;

constexpr float HeadCarries = 40, RiseCarries = 24, GiggleCarries = 22;      // metres
constexpr double CrouchLead = 0.25, LeapLate = 0.15;                         // seconds
constexpr float PortalCarries = 16, PortalFades = 6, PortalMiddle = 2.6f;    // metres
constexpr float EchoNear = 9, MemoryCarries = 18;
constexpr float TwinkleEvery = 2.2f;
constexpr float HowlAfterMemory = 1.6f, MemoryIsFresh = 4;

float Between(float low, float high) { return Random::Shared().Range(low, high); }

/// Pumpkin heads: they giggle, crouch and leap.
class HeadSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        const int count = std::min(Room.Monsters.Count(), HeadRules::Slots);
        // Starting at the limit makes the loop find only heads nearer than 22 m; if the value is
        // unchanged afterwards, nobody is there to giggle.
        float nearest = GiggleCarries;
        Vec3 giggler(0.0f);
        for (int i = 0; i < count; ++i)
        {
            const MonsterNet& head = Room.Monsters[i];
            const Vec3 at = head.PositionAt(now.Now) + Up * 1.1f;
            // Stored in each frame, heard or not. A head that rose far away therefore stays silent
            // when the player walks up to it later.
            const HeadState before = std::exchange(_seen[i].State, head.StateKind());
            if (_known && head.Alive() && (before == HeadState::Gone || before == HeadState::Down) && Out.Distance(at) < RiseCarries)
                Out.At(at, {"head.rise", 0.55f, {0.95f, 1.08f}});
            Attack(head, at, _seen[i], now);
            if (head.StateKind() == HeadState::Amble && Out.Distance(at) < nearest)
            {
                nearest = Out.Distance(at);
                giggler = at;
            }
        }
        // False until one frame with heads has gone by. That first frame only fills _seen; without
        // this, heads that had long been up would all seem to rise at once, as their slots start
        // out empty.
        _known = count > 0;
        // With nobody in range the timer is kept at least a second ahead, so a head never giggles
        // at the very moment the player comes near.
        if (nearest >= GiggleCarries)
            _giggleAt = std::max(_giggleAt, now.Time + 1);
        else if (now.Time >= _giggleAt)
        {
            _giggleAt = now.Time + Between(3.5f, 7);
            // Volume falls from 0.5 beside the head to 0.25 at the limit: at 11 m it is 0.5 * (1 -
            // 0.25) = 0.375.
            Out.At(giggler, {"head.giggle", 0.5f * (1 - 0.5f * nearest / GiggleCarries), {0.9f, 1.15f}});
        }
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        if (e.Kind != Kind::HeadDown)
            return;
        const Vec3 at = e.Point() + Up * 0.8f;
        if (!now.IsMe(e.Who()))
            return Out.Here(at, {"head.down", 0.7f});
        Out.Near(at, {"head.down", 0.9f});
        if (e.HeadCandy() >= 1)
            Out.Play({"candy.get", 0.75f, e.UnderBloodMoon() ? 1.12f : 1, 0.5f});
    }

private:
    struct Seen
    {
        HeadState State{};
        double Crouched = 0, Leapt = 0;    ///< The leap, on the server's clock, that was announced and heard last.
    };

    // Called for each head in each frame; the times in seen make every crouch and leap sound once
    // at most. Alive or not, a head that neither telegraphs nor lunges is passed over.
    void Attack(const MonsterNet& head, const Vec3& at, Seen& seen, const Hearing& now) const
    {
        if (!head.Telegraphing() && !head.Lunging())
            return;
        const bool atMe = head.Target != 0 && head.Target == Wire::TargetOf(now.MyId());
        // While the head crouches, At is the moment of the leap; during the lunge it is the end,
        // so the lunge's length is taken off. Both give the same moment, which is what the two are
        // told apart by.
        const double leap = head.Telegraphing() ? head.At : head.At - HeadRules::LungeSeconds;
        // The exchange stands before the other tests so that a crouch noticed too late, with under
        // 0.25 s to go, is used up in silence and not tried again.
        if (head.Telegraphing() && std::exchange(seen.Crouched, leap) != leap && _known && leap - now.Now >= CrouchLead)
        {
            if (atMe)
                Out.Near(at, {"head.windup", 0.85f, {0.96f, 1.06f}});
            else if (Out.Distance(at) < HeadCarries)
                Out.Here(at, {"head.windup", 0.6f});
        }
        // The moment may come out slightly different in the two phases, so anything within half a
        // second of the last leap counts as the same one.
        if (now.Now < leap || std::abs(leap - seen.Leapt) <= 0.5)
            return;
        // Marked before the checks below: a leap that is seen more than 0.15 s late, or in the
        // first frame, is skipped for good.
        seen.Leapt = leap;
        const Vec3 landing = head.Landing() + Up * 0.4f;
        if (!_known || now.Now - leap > LeapLate)
            return;
        if (atMe)
            Out.Near(landing, {"head.lunge", 0.9f});
        else if (Out.Distance(landing) < HeadCarries)
            Out.Here(landing, {"head.lunge", 0.75f});
    }

    std::array<Seen, HeadRules::Slots> _seen;
    bool _known = false;
    float _giggleAt = 0;
};

/// Portals, and what comes over the whole dimension: the valley hears it from afar.
class SeasonSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        const Vec3 portal = PortalRules::PortalOf(Spaces::Of(now.Ears)) + Up * PortalMiddle;
        // Full volume up to 10 m, then a fade over 6 m: at 13 m the factor is (16 - 13) / 6 = 0.5,
        // and from 16 m on it is zero.
        _portal.Play(portal, 0.09f * Clamp01((PortalCarries - Out.Distance(portal)) / PortalFades));
    }
    void Quiet() override { _portal.Fade(); }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        // True in the hollow too. Beginnings are heard in the valley as well, only quieter;
        // endings are for those outside it.
        const bool there = !now.InValley();
        if (e.Kind == Kind::BloodMoonRose)
            Out.Play({"bloodmoon.toll", there ? 0.85f : 0.45f, 1, 0, there});
        else if (e.Kind == Kind::BloodMoonSet && there)
            Out.Play({"bloodmoon.set", 0.55f});
        else if (e.Kind == Kind::PumpkinsStarted)
            Out.Play({"pumpkins.start", there ? 0.8f : 0.4f, 1, 0, there});
        else if (e.Kind == Kind::PumpkinsEnded && there)
            Out.Play({"pumpkins.end", 0.5f});
    }

private:
    Loop _portal{Home, {"portal.hum", 3, 20, 0.6f}};
};

/// The lost dog, and the five things that it remembers.
class EchoSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        if (!now.Farm)
            return;
        Dog(now);
        const auto& spots = DimensionLayout::Current().MemorySpots;
        for (int i = 0; i < EchoRules::MemoryCount; ++i)
        {
            // The number goes up once in 2.2 s, and the offset of 0.37 for each memory spreads
            // them out: memory 0 first changes at 2.2 s, memory 1 at 0.63 * 2.2 = 1.39 s.
            const int slot = static_cast<int>(now.Time / TwinkleEvery + 0.37f * i);
            // The slot is exchanged first, also for memories that are found or elsewhere. Coming
            // into another space then doesn't set them all off together.
            if (std::exchange(_slots[i], slot) == slot || now.Farm->HasMemory(i) || EchoRules::SpaceOf(i) != now.Space)
                continue;
            // Rises over the outer 4 m of the range: 0 at 18 m, half at 16 m, full from 14 m
            // inwards.
            if (const float inside = MemoryCarries - now.FromFeet(spots[i]); inside > 0)
                Out.At(spots[i] + Up * 0.75f, {"memory.twinkle", 0.55f * Clamp01(0.25f * inside), {0.97f, 1.04f}});
        }
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        if (!now.IsMe(e.Who()))
            return;
        if (e.Kind == Kind::MemoryFound)
        {
            const auto& spots = DimensionLayout::Current().MemorySpots;
            Out.Near((e.Which() >= 0 && e.Which() < EchoRules::MemoryCount ? spots[e.Which()] : now.Feet) + Up * 0.75f, {"memory.found", 0.8f});
            _foundAt = now.Time;
        }
        else if (e.Kind == Kind::EchoEgg)
        {
            // An egg that follows a found memory within 4 s lets memory.found sound first. The
            // start value of -100 keeps a fresh room from looking like such a find.
            const float delay = now.Time - _foundAt < MemoryIsFresh ? HowlAfterMemory : 0.2f;
            const Vec3 dog = DimensionLayout::EchoSpot + Up * 0.8f;
            if (now.Space == EggSpace::Dimension && now.FromFeet(dog) <= 40)
                Out.Near(dog, {"echo.howl", 0.85f, 1, delay});
            else
                Out.Play({"echo.howl", 0.75f, 1, delay, true});
            if (e.Incubator() >= 0)
                Out.Play({"egg.home", 0.75f, 1, delay + 2.8f});
        }
    }

private:
    void Dog(const Hearing& now)
    {
        if (now.Space != EggSpace::Dimension || now.FromFeet(DimensionLayout::EchoSpot) >= EchoNear)
        {
            // Zero means that no pause is running, so each return to the dog begins with the short
            // wait of 1.2 to 2.4 s.
            _dogAt = 0;
            return;
        }
        if (_dogAt <= 0)
            _dogAt = now.Time + Between(1.2f, 2.4f);
        if (now.Time < _dogAt)
            return;
        const bool happy = now.Farm->EchoEggGiven();
        _dogAt = now.Time + (happy ? Between(10, 18) : Between(7, 12));
        Out.At(DimensionLayout::EchoSpot + Up * 0.7f, happy ? Cue{"echo.yip", 0.5f, {0.95f, 1.1f}} : Cue{"echo.whimper", 0.55f, {0.96f, 1.04f}});
    }

    std::array<int, EchoRules::MemoryCount> _slots{};
    float _dogAt = 0, _foundAt = -100;
};

const bool Joined = EggSounds::Join<HeadSounds>() && EggSounds::Join<SeasonSounds>() && EggSounds::Join<EchoSounds>();

}

}
