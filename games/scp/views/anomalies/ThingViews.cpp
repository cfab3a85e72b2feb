/*
 * Shows the anomalies that are objects, machines or vapor. MakeThingView picks the view by
 * net.Kind; in a view, Place decides how the root gets to its position and Move sets the parts,
 * their visibility and the sounds from Now. Most of those that stand about snap into place, while
 * the yarn and the reflection work out their own way there. The yarn's Move builds on what its
 * Place has measured. Views with a lasting sound attach it once in the constructor and then steer
 * it with Hum from Move, also when it should be silent.
 */
#include "games/scp/anomalies/Beasts.h"
#include "games/scp/anomalies/Figures.h"
#include "games/scp/anomalies/Things.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/views/anomalies/AnomalyView.h"

// Things that should not have a will of their own.
namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

class SculptureView final : public AnomalyView
{
public:
    SculptureView(Object& parent, const AnomalyNet& net) : AnomalyView(parent, net) { SculptureModel::Build(Root()); }

private:
    void Place() override { Snap(); }    // it is never on its way, only somewhere else
};

class AiView final : public ModelView<TerminalModel>
{
public:
    using ModelView::ModelView;

    // Until is a moment on the clock that Time() reads, not a duration. Move compares the two, so
    // the cross goes away without another call.
    void ShowCross(float until) override { _crossUntil = until; }

private:
    void Place() override { Snap(); }
    void Move() override
    {
        const bool on = Now.State != AiTraits::Dormant, boots = Now.State == AiTraits::Booting,
                   acts = Now.State == AiTraits::Acting;
        // The features show only when it is on, done booting and not crossed out. The cross takes
        // their place on the same lit face, so the two are never seen together.
        const bool crossed = Time() < _crossUntil, looks = on && !boots && !crossed;
        TerminalModel::Switch(It, on);
        Show(It.Face, on);
        Show(It.Cross, on && !boots && crossed);
        // Wrap gives the fraction of the running count, and the cursor shows during the first half
        // of each: 1.6 blinks a second.
        Show(It.Cursor, boots && Wrap(1.6f * Time(), 1) < 0.5f);
        for (Object* feature : {It.EyeL, It.EyeR, It.Mouth})
            Show(feature, looks);
        if (looks)
        {
            // The eyes slide towards the listener by 0.015 for each unit to the side, seen in the
            // terminal's own space. The clamp stops them after about 1.7 units, so that they stay
            // near their places in the face.
            const float aside = std::clamp(0.015f * TransformPoint(Root().WorldToLocal(), Scene().Ear).x, -0.025f, 0.025f);
            It.EyeL->SetLocalPosition({aside - 0.07f, 0.04, 0});
            It.EyeR->SetLocalPosition({aside + 0.07f, 0.04, 0});
            // While it acts, the eyes narrow to slits and the mouth grows wider and thicker.
            for (Object* eye : {It.EyeL, It.EyeR})
                eye->SetLocalScale({0.05, acts ? 0.018 : 0.05, 0.004});
            It.Mouth->SetLocalScale({acts ? 0.19 : 0.12, acts ? 0.04 : 0.02, 0.004});
        }
        if (on)
            Idle("scp079.hum", 1, 0.5f, Any(0.95f, 1.05f), Any(4, 7), 10);
    }

    float _crossUntil = 0.0f;
};

class MaskView final : public ModelView<MaskModel>
{
public:
    using ModelView::ModelView;

private:
    void Place() override { Snap(); }
    void Move() override
    {
        // The case and the frown belong together; out of the case it smiles and drips.
        const bool sealed = Now.State == MaskTraits::Sealed;
        Show(It.Case, sealed);
        Show(It.Smile, !sealed);
        Show(It.Frown, sealed);
        if (!sealed)
            Idle("scp035.drip", 0.1f, 0.35f, Any(0.85f, 1.1f), Any(3, 6), 12);
    }
};

class EggView final : public ModelView<EggModel>
{
public:
    using ModelView::ModelView;

private:
    void Place() override { Snap(); }
    void Move() override
    {
        const bool frozen = Now.State == EggTraits::Frozen;
        Show(It.Frost, frozen);
        // Back to rest before anything else, so that an egg that freezes in mid-beat doesn't stay
        // swollen or tilted.
        It.Shell->SetLocalRotation(NoRotation);
        It.Shell->SetLocalScale(One);
        if (frozen)
            return;
        const float ripe = static_cast<float>(Now.Param) / 255.0f;
        // Phase is driven by ripeness here, not by walking. It gains 2 a second when unripe and 9
        // when ripe, and as the sine's sign is dropped, a beat comes every Pi: about each 1.6
        // seconds at first, each 0.35 at the end.
        Phase += (2 + 7 * ripe) * Delta();
        // The sixth power turns the even wave into a short thump with a rest between: a sine of
        // 0.7 leaves only 0.12. A ripe shell swells by 7 percent at the peak, an unripe one by
        // 2.5.
        const float beat = std::pow(std::abs(std::sin(Phase)), 6.0f), wide = 1 + (0.025f + 0.045f * ripe) * beat;
        It.Shell->SetLocalScale({wide, 1 + 0.02f * beat, wide});
        // Close to hatching it jitters, with a new tilt drawn on each call. The tilts don't add
        // up, since the rotation was reset above.
        if (ripe > 0.85f)
            It.Shell->SetLocalRotation(Euler(Any(-4, 4), 0, Any(-4, 4)));
        Idle("scp3199.pulse", 0.35f, 0.3f + 0.3f * ripe, 0.9f + 0.3f * ripe, 3.2f - 2.3f * ripe, 10);
    }
};

class VaseView final : public ModelView<VaseModel>
{
public:
    using ModelView::ModelView;

private:
    void Place() override { Snap(); }
    void Move() override
    {
        const float unrest = static_cast<float>(Now.Param) / 255.0f, t = Time();
        const bool boils = Now.State == VaseTraits::Boiling;
        // The square keeps the shaking faint until late: unrest 0.5 gives 0.45 degrees, full
        // unrest 1.8. Boiling shakes by 2.6 whatever Param is.
        const float shake = boils ? 2.6f : 1.8f * unrest * unrest;
        It.Body->SetLocalRotation(Euler(shake * std::sin(21 * t), 0, shake * std::sin(17 * t + 1.3f)));
        for (size_t i = 0; i < It.Peek.size(); ++i)
        {
            const float n = static_cast<float>(i);
            // They come out one by one, at an unrest of 0.25, 0.45, 0.65 and so on, so 0.5 brings
            // out the first two. Boiling brings out all of them.
            const bool out = boils || unrest >= 0.25f + 0.2f * n;
            Vec3 at = It.Peek[i]->LocalPosition();
            at.y =
                Approach(at.y, out ? VaseModel::PeekUp + 0.02f * std::sin(3 * t + n) : VaseModel::PeekDown, out ? 3 : 6, Delta());
            It.Peek[i]->SetLocalPosition(at);
            // One that goes back down stays visible until it has sunk to 2.3; hiding it as soon as
            // it turns back would make it vanish in the open.
            Show(It.Peek[i], out || at.y > 2.3f);
        }
        if (!boils && unrest < 0.12f)
            return;
        Idle("scp019.rattle", 1.2f, 0.35f + 0.55f * unrest, Any(0.92f, 1.08f), boils ? 0.35f : 3.5f - 2.8f * unrest, 20);
    }
};

class YarnView final : public ModelView<YarnModel>
{
public:
    using ModelView::ModelView;

private:
    void Place() override
    {
        // Remembered before the glide, so that the difference afterwards is the way really covered
        // in this frame. Both the speed and the rolling of the ball rest on it, which keeps them
        // in step with what is seen.
        const Vec3 before = Root().LocalPosition();
        GlideTo(Now.Position(), 10, 3);
        Root().SetLocalRotation(NoRotation);    // its parts turn instead
        _gone = (Root().LocalPosition() - before) * Vec3(1, 0, 1);
        // The lower bound on the frame time avoids a division by zero when no time has passed.
        Speed = Approach(Speed, glm::length(_gone) / std::max(Delta(), 0.0001f), 6, Delta());
    }
    void Move() override
    {
        const bool kitten = Now.State == YarnTraits::Kitten;
        // The kitten's own active flag serves as the memory of the last state, so the swap and its
        // puff happen once for each change and not in each frame.
        if (kitten != It.Kitten->IsActiveSelf())
        {
            Show(It.Kitten, kitten);
            Show(It.Ball, !kitten);
            Show(It.Head, !kitten);
            Scene().Puffs.push_back(Root().Position() + Up * 0.3f);
        }
        kitten ? Purr() : Roll();
    }
    void Purr()
    {
        const float t = Time() + Seed;
        // The root is kept without a turn for the sake of the ball, so the kitten has to take the
        // heading itself.
        Pose(It.Kitten, {0, Now.YawDegrees(), 0}, 8);
        It.KittenTail->SetLocalRotation(Euler(-10, 35 * std::sin(5 * t), 0));
        It.KittenHead->SetLocalRotation(Euler(8 * std::sin(1.3f * t), 20 * std::sin(0.9f * t), 0));
        Idle("scp066.meow", 0.25f, 0.6f, Any(0.95f, 1.15f), Any(3, 7), 14);
    }
    void Roll()
    {
        const float t = Time() + Seed, way = glm::length(_gone);
        // Rolls without slipping: the way divided by the radius is the angle in radians, so a way
        // of one radius turns the ball by 57.3 degrees. The axis lies flat and square to the
        // movement. The new turn goes in front of the old rotation, so that it acts in the root's
        // directions and not in those of the ball that has already rolled. A ball at rest has no
        // direction to divide out and is skipped.
        if (way > 0.0001f)
            It.Ball->SetLocalRotation(AngleAxis(way / YarnModel::Radius * RadToDeg, glm::cross(Up, _gone / way)) *
                                      It.Ball->LocalRotation());
        // Height is dropped so that the head only turns sideways. With a target right above or
        // below there is no direction left to look in, and the head keeps its last one.
        if (const Vec3 to = (Watched() - Root().Position()) * Vec3(1, 0, 1); glm::length(to) > 0.03f)
            It.Head->SetLocalRotation(Slerp(It.Head->LocalRotation(), LookRotation(to), 1 - std::exp(-6 * Delta())));
        const bool plays = Now.State == YarnTraits::Playing || Now.State == YarnTraits::Hostile;
        for (size_t i = 0; i < It.Strands.size(); ++i)
        {
            // Playing makes the strands quiver fast, otherwise they sway slowly, each shifted by
            // its index so that they don't move as one. Speed bends them back by 14 degrees per
            // unit, at most 35, which is reached at 2.5.
            const float n = static_cast<float>(i), swing = plays ? 9 * std::sin(38 * t + 1.7f * n) : 7 * std::sin(1.6f * t + n);
            It.Strands[i]->SetLocalRotation(Euler(swing - std::min(14 * Speed, 35.0f), 0, 6 * std::sin(1.1f * t + 2 * n)));
        }
        if (Now.State == YarnTraits::Rolling || Now.State == YarnTraits::Resting)
            Idle("scp066.eric", 0.4f, 0.75f, Any(0.94f, 1.02f), Any(3.5f, 6.5f), 16);
    }
    /// The nearest player, or whatever lies ahead.
    Vec3 Watched() const
    {
        // Starts with a point one step ahead and takes a player only if nearer than 20. Each one
        // found lowers that limit, so the nearest is left at the end. The distance is taken to a
        // point 1.4 above the feet, but the feet are returned, which is enough as Roll ignores the
        // height.
        const Vec3 at = Root().Position();
        Vec3 watched = at + HeadingVector(Now.YawDegrees());
        float nearest = 20.0f;
        for (const AnomalyScene::Player& player : Scene().Players)
            if (const float away = glm::distance(player.Feet + Up * 1.4f, at); away < nearest)
                std::tie(watched, nearest) = std::pair(player.Feet, away);
        return watched;
    }

    Vec3 _gone = Zero;    ///< This frame.
};

class VolgaView final : public ModelView<VolgaModel>
{
public:
    VolgaView(Object& parent, const AnomalyNet& net) : ModelView(parent, net) { Attach("scp265.engine"); }

private:
    // Param is a set of flags for this kind, not an amount as it is for others.
    bool Has(uint8_t bit) const { return (Now.Param & bit) != 0; }

    void Move() override
    {
        const bool sinks = Now.State == VolgaTraits::Sinking;
        // Below a speed of 0.3 the body shivers quickly with the engine; when it drives or sinks,
        // it sways more slowly and twice as far.
        It.Body->SetLocalPosition(
            {0, Speed < 0.3f && !sinks ? 0.006f * std::sin(47 * Time()) : 0.012f * std::sin(1.3f * Phase), 0});
        VolgaModel::Lights(It, !sinks && !Has(VolgaTraits::DarkBit));
        // Opens to 70 degrees and shuts again at a steady 60 a second, so either takes a little
        // over a second and can be turned back halfway.
        _door = MoveTowards(_door, Has(VolgaTraits::DoorBit) ? 70.0f : 0.0f, 60 * Delta());
        It.Door->SetLocalRotation(AngleAxis(_door, Up));
        _rolled += Speed * Delta() / VolgaModel::WheelRadius * RadToDeg;
        for (Object* wheel : It.Wheels)
            wheel->SetLocalRotation(AngleAxis(_rolled, Right));
        // Counts only while it sinks and falls to zero in any other state, which puts the root
        // back level. After 2 seconds it is 1.3 down and tilted by 14 degrees, the cap that is
        // reached after about 1.6. Engine reads the count too, so it has to be up to date before
        // Hum.
        _sunk = sinks ? _sunk + Delta() : 0.0f;
        It.Root->SetLocalPose({0, -0.65f * _sunk, 0}, Euler(std::min(9 * _sunk, 14.0f), 0, 0));
        Hum(Engine());
    }
    // The silent flag comes before the state, so it mutes a charging car too. While sinking, the
    // first value falls from 0.5 to nothing within 2 seconds, and the maximum keeps it from going
    // below zero.
    Drone Engine() const
    {
        if (Has(VolgaTraits::SilentBit))
            return {0, 1};
        switch (Now.State)
        {
        case VolgaTraits::Following:
        case VolgaTraits::Idling: return {0.55f, 0.78f + 0.03f * Speed};
        case VolgaTraits::Charging: return {0.95f, 1.05f + Speed / 22};
        case VolgaTraits::Sinking: return {std::max(0.0f, 0.5f - 0.25f * _sunk), 0.7f};
        default: return {0.45f + Speed / 40, 0.85f + Speed / 18};
        }
    }

    float _door = 0.0f, _rolled = 0.0f;    ///< Degrees.
    float _sunk = 0.0f;                    ///< Seconds.
};

class JarView final : public ModelView<JarModel>
{
public:
    JarView(Object& parent, const AnomalyNet& net) : ModelView(parent, net) { Attach("scp244.pour"); }

private:
    void Place() override { Snap(); }
    void Move() override
    {
        const bool pours = Now.State == JarTraits::Pouring;
        // Each puff runs through an age from 0 to 1 in just under 3 seconds and starts over. The
        // ages are spread evenly by the index, so there are always some at the lip and some near
        // the floor. With age a puff drifts outwards from 0.05 to 0.37 and grows, while the height
        // first rises a little and then drops with the square of the age.
        for (size_t i = 0; i < It.Vapor.size(); ++i)
        {
            Show(It.Vapor[i], pours);
            const float n = static_cast<float>(i), age = Wrap(0.35f * Time() + n / JarModel::VaporCount, 1),
                        way = 0.2f * Time() + 2.4f * n, out = 0.05f + 0.32f * age;
            // Over the lip, and down to the floor
            const float height = std::max(0.05f, JarModel::Height + 0.08f * std::sin(Pi * age) - 0.45f * age * age);
            It.Vapor[i]->SetLocalPosition({out * std::cos(way), height, out * std::sin(way)});
            FaceEar(It.Vapor[i]);
            It.Vapor[i]->SetLocalScale(JarModel::Puff(0.1f + 0.3f * age));
        }
        Hum({.Volume = pours ? 0.5f : 0.0f, .VolumeRate = 0.8f});
    }
};

class ChillView final : public ModelView<ChillModel>
{
public:
    ChillView(Object& parent, const AnomalyNet& net) : ModelView(parent, net)
    {
        // Starts small, and since Move grows the cloud from the scale it has, it swells up instead
        // of appearing at full size.
        It.Root->SetLocalScale(Vec3(0.1f));
        Attach("scp244.chill");
    }

private:
    void Move() override
    {
        const bool forms = Now.State == ChillTraits::Forming, seeks = Now.State == ChillTraits::Seeking;
        // Param is a percentage here and never counts as less than 100. With 150 the cloud grows
        // to 1.5, but only to 0.9 while it still forms.
        const float full = std::max(1.0f, static_cast<float>(Now.Param) / 100.0f) * (forms ? 0.6f : 1.0f);
        It.Root->SetLocalScale(
            Vec3(std::max(0.05f, MoveTowards(It.Root->LocalScale().x, full, (forms ? 0.4f : 0.6f) * Delta()))));
        const float drift = seeks ? 1.6f : 0.6f, t = Time() + Seed;
        for (size_t i = 0; i < It.Billow.size(); ++i)
        {
            const float n = static_cast<float>(i), way = 0.3f * drift * t + 1.7f * n;
            // The height follows from the breathing width, so a billow keeps its proportions. Half
            // of it is taken off the position below, which lets a billow sink as it swells.
            const float wide = It.Scale[i] * (0.9f + 0.15f * std::sin(0.8f * drift * t + 2.1f * n)), high = wide * It.Squash[i];
            It.Billow[i]->SetLocalPosition(It.Home[i] + Vec3(0.18f * std::sin(way),
                                                             0.08f * std::sin(1.3f * way + n) - 0.5f * high,
                                                             0.18f * std::cos(0.9f * way)));
            It.Billow[i]->SetLocalScale({wide, high, wide});
            FaceEar(It.Billow[i]);
        }
        Hum({forms ? 0.25f : seeks ? 0.7f : 0.4f, seeks ? 1.15f : 0.9f, 1.2f, 1, false});
    }
};

class ReflectionView final : public AnomalyView
{
public:
    ReflectionView(Object& parent, const AnomalyNet& net) : AnomalyView(parent, net), _dot(DotModel::Build(Root()))
    {
        Attach("scp125.creep");
    }

private:
    void Place() override
    {
        // A gap of more than 0.6 is jumped; a smaller one is closed at a steady 2.5 a second, so
        // the dot creeps evenly and doesn't slow down at the end. The heading is taken over at
        // once either way.
        const Vec3 at = Root().LocalPosition(), to = Now.Position();
        Root().SetLocalPose(glm::distance(at, to) > 0.6f ? to : MoveTowards(at, to, 2.5f * Delta()), Heading());
    }
    void Move() override
    {
        Show(&_dot, Now.State != ReflectionTraits::Dark);
        // Being dark turns the volume to zero along with hiding the dot. States that aren't named
        // here get the faint 0.1.
        Hum({.Volume = Now.State == ReflectionTraits::Dark       ? 0.0f
                       : Now.State == ReflectionTraits::Creeping ? 0.35f
                       : Now.State == ReflectionTraits::Fleeing  ? 0.22f
                                                                  : 0.1f});
    }

    Object& _dot;
};

}

// Null means that the kind isn't among these things, so the caller has to check before using the
// result.
std::unique_ptr<AnomalyView> MakeThingView(Object& parent, const AnomalyNet& net)
{
    switch (net.Kind)
    {
    case AnomalyKind::Sculpture: return MakeView<SculptureView>(parent, net);
    case AnomalyKind::Ai: return MakeView<AiView>(parent, net);
    case AnomalyKind::Mask: return MakeView<MaskView>(parent, net);
    case AnomalyKind::Egg: return MakeView<EggView>(parent, net);
    case AnomalyKind::Vase: return MakeView<VaseView>(parent, net);
    case AnomalyKind::Yarn: return MakeView<YarnView>(parent, net);
    case AnomalyKind::Volga: return MakeView<VolgaView>(parent, net);
    case AnomalyKind::Jar: return MakeView<JarView>(parent, net);
    case AnomalyKind::Chill: return MakeView<ChillView>(parent, net);
    case AnomalyKind::Reflection: return MakeView<ReflectionView>(parent, net);
    default: return nullptr;
    }
}

}
