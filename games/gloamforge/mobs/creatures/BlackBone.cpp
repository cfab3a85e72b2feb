/*
 * Poses and voices one sword-bearing mob, frame by frame. Move follows the mob, sets the walking
 * pose, then lays the stroke, the glance and the rattle over it, and returns the glow for that
 * frame. A Withered event starts a stroke through Lunge, and Strike reads its progress from
 * StrikeShare. The share _lean grows while the mob hunts and tilts sword arm, chest and head
 * together.
 */
#include "games/gloamforge/mobs/CreatureView.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// A swordsman that moves in jerks.
class BlackBoneView final : public CreatureView
{
public:
    BlackBoneView(Surroundings& around, const MobNet& mob)
        : CreatureView(around, mob, {"blackbone.strike", 0.9f, {0.92f, 1.06f}, 0.5f, true}, MobColors::BlackBoneDust)
    {
    }

    void Happens(const StageEventNet& event) override
    {
        // A Withered event that comes while MayStrike says no is dropped; it does not reach the
        // base class either.
        if (event.Kind != CraftEventKind::Withered)
            CreatureView::Happens(event);
        else if (MayStrike())
            Lunge();
    }

private:
    bool Hunts() const { return State() == MobState::Chase || State() == MobState::Attack; }

    float Move() override
    {
        Follow(6.0f, 10.0f);
        if (Stride(1.9f) && Speed > 0.5f)
            Around.SoundWithin(12.0f, "step", Feet(), 0.2f, {1.05f, 1.2f});
        const float step = Walk(Clamp01(Speed / 3.6f), 26.0f, 12.0f);
        SetBody({Shake(0.05f), 0, 0});
        Toward(_lean, Hunts() ? 1.0f : 0.0f, 2.0f);
        Turn(Parts.ArmL, -0.35f * step, 0, -5);
        Turn(Parts.ForeL, -8);
        Strike(0.15f * step - 10.0f * _lean - 16.0f);
        Look();
        Rattle();
        return 0.5f + 0.06f * Sway(2.1f) + 0.35f * StrikeSwell();
    }

    /// Up behind the head, down, and back to rest.
    void Strike(float rest)
    {
        // The arm winds up until share 0.38, cuts until 0.62, holds, and goes back from 0.75 to 1.
        // At 0.5 the cut is half done, so the arm is midway between -165 and -20, at -92.5
        // degrees. Shares 0 and 1 both give the rest pose, so a stroke begins and ends without a
        // jump.
        const float share = StrikeShare();
        const float wind = SmoothStep(share / 0.38f), cut = SmoothStep((share - 0.38f) / 0.24f), back = SmoothStep((share - 0.75f) * 4.0f);
        Turn(Parts.ArmR, Lerp(Lerp(Lerp(rest, -165.0f, wind), -20.0f, cut), rest, back), 0, 6);
        Turn(Parts.Blade, Lerp(Lerp(30.0f - 40.0f * wind, 60.0f, cut), 30.0f, back));
        Turn(Parts.ForeR, -12.0f - 18.0f * Clamp01((1.0f - cut) * wind));
        Turn(Parts.Chest, 3.0f + 7.0f * _lean, (1.0f - back) * (18.0f * wind - 48.0f * cut));
    }

    void Look()
    {
        if (Around.Now >= _nextLook)
        {
            // A hunter glances at most 12 degrees aside. The goal stays put until _nextLook while
            // the head closes in on it, which makes the jerks.
            const float far = Hunts() ? 12.0f : 40.0f;
            _nextLook = Around.Now + Uniform(0.9f, 2.6f);
            _lookYaw = Uniform(-far, far);
        }
        Near(_headYaw, _lookYaw, 22.0f);
        Turn(Parts.Head, 2.0f - 4.0f * _lean, _headYaw);
        Turn(Parts.Jaw, 2.0f + 14.0f * StrikeSwell());
    }

    void Rattle()
    {
        // Without an eye NextSound stays as it is, so an overdue rattle comes as soon as there is
        // one.
        if (!Around.Eye || Around.Now < NextSound)
            return;
        const bool walks = Speed > 0.5f;
        NextSound = Around.Now + (walks ? Uniform(1.3f, 2.4f) : Uniform(4.0f, 8.0f));
        Around.SoundWithin(14.0f, "blackbone.rattle", Feet() + Up * 1.6f, walks ? 0.6f : 0.4f, {0.92f, 1.08f});
    }

    float _lean = 0.0f;
    float _headYaw = 0.0f, _lookYaw = 0.0f;
    double _nextLook = 0.0;
};

}

std::unique_ptr<MobView> Kinds::BlackBone(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<BlackBoneView>(around, mob);
}

}
