/*
 * Voices the two bosses of the rift arenas from two inputs that share one object's state. Listen
 * reads the room's rift record, sets the hum and compares the hit times of strikes and beam with
 * now.Now, so that each warning and landing sounds once at most. OnEvent plays single moments such
 * as openings, broken parts, wins and the player's own rewards. Both set _time from now.Time, and
 * the boss's talk and the reward delays are measured against it. Attacks and big moments move
 * _quietUntil ahead, which Speak obeys.
 */
#include "base/Random.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/session/StrikeMemory.h"
#include "games/quillnap/sounds/EggSounds.h"
#include "games/quillnap/sounds/Voices.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using Logic::TelegraphKind;
using Kind = EggEventKind;

constexpr float HeadHeight = 7.5f;                                                        // metres, of either boss
constexpr float PodHeight = 7.4f, CoreHeight = 4.8f, TorsoHeight = 5.5f, CockpitHeight = 6.6f;    // of the mech
constexpr float Beside = 15;                                                              // metres from the arena's edge: as if inside
constexpr float BigCarries = 160, VoiceCarries = 70, StepCarries = 30;                    // metres
constexpr float HumCarries = 200, HumFades = 60;
constexpr double AnnounceLead = 0.3, ChargeLead = 1.4;                                    // seconds: shorter warnings are not voiced
constexpr double SweepLead = 0.42;                                                        // a swing is heard before it hits
constexpr double HitLate = 0.5;                                                           // seconds: older blows stay silent
constexpr float StepSeconds = 0.85f, FootSide = 1.3f;

float Between(float low, float high) { return Random::Shared().Range(low, high); }

/// Both bosses: the hum over their arena, every blow from its warning to its landing, their voices and steps, and what they pay.
class BossSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        const RiftNet& rift = Room.Rift;
        _time = now.Time;
        // Comes before the test for an open rift, since Hum itself brings both loops to zero once
        // there is none.
        Hum(now);
        if (!rift.Open())
            return;
        // A new number means a new fight: hit times and strikes remembered from the last one must
        // not hold back its sounds.
        if (rift.Number != _number)
        {
            _number = rift.Number;
            _strikes.Clear();
            _launchAt = _beamAt = -1;
            _speaksAt = _time + Between(5, 8);
        }
        // Blow, Rocket and FromBoss read _inside, so it has to be set before strikes and beam are
        // handled.
        _inside = rift.InArena(now.Feet, Beside);
        _strikes.Learn(rift, now.Now);
        for (Strike& strike : _strikes.All())
            strike.Kind == TelegraphKind::Rocket ? Rocket(strike, now) : Blow(strike, now);
        if (rift.Mech() && rift.Beam.Active())
            Beam(now);
        if (!rift.Fighting())
            return;
        Speak();
        if (rift.Mech())
            Tread();
    }

    void Quiet() override
    {
        _riftHum.Fade();
        _mechHum.Fade();
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        const bool mech = e.Boss() == RiftBoss::Mech, mine = now.IsMe(e.Who());
        // Silences and delays set below count from _time, so it has to be current here as well.
        _time = now.Time;
        switch (e.Kind)
        {
        case Kind::RiftWarned:
            Out.Play({mech ? "mech.warn" : "rift.open", 0.75f, 1, 0, true});
            if (mech)
                Out.Play({Voices::WhiskBabble(), 0.55f, 1, 1.5f});
            return;
        case Kind::RiftOpened:
            Big(e.Biome(), now, {mech ? "mech.land" : "overlord.rise", 0.95f});
            if (mech)
                Big(e.Biome(), now, {"whisk.cackle", 0.8f, 1, 3});
            // Set outright, not through StaySilent, so the entrance replaces any silence left
            // over. The first line is due after this ends, for a mech 5 to 7 s from now against
            // 4.5 s of quiet, so the entrance doesn't swallow it.
            _quietUntil = _time + (mech ? 4.5f : 3.5f);
            _speaksAt = _time + (mech ? Between(5, 7) : Between(6, 9));
            return;
        case Kind::RiftPhase:
            if (e.Phase() < 2)
                return;
            Big(e.Biome(), now, {mech ? "mech.phase" : "overlord.roar", 0.9f});
            return StaySilent(2.4f);
        case Kind::PartBroken:
            return Broken(e, mech, mine, now);
        case Kind::Slammed:
            if (mine)
                Out.Play({e.Strike() == TelegraphKind::Beam ? "drone.zapped" : "rift.stun", 0.85f});
            return;
        case Kind::RiftWon:
            _overlordBeatenAt = _time;
            return Big(e.Biome(), now, {"rift.won", 1});
        case Kind::RiftFailed:
            return Big(e.Biome(), now, {"rift.failed", 0.85f});
        case Kind::MechWon:
            _mechBeatenAt = _time;
            Big(e.Biome(), now, {"mech.won", 1});
            return Big(e.Biome(), now, {"whisk.huff", 0.7f, 1, 0.25f});
        case Kind::MechFailed:
            Big(e.Biome(), now, {"mech.failed", 0.85f});
            return Big(e.Biome(), now, {"whisk.cackle", 0.7f, 1, 0.6f});
        default:
            if (mine)
                Pay(e);
        }
    }

private:
    // What players get sounds one after the other, once the boss has fallen
    float AfterOverlord(float delay) const { return _time - _overlordBeatenAt < 4 ? delay : 0; }
    // Rewards are spaced out only within 5 s of the win: samples then wait 3.4 s, the milestone
    // 4.1 s and the eggs 4.7 s. With no recent win they sound at once.
    float AfterMech(float delay) const { return _time - _mechBeatenAt < 5 ? delay : 0; }

    void Pay(const EggEvent& e)
    {
        switch (e.Kind)
        {
        case Kind::TokensWon:
            return Out.Play({"coin", 0.85f, 1, AfterOverlord(1.4f)});
        case Kind::MasteryUp:
            return Out.Play({"gate.pass", 0.65f, 1, AfterOverlord(2.3f)});
        case Kind::RiftEggGiven:
            if (e.Species() >= 0)
                Out.Play({"altar.chime", 0.75f, 1, AfterOverlord(2.9f)});
            return;
        case Kind::SamplesWon:
            return Out.Play({"samples", 0.85f, 1, AfterMech(3.4f)});
        case Kind::MechPoint:
            if (e.Milestone() >= 1)
                Out.Play({"gate.pass", 0.7f, 1, AfterMech(4.1f)});
            return;
        case Kind::DivineDrop:
            return Out.Play({"egg.rare", 0.85f, 1, AfterMech(4.7f), true});
        case Kind::LabEggGiven:
            if (e.Species() >= 0)
                Out.Play({"altar.chime", 0.75f, 1, AfterMech(4.7f)});
            return;
        default:
            return;
        }
    }

    void StaySilent(float seconds) { _quietUntil = std::max(_quietUntil, _time + seconds); }

    /// Fills the arena, and is heard far across the valley.
    void Big(int biome, const Hearing& now, Cue cue)
    {
        if (biome < 0 || biome >= ValleyLayout::BiomeCount)
            return;
        const RiftArena& arena = ValleyLayout::Current().ArenaOf(biome);
        // Counted from the arena's edge, so negative inside. With a radius of 30 m, a player 40 m
        // from the centre is at 10 and gets the cue as a stinger; at 100 m from the centre the
        // value is 70 and the cue is given a place; past 160 nothing plays.
        const float metres = now.FromFeet(arena.Centre) - arena.Radius;
        if (metres <= Beside)
        {
            cue.Stinger = true;
            Out.Play(cue);
        }
        else if (metres <= BigCarries)
            Out.At(Out.Pulled(arena.Centre + Up * HeadHeight, Speaker::Far), cue);
    }

    void Hum(const Hearing& now)
    {
        const RiftNet& rift = Room.Rift;
        float level = 0;
        Vec3 at(0.0f);
        if (rift.Open())
        {
            at = rift.ArenaCentre() + Up * 2.0f;
            const float warned = Clamp01(static_cast<float>((now.Now - rift.WarnedAt) / Logic::RiftSchedule::WarningSeconds));
            const float closed = Clamp01(static_cast<float>((now.Now - rift.ClosedAt) / Logic::RiftSchedule::CloseSeconds));
            // Swells from 0.3 to 1 during the warning, with 0.65 halfway, stays at 1 in the fight
            // and falls to 0 after a win or a failure.
            level = rift.Warning() ? 0.3f + 0.7f * warned : rift.Won() || rift.Failed() ? 1 - closed : 1;
            // Full up to 140 m and gone at 200 m: at 170 m the factor is 30 / 60, so half.
            level *= Clamp01((HumCarries - Out.Distance(at)) / HumFades);
        }
        const bool mech = rift.Open() && rift.Mech();
        _riftHum.Play(at, mech ? 0 : 0.3f * level);
        _mechHum.Play(at, mech ? 0.2f * level : 0);
    }

    /// Close for those inside, at its place for all others.
    void FromBoss(float height, const Cue& inside, float outside)
    {
        const Vec3 at = Room.Rift->Position() + Up * height;
        // For those outside, only the id of the inside cue is kept, with a volume of its own; its
        // tone is dropped.
        _inside ? Out.Near(at, inside) : Out.Here(at, {inside.Id, outside});
    }

    /// An arm that comes down, or a swing all around.
    void Blow(Strike& strike, const Hearing& now)
    {
        const double before = strike.HitAt - now.Now;
        const bool sweep = strike.Kind == TelegraphKind::Sweep;
        // Only the first call for a strike gets in. A warning shorter than AnnounceLead isn't
        // voiced, yet the boss still keeps quiet until 0.8 s after the hit.
        if (!std::exchange(strike.Announced, true))
        {
            if (before >= AnnounceLead)
            {
                const bool atMe = now.IsMe(strike.Target);
                const Vec3 head = Room.Rift->Position() + Up * HeadHeight;
                const Cue windup{"rift.windup", atMe ? 0.9f : _inside ? 0.75f : 0.7f, sweep ? Tone(0.85f) : Tone(0.96f, 1.04f)};
                atMe || _inside ? Out.Near(head, windup) : Out.Here(head, windup);
            }
            StaySilent(static_cast<float>(before) + 0.8f);
        }
        // Seconds since the sound was due: 0.42 s before the hit for a sweep, at the hit itself
        // for a slam.
        const double late = (sweep ? SweepLead : 0) - before;
        // The order matters: a strike that isn't due yet must leave Landed alone, while one found
        // too late is marked and stays silent for good.
        if (late < 0 || std::exchange(strike.Landed, true) || late > HitLate)
            return;
        const Vec3 at = sweep ? Room.Rift->Position() + Up * 1.0f : strike.Middle + Up * 0.3f;
        const std::string_view id = sweep ? "rift.sweep" : "rift.slam";
        _inside ? Out.Near(at, {id, 0.95f}) : Out.Here(at, {id, 0.85f});
    }

    /// A barrage leaves with one roar.
    void Rocket(Strike& strike, const Hearing& now)
    {
        const double before = strike.HitAt - now.Now;
        if (!std::exchange(strike.Announced, true))
        {
            // Rockets with the same HitAt count as one barrage: the exchange lets the first
            // through and holds back the next. The lead is tested first, so a rocket with too
            // short a warning doesn't use up the roar.
            if (before >= AnnounceLead && std::exchange(_launchAt, strike.HitAt) != strike.HitAt)
                FromBoss(PodHeight, {"mech.launch", 0.85f}, 0.8f);
            StaySilent(static_cast<float>(before) + 0.6f);
        }
        if (before > 0 || std::exchange(strike.Landed, true) || before < -HitLate)
            return;
        const Vec3 at = strike.Middle + Up * 0.3f;
        now.IsMe(strike.Target) ? Out.Near(at, {"mech.boom", 0.95f, {0.95f, 1.05f}}) : Out.Here(at, {"mech.boom", _inside ? 0.85f : 0.75f});
    }

    void Beam(const Hearing& now)
    {
        const BeamNet& beam = Room.Rift->Beam;
        const double before = beam.HitAt - now.Now;
        if (std::exchange(_beamAt, beam.HitAt) != beam.HitAt)
        {
            _beamFired = false;
            if (before >= ChargeLead)
                FromBoss(CoreHeight, {"mech.charge", 0.8f}, 0.75f);
            StaySilent(static_cast<float>(before) + 1.5f);
        }
        // The first call after the hit sets _beamFired even when it comes more than HitLate too
        // late, so an old beam stays silent.
        if (before <= 0 && !std::exchange(_beamFired, true) && before >= -HitLate)
            FromBoss(CoreHeight, {"mech.beam", 0.9f}, 0.85f);
    }

    /// It doesn't talk over its own attacks.
    void Speak()
    {
        if (_time < _speaksAt)
            return;
        const bool mech = Room.Rift->Mech();
        // The next line is scheduled before the checks, so one that falls into a silence is
        // dropped rather than held until the silence ends.
        _speaksAt = _time + (mech ? Between(3.5f, 6) : Between(5, 9));
        if (_time < _quietUntil || Out.Distance(Room.Rift->ArenaCentre()) > VoiceCarries)
            return;
        // _turns moves only for a mech, whose third, sixth and ninth lines, and so on, belong to
        // the pilot.
        const bool pilot = mech && ++_turns % 3 == 0;
        FromBoss(pilot ? CockpitHeight : mech ? TorsoHeight : HeadHeight,
                 {pilot ? Voices::WhiskBabble() : mech ? "mech.servo" : "overlord.voice", 0.8f, {0.94f, 1.04f}}, 0.75f);
    }

    void Tread()
    {
        const int step = static_cast<int>(_time / StepSeconds);
        // Steps are numbered by time, so at 2 s it is step 2, and odd and even ones fall on
        // opposite sides. The exchange comes before the distance test, so coming into range
        // doesn't sound a step that has already begun.
        if (std::exchange(_step, step) == step || Out.Distance(Room.Rift->ArenaCentre()) - Room.Rift->ArenaRadius() > StepCarries)
            return;
        const Vec3 side = HeadingVector(Room.Rift->Yaw() + 90) * (step % 2 ? -FootSide : FootSide);
        Out.Here(Room.Rift->Position() + side + Up * 0.2f, {"mech.step", 0.6f, {0.94f, 1.04f}});
    }

    void Broken(const EggEvent& e, bool mech, bool mine, const Hearing& now)
    {
        // Body and anything above it make no sound here; below it, FirstLimb divides limbs from
        // crystals or cells.
        if (e.Which() < 0 || e.Which() >= Logic::RiftRules::Body)
            return;
        const bool limb = e.Which() >= Logic::RiftRules::FirstLimb;
        const Vec3 at = e.Point() + Up * Room.Rift->PartHeightOf(e.Which());
        const std::string_view id = limb ? (mech ? "mech.arm" : "rift.limb") : mech ? "mech.cell" : "rift.crystal";
        mine || Room.Rift->InArena(now.Feet, Beside) ? Out.Near(at, {id, 0.95f}) : Out.Here(at, {id, 0.85f});
        if (limb)
            StaySilent(1.6f);
    }

    Loop _riftHum{Home, {"rift.hum", 17, 120, 0.8f}}, _mechHum{Home, {"mech.hum", 17, 120, 0.8f}};
    StrikeMemory _strikes;
    int _number = -1;
    bool _inside = false;
    float _time = 0, _speaksAt = 0, _quietUntil = 0;
    // Far enough back that a reward before any win gets no delay.
    float _overlordBeatenAt = -100, _mechBeatenAt = -100;
    double _launchAt = -1, _beamAt = -1;    // when the last barrage and the last beam hit, on the server's clock
    bool _beamFired = false;
    int _turns = 0, _step = 0;
};

// Exists for its initialiser, which calls Join as static data is set up; nothing else here names
// the class.
const bool Joined = EggSounds::Join<BossSounds>();

}

}
