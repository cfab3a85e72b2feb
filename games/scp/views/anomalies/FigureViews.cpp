/*
 * Turns the state of the human-shaped anomalies into joint poses, visibility and sound.
 * MakeFigureView picks a view by net.Kind; from then on the view reads State and, for some kinds,
 * Param out of Now and works out its targets afresh in Move, with Time, Phase and Speed driving
 * the cycles. Views that walk on bending knees share Stride from Walker, while the mannequin and
 * the startler also override Place to decide whether a change of position is jumped or followed. A
 * joint keeps its last turn until something sets it again, so a pose has to name the joints that
 * another state may have left bent.
 */
#include "games/scp/anomalies/Figures.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/views/anomalies/AnomalyView.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarFactory.h"

// Those that look like people, from afar.
namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

/// Steps with knees: the one of the leg that comes forward bends.
template <typename Model>
struct Walker : ModelView<Model>
{
    using ModelView<Model>::ModelView;

protected:
    // Swings the legs against each other by up to swing degrees. A negative turn brings a leg
    // forward, so the left one comes forward while the cosine is negative, and only then does its
    // shin bend. With swing 22 and phase Pi both legs pass the middle, bend is -28.6, the left
    // shin gets 28.6 and the right one 0.
    void Stride(float swing, float phase, float rate)
    {
        const float way = swing * std::sin(phase), bend = 1.3f * swing * std::cos(phase);
        this->Pose(this->It.LegL, way, rate);
        this->Pose(this->It.LegR, -way, rate);
        this->Pose(this->It.ShinL, std::max(-bend, 0.0f), rate);
        this->Pose(this->It.ShinR, std::max(bend, 0.0f), rate);
    }
};

class ShyGuyView final : public Walker<ShyGuyModel>
{
public:
    using Walker::Walker;

private:
    static constexpr float HipHeight = 1.15f;

    void Move() override
    {
        // A state that isn't listed ends in Wander, so a new state walks calmly until it gets a
        // case of its own.
        switch (Now.State)
        {
        case ShyGuyTraits::Sitting:
        case ShyGuyTraits::Calming: return Cower();
        case ShyGuyTraits::Distressed: return Panic();
        case ShyGuyTraits::Charging: return Charge();
        default: return Wander();
        }
    }
    // Moves the body to the height and puts both legs at the height that the body then has. Rise
    // has to come first, or the legs would trail the body by a frame and part from it while it
    // sits down or stands up.
    void Hips(float height, float rate)
    {
        Rise(It.Body, height, rate);
        for (Object* leg : {It.LegL, It.LegR})
            leg->SetLocalPosition({leg->LocalPosition().x, It.Body->LocalPosition().y, 0});
    }
    /// On the floor with drawn-up knees, the face in its hands.
    void Cower()
    {
        Hips(0.2f, 4);
        // The slow sine rocks the body sideways by 3 degrees, and the faster one further down
        // makes the head tremble by as much around 34.
        Pose(It.Body, {24, 0, 3 * std::sin(1.1f * Time())}, 4);
        Pose(It.LegL, {-126, 0, -7}, 4);
        Pose(It.LegR, {-126, 0, 7}, 4);
        Pose(It.ShinL, 118, 4);
        Pose(It.ShinR, 118, 4);
        Reach(It.ArmL, It.ForeL, {-52, 0, -14}, {-0.05, 1.13, 0.34}, 4);
        Reach(It.ArmR, It.ForeR, {-52, 0, 14}, {0.05, 1.13, 0.34}, 4);
        Pose(It.Head, 34 + 3 * std::sin(7 * Time()), 4);
        Pose(It.Jaw, 4, 9);
        Idle("scp096.cry", 1.4f, 0.65f, Any(0.9f, 1.08f), Any(3.5f, 6), 26);
    }
    void Panic()
    {
        Hips(HipHeight, 6);
        // A swing of zero makes each leg and shin target zero, which straightens the legs after
        // cowering or running.
        Stride(0, 0, 9);
        // The three angles are drawn anew on each call, so the target never settles and the body
        // jerks about. The high rate lets the jerks show.
        Pose(It.Body, {Any(-9, -3), Any(-4, 4), Any(-3, 3)}, 20);
        Reach(It.ArmL, It.ForeL, {-112, 0, -40}, {-0.12, 1.3, 0.1}, 12);    // tears at its own head
        Reach(It.ArmR, It.ForeR, {-112, 0, 40}, {0.12, 1.3, 0.1}, 12);
        Pose(It.Head, -12, 9);
        Pose(It.Jaw, 32, 14);
    }
    void Charge()
    {
        Hips(HipHeight - 0.05f, 8);
        // The gait is written out instead of calling Stride, since legs and shins swing around
        // bent middles here. The left leg runs from -78 to 18 degrees, its shin from 30 to 105.
        // Each arm goes against the leg on its own side: at swing 48 the left leg is at 18 and the
        // left arm at -108.
        const float phase = 1.4f * Phase, swing = 48 * std::sin(phase), bend = 75 * std::cos(phase);
        Pose(It.Body, 34, 12);
        Pose(It.LegL, swing - 30, 20);
        Pose(It.LegR, -30 - swing, 20);
        Pose(It.ShinL, 30 + std::max(-bend, 0.0f), 20);
        Pose(It.ShinR, 30 + std::max(bend, 0.0f), 20);
        Pose(It.ArmL, {-60 - swing, 0, -6}, 20);
        Pose(It.ArmR, {swing - 60, 0, 6}, 20);
        Pose(It.ForeL, -38, 20);
        Pose(It.ForeR, -38, 20);
        Pose(It.Head, -30, 9);
        Pose(It.Jaw, 52, 14);
        Idle("step.heavy", 0, 0.8f, Any(0.85f, 1), 0.22f, 1e9f);
    }
    void Wander()
    {
        Hips(HipHeight, 4);
        // The same sine that Stride works out for the left leg, needed again so that the arms can
        // counter the legs at 0.4 of the angle, 8.8 degrees at most.
        const float swing = 22 * std::sin(Phase);
        Stride(22, Phase, 12);
        Pose(It.Body, 8, 6);
        Pose(It.ArmL, {-0.4f * swing, 0, 4}, 12);
        Pose(It.ArmR, {0.4f * swing, 0, -4}, 12);
        Pose(It.ForeL, -10, 12);
        Pose(It.ForeR, -10, 12);
        Pose(It.Head, {16, 0, 8 * std::sin(0.7f * Time())}, 4);
        Pose(It.Jaw, 0, 9);
        Idle("scp096.cry", 2, 0.6f, Any(0.9f, 1.08f), Any(4, 7), 26);
    }
};

class OldManView final : public Walker<OldManModel>
{
public:
    using Walker::Walker;

private:
    /// Comes up out of his own black pool.
    void Move() override
    {
        // Param runs from 0 to 255 and tells how far he has come up. The pool is ahead of him: it
        // starts at 0.76 and is at its full 1.9 once risen reaches 0.6. With Param 102, risen is
        // 0.4, the pool 1.52 wide and the body still 1.26 below its place.
        const float risen = static_cast<float>(Now.Param) / 255.0f, pool = 1.9f * std::min(risen + 0.4f, 1.0f);
        Show(It.Root, Now.State != OldManTraits::Hidden);
        // The root is switched off before this return, so whatever pose the joints were left in
        // doesn't show.
        if (Now.State == OldManTraits::Hidden)
            return;
        It.Body->SetLocalPosition({0, -2.1f * (1 - risen), 0});
        It.Pool->SetLocalScale({pool, 0.006f, pool});
        const float swing = 14 * std::sin(Phase);
        Stride(14, Phase, 9);
        Pose(It.ArmL, {-30 - 0.5f * swing, 0, 6}, 9);
        Pose(It.ArmR, {0.5f * swing - 30, 0, -6}, 9);
        Pose(It.Head, {-18, 14 * std::sin(0.6f * Time()), 0}, 3);
        if (Now.State != OldManTraits::Hunting)
            return;
        // Leaves a stain whenever the root is more than 1.4 from the last one, and the assignment
        // inside the call makes that spot the new mark. The mark stands still in other states, so
        // a hunt that begins far from it leaves a stain at once.
        if (const Vec3 at = Root().LocalPosition(); glm::distance(at, _trail) > 1.4f)
            Scene().Stains.push_back(_trail = at);
        Idle("scp106.squelch", 0, 0.55f, Any(0.85f, 1.1f), 0.85f, 24);
    }

    // Starts at the first known position, so that no stain appears before he has gone some way
    // from there. The base class has to be built first, as Now belongs to it.
    Vec3 _trail = Now.Position();
};

class DoctorView final : public ModelView<DoctorModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        // Scaling the sway by the pace lets it die away as he slows down; from a speed of 1 on it
        // is at its full width.
        const float pace = std::min(Speed, 1.0f), sway = std::sin(Phase) * pace;
        const bool cures = Now.State == DoctorTraits::Curing, pursues = Now.State == DoctorTraits::Pursuing;
        Pose(It.Robe, {pursues ? 7 : 0, 0, 4 * sway}, 9);
        // The absolute value lifts the robe twice in each cycle of Phase, once for each foot, by
        // 0.03 at most.
        It.Robe->SetLocalPosition({0, 0.03f * std::abs(sway), 0});
        Pose(It.ArmL, {pursues ? -72 : -18 * sway, 0, 4}, pursues ? 4 : 9);    // reaches for whoever he means to heal
        Pose(It.ArmR, {12 * sway - (cures ? 60 : 0), 0, -4}, 9);
        Pose(It.Head, {pursues ? -6 : 10, 10 * std::sin(0.5f * Time()), 0}, 4);
        // Voice and footsteps share one timer. Both ways below set it again with WaitFor, so one
        // of them at most sounds each time it runs out.
        if (!Due() || Near() >= 22)
            return;
        if (Any(0, 1) < 0.35f)
        {
            WaitFor(Any(6, 12));
            return Sound("scp049.voice", 1.7f, 0.75f, Any(0.92f, 1.04f));
        }
        // The gap shrinks from 1.2 when he stands to 0.45 at a speed of 3 or more; at 1.5 it is
        // 0.825. It is set even when he is too slow for a step, so that the next draw for the
        // voice also waits.
        WaitFor(1.2f - 0.75f * Clamp01(Speed / 3));
        if (Speed > 0.3f)
            Sound("step", 0, 0.45f, 0.8f);
    }
};

class StaffView final : public Walker<StaffModel>
{
public:
    using Walker::Walker;

private:
    void Move() override
    {
        const bool hunts = Now.State == StaffTraits::Hunting || Now.State == StaffTraits::Searching;
        // The width of the stride grows with the speed up to a cap, so that the legs rest when it
        // stands. Walking at 0.6 gives 20 * 0.5 = 10 degrees, and hunting at 3 or faster gives 38.
        const float phase = Phase * (hunts ? 1.1f : 1.6f),
                    most = (hunts ? 38.0f : 20.0f) * std::min(Speed / (hunts ? 3.0f : 1.2f), 1.0f);
        const float swing = most * std::sin(phase), rate = hunts ? 10.0f : 5.0f;
        Stride(most, phase, 12);
        Pose(It.ArmL, {hunts ? 0.3f * swing - 80 : -0.5f * swing, 0, hunts ? 10 : 3}, rate);
        Pose(It.ArmR, {hunts ? -64 - 0.3f * swing : 0.5f * swing, 0, hunts ? -10 : -3}, rate);
        Pose(It.Body, {hunts ? 16 : 3, 0, (hunts ? 5.0f : 2.0f) * std::sin(0.55f * Phase)}, 6);
        if (Now.State == StaffTraits::Staring)
        {
            // The listener is brought into the root's own space, so the heading counts from where
            // the body faces. Somebody at 150 degrees is followed only to 60, which keeps the neck
            // from turning right around.
            const Vec3 ear = TransformPoint(Root().WorldToLocal(), Scene().Ear);
            Pose(It.Head, {-6, std::clamp(HeadingOf(ear), -60.0f, 60.0f), 14}, 4);
        }
        else
            Pose(It.Head, {hunts ? -12 : 4, 10 * std::sin(0.4f * Time() + Phase), 0}, 4);
        if (Speed > 0.4f)
            hunts ? Idle("step.heavy", 0, 0.75f, 0.8f, 0.32f, 22) : Idle("step", 0, 0.4f, 0.9f, 0.62f, 22);
    }
};

class MannequinView final : public ModelView<MannequinModel>
{
public:
    using ModelView::ModelView;

private:
    // Only a possessed one is shown on its way; in other states it is put straight where it
    // belongs.
    void Place() override { Now.State == MannequinTraits::Possessed ? Follow() : Snap(); }

    void Move() override
    {
        const bool possessed = Now.State == MannequinTraits::Possessed, collapsed = Now.State == MannequinTraits::Collapsed;
        // A collapsed one counts as wholly rotten whatever Param says, and one that is neither
        // collapsed nor possessed has no rot at all.
        const float rot = collapsed ? 1.0f : possessed ? static_cast<float>(Now.Param) / 255.0f : 0.0f;
        Show(It.Worn.Mask, possessed);
        // The spots grow one after another. With four of them and rot 0.5 the value is 2.5 - i:
        // the first two are full, the third is at half size and the fourth isn't there yet. The
        // extra one in the count makes the last spot full a little before rot reaches 1.
        for (size_t i = 0; i < It.Rot.size(); ++i)
            It.Rot[i]->SetLocalScale(Vec3(Clamp01(rot * static_cast<float>(It.Rot.size() + 1) - static_cast<float>(i))));
        if (collapsed)
            return Lie();
        // Lie tips and lifts the root itself, so the other states have to put it upright again
        // before they pose the joints.
        It.Root->SetLocalPose(Zero, NoRotation);
        possessed ? Stagger(rot) : Stand();
    }
    void Lie()
    {
        Rise(It.Root, 0.12f, 5);
        Pose(It.Root, {90, 0, 6}, 5);
        Pose(It.Body, 0, 9);
        Pose(It.ArmL, {-160, 0, -20}, 5);
        Pose(It.ArmR, {-20, 0, 30}, 5);
        Pose(It.ForeL, 0, 9);
        Pose(It.ForeR, -40, 9);
        Pose(It.LegL, {4, 0, -6}, 9);
        Pose(It.LegR, {-8, 0, 8}, 9);
        Pose(It.Head, {0, 70, 0}, 5);
    }
    // Rot adds to the stoop and the slump, speed to the swing. At rot 1 the body leans 28 degrees
    // and the head hangs 34 to the side; at a speed of 1.5 the swing has its full 24.
    void Stagger(float rot)
    {
        const float pace = Clamp01(Speed / 1.5f), swing = 24 * pace * std::sin(1.1f * Phase), slump = 6 * rot;
        Pose(It.Body, {6 + 22 * rot, 0, slump + 5 * pace * std::sin(0.55f * Phase)}, 6);
        Pose(It.LegL, swing, 14);
        Pose(It.LegR, -swing, 14);
        Pose(It.ArmL, {-6 - 0.2f * swing, 0, -4 - slump}, 8);
        Pose(It.ArmR, {0.2f * swing - 6, 0, 4 + slump}, 8);
        Pose(It.ForeL, -8, 8);
        Pose(It.ForeR, -8, 8);
        Pose(It.Head, {18 * rot, 0, 8 + 26 * rot}, 4);
        if (pace > 0.3f)
            Idle("scp035.creak", 1.2f, 0.55f, Any(0.85f, 1.15f), Any(1.6f, 3), 18);
    }
    /// As the shop left it.
    void Stand()
    {
        // Sets the turn outright, without a rate, so that the figure is never seen easing into its
        // pose.
        const auto set = [](Object* joint, const Vec3& turn) { joint->SetLocalRotation(Euler(turn)); };
        set(It.Body, {0, 6, 1.5});
        set(It.ArmL, {0, 0, -32});
        set(It.ForeL, {-10, 0, 78});
        set(It.ArmR, {-16, 0, 9});
        set(It.ForeR, {-24, 0, 0});
        set(It.LegL, {0, 0, -3});
        set(It.LegR, {-6, 0, 2});
        set(It.Head, {-3, -14, 0});
    }
};

/// Never seen to move, but not always in the same place.
class StartlerView final : public ModelView<StatueModel>
{
public:
    // Takes on its stance with full weight right away, or it would be seen to slide from the
    // model's rest pose into the first one.
    StartlerView(Object& parent, const AnomalyNet& net) : ModelView(parent, net) { StatueModel::Pose(It, Stance(), 1.0f); }

private:
    using Stances = StatueModel::Stance;

    // Param counts only while it lounges, and a value that is neither sitting nor reclining gives
    // the huddled stance.
    Stances Stance() const
    {
        if (Now.State == StartlerTraits::Behind)
            return Stances::Looming;
        if (Now.State != StartlerTraits::Lounging)
            return Stances::Reaching;
        return Now.Param == StartlerTraits::Sitting     ? Stances::Sitting
               : Now.Param == StartlerTraits::Reclining ? Stances::Reclining
                                                         : Stances::Huddled;
    }
    void Place() override
    {
        // Has to be measured before GlideTo moves the root. On a jump, heading and stance change
        // at once along with the place; otherwise both ease. The weight follows from the frame
        // time, about 0.14 at 60 frames a second, so the easing takes equally long at other frame
        // rates.
        const bool jumps = glm::distance(Root().LocalPosition(), Now.Position()) > 0.8f;
        GlideTo(Now.Position(), 12, 0.8f);
        jumps ? Root().SetLocalRotation(Heading()) : TurnTo(Heading(), 12);
        StatueModel::Pose(It, Stance(), jumps ? 1.0f : 1 - std::exp(-9 * Delta()));
    }
};

/// Somebody it has taken: an avatar that shambles.
class TakenView final : public AnomalyView
{
public:
    TakenView(Object& parent, const AnomalyNet& net) : AnomalyView(parent, net)
    {
        // The animator sits on the rig's owner and does the limbs by itself; Move only hands it
        // the speed.
        AvatarRig& rig = AvatarFactory::Create(Root(), {}, true);
        _animator = &rig.Owner().Add<AvatarAnimator>();
        _animator->Rig = rig;
    }

private:
    void Move() override
    {
        _animator->Speed = Speed;
        Idle("zombie.groan", 1.5f, 0.6f, Any(0.8f, 1), Any(5, 10), 22);
    }

    AvatarAnimator* _animator;
};

}

// Gives null for a kind that has no figure here, so the caller has to check the result before
// using it.
std::unique_ptr<AnomalyView> MakeFigureView(Object& parent, const AnomalyNet& net)
{
    switch (net.Kind)
    {
    case AnomalyKind::ShyGuy: return MakeView<ShyGuyView>(parent, net);
    case AnomalyKind::OldMan: return MakeView<OldManView>(parent, net);
    case AnomalyKind::Doctor: return MakeView<DoctorView>(parent, net);
    case AnomalyKind::Staff: return MakeView<StaffView>(parent, net);
    case AnomalyKind::Mannequin: return MakeView<MannequinView>(parent, net);
    case AnomalyKind::Startler: return MakeView<StartlerView>(parent, net);
    case AnomalyKind::Patient:
    case AnomalyKind::Plague: return MakeView<TakenView>(parent, net);
    default: return nullptr;
    }
}

}
