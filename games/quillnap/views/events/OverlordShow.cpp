/*
 * Draws the Overlord's rift: the tear it comes through, the boss, its crystals and the limbs it
 * loses. Each frame the stage and the time since it began give the size of the tear and the pose,
 * and the list of strikes is turned into windups and blows. Blows are derived from the time left
 * until the hit, so no animation state is kept here. Limbs that are off are dropped through the
 * hooks at the end, which BossShow declares.
 */
#include "games/quillnap/creatures/bosses/OverlordRig.h"
#include "games/quillnap/views/events/BossShow.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using Logic::RiftRules::FirstLimb;
using Logic::TelegraphKind;

constexpr float StrikeSeconds = 0.6f, SpinSeconds = 0.75f;    // after a blow has landed
constexpr float BurstSeconds = 1.6f;
constexpr float WarningSeconds = static_cast<float>(Logic::RiftSchedule::WarningSeconds),
                RiseSeconds = static_cast<float>(Logic::RiftSchedule::RiseSeconds),
                CloseSeconds = static_cast<float>(Logic::RiftSchedule::CloseSeconds);
constexpr uint32_t Spark = 0xE07CFF, Mote = 0xC77DFF, Gold = 0xFFE08A;

/// The Abyss Overlord, out of a tear in the air, with four crystals around it.
class OverlordShow final : public BossShow
{
public:
    // The base comes first, since the rig and the instance sets below are made from its Stage and
    // Kit.
    explicit OverlordShow(ViewStage& stage) : BossShow(stage), _boss(stage.Root, stage.Kit)
    {
        // Pieces are in limb order, the same numbers that PieceOf returns and LimbMatrix takes.
        for (const MeshPtr& limb : _boss.LimbMesh)
            Pieces.push_back({&Stage.Set(limb, ShadowCasting::On), 0.65f, {}});
        Hide();
    }

    void Hide() override { _boss.Show(false); }

    void Draw(const RiftMoment& rift) override
    {
        Tear(rift);
        Boss(rift);
        Crystals(rift);
        DrawFallen(rift);
    }

private:
    void Boss(const RiftMoment& rift)
    {
        // Runs from 0 to 1 in 1.6 s after a win; at 1 the body is hidden.
        const float burst = rift.Stage() == RiftStage::Won ? Clamp01(rift.Since(rift.Rift.ClosedAt) / BurstSeconds) : 0;
        const bool shown = burst < 1 && rift.Rift.Standing() && rift.Near;
        _boss.Show(shown);
        OverlordPose pose{.Rise = rift.Risen(), .Burst = burst, .Yaw = Face(rift, shown, 4), .Time = rift.Time(), .Phase = rift.Rift.Phase};
        _boss.Root->SetPose(rift.Centre, Euler(0, pose.Yaw, 0));
        // Has to be known before Swing, which picks an arm that is still on.
        pose.Broken = FollowParts(rift, _boss, shown);
        // End keeps no flag of its own, so this test is what stops its bursts from being thrown
        // every frame. It stands before the return so that a hidden boss doesn't skip it.
        if (rift.Turned && rift.Near)
            End(rift);
        if (!shown)
            return;
        // Reaches 1 when CloseSeconds have passed.
        if (rift.Stage() == RiftStage::Failed)
            pose.Sink = rift.Since(rift.Rift.ClosedAt) / CloseSeconds;
        for (const Strike& strike : rift.Strikes.All())
            Swing(pose, strike, static_cast<float>(strike.HitAt - rift.Now.Now));
        _boss.Pose(pose);
    }

    /// `before`: seconds until it hits.
    static void Swing(OverlordPose& pose, const Strike& strike, float before)
    {
        // The windups last as long as the rules warn of the blow, so they are complete at the
        // moment it hits.
        constexpr float SlamLead = Logic::RiftRules::SlamWarning, SweepLead = Logic::RiftRules::SweepWarning;
        // Everything that isn't a slam is played as a sweep.
        if (strike.Kind != TelegraphKind::Slam)
        {
            // The windup takes the larger value when strikes overlap. After the hit the spin runs
            // from 0 to 1 in 0.75 s: 0.375 s after it, SweepSpin is 0.5.
            if (before > 0 && before <= SweepLead)
                pose.SweepWindup = std::max(pose.SweepWindup, 1 - before / SweepLead);
            else if (before <= 0 && before > -SpinSeconds)
                pose.SweepSpin = -before / SpinSeconds;
            return;
        }
        // Outside this window the strike must leave the pose alone, or an old slam in the list
        // would take the arm from a current one.
        if (before > SlamLead || before <= -StrikeSeconds)
            return;
        if (before > 0)
            pose.SlamWindup = std::max(pose.SlamWindup, 1 - before / SlamLead);
        else
            pose.SlamStrike = -before / StrikeSeconds;
        // Set for the windup and the blow alike; with two slams at once the later one in the list
        // decides.
        pose.SlamArm = ArmFor(strike.Side, pose.Broken);
    }

    /// The arm on that side, or the other one, or -1 once both are off.
    static int ArmFor(int side, uint32_t broken)
    {
        // Bit 0 and bit 1 of `broken` are the arms. With 0b01 a slam on side 0 is given to arm 1;
        // with 0b11 the result is -1.
        const auto whole = [broken](int arm) { return (broken >> arm & 1) == 0; };
        return whole(side) ? side : whole(1 - side) ? 1 - side : -1;
    }

    void End(const RiftMoment& rift)
    {
        if (rift.Stage() == RiftStage::Won)
        {
            Stage.Bursts.Throw(_boss.Heart(),
                               {{Spark, 40, 7, 1.4f, 0.45f, -2}, {Gold, 30, 6, 1.6f, 0.35f, -3}, {Grain::Shard, 18, 8, 1.4f, 1.2f, -9}}, Range);
            Stage.Waves.Spread(rift.Centre, 2, 16, Kit.Shock, rift.Time());
        }
        else if (rift.Stage() == RiftStage::Failed)
        {
            Stage.Bursts.Throw(rift.Centre + Up * 0.5f, {Grain::Dust, 16, 4, 1.6f, 1.6f, -1}, Range);
            Stage.Bursts.Throw(rift.Centre + Up * 2.0f, {Mote, 24, 3, 2, 0.3f, 1}, Range);
        }
    }

    /// Opens while the rift is announced; lets the boss out, and takes it back when it has won.
    void Tear(const RiftMoment& rift)
    {
        float height = 0, width = 0;
        // The stages join without a jump: the warning ends at 7.7 high and 4 wide, which is where
        // rising begins. While the boss comes out the tear flattens to nothing and spreads to 10.
        // After a failure it opens to 6 halfway through and closes again.
        if (rift.Stage() == RiftStage::Warning)
        {
            const float open = Clamp01(rift.Since(rift.Rift.WarnedAt) / WarningSeconds);
            height = 1.2f + 6.5f * open;
            width = 1.5f + 2.5f * open;
        }
        else if (rift.Stage() == RiftStage::Rising)
        {
            const float out = Clamp01(rift.Since(rift.Rift.RisesAt) / RiseSeconds);
            height = 7.7f * (1 - out * out);
            width = 4 + 6 * out;
        }
        else if (rift.Stage() == RiftStage::Failed)
            height = width = 6 * std::sin(Pi * Clamp01(rift.Since(rift.Rift.ClosedAt) / CloseSeconds));
        // Also covers the stages that leave the height at 0.
        if (!rift.Near || height <= 0.05f)
            return;
        // Two sines of unrelated speed make the width waver by up to 6% without a visible rhythm.
        const float t = rift.Time(), wide = width * (1 + 0.06f * std::sin(13 * t) * std::sin(5.3f * t));
        _tear.Add(rift.Centre + Up * 0.05f, Euler(0, Wrap(9 * t, 360), 0), {wide, height, wide});
        for (int i = 0; i < 10; ++i)
        {
            // Ten sparks, each a tenth of the way behind the next, take about 2.9 s to climb. They
            // shrink to nothing at the top, which hides the jump back to the bottom.
            const float rise = Wrap(0.35f * t + 0.1f * i, 1);
            _sparks.Add(rift.Centre + EggModels::Around(0.5f * t + 2.4f * i, 0.6f + 1.4f * rise, height * rise),
                        Euler(0, Wrap(90 * t + 36 * i, 360), 45), Vec3(0.16f * (1 - rise)));
        }
    }

    /// They come down while it rises, and shake the more the more they were hit.
    void Crystals(const RiftMoment& rift)
    {
        const bool rising = rift.Stage() == RiftStage::Rising, failed = rift.Stage() == RiftStage::Failed;
        if (!rift.Near || !(rising || failed || rift.Rift.Fighting()))
            return;
        const float t = rift.Time(), come = rift.Risen(), gone = failed ? Clamp01(rift.Since(rift.Rift.ClosedAt) / CloseSeconds) : 0;
        const float drop = -9 * (1 - come) * (1 - come) - 9 * gone * gone;
        for (int i = 0; i < FirstLimb; ++i)
        {
            // While the boss still rises, hit points are ignored and the full ring is shown; after
            // that a broken crystal is left out.
            if (!rising && rift.Rift.HpOf(i) == 0)
                continue;
            // No shake at full health, 0.03 at half, nearly 0.06 just before it breaks.
            const float shake = rift.Rift.Fighting() ? 0.06f * (1 - rift.Rift.HpShare(i)) : 0;
            const Vec3 sway(shake * std::sin(31 * t + i), drop + 0.18f * std::sin(1.6f * t + 1.7f * i), shake * std::cos(27 * t + i));
            _crystals.Add(rift.Rift.PartPoint(i, rift.Now.Now) + sway, Euler(0, Wrap(35 * t + 90 * i, 360), 8 * std::sin(0.8f * t + i)),
                          Vec3(0.6f + 0.4f * come));
        }
    }

    // Crystals, numbered below FirstLimb, and the body give -1: they leave nothing lying on the
    // ground.
    int PieceOf(int part) const override { return part >= FirstLimb && part < Logic::RiftRules::Body ? part - FirstLimb : -1; }
    Mat4 PlaceOf(int piece) const override { return _boss.LimbMatrix(piece); }
    Vec3 HangsAt(int piece) const override { return _boss.LimbRestPoint(piece); }

    /// Arms topple to the sides, legs to the front: they all fit beside each other.
    void Settle(int piece, Fallen& fall) const override
    {
        // Pieces 0 and 1 are the arms, the rest are legs.
        const bool arm = piece < 2;
        Vec3 out = fall.From - _boss.Root->Position();
        out.y = 0;
        // A limb right above the root has no direction to normalise, so odd pieces go right and
        // even ones left.
        if (glm::dot(out, out) < 1e-4f)
            out = _boss.Root->Rotation() * Right * (piece % 2 ? 1.0f : -1.0f);
        // Legs go mostly forward with a slight lean to their own side, so that they don't end up
        // on top of each other.
        out = Normalize(arm ? out : _boss.Root->ForwardAxis() + 0.35f * Normalize(out));
        // The limb keeps the yaw it had, then tips about a level axis across `out`, which swings
        // its lower end outward. Just under 90 degrees leaves it slightly tilted.
        fall.RestTurn = AngleAxis(arm ? -88 : -84, glm::cross(Up, out)) * Euler(0, EulerAngles(fall.FromTurn).y, 0);
        const Vec3 at = fall.From + out * (arm ? 0.8f : 1.6f);
        fall.RestAt = {at.x, arm ? 0.65f : 0.7f, at.z};
    }

    // The body is neither a crystal nor a piece, so nothing is thrown for it here.
    void Break(int part, const Vec3& at) override
    {
        if (part < FirstLimb)
            Stage.Bursts.Throw(at, {{Grain::Shard, 14, 5.5f, 1.1f, 0.9f, -9}, {Spark, 18, 4, 0.8f, 0.3f, -2}, {Gold, 6, 3, 0.6f, 0.2f, -1}}, Range);
        else if (PieceOf(part) >= 0)
            Stage.Bursts.Throw(at, {{Spark, 22, 4.5f, 0.9f, 0.32f, -3}, {Grain::Shard, 8, 4, 1, 0.7f, -9}}, Range);
    }

    OverlordRig _boss;
    InstanceBatch& _tear = Stage.Batch(Kit.TearMesh(), Kit.Rift);
    InstanceSet& _crystals = Stage.Set(Kit.AbyssCrystalMesh());
    InstanceSet& _sparks = Stage.Gems(Spark);
};

}

// The way in for other code, as the class itself is local to this file.
std::unique_ptr<BossShow> MakeOverlordShow(ViewStage& stage) { return std::make_unique<OverlordShow>(stage); }

}
