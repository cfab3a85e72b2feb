/*
 * Poses one floating fire mob and gives it light, smoke and breath. Entering the Aim state raises
 * _flare and a shot fills _throw; these two drive the speed of the wheels, the tilt of the head,
 * the glow that Move returns and the light that Shine reports. Move advances both, so Shine tells
 * of the last frame that was moved. When the mob crumbles, _left takes the light down with it.
 */
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/mobs/CreatureView.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// A head of cinders between two wheels of burning rods.
class FlameSpiritView final : public CreatureView
{
public:
    FlameSpiritView(Surroundings& around, const MobNet& mob) : CreatureView(around, mob, {}, MobColors::Ash) {}

    std::optional<Vec3> Muzzle() const override { return IsCrumbling() ? std::nullopt : std::optional(Middle()); }
    void Shoots() override { _throw = ThrowSeconds; }

    std::optional<float> Shine() const override
    {
        // The offset on Seed and the other rate keep this flicker out of step with the one in
        // Move. Calm switches both off.
        const float flicker = Around.Calm ? 0.0f : (Noise(static_cast<float>(7.0 * Around.Now), Seed + 3.0f) - 0.5f) * 0.5f;
        // A full flare at the moment of a throw, without flicker, gives 1 + 1.6 + 0.8 = 3.4 times
        // the light at rest.
        return _left * (1.0f + 1.6f * _flare + 0.8f * _throw / ThrowSeconds + flicker);
    }

private:
    static constexpr float ThrowSeconds = 0.22f;

    Vec3 Middle() const { return Feet() + Up * (Logic::MobKinds::BodyHeight(Kind) / 2); }

    void StateChanges(MobState state) override
    {
        CreatureView::StateChanges(state);
        if (state != MobState::Aim)
            return;
        Around.SoundWithin(30.0f, "spirit.flare", Middle(), 0.9f, {0.94f, 1.06f});
        CraftParticles::Emit(CraftFx::Embers, MobColors::Ember, Middle(), 10);
    }

    float Move() override
    {
        Follow(6.0f, 7.0f);
        const bool aims = State() == MobState::Aim;
        Toward(_flare, aims ? 1.0f : 0.0f, aims ? 3.0f : 1.2f);
        Drain(_throw);
        const float thrown = _throw / ThrowSeconds;
        SetBody({Shake(0.06f), 0.08f * Sway(1.7f), 0.1f * thrown});
        Turn(Parts.Head, 4.0f * Sway(0.9f) - 10.0f * thrown, 25.0f * (1.0f - _flare) * Sway(0.35f), 3.0f * Sway(0.6f));

        // The wheels turn 70 degrees a second at rest and 330 at full flare. The angle is summed
        // up step by step, because one worked out from the time alone would jump whenever the
        // speed changes.
        const float spin = (70.0f + 260.0f * _flare + 120.0f * thrown) * Around.Dt;
        _upper = Wrap(_upper + spin, 360.0f);
        // The lower wheel runs the other way at four fifths of the speed.
        _lower = Wrap(_lower - 0.8f * spin, 360.0f);
        Turn(Parts.RingA, 5.0f * Sway(1.1f), _upper, 5.0f * Sway(0.9f, Pi / 2));
        Turn(Parts.RingB, 6.0f * Sway(1.3f, Pi / 2), _lower, 6.0f * Sway(0.8f));
        const Vec3 wide(1.0f + 0.14f * _flare, 1.0f, 1.0f + 0.14f * _flare);
        Size(Parts.RingA, wide);
        Size(Parts.RingB, wide);
        Smoke();
        Breathe(aims);
        const float flicker = Around.Calm ? 0.0f : 0.2f * (Noise(static_cast<float>(6.0 * Around.Now), Seed) - 0.5f);
        // The flare and the throw share one term, so that a throw during a flare does not count
        // twice.
        return Clamp01(0.72f + flicker + 0.28f * std::max(_flare, thrown));
    }

    void Smoke()
    {
        // Farther off nothing is owed either, so no backlog bursts out when the eye returns.
        if (!Around.Near(Feet(), 40.0f))
            return;
        const auto drip = [this](float& owed, float rate, float every, CraftFx fx, const Color& color, float wide, float high)
        {
            owed += rate * Around.Dt;
            if (owed < every)
                return;
            // One call emits one particle at most and keeps no more than one in debt. After a
            // frame of a whole second at rest, smoke owes 1 - 0.14 = 0.86, which is cut to 0.14:
            // one more follows in the next call, then the usual pace returns.
            owed = std::min(owed - every, every);
            CraftParticles::Emit(fx, color, Scatter(Feet(), wide, 0.1f, high), 1);
        };
        // At rest this makes about 7 puffs a second, and a full flare doubles it. Embers go from
        // about 11 to 33.
        drip(_smoke, 1.0f + _flare, 0.14f, CraftFx::Smoke, MobColors::Smoke, 0.25f, 0.7f);
        drip(_embers, 1.0f + 2.0f * _flare, 0.09f, CraftFx::Embers, MobColors::Ember, 0.45f, 1.4f);
    }

    void Breathe(bool aims)
    {
        if (Around.Near(Feet(), 16.0f))
            Hum.Hum(*Parts.Head, "spirit.breath", aims ? 0.85f : 0.5f, aims ? 1.12f : 1.0f, {2.0f, 22.0f});
        else
            Hum.Stop();
    }

    void FallApart() override
    {
        CreatureView::FallApart();
        CraftParticles::Emit(CraftFx::Embers, MobColors::Ember, Middle(), 24);
        CraftParticles::Emit(CraftFx::Smoke, MobColors::Smoke, Middle(), 10);
    }
    void Crumble(float share) override
    {
        _left = 1.0f - share;
        CreatureView::Crumble(share);
    }

    float _flare = 0.0f;                    ///< 0..1
    float _throw = 0.0f;                    ///< Seconds left.
    float _upper = 0.0f, _lower = 0.0f;     ///< Degrees that its wheels have turned.
    // Time saved up towards the next particle, running faster during a flare.
    float _smoke = 0.0f, _embers = 0.0f;
    float _left = 1.0f;                     ///< Share of its light that is left, 0 to 1.
};

}

std::unique_ptr<MobView> Kinds::FlameSpirit(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<FlameSpiritView>(around, mob);
}

}
