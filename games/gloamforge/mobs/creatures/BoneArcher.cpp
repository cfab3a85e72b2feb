/*
 * Poses one archer mob and its bow, frame by frame. Shoots empties the draw, sets the string
 * quivering and books the next draw, and Move carries this on until the bow is full again. The
 * order inside Move matters: the walking pose comes first, AimArms blends the aiming pose over it,
 * and BendBow then fits the string to where bow and hand have ended up. The shares _draw and _aim
 * run separately, so the archer can keep its aim while the bow is empty.
 */
#include "games/gloamforge/mobs/CreatureView.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::Flat::LengthXZ;

namespace
{

/// It turns its side to whoever it aims at, and draws a bow whose string follows the hand.
class BoneArcherView final : public CreatureView
{
public:
    BoneArcherView(Surroundings& around, const MobNet& mob) : CreatureView(around, mob, {}, MobColors::BoneDust) {}

    std::optional<Vec3> Muzzle() const override { return IsCrumbling() ? std::nullopt : std::optional(Feet() + Up * 1.4f); }
    void Shoots() override
    {
        _draw = 0.0f;
        _release = ReleaseSeconds;
        // Until this time Move treats the bow as not being drawn, even if the archer still aims.
        _redrawAt = Around.Now + 0.45;
    }

private:
    static constexpr float ReleaseSeconds = 0.3f;

    bool Aims() const { return State() == MobState::Aim; }
    void SoundDraw() const { Around.SoundWithin(24.0f, "archer.draw", Feet() + Up * 1.4f, 0.85f, {0.95f, 1.05f}); }

    void StateChanges(MobState state) override
    {
        CreatureView::StateChanges(state);
        if (Aims())
            _release = ReleaseSeconds;
        // With a redraw pending the sound is left to Move, which plays it when the time comes.
        // Otherwise one draw could be heard twice.
        if (state == MobState::Aim && !_redrawAt)
            SoundDraw();
    }

    float Move() override
    {
        Follow(6.0f, 10.0f);
        if (_redrawAt && *_redrawAt <= Around.Now)
        {
            // The time is cleared even if the archer no longer aims. Left set, it would keep the
            // next draw silent at its start.
            _redrawAt.reset();
            if (Aims())
                SoundDraw();
        }
        const bool draws = Aims() && !_redrawAt;
        // The draw fills slowly and empties fast, so an aim that is broken off lets the string go
        // quickly.
        Toward(_draw, draws ? 1.0f : 0.0f, draws ? 1.1f : 6.0f);
        Toward(_aim, Aims() ? 1.0f : 0.0f, Aims() ? 4.0f : 2.5f);
        Drain(_release);

        if (Stride(1.3f) && Speed > 0.5f)
            Around.SoundWithin(12.0f, "step", Feet(), 0.16f, {1.35f, 1.55f});
        const float step = Walk(Clamp01(Speed / 2.2f), 30.0f, 32.0f), aim = SmoothStep(_aim);
        SetBody({Shake(0.05f), 0, 0});
        Turn(Parts.Chest, 2.0f, 32.0f * aim);
        Turn(Parts.ArmL, 4.0f + 0.6f * step, 0, -6);
        Turn(Parts.ForeL, -14);
        Turn(Parts.ArmR, 4.0f - 0.6f * step, 0, 6);
        Turn(Parts.ForeR, -14);
        // This has to follow the turns above, because it blends from the rotations they have just
        // written. Below this share the walking pose stands alone, and _pitch keeps its last
        // value.
        if (aim > 0.001f)
            AimArms(aim);
        BendBow();
        Turn(Parts.Head, Lerp(4.0f * Sway(0.4f), -0.5f * _pitch, aim), Lerp(18.0f * Sway(0.31f), -30.0f, aim),
             3.0f * (1.0f - aim) * Around.Wave(0.27f));
        Turn(Parts.Jaw, 4.0f * aim + 16.0f * _release / ReleaseSeconds);
        return 0.42f + 0.12f * Noise(static_cast<float>(3.0 * Around.Now), Seed) + 0.53f * _draw;
    }

    /// Up or down to the nearest player in front of it.
    float PitchToPrey() const
    {
        constexpr float Far = 18.0f, Beside = 0.5f, FacingCos = 0.7f, Steepest = 40.0f;
        const Vec3 from = Feet() + Up * 1.45f, ahead = Place().ForwardAxis();
        // The limit shrinks to the distance of each player that passes, so the last one to pass is
        // the nearest. If nobody does, the pitch is 0 and the archer aims level.
        float nearest = Far, pitch = 0.0f;
        for (const Surroundings::Player& player : Around.Players)
        {
            const Vec3 way = player.Feet + Up * 1.2f - from;
            const float distance = glm::length(way), across = LengthXZ(way);
            // The cosine 0.7 lets in about 45 degrees to either side. The test against Beside must
            // stand before the division, which would otherwise meet a length of zero for a player
            // straight above or below.
            if (player.Down || distance > nearest || across < Beside || (ahead.x * way.x + ahead.z * way.z) / across < FacingCos)
                continue;
            nearest = distance;
            // A player on the same ground 10 m away has way.y = 1.2 - 1.45 = -0.25, which gives
            // about -1.4 degrees.
            pitch = std::clamp(std::atan2(way.y, across) * RadToDeg, -Steepest, Steepest);
        }
        return pitch;
    }

    void AimArms(float share)
    {
        Near(_pitch, PitchToPrey(), 6.0f);
        const float radians = _pitch * DegToRad, unit = Parts.Unit;
        const Quat frame = Parts.Root->Rotation();
        const Vec3 ahead = frame * Vec3(0, std::sin(radians), std::cos(radians));
        Point(*Parts.ArmL, -Up, ahead, share);
        Parts.ForeL->SetLocalRotation(Slerp(Parts.ForeL->LocalRotation(), NoRotation, share));
        // The hand's goal lies behind the bow on the line of aim, 2.4 units back when empty and
        // 10.9 at full draw. The bow's position is read after the left arm has been posed.
        Reach({Parts.ArmR, Parts.ForeR, 5.5f * unit, 6.2f * unit}, Parts.Bow->Position() - ahead * (unit * (2.4f + 8.5f * _draw)),
              Parts.ArmR->Position() + frame * Vec3(0.6, -0.2, -0.5), share);
    }

    /// The string is two halves that meet where it is pulled. Just after a shot it quivers.
    void BendBow()
    {
        if (_draw <= 0.001f && _release <= 0.0f)
        {
            // The rest pose is written once, on the first idle frame; _slack then skips it until
            // the string moves again.
            if (!std::exchange(_slack, true))
            {
                for (Object* half : {Parts.StringTop, Parts.StringBottom})
                {
                    Turn(half, 0);
                    Size(half, One);
                }
                Size(Parts.Nock, Zero);
            }
            return;
        }
        _slack = false;
        const Vec3 top = Parts.StringTop->Position(), bottom = Parts.StringBottom->Position(), middle = (top + bottom) * 0.5f;
        const Vec3 grip = Parts.Bow->Position(), hand = Parts.Nock->Position();
        // A quiver swings by at most a quarter of the way to the grip and dies out with _release.
        // Otherwise the string closes in on the hand: at draw 0.1 it has gone 30 percent of the
        // way, and from a third on it stays with the hand.
        const Vec3 pull = _release > 0.0f ? (grip - middle) * (_release / ReleaseSeconds * 0.25f * std::sin(70.0f * _release))
                                          : (hand - middle) * Clamp01(3.0f * _draw);
        Stretch(*Parts.StringTop, -Forward, middle + pull - top);
        Stretch(*Parts.StringBottom, Forward, middle + pull - bottom);
        Size(Parts.Nock, _draw > 0.12f ? One : Zero);
        // Grip and hand at the same spot would leave no direction to point in.
        if (_draw > 0.12f && glm::distance(grip, hand) > 0.001f)
            Point(*Parts.Nock, Forward, grip - hand);
    }
    void Stretch(Object& half, const Vec3& rest, const Vec3& way)
    {
        Point(half, rest, way);
        // A half that spans 8.6 units has scale 1, and one that has to span 10.75 has 1.25.
        Size(&half, {1, 1, glm::length(way) / (8.6f * Parts.Unit)});
    }

    float _draw = 0.0f;       ///< Share of a full draw.
    float _aim = 0.0f;        ///< Share of the aiming pose.
    float _release = 0.0f;    ///< Seconds that the string quivers on.
    float _pitch = 0.0f;      ///< Degrees, up is positive.
    // Time at which the next draw may begin; empty when no shot has to be waited out.
    std::optional<double> _redrawAt;
    bool _slack = false;
};

}

std::unique_ptr<MobView> Kinds::BoneArcher(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<BoneArcherView>(around, mob);
}

}
