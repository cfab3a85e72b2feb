/*
 * Draws one mech boss fight from the rift's networked state, with its landing pad, rockets and
 * beam. Draw runs once a frame: Boss works out a pose from the stage and the seconds since the
 * rift closed, then the weapons are drawn from the posed model, then the parts that have come off.
 * Nearly everything is recomputed from the clock, so a player who arrives late sees the right
 * moment. One-shot bursts can't be recomputed, so flags that Begin clears keep them from
 * repeating.
 */
#include "base/Random.h"
#include "games/quillnap/creatures/bosses/MechModel.h"
#include "games/quillnap/creatures/bosses/MechRig.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/views/events/BossShow.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using Logic::TelegraphKind;
using Logic::MechRules::FirstArm;

// Seconds after it is beaten: it tips over, then bursts
constexpr float FallSeconds = 1.3f, BurstAt = 1.5f, BurstSeconds = 1.4f;
// Seconds after it has won: it is switched off, then called back
constexpr float PowerDownSeconds = 1.8f, RecallAt = 2.5f, RecallSeconds = 1.3f;

constexpr float PadRadius = 5.5f;
constexpr float TouchesGround = 0.75f;                    // share of its rise
// Flight time is taken from the rules' warning time, so a drawn rocket arrives just as its strike
// hits.
constexpr float RocketSeconds = Logic::MechRules::RocketWarning, RecoilSeconds = 0.5f;
constexpr float ChargeSeconds = Logic::MechRules::BeamWarning, UntwistSeconds = 0.4f, BeamFades = 0.25f;
constexpr float MostTwist = 110;                          // degrees
constexpr float HurtSeconds = 0.3f, ExhaustEvery = 1.6f;
constexpr uint32_t Fire = 0xFF8A3D, Spark = 0xE07CFF, Cyan = 0x8FE9FF, CellGreen = 0x9BFF5A;

/// The Giant Mech: it lands on a marked spot, fires rockets and a beam that sweeps the ground, and loses its cells and arms.
class MechShow final : public BossShow
{
public:
    // The base is built first, so Stage and Kit are ready for the rig and for the instance sets
    // that are initialised below.
    explicit MechShow(ViewStage& stage) : BossShow(stage), _boss(stage.Root, stage.Kit)
    {
        // Cells go in before arms because PlaceOf, HangsAt and Settle read piece numbers below
        // FirstArm as cells and the rest as arms.
        for (int i = 0; i < MechModel::Cells; ++i)
            Pieces.push_back({&Stage.Set(_boss.CellMesh, ShadowCasting::On), 0.3f, {}});
        for (const MeshPtr& arm : _boss.ArmMesh)
            Pieces.push_back({&Stage.Set(arm, ShadowCasting::On), 0.3f, {}});
        Hide();
    }

    void Begin(const RiftNet& rift) override
    {
        BossShow::Begin(rift);
        // Forgets the last reading, so the first health of a new rift isn't compared with that of
        // the previous one.
        _health = -1;
        _landed = _hasBurst = _recalled = false;
    }
    void Hide() override { _boss.Show(false); }

    void Draw(const RiftMoment& rift) override
    {
        // Must come before the weapons: Rocket starts at a pod and FireBeam at the core, and both
        // should be where this frame's pose puts them.
        Boss(rift);
        if (rift.Near)
        {
            Pad(rift);
            for (const Strike& strike : rift.Strikes.All())
                if (strike.Kind == TelegraphKind::Rocket)
                    Rocket(strike, rift);
            // HitAt splits the beam in two: markings on the ground before it, fire from then on.
            if (const BeamNet& beam = rift.Rift.Beam; beam.Active())
                rift.Now.Now < beam.HitAt ? WarnOfBeam(beam, rift) : FireBeam(beam, rift);
        }
        DrawFallen(rift);
    }

private:
    void Boss(const RiftMoment& rift)
    {
        const float closed = rift.Since(rift.Rift.ClosedAt), time = rift.Time();
        MechPose pose{.Rise = rift.Risen(), .Time = time, .Walk = static_cast<float>(rift.Rift.Fighting()), .Phase = rift.Rift.Phase};
        if (rift.Rift.Won())
        {
            // The fall is over at 1.3 s and the burst starts at 1.5 s, so it lies still for a
            // moment. At 2.2 s Burst is (2.2 - 1.5) / 1.4 = 0.5.
            pose.Fall = Clamp01(closed / FallSeconds);
            pose.Burst = Clamp01((closed - BurstAt) / BurstSeconds);
        }
        else if (rift.Rift.Failed())
        {
            // Power is gone after 1.8 s, and the recall runs from 2.5 s to 3.8 s. At 3.15 s Recall
            // is 0.5.
            pose.Power = 1 - Clamp01(closed / PowerDownSeconds);
            pose.Recall = Clamp01((closed - RecallAt) / RecallSeconds);
        }
        const bool shown = pose.Recall < 1 && pose.Burst < 1 && rift.Rift.Standing() && rift.Near;
        _boss.Show(shown);
        // Once Power is down to half, 0.9 s after the rift has failed, Face is given 0 instead of
        // 2.5.
        pose.Yaw = Face(rift, shown, pose.Power > 0.5f ? 2.5f : 0);
        // The root is placed before the parts are followed, because HangsAt and Settle work from
        // its position and turn.
        _boss.Root->SetPose(rift.Centre, Euler(0, pose.Yaw, 0));
        pose.Broken = FollowParts(rift, _boss, shown);
        pose.Hurt = Hurt(rift);
        // Land and End come before the return for a hidden boss. A long frame can jump straight to
        // Burst or Recall 1, where the boss is no longer shown but the flags and effects are still
        // due.
        Land(rift);
        End(pose, rift);
        if (!shown)
            return;
        // Needs the yaw set above, as the twist is measured from it.
        Aim(pose, rift);
        _boss.Pose(pose);
        if (rift.Stage() == RiftStage::Rising && pose.Rise < 0.8f)
            for (const int side : {0, 1})
            {
                // The jets shorten as it nears the ground: 2.2 to 3.96 long at Rise 0, about 0.88
                // to 1.58 just before 0.8. Adding the side to the sine keeps the two feet out of
                // step.
                const float length = 2.2f * (0.4f + 0.6f * (1 - pose.Rise / 0.8f)) * (1.4f + 0.4f * std::sin(37 * time + side));
                _flames.Add(_boss.Foot(side), NoRotation, {1.6f, length, 1.6f});
            }
        if (rift.Rift.Fighting() && time >= _nextExhaust)
        {
            _nextExhaust = time + ExhaustEvery;
            Stage.Bursts.Throw(_boss.Pod(0) + Up * 0.6f, {Grain::Smoke, 3, 0.8f, 1.6f, 0.6f, 1.2f}, Range);
        }
    }

    /// How much it still flickers from the last hit.
    float Hurt(const RiftMoment& rift)
    {
        // Outside the fight the reading is -1, which is kept out of the comparison below. So
        // neither the start nor the end of a fight counts as a hit, and nor does a share that goes
        // up.
        const float health = rift.Rift.Fighting() ? rift.Rift.PhaseShare() : -1;
        if (std::exchange(_health, health) > health && health >= 0)
            _hurtUntil = rift.Time() + HurtSeconds;
        // Falls from 1 to 0 over 0.3 s; a new hit in that time starts it again.
        return Clamp01((_hurtUntil - rift.Time()) / HurtSeconds);
    }

    void Land(const RiftMoment& rift)
    {
        // A fight that is already on counts as landed, so a player who comes late doesn't set off
        // the shock wave.
        if (rift.Rift.Fighting())
            _landed = true;
        if (_landed || rift.Stage() != RiftStage::Rising || rift.Risen() < TouchesGround || !rift.Near)
            return;
        _landed = true;
        Stage.Waves.Spread(rift.Centre, 1.5f, 11, Kit.Shock, rift.Time());
        Stage.Bursts.Throw(rift.Centre + Up * 0.4f, {Grain::Dust, 22, 6, 1.2f, 1.6f, -1}, Range);
    }

    void End(const MechPose& pose, const RiftMoment& rift)
    {
        const bool seen = rift.Near && rift.Known;
        // The order of the tests matters: the flag may be set only once the burst has begun. It is
        // set even when nobody is near to see it, so walking up later doesn't replay the burst.
        if (pose.Burst > 0 && !std::exchange(_hasBurst, true) && seen)
        {
            const Vec3 core = _boss.Core();
            Stage.Bursts.Throw(core, {{Spark, 30, 7, 1.3f, 0.4f, -3}, {Fire, 28, 6, 1.2f, 0.4f, -2}, {Grain::Gear, 14, 6, 1.6f, 1.2f, -9},
                                      {Grain::Smoke, 12, 3, 2.2f, 1.6f, 1.5f}}, Range);
            // The wave spreads along the ground below the core, which may have moved away from the
            // centre in the fall.
            Stage.Waves.Spread({core.x, 0, core.z}, 2, 17, Kit.Shock, rift.Time());
        }
        if (pose.Recall <= 0)
            return;
        if (!std::exchange(_recalled, true) && seen)
            Stage.Bursts.Throw(rift.Centre + Up * 4.0f, {Cyan, 30, 3, 1.6f, 0.3f, 2}, Range);
        // The shaft of light narrows from 7.5 to 0.5 as the mech is called back, and is gone at
        // Recall 1.
        const float wide = 0.5f + 7 * (1 - pose.Recall);
        if (pose.Recall < 1 && rift.Near)
            _light.Add(rift.Centre, NoRotation, {wide, 60, wide});
    }

    /// What its weapons do to it.
    static void Aim(MechPose& pose, const RiftMoment& rift)
    {
        const double now = rift.Now.Now;
        // A rocket leaves RocketSeconds before its hit, so `fired` counts from the launch. The
        // recoil drops from 1 to 0 in half a second; with several rockets the strongest one
        // counts.
        for (const Strike& strike : rift.Strikes.All())
            if (const float fired = static_cast<float>(now - strike.HitAt) + RocketSeconds;
                strike.Kind == TelegraphKind::Rocket && fired >= 0 && fired < RecoilSeconds)
                pose.Recoil = std::max(pose.Recoil, 1 - fired / RecoilSeconds);
        const BeamNet& beam = rift.Rift.Beam;
        // `until` is negative once the beam burns, and `after` is negative until it ends. In
        // between, Charge and the turn both stay at 1.
        const float until = static_cast<float>(beam.HitAt - now), after = static_cast<float>(now - beam.Until);
        if (!beam.Active() || until > ChargeSeconds || after > UntwistSeconds)
            return;
        pose.Charge = after > 0 ? 0 : Clamp01(1 - until / ChargeSeconds);
        // Squared, so the torso starts to turn slowly: at half charge it has made a quarter of the
        // twist. After the beam it turns back evenly in 0.4 s.
        const float turned = after > 0 ? 1 - after / UntwistSeconds : pose.Charge * pose.Charge;
        // The twist is relative to the body's yaw and stops at 110 degrees to either side, even if
        // the beam points further round.
        pose.Twist = std::clamp(DeltaAngle(pose.Yaw, beam.YawAt(now)), -MostTwist, MostTwist) * turned;
    }

    /// Marks where it will land, and blinks when that is soon.
    void Pad(const RiftMoment& rift)
    {
        // Grows to full size in the first two seconds of the warning, then shrinks away over the
        // last 30% of the rise.
        const float t = rift.Time(), until = static_cast<float>(rift.Rift.RisesAt - rift.Now.Now);
        float size = 0;
        if (rift.Stage() == RiftStage::Warning)
            size = Clamp01(0.5f * rift.Since(rift.Rift.WarnedAt));
        else if (rift.Stage() == RiftStage::Rising)
            size = 1 - Clamp01((rift.Risen() - 0.7f) / 0.3f);
        if (size <= 0.01f)
            return;
        // In the last five seconds, and while it comes down, the pad jumps between full size and
        // 84%.
        const float wide = PadRadius * size * (until < 5 && std::sin(12 * t) < 0 ? 0.84f : 1);
        _pad.Add(rift.Centre + Up * 0.02f, Euler(0, Wrap(25 * t, 360), 0), {wide, 1, wide});
    }

    void Rocket(const Strike& strike, const RiftMoment& rift)
    {
        // 0 at the launch and 1 at the hit; outside of that the rocket isn't in the air.
        const float way = 1 - static_cast<float>(strike.HitAt - rift.Now.Now) / RocketSeconds;
        if (way <= 0 || way >= 1)
            return;
        const Vec3 from = _boss.Pod(strike.Side);
        // Far shots fly higher: at a distance of 20 the arc peaks at 9 + 5 = 14 above the straight
        // line, halfway along.
        const float rise = 9 + 0.25f * glm::distance(from, strike.Middle);
        const auto at = [&](float part) { return Zuvo::Lerp(from, strike.Middle, part) + Up * (rise * std::sin(Pi * part)); };
        // The nose points at a spot slightly further along the arc, so it tips over with the
        // curve.
        _rockets.Add(at(way), LookRotation(at(way + 0.02f) - at(way)), Vec3(1.3f));
        // Puffs sit at earlier points of the same arc, bigger the older they are. The test leaves
        // out those from before the launch: at 0.1 of the way there are two, at 0.065 and 0.03.
        for (int i = 1; i <= 4 && way > 0.035f * i; ++i)
            _smoke.Add(at(way - 0.035f * i), Euler(40 * i, Wrap(60 * rift.Time(), 360), 0), Vec3(0.35f + 0.12f * i));
    }

    /// A line where it begins, and the ground that it will sweep.
    void WarnOfBeam(const BeamNet& beam, const RiftMoment& rift)
    {
        const float near = 1 - static_cast<float>(beam.HitAt - rift.Now.Now) / ChargeSeconds;
        if (near <= 0)
            return;
        const float length = std::max(beam.Length(), 1.0f), pulse = near > 0.7f ? 1 + 0.15f * std::sin(30 * rift.Time()) : 1;
        // The line starts at a quarter of its length and is full at three quarters of the warning;
        // the pulse begins at 0.7.
        _beamLine.Add(beam.Middle() + Up * 0.08f, Euler(0, beam.Yaw(), 0),
                      {std::max(beam.Width(), 0.2f) * pulse, 1, length * std::min(near + 0.25f, 1.0f)});
        // For a negative Turn the fan is set back by 90 degrees: a beam that starts at yaw 30 has
        // its fan at -60.
        _beamFan.Add(beam.Middle() + Up * 0.05f, Euler(0, beam.Yaw() - (beam.Turn < 0 ? 90 : 0), 0), {length * near, 1, length * near});
    }

    void FireBeam(const BeamNet& beam, const RiftMoment& rift)
    {
        constexpr float FromCore = 1.6f, Muzzle = 2.6f;
        const float after = static_cast<float>(rift.Now.Now - beam.Until);
        if (after > BeamFades)
            return;
        const float length = std::max(beam.Length(), 1.0f), flicker = 1 + 0.12f * std::sin(53 * rift.Time());
        // Full while the beam burns, then thins out over a quarter second. The floor of 0.02 keeps
        // the scale off zero.
        const float thick = flicker * std::max(0.02f, 1 - Clamp01(after / BeamFades));
        const Quat turn = Euler(0, beam.YawAt(rift.Now.Now), 0);
        _beam.Add(beam.Middle() + Up * 0.04f + turn * Forward * FromCore, turn, {std::max(beam.Width(), 0.2f) * thick, 1, length - FromCore});
        if (_boss.Shown())
        {
            const Vec3 core = _boss.Core(), way = beam.Middle() + turn * Vec3(0, 0.1f, Muzzle) - core;
            // Placed at the midpoint and stretched to the whole distance, so it joins the core to
            // a point just above the ground.
            _beamCore.Add(core + way * 0.5f, LookRotation(way), {0.45f * thick, 0.45f * thick, glm::length(way)});
        }
        // Scaled by the frame time, so sparks come at a similar rate at different frame rates: at
        // 60 frames a second the threshold is 0.5. There is at most one throw a frame.
        if (Random::Shared().NextFloat() < 30 * rift.Now.Delta)
            Stage.Bursts.Throw(beam.Middle() + turn * Vec3(0, 0.2f, length), {Fire, 3, 2.5f, 0.35f, 0.2f, -4}, Range);
    }

    // Parts and pieces share their numbers here; a part past the arms has no piece to drop.
    int PieceOf(int part) const override { return part < FirstArm + Logic::MechRules::ArmCount ? part : -1; }
    Mat4 PlaceOf(int piece) const override { return piece < FirstArm ? _boss.CellMatrix(piece) : _boss.ArmMatrix(piece - FirstArm); }
    Vec3 HangsAt(int piece) const override
    {
        return TransformPoint(_boss.Root->LocalToWorld(), piece < FirstArm ? MechModel::CellAt(piece) : MechModel::ArmPivot(piece - FirstArm));
    }

    /// Cells drop behind it in a fan, arms to its sides.
    void Settle(int piece, Fallen& fall) const override
    {
        const Quat facing = Euler(0, EulerAngles(_boss.Root->Rotation()).y, 0);
        const Vec3 ahead = facing * Forward;
        if (piece < FirstArm)
        {
            const Vec3 at = fall.From - ahead * (1.2f + 0.3f * (piece % 2));
            // Fans them out in steps of 20 degrees: piece 0 lies at -30, piece 1 at -10. Odd
            // pieces also land 0.3 further back.
            fall.RestTurn = LookRotation(-ahead) * Euler(90, (piece - 1.5f) * 20, 0);
            fall.RestAt = {at.x, 0.45f, at.z};
            return;
        }
        const float side = piece == FirstArm ? -1 : 1;
        Vec3 out = fall.From - _boss.Root->Position();
        out.y = 0;
        // An arm straight above the root has no outward direction, and normalising a zero vector
        // would give no usable one. It then goes to its own side.
        out = glm::dot(out, out) < 1e-4f ? facing * Right * side : Normalize(out);
        fall.RestTurn = LookRotation(ahead + 0.6f * out) * Euler(6, 0, -25 * side);
        const Vec3 at = fall.From + out * 1.2f;
        fall.RestAt = {at.x, 1.3f, at.z};
    }

    void Break(int part, const Vec3& at) override
    {
        if (part < FirstArm)
            Stage.Bursts.Throw(at, {{CellGreen, 18, 5, 1, 0.3f, -4}, {Spark, 12, 4, 0.8f, 0.25f, -3}, {Grain::Smoke, 5, 1.6f, 1.5f, 0.9f, 1}}, Range);
        else if (PieceOf(part) >= 0)
            Stage.Bursts.Throw(at, {{Spark, 24, 5, 0.9f, 0.32f, -3}, {Fire, 10, 3.5f, 0.7f, 0.3f, -2}, {Grain::Smoke, 8, 2, 1.8f, 1.1f, 1.2f},
                                    {Grain::Gear, 6, 4, 1.2f, 1, -9}}, Range);
    }

    MechRig _boss;
    float _health = -1, _hurtUntil = 0, _nextExhaust = 0;
    bool _landed = false, _hasBurst = false, _recalled = false;    // once in each rift

    InstanceSet& _pad = Stage.Set(Kit.LandingPadMesh(), ShadowCasting::Off, PadRadius);
    InstanceSet& _flames = Stage.Set(Kit.FlameMesh(), ShadowCasting::Off, 5);
    InstanceSet& _rockets = Stage.Set(Kit.RocketMesh());
    InstanceSet& _smoke = Stage.Set(Kit.SmokeMesh());
    InstanceSet& _beam = Stage.Set(Kit.BeamFireMesh(), ShadowCasting::Off, 20);
    InstanceSet& _beamCore = Stage.Set(Kit.BeamCoreMesh(), ShadowCasting::Off, 10);
    InstanceBatch& _light = Stage.Batch(Kit.TubeMesh(), Kit.MechSky, 80);
    InstanceBatch& _beamLine = Stage.Batch(Kit.StripMesh(), Kit.TelegraphEdge, 30);
    InstanceBatch& _beamFan = Stage.Batch(Kit.FanMesh(), Kit.TelegraphFaint, 30);
};

}

// The class is local to this file, so other code gets it through here, as a BossShow.
std::unique_ptr<BossShow> MakeMechShow(ViewStage& stage) { return std::make_unique<MechShow>(stage); }

}
