/*
 * Shows a block-like mob whose lid opens to peek or to shoot. The wanted lid height comes from the
 * state and, for a moment, from the server's announcement; Move eases _lid toward it, and body
 * yaw, head and twitch all depend on how far it is open. Shoots resets the charge and starts the
 * recoil, which Move then plays out. Opening can be reported by both an event and a state change,
 * and both go through SoundOpen.
 */
#include "games/gloamforge/mobs/CreatureView.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// Shut, it is a block among blocks. Somebody lives in it.
class ShellView final : public CreatureView
{
public:
    ShellView(Surroundings& around, const MobNet& mob) : CreatureView(around, mob, {}, MobColors::ShellDust), _yaw(Square(mob.YawDegrees())) {}

    void Happens(const StageEventNet& event) override
    {
        // A hit on the closed shell gets a short flinch and a clunk in place of the usual
        // handling.
        if (event.Kind == CraftEventKind::ZombieHit && State() == MobState::Shut)
        {
            Hurt = 0.15f;
            Around.Sound("shell.clunk", Feet() + Up * 0.5f, 0.85f, {0.92f, 1.08f});
        }
        else if (event.Kind == CraftEventKind::ShellOpens)
        {
            // The announcement holds for 0.4 seconds, so the lid can start to move before the
            // state itself says so.
            _wantFor = 0.4f;
            _want = event.Detail().OpensToShoot() ? 1.0f : Peeking;
            SoundOpen();
        }
        else
            CreatureView::Happens(event);
    }

    std::optional<Vec3> Muzzle() const override { return IsCrumbling() ? std::nullopt : std::optional(Feet() + Up * 0.5f); }
    void Shoots() override
    {
        _charge = 0.0f;
        _chargeHold = 0.4f;
        _recoil = 0.25f;
    }

private:
    static constexpr float Peeking = 0.35f;

    // Rounds to the nearest quarter turn: 130 / 90 is 1.44, which becomes 1 and so 90 degrees.
    static float Square(float yaw) { return 90.0f * static_cast<float>(RoundToInt(yaw / 90.0f)); }
    static bool IsOpen(MobState state) { return state == MobState::Peek || state == MobState::Aim; }

    void SoundOpen()
    {
        // Whichever report of an opening comes first plays the sound; a second within 0.8 seconds
        // stays silent.
        if (Around.Now - _openedAt < 0.8)
            return;
        _openedAt = Around.Now;
        Around.SoundWithin(24.0f, "shell.open", Feet() + Up * 0.6f, 0.8f, {0.94f, 1.06f});
    }
    void StateChanges(MobState state) override
    {
        CreatureView::StateChanges(state);
        // State() is read here as the state being left, the argument as the one being entered.
        // Changing between Peek and Aim makes no lid sound.
        if (State() == MobState::Shut && IsOpen(state))
            SoundOpen();
        else if (state == MobState::Shut && IsOpen(State()))
            Around.SoundWithin(24.0f, "shell.shut", Feet() + Up * 0.6f, 0.7f, {0.94f, 1.06f});
    }

    float Move() override
    {
        const bool aims = State() == MobState::Aim;
        float wanted = aims ? 1.0f : State() == MobState::Peek ? Peeking : 0.0f;
        // The announcement can raise the lid above what the state asks for, but not lower it.
        if (_wantFor > 0.0f)
            wanted = std::max(wanted, _want);
        Drain(_wantFor);
        Toward(_lid, wanted, wanted > _lid ? 3.5f : 2.5f);

        // It turns only while it is shut, and always sits square among the blocks.
        if (_lid < 0.02f)
            _yaw = Square(TargetYaw);
        Place().SetPose(Target(), Euler(0, _yaw, 0));
        SetBody({Shake(0.03f, 60.0f), 0, 0});

        Drain(_recoil);
        // _recoil runs from 0.25 to 0, so the sine covers exactly half a turn: one kick that peaks
        // at 0.125 seconds and ends at rest.
        const float open = SmoothStep(_lid), kick = std::sin(4 * Pi * _recoil);
        Turn(Parts.Lid, -(64.0f * open + 8.0f * kick + Twitch(open)));
        Look(open, aims);
        Charge(aims);
        return Around.Calm ? 0.95f : 0.85f + 0.15f * Sway(14.0f);
    }

    /// A shut lid moves now and then, just enough to be noticed.
    float Twitch(float open)
    {
        constexpr float Seconds = 0.3f;
        Drain(_twitch);
        // NextSound serves as the clock for the twitch here; no sound goes with it.
        if (open < 0.01f && Around.Now >= NextSound)
        {
            _twitch = Seconds;
            NextSound = Around.Now + Uniform(4.0f, 9.0f);
        }
        // The amplitude falls from 1.6 degrees to 0 with the time left, while 70 * 0.3 = 21
        // radians give nearly seven little jerks.
        return _twitch / Seconds * 1.6f * std::abs(std::sin(70.0f * _twitch));
    }

    void Look(float open, bool aims)
    {
        const bool isOut = open >= 0.06f;
        Size(Parts.Head, isOut ? One : Zero);
        if (!isOut)
            return;
        // The shell keeps its yaw while open, so the head does the turning, up to 50 degrees to
        // either side before the idle sway is added.
        const float yaw = std::clamp(DeltaAngle(_yaw, TargetYaw), -50.0f, 50.0f) + (aims ? 0.0f : 14.0f * Sway(0.7f));
        Parts.Head->SetLocalPosition(Parts.HeadRest + Vec3(0, 1.2f + 3.2f * open, 0.6f * open) * Parts.Unit);
        Turn(Parts.Head, 3.0f * Sway(0.9f), yaw, (1.0f - open) * 4.0f * Sway(0.53f));
    }

    /// What it is about to shoot grows before its face.
    void Charge(bool aims)
    {
        // For 0.4 seconds after a shot the charge is held at nothing, so the glow does not grow
        // back at once while it still aims.
        Drain(_chargeHold);
        if (_chargeHold > 0.0f)
            _charge = 0.0f;
        else
            Toward(_charge, aims ? 1.0f : 0.0f, aims ? 1.0f / 0.6f : 5.0f);
        Size(Parts.Glint, _charge > 0.02f ? Vec3(0.3f + 0.7f * _charge) : Zero);
    }

    float _lid = 0.0f;                            ///< 0..1
    float _want = 0.0f, _wantFor = 0.0f;          ///< As the server has announced; seconds left.
    float _yaw;
    float _charge = 0.0f;                         ///< 0..1
    float _chargeHold = 0.0f, _recoil = 0.0f, _twitch = 0.0f;    ///< Seconds left.
    double _openedAt = -10.0;
};

}

std::unique_ptr<MobView> Kinds::Shell(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<ShellView>(around, mob);
}

}
