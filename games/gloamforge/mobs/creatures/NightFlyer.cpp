/*
 * Flies a winged mob on the client. Move eases the shown position toward the networked target and
 * measures a velocity from the steps really shown, and that velocity drives yaw, bank, tilt and
 * wing beat. Flap reads _velocity and _fold, so Move has to update both before calling it. The
 * swoop sound comes from an event, while the folding of the wings follows the mob's state.
 */
#include "games/gloamforge/mobs/CreatureView.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::Flat::LengthXZ;

namespace
{

/// It glides, leans into turns and folds its wings to dive.
class NightFlyerView final : public CreatureView
{
public:
    // _last starts at the current feet, so the first frame does not measure a velocity from the
    // origin. The random first wait keeps flyers created together from flapping in unison.
    NightFlyerView(Surroundings& around, const MobNet& mob)
        : CreatureView(around, mob, {"animal.bite", 0.8f, {1.1f, 1.25f}, 0.4f, true}, MobColors::HideDust), _last(Feet()),
          _nextFlap(around.Now + Uniform(0.5f, 3.0f))
    {
        Weight = 9.8f;
    }

    void Happens(const StageEventNet& event) override
    {
        if (event.Kind == CraftEventKind::Swoop)
            Around.Sound("flyer.swoop", Feet(), 1.0f, {0.94f, 1.06f});
        else
            CreatureView::Happens(event);
    }

private:
    float Move() override
    {
        // The floor keeps the divisions below finite when a frame has no length.
        const float dt = std::max(Around.Dt, 0.0001f);
        // Farther than 10 units from the target it jumps there instead of gliding across the gap.
        const Vec3 now = glm::distance(Feet(), Target()) > 10.0f ? Target() : Zuvo::Approach(Feet(), Target(), 8.0f, Around.Dt);
        _velocity = Zuvo::Approach(_velocity, (now - _last) / dt, 6.0f, Around.Dt);
        _last = now;
        const float across = LengthXZ(_velocity), before = HeadingOf(Place().ForwardAxis());
        // Below 1.2 across the ground the direction of the velocity means little, so the yaw sent
        // for the mob is used.
        const float yaw = across > 1.2f ? HeadingOf(_velocity) : TargetYaw;
        Place().SetPose(now, Slerp(Place().Rotation(), Euler(0, yaw, 0), 1.0f - std::exp(-5.0f * Around.Dt)));
        // Bank follows the turn made in this very frame: 90 degrees a second asks for 31.5
        // degrees, and the clamp holds from about 129 on.
        Near(_bank, std::clamp(-0.35f * DeltaAngle(before, HeadingOf(Place().ForwardAxis())) / dt, -45.0f, 45.0f), 4.0f);
        // Falling tilts it forward, climbing back. Falling at 3 while moving 3 across gives 45
        // degrees; the floor of 0.5 tempers the angle when it hardly moves across.
        Near(_tilt, std::clamp(std::atan2(-_velocity.y, std::max(across, 0.5f)) * RadToDeg, -35.0f, 65.0f), 5.0f);

        const bool swoops = State() == MobState::Swoop;
        Toward(_fold, swoops ? 1.0f : 0.0f, swoops ? 4.0f : 1.6f);
        Flap();
        Turn(Parts.Body, _tilt + Shake(8.0f), 0, _bank);
        Turn(Parts.Head, 8.0f - 0.3f * _tilt + 22.0f * StrikeSwell(), 8.0f * Sway(0.5f));
        Turn(Parts.Tail, 6.0f * Sway(2.1f) - 0.3f * _tilt, 10.0f * Sway(1.3f));
        Screech();
        return swoops ? 1.0f : 0.85f + 0.05f * Sway(1.7f);
    }

    /// In bursts, and as long as it climbs. The outer half of a wing comes a little later.
    void Flap()
    {
        const float climb = Clamp01((_velocity.y - 0.4f) / 2.5f);
        Drain(_flapFor);
        if (Around.Now >= _nextFlap)
        {
            _nextFlap = Around.Now + Uniform(2.5f, 5.0f);
            _flapFor = Uniform(0.7f, 1.4f);
        }
        // Folded wings do not beat. Otherwise the stronger of climb and burst counts, and a burst
        // is worth 0.6.
        const float strength = (1.0f - _fold) * std::max(climb, _flapFor > 0.0f ? 0.6f : 0.0f);
        // The floor of 0.15 keeps the phase running while it glides, so a new burst does not start
        // from a frozen wing. Wrapping at one full turn is seamless, because the phase goes into
        // sines unscaled.
        _beat = Wrap(_beat + (4.5f + 3.5f * climb) * 2 * Pi * Around.Dt * std::max(strength, 0.15f), 2 * Pi);
        const float glide = 4.0f * (1.0f - _fold) * Sway(1.3f);
        const float inner = 8.0f + glide + 40.0f * strength * std::sin(_beat);
        const float outer = 6.0f + 0.5f * glide + 32.0f * strength * std::sin(_beat - 0.9f);
        Turn(Parts.WingL, 0, -55.0f * _fold, -inner);
        Turn(Parts.WingL2, 0, -28.0f * _fold, -outer);
        Turn(Parts.WingR, 0, 55.0f * _fold, inner);
        Turn(Parts.WingR2, 0, 28.0f * _fold, outer);
    }

    void Screech()
    {
        if (!Around.Eye || Around.Now < NextSound)
            return;
        NextSound = Around.Now + Uniform(7.0f, 15.0f);
        Around.SoundWithin(36.0f, "flyer.screech", Parts.Head->Position(), 0.8f, {0.9f, 1.1f});
    }

    Vec3 _last, _velocity{0.0f};
    float _bank = 0.0f, _tilt = 0.0f;       ///< Degrees
    float _fold = 0.0f;                     ///< 0..1
    float _flapFor = 0.0f, _beat = 0.0f;    ///< Seconds left; radians
    double _nextFlap;
};

}

std::unique_ptr<MobView> Kinds::NightFlyer(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<NightFlyerView>(around, mob);
}

}
