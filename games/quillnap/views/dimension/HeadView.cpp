/*
 * Draws the room's roaming monsters, the rings where they will land, and the sparks when they
 * rise, are stunned or go down. `Draw` compares each slot's state with that of the last frame to
 * notice who has come back, then hands the head to `Walking` or `Fallen`. `Walking` gets its
 * posture from `PoseOf`, which also draws the landing ring on the way. Attacks and falls are timed
 * by `now.Now`, which the monsters' own times refer to; swaying and rising use `now.Time`.
 */
#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/HealthBars.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

using namespace SparkColours;

constexpr float Range = 120;
constexpr float RiseSeconds = 0.8f, RiseFrom = 1.6f;        // out of the ground
constexpr double LieSeconds = 3, SinkSeconds = 1.5;         // once knocked down
constexpr float LungeHeight = 1.4f;
constexpr Vec3 FaceAt = DimensionModels::HeadAt + Vec3(0, 0.248f, 0.341f);

/// The pumpkin heads that roam the dimension: they amble, crouch and shiver over a red ring, jump, and fall on their faces.
class HeadView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        // The arrays below have `Slots` entries, so a longer list must not be followed past them.
        const int count = std::min(Room.Monsters.Count(), HeadRules::Slots);
        for (int i = 0; i < count; ++i)
        {
            const MonsterNet& head = Room.Monsters[i];
            // Stored before the loop can skip this head, so a change that happens out of sight
            // isn't taken for a new one later.
            const HeadState before = std::exchange(_shown[i], head.StateKind());
            const Vec3 at = head.PositionAt(now.Now);
            // Dated back by the whole rise, which makes `Walking` show the head at full height at
            // once.
            if (!_known)
                _roseAt[i] = now.Time - RiseSeconds;
            else if (head.Alive() && (before == HeadState::Gone || before == HeadState::Down))
            {
                _roseAt[i] = now.Time;
                Stage.Bursts.Throw(at + Up * 0.3f, {Orange, 12, 2.2f, 0.8f, 0.12f, -3}, Range);
            }
            if (head.StateKind() == HeadState::Gone || now.InValley() || !now.Sees(at, Range, 4))
                continue;
            if (head.Down())
                Fallen(head, at, now.Now);
            else
                Walking(head, at, i, now);
        }
        // Stays false while the list is empty, so the first heads to appear count as having been
        // there. If the list empties again, the next ones do too.
        _known = count > 0;
    }

    void OnEvent(const EggEvent& e, const Moment&) override
    {
        if (e.Kind == EggEventKind::HeadStunned)
            Stage.Bursts.Throw(e.Point() + Up * 0.4f, {Orange, 14, 3.4f, 0.6f, 0.13f, -4}, Range);
        if (e.Kind != EggEventKind::HeadDown)
            return;
        Stage.Bursts.Throw(e.Point() + Up * 0.8f, {{Orange, 18, 3.2f, 1, 0.14f, -5}, {Candle, 10, 2.6f, 0.9f, 0.12f, -5}}, Range);
        if (e.UnderBloodMoon())
            Stage.Bursts.Throw(e.Point() + Up * 0.8f, {0xFF5A4F, 10, 3, 0.9f, 0.12f, -4}, Range);
    }

private:
    // The order is that of `_heads`, which `Place` indexes with these values.
    enum Face { Calm, Angry, Dazed };

    /// How a head holds itself, in metres and degrees.
    struct Pose
    {
        float Hop = 0, Pitch = 0, Roll = 0, Height = 1, Glow = 1.15f;
        Face Look = Calm;
    };

    Pose PoseOf(const MonsterNet& head, const Vec3& at, int i, const Moment& now)
    {
        const float t = now.Time;
        switch (head.StateKind())
        {
        case HeadState::Telegraph:
        {
            // Goes from 0 at the warning's start to 1 at the jump; it fills the ring and
            // strengthens the shiver alike.
            const float near = 1 - Clamp01(static_cast<float>(head.SecondsToLunge(now.Now) / HeadRules::TelegraphSeconds));
            Ring(head.Landing(), near);
            return {.Pitch = 12 * near, .Roll = 4 * near * std::sin(40 * t), .Height = 1 - SmoothStep(0, 0.2f, near), .Glow = 1.7f, .Look = Angry};
        }
        case HeadState::Lunge:
        {
            const float left = Clamp01(static_cast<float>(head.SecondsToLand(now.Now) / HeadRules::LungeSeconds));
            // `left` falls from 1 to 0, so the arc is 0 at take-off and landing and 1 halfway,
            // where the hop reaches 1.4 metres.
            const float arc = std::sin(Pi * (1 - left));
            Ring(head.Landing(), 1);
            return {.Hop = LungeHeight * arc, .Pitch = 30 * arc, .Glow = 1.7f, .Look = Angry};
        }
        case HeadState::Recover:
        {
            // `head.At` is the moment the recovery ends, so `done` runs from 0 to 1 toward it.
            const float done = 1 - Clamp01(static_cast<float>((head.At - now.Now) / HeadRules::RecoverSeconds));
            // Doubling `done` has the head upright after half the time: it starts at 75 degrees,
            // is at 37.5 after a quarter, and spends the second half standing.
            const float face = 1 - SmoothStep(0, 1, 2 * done);
            return {.Hop = 0.2f * face, .Pitch = 75 * face};
        }
        default:
            break;
        }
        const Vec3 way = head.Landing() - at;
        // With its goal less than 0.1 metres away it only rocks on the spot; otherwise it hops
        // along.
        if (LengthXZ(way) < 0.1f)
            return {.Roll = 3 * std::sin(1.3f * t + i)};
        const float step = std::sin(7 * t + 1.7f * i);
        // The hop takes the absolute value and the roll doesn't: two hops for each sway, one
        // leaning to either side.
        return {.Hop = 0.14f * std::abs(step), .Pitch = 6, .Roll = 6 * step};
    }

    void Walking(const MonsterNet& head, const Vec3& ground, int i, const Moment& now)
    {
        const Pose pose = PoseOf(head, ground, i, now);
        const float risen = SmoothStep(0, 1, (now.Time - _roseAt[i]) / RiseSeconds);
        // Starts 1.6 metres below the ground and comes up as `risen` goes to 1.
        const Vec3 at = ground + Up * (pose.Hop - RiseFrom * (1 - risen));
        // Yaw comes first, so pitch and roll lean the head in its own directions and not the
        // world's.
        const Quat turn = Euler(0, head.Yaw(), 0) * Euler(pose.Pitch, 0, pose.Roll);
        Place(Compose(at, turn, {1, pose.Height, 1}), pose.Look, 4 * std::sin(1.1f * now.Time + i));
        _glows.Add(at + turn * FaceAt, now.Eye.Turn, Vec3(pose.Glow));
        // Unhurt heads show no bar; the margin keeps a rounding error from bringing one up.
        if (head.HpShare() < 0.999f)
            _bars.Add(at + Up * 2.3f, head.HpShare(), now.Eye.Turn);
    }

    /// On its back, until the ground takes it.
    void Fallen(const MonsterNet& head, const Vec3& at, double now)
    {
        // `head.At` is when it returns, so taking off the respawn time gives when it fell. No
        // event is needed, and a player who joins late sees the same stage of the fall.
        const double age = now - (head.At - HeadRules::RespawnSeconds);
        if (age > LieSeconds + SinkSeconds)
            return;
        // 0 for the first 3 seconds. At an age of 3.75 it is 0.5, which puts the body at ground
        // level and 0.55 of its size.
        const float sunk = Clamp01(static_cast<float>((age - LieSeconds) / SinkSeconds));
        Place(Compose(at + Up * (0.25f - 0.5f * sunk), Euler(0, head.Yaw(), 0) * Euler(-80, 0, 0), Vec3(1 - 0.9f * sunk)), Dazed, 20);
    }

    void Place(const Mat4& body, Face face, float tilt)
    {
        _bodies.Add(body);
        _heads[face]->Add(body * Compose(DimensionModels::HeadAt, Euler(0, 0, tilt), One));
    }

    /// Where it will land: full when it jumps.
    void Ring(const Vec3& at, float full)
    {
        constexpr float Radius = HeadRules::HitRadius;
        // The lower limit keeps the disc from being scaled to nothing when the warning begins.
        const float filled = std::max(Radius * full, 0.05f);
        _ringEdge.Add(at + Up * 0.04f, NoRotation, {Radius, 1, Radius});
        _ringFill.Add(at + Up * 0.04f, NoRotation, {filled, 1, filled});
    }

    std::array<HeadState, HeadRules::Slots> _shown{};    // in the last frame
    std::array<float, HeadRules::Slots> _roseAt{};
    bool _known = false;                                 // those that were there from the beginning don't rise
    InstanceSet& _bodies = Stage.Set(Kit.HeadBodyMesh(), ShadowCasting::On);
    std::array<InstanceSet*, 3> _heads{&Stage.Set(Kit.HeadMesh(Calm), ShadowCasting::On), &Stage.Set(Kit.HeadMesh(Angry), ShadowCasting::On),
                                       &Stage.Set(Kit.HeadMesh(Dazed), ShadowCasting::On)};
    InstanceBatch& _glows = Stage.Glows(Kit.PumpkinGlow);
    HealthBars _bars{Stage};
    InstanceBatch& _ringEdge = Stage.Batch(Kit.RingMesh(), Kit.TelegraphEdge);
    InstanceBatch& _ringFill = Stage.Batch(Kit.DiscMesh(), Kit.TelegraphFill);
};

const bool Joined = EggViews::Join<HeadView>();

}

}
