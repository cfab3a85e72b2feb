/*
 * Moves and voices one animal, from the state and events that reach it through MobView. Events and
 * state changes only start timers and sounds; Pose then drains the timers and turns them into the
 * angles of body, legs, wings and head. Falling is one way: once StartFall has set its clock, Pose
 * does nothing but Fall, and nothing sets the clock back. Clocks named for what comes next hold
 * world time, while the short ones count down the seconds left. The surroundings are shared with
 * the other views, which is how animals keep from making their strangest call together.
 */
#include "games/gloamforge/creatures/AnimalModels.h"
#include "games/gloamforge/mobs/Kinds.h"
#include "games/gloamforge/mobs/MobView.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::Flat::LengthXZ;

namespace
{

constexpr float CallReach = 24.0f;    // metres

/// What tells animals apart.
struct Species
{
    MobKind Kind;
    const char* Call;
    // Factors on the pitch of the hurt, wrong and falling sounds. HurtPitch also serves for the
    // cry at the start of a fall, there lowered to 0.82 of itself.
    float HurtPitch, WrongPitch, FallPitch;
    float Steps;         ///< Radians of its stride for each metre.
};
constexpr Species All[] = {
    {MobKind::Pig, "animal.pig", 1.0f, 1.0f, 1.0f, 5.2f},
    {MobKind::Cow, "animal.cow", 0.7f, 0.86f, 0.8f, 3.4f},
    {MobKind::Sheep, "animal.sheep", 1.12f, 1.06f, 1.0f, 4.4f},
    {MobKind::Chicken, "animal.chicken", 1.55f, 1.22f, 1.5f, 9.0f},
    {MobKind::EmberBoar, "boar.grunt", 0.62f, 0.78f, 0.8f, 4.4f},
};
const Species& SpeciesOf(MobKind kind)
{
    const auto found = std::ranges::find(All, kind, &Species::Kind);
    // A kind that is not in the table gets the pig's row, so the reference is valid for any kind.
    return found == std::end(All) ? All[0] : *found;
}

/// How it carries itself.
struct Manner
{
    float FullSpeed;     ///< Metres a second at which its stride is full.
    float Stride;        ///< Degrees
    float Lean;          ///< Degrees
};
constexpr Manner Calm{1.4f, 24.0f, 0.0f}, Panics{3.0f, 42.0f, -4.0f}, Rushes{4.6f, 48.0f, 6.0f};

class AnimalView final : public MobView
{
public:
    // Voice, side and first times are drawn by chance for each animal, so that a herd doesn't
    // call, graze or fall in step.
    AnimalView(Surroundings& around, const MobNet& mob)
        : MobView(around, mob, "Animal"), _species(SpeciesOf(mob.Kind)), _model(AnimalModels::Build(Place(), mob.Kind)),
          _pitch(Uniform(0.92f, 1.08f)), _side(Uniform(0.0f, 1.0f) < 0.5f ? -1.0f : 1.0f), _nextCall(around.Now + Uniform(1.0f, 10.0f)),
          _nextWrong(around.Now + Uniform(25.0f, 60.0f)), _nextGraze(around.Now + Uniform(0.0f, 8.0f))
    {
    }

    void Happens(const StageEventNet& event) override
    {
        switch (event.Kind)
        {
        case CraftEventKind::AnimalHurt:
            Hurt = 0.3f;
            _flap = 0.7f;
            Around.Sound("hit", Feet() + Up * 0.5f, 0.45f, {0.95f, 1.1f});
            Around.Sound("animal.hurt", Head(), 0.75f, {_species.HurtPitch * 0.94f, _species.HurtPitch * 1.06f});
            break;
        case CraftEventKind::AnimalDies:
            StartFall();
            break;
        case CraftEventKind::ZombieAttacks:
            Gore();
            break;
        case CraftEventKind::BoarRush:
            StartRush();
            break;
        default:
            MobView::Happens(event);
        }
    }
    void SeesHurt(const Vec3& at) override
    {
        // A boar that is thrusting already isn't started again, so a blow that was told of by
        // event just before shows as one thrust.
        if (Kind == MobKind::EmberBoar && _gore <= 0.0f && glm::distance(Feet(), at) < 3.5f)
            Gore();
    }
    // A falling animal counts as leaving from the first moment, even if the base doesn't say so
    // yet.
    bool IsLeaving() const override { return MobView::IsLeaving() || _fallenFor >= 0.0f; }

private:
    static constexpr float GoreSeconds = 0.35f;

    Vec3 Head() const { return _model.Head->Position(); }

    void Gore()
    {
        _gore = GoreSeconds;
        Around.Sound("zombie.hit", Head(), 0.75f, {0.66f, 0.76f});
    }
    void StartRush()
    {
        // A rush can be told of twice, by its event and by the change of state. Whichever comes
        // second within 1.5 seconds is silent.
        if (Around.Now - _rushHeard < 1.5)
            return;
        _rushHeard = Around.Now;
        _nextSnort = Around.Now + Uniform(0.6f, 1.0f);
        Around.SoundWithin(32.0f, "boar.rush", Head(), 1.0f, {_pitch * 0.95f, _pitch * 1.05f});
    }
    void StateChanges(MobState state) override
    {
        if (state == MobState::Crumble)
            StartFall();
        else if (state == MobState::Rush)
            StartRush();
        // This relies on State() still giving the old state here: the first branch is the start of
        // a stare, the second its end. Both set a new time, so that a call which fell due
        // meanwhile doesn't sound at once.
        if (state == MobState::Stare)
            _nextWrong = Around.Now + Uniform(25.0f, 60.0f);
        else if (State() == MobState::Stare)
            _nextCall = Around.Now + Uniform(1.0f, 8.0f);
    }

    void Pose() override
    {
        if (_fallenFor >= 0.0f)
            return Fall();
        Follow(6.0f, 10.0f);
        Drain(Hurt);
        Drain(_gore);
        Drain(_flap);
        const Manner& manner = State() == MobState::Rush ? Rushes : State() == MobState::Panic ? Panics : Calm;
        // The stride goes by distance, not time, so feet don't slide when the speed changes. A pig
        // at 1.4 metres a second gains 7.28 radians a second, a bit more than one full stride.
        _gait = Wrap(_gait + Speed * Around.Dt * _species.Steps, 2 * Pi);
        const float pace = Clamp01(Speed / manner.FullSpeed), thrust = Swell(_gore, GoreSeconds);
        // A calm animal at full speed swings its legs by 6 + 24 = 30 degrees. Below 0.08 metres a
        // second they stand straight, wherever the stride had got to.
        const float swing = Speed > 0.08f ? (6.0f + manner.Stride * pace) * std::sin(_gait) : 0.0f;
        Walk(swing);
        Flap();

        // Hurt runs down from 0.3, so the sine goes through 16.5 radians, between two and three
        // shakes of 4 centimetres. The same value rolls the body by up to 4.8 degrees.
        const float shake = Hurt > 0.0f ? 0.04f * std::sin(55.0f * Hurt) : 0.0f;
        // Feet stay on the ground: the body comes down as the legs part.
        const float down = Parted(_model.BodyRest.y + _model.Legs[0]->LocalPosition().y, swing, _model.HalfWidth / 3);
        _model.Body->SetLocalPosition(_model.BodyRest + Vec3(shake, -down, 0.12f * thrust));
        Turn(_model.Body, manner.Lean - 10.0f * thrust, 0, 120.0f * shake);
        Look(thrust);
        Speak();
    }

    /// Legs that stand across from each other swing together.
    void Walk(float swing)
    {
        // With two legs only the first two cases occur, and they swing against each other.
        for (size_t leg = 0; leg < _model.Legs.size(); ++leg)
            Turn(_model.Legs[leg], leg == 0 || leg == 3 ? swing : -swing);
    }
    void Flap()
    {
        if (_model.Wings.empty())
            return;
        // Outside of panic the beat hangs on the time left: 0.7 seconds give 15.4 radians, nearly
        // five beats, and at 0 the wings lie folded again.
        const float lift = State() == MobState::Panic ? 40.0f + 32.0f * Around.Wave(40.0f) : 30.0f * std::abs(std::sin(22.0f * _flap));
        Turn(_model.Wings[0], 0, 0, -lift);
        Turn(_model.Wings[1], 0, 0, lift);
    }

    /// Where its head wants to be: yaw and pitch, and how quickly.
    struct Wish
    {
        float Yaw, Pitch, Rate;
    };
    /// It keeps its face to whoever looks, as far as a neck goes, and farther.
    Wish Stare() const
    {
        if (!Around.Eye)
            return {0, 0, 1.6f};
        const Vec3 way = *Around.Eye - Head();
        // Pitch is positive downwards, so an eye one metre above the head and one metre away asks
        // for -45.
        const float pitch = -std::atan2(way.y, std::max(LengthXZ(way), 0.01f)) * RadToDeg;
        // Yaw is measured from where the body faces, since the head turns with it.
        return {std::clamp(DeltaAngle(HeadingOf(Place().ForwardAxis()), HeadingOf(way)), -135.0f, 135.0f), std::clamp(pitch, -45.0f, 40.0f), 1.6f};
    }
    Wish Graze()
    {
        // The time may pass while it walks; it then grazes as soon as it slows down. Going on is
        // allowed up to 0.5, so a small shove doesn't lift its head.
        if (Around.Now >= _nextGraze && Speed < 0.3f)
        {
            _grazeUntil = Around.Now + Uniform(2.0f, 5.0f);
            // Counted from the end of this meal, so two never overlap.
            _nextGraze = _grazeUntil + Uniform(6.0f, 16.0f);
        }
        if (Around.Now < _grazeUntil && Speed < 0.5f)
            return {0, Kind == MobKind::Chicken ? 48.0f + 18.0f * std::abs(Around.Wave(9.0f)) : 42.0f, 3.0f};
        return {70.0f * (Noise(static_cast<float>(0.25 * Around.Now), Seed) - 0.5f), 3.0f * std::sin(_gait), 3.0f};
    }
    void Look(float thrust)
    {
        const bool stares = State() == MobState::Stare, rushes = State() == MobState::Rush;
        const Wish wish = stares ? Stare()
                        : rushes ? Wish{5.0f * Sway(9.0f), 26.0f - 60.0f * thrust, 12.0f}
                        : State() == MobState::Panic ? Wish{0.0f, 8.0f, 8.0f}
                        : Graze();
        Near(_headYaw, wish.Yaw, wish.Rate);
        Near(_headPitch, wish.Pitch, wish.Rate);
        Turn(_model.Head, _headPitch, _headYaw);
        // Eyes light up only when the head has come within 25 degrees of the one it stares at.
        // Once lit they stay so for the rest of the stare, even if the viewer runs round it faster
        // than the head turns.
        _model.LightEyes(rushes || (stares && (_model.EyesLit || std::abs(_headYaw - wish.Yaw) < 25.0f)));
    }

    void Speak()
    {
        const double now = Around.Now;
        if (State() == MobState::Rush && now >= _nextSnort)
        {
            _nextSnort = now + Uniform(0.7f, 1.3f);
            Around.SoundWithin(CallReach, "boar.grunt", Head(), 0.7f, _pitch * 1.25f);
        }
        if (State() != MobState::Stare && now >= _nextCall)
        {
            _nextCall = now + Uniform(6.0f, 14.0f);
            _flap = 0.35f;
            Around.SoundWithin(CallReach, _species.Call, Head(), 0.5f, _pitch);
        }
        if (State() == MobState::Stare && now >= _nextWrong)
            CallWrong();
    }
    /// Now and then one that stares says something that it shouldn't be able to say. Only one of them at a time.
    void CallWrong()
    {
        constexpr float Reach = 14.0f;
        // Set before the checks: one that is too far away or comes too soon after another waits
        // its full time again, and doesn't try each frame.
        _nextWrong = Around.Now + Uniform(25.0f, 60.0f);
        if (!Around.Near(Feet(), Reach) || Around.Now < Around.NextWrongCall)
            return;
        // Shared through the surroundings, this keeps all other animals quiet for ten seconds.
        Around.NextWrongCall = Around.Now + 10.0;
        Around.Sound("animal.wrong", Head(), 1.0f, _species.WrongPitch);
    }

    void StartFall()
    {
        if (_fallenFor >= 0.0f)
            return;
        _fallenFor = 0.0f;
        // Place and heading are kept because Fall poses from them alone and no longer follows the
        // server.
        _fellAt = Feet();
        _fellYaw = HeadingOf(Place().ForwardAxis());
        Around.Sound("animal.hurt", Head(), 0.7f, _species.HurtPitch * 0.82f);
        Around.Sound("animal.fall", Head(), 0.6f, _species.FallPitch);
        _model.LightEyes(false);
    }
    /// It tips over, lies there for a moment, and sinks into the ground.
    void Fall()
    {
        // True up to and including the last frame before it sinks, so together with the check
        // below the dust rises once.
        const bool lay = _fallenFor <= 0.75f;
        _fallenFor += Around.Dt;
        const float tip = SmoothStep(_fallenFor / 0.35f), sink = Clamp01((_fallenFor - 0.75f) / 0.9f);
        // On its side it lies half its width above the ground. At the end of the sinking, after
        // 1.65 seconds, the place is its height and 0.1 below the ground, which hides it whole.
        const float height = std::sin(tip * Pi / 2) * _model.HalfWidth - sink * sink * (_model.HalfWidth + _model.Height + 0.1f);
        Place().SetPose(_fellAt + Up * height, Euler(0, _fellYaw, _side * 90.0f * tip));
        for (size_t leg = 0; leg < _model.Legs.size(); ++leg)
            Turn(_model.Legs[leg], tip * (_model.Legs.size() == 4 && leg < 2 ? -18.0f : 18.0f));
        Turn(_model.Head, 12.0f * tip);
        if (lay && sink > 0.0f)
            CraftParticles::Emit(CraftFx::Dust, Around.ColorOf(Logic::Block::Dirt), _fellAt + Up * 0.15f, 10);
    }
    bool Leaves() override
    {
        constexpr float FallSeconds = 1.8f;
        // Slightly longer than the 1.65 seconds that Fall needs. An animal that never fell answers
        // false.
        return _fallenFor >= 0.0f && _fallenFor < FallSeconds;
    }
    void Vanish(float colours, float size) override
    {
        _model.Skin->SetColor((White * colours).WithAlpha(1.0f));
        _model.Root->SetLocalScale(Vec3(size));
    }

    const Species& _species;
    AnimalModels::Parts _model;
    const float _pitch;             ///< Pitch of its voice.
    const float _side;              ///< That it falls to.
    float _gait = 0.0f;             ///< Radians
    float _headYaw = 0.0f, _headPitch = 0.0f;
    float _gore = 0.0f, _flap = 0.0f;         ///< Seconds left.
    float _fallenFor = -1.0f;       ///< Seconds; below 0: it lives.
    Vec3 _fellAt{0.0f};
    float _fellYaw = 0.0f;
    double _nextCall, _nextWrong, _nextGraze;
    double _grazeUntil = 0.0, _nextSnort = 0.0, _rushHeard = -10.0;
};

}

std::unique_ptr<MobView> Kinds::Animal(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<AnimalView>(around, mob);
}

}
