/*
 * Walks a spider whose legs are solved one by one against the ground. Move advances the shared
 * Gait phase, works out body height and crouch from the leap, and hands both to Step, which bends
 * a leg so that its foot comes down where it should. Twitch picks a single leg to fidget before
 * the legs are posed, and Step adds that motion on top.
 */
#include "games/gloamforge/mobs/CreatureView.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// A spider. Each of its feet finds the ground by itself, however high the body is.
class WeaverView final : public CreatureView
{
public:
    WeaverView(Surroundings& around, const MobNet& mob)
        : CreatureView(around, mob, {"animal.bite", 0.75f, {0.75f, 0.9f}, 0.4f, true}, MobColors::ChitinDust),
          _nextTwitch(around.Now + Uniform(0.5f, 2.5f))
    {
    }

private:
    void StateChanges(MobState state) override
    {
        CreatureView::StateChanges(state);
        if (state == MobState::Leap)
            Around.Sound("weaver.leap", Feet() + Up * 0.4f, 0.9f, {0.92f, 1.08f});
    }

    float Move() override
    {
        Follow(6.0f, 12.0f, 8.0f);
        // Wraps at two full turns because the abdomen uses half of Gait; at a single turn it would
        // jump.
        Gait = Wrap(Gait + Speed * Around.Dt * 10.0f, 4 * Pi);
        const float pace = Clamp01(Speed / 3.6f), bite = StrikeSwell();
        Twitch();

        // A leap: down, up, and down again.
        const float leap = State() == MobState::Leap ? StateFor : 0.0f;
        // The crouch builds up in 0.1 seconds, holds until 0.4 and is gone at 0.6; at 0.5 seconds
        // it is one half.
        const float crouch = Clamp01(leap / 0.1f) * (1.0f - Clamp01((leap - 0.4f) / 0.2f));
        // The leap is half a sine over 0.45 seconds with its top of 0.45 in the middle. Walking
        // adds a small bob, twice in each turn of Gait.
        const float height = 0.45f * std::sin(Clamp01(leap / 0.45f) * Pi) + 0.012f * pace * std::sin(2 * Gait);
        SetBody({Shake(0.05f), height, 0.12f * bite});
        Turn(Parts.Body, 12.0f * bite - 24.0f * crouch);
        Turn(Parts.Abdomen, 8.0f * crouch + 2.0f * std::sin(0.5f * Gait), 3.0f * Sway(0.7f));
        const float breath = 1.0f + 0.035f * Sway(2.3f);
        Size(Parts.Abdomen, {breath, breath, 1});
        for (int leg = 0; leg < static_cast<int>(Parts.Upper.size()); ++leg)
            Step(leg, pace, height, crouch);
        Skitter(pace);
        return 0.82f + 0.08f * Sway(1.3f) + 0.1f * bite;
    }

    /// Standing still, it moves one leg now and then.
    void Twitch()
    {
        Drain(_twitch);
        // A moving spider starts no new twitch, though one already begun runs out.
        if (Speed >= 0.25f || Around.Now < _nextTwitch)
            return;
        _nextTwitch = Around.Now + Uniform(0.7f, 2.4f);
        _twitchLeg = Random::Shared().Below(8);
        _twitch = TwitchSeconds;
    }

    void Step(int leg, float pace, float height, float crouch)
    {
        constexpr float Spread[] = {50.0f, 18.0f, -16.0f, -46.0f};    // from front to back, degrees
        constexpr float UpperLength = 6.0f, LowerLength = 11.5f, HipHeight = 7.6f;
        // Legs 0 to 3 are one side, 4 to 7 the other. Legs 0, 2, 5 and 7 step together and the
        // other four half a turn later, so neighbours alternate.
        const float side = leg < 4 ? -1.0f : 1.0f, phase = Gait + ((side > 0.0f) != (leg % 2 == 1) ? Pi : 0.0f);
        // A foot is off the ground during the positive half of the cosine. In that half the sine
        // below rises, so the leg swings forward lifted and pushes back grounded.
        const float up = pace * std::max(std::cos(phase), 0.0f);
        float spread = Spread[leg % 4] + 18.0f * pace * std::sin(phase), raise = 30.0f + 14.0f * up, lift = 0.07f * up;
        if (leg == _twitchLeg && _twitch > 0.0f)
        {
            raise += 25.0f * std::sin(_twitch / TwitchSeconds * Pi);
            lift += 0.08f;
        }
        const bool isFront = leg % 4 < 2;
        spread += (isFront ? 18.0f : -10.0f) * crouch;
        raise += (isFront ? 40.0f : -12.0f) * crouch;
        lift += isFront ? 0.25f * crouch : 0.0f;

        // Height of the knee above the ground, from body, hip and raised upper leg.
        const float unit = Parts.Unit, knee = height + HipHeight * unit + UpperLength * unit * std::sin(raise * DegToRad);
        // The angle at which the lower leg spans the drop from knee to foot. At rest that is (7.6
        // + 3) / 11.5 = 0.92, about 67 degrees. The clamp keeps the arcsine valid when the ground
        // is out of reach.
        const float down = std::asin(std::clamp((knee - lift) / (LowerLength * unit), -0.2f, 0.985f)) * RadToDeg;
        Turn(Parts.Upper[leg], 0, -side * spread, side * raise);
        // The lower leg first undoes the raise of the upper one it hangs from, then points down.
        Turn(Parts.Lower[leg], 0, 0, -side * (raise + down));
    }

    void Skitter(float pace)
    {
        if (!Around.Eye || Around.Now < NextSound)
            return;
        const bool walks = Speed > 0.6f;
        NextSound = Around.Now + (walks ? Uniform(0.7f, 1.5f) : Uniform(4.0f, 9.0f));
        Around.SoundWithin(22.0f, "weaver.skitter", Feet(), walks ? 0.35f + 0.35f * pace : 0.22f, {0.9f, 1.15f});
    }

    static constexpr float TwitchSeconds = 0.3f;

    float _twitch = 0.0f;    ///< Seconds left.
    int _twitchLeg = 0;
    double _nextTwitch;
};

}

std::unique_ptr<MobView> Kinds::Weaver(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<WeaverView>(around, mob);
}

}
