#include "games/scp/anomalies/Figures.h"
#include "games/scp/anomalies/Things.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/site/SiteMap.h"
#include "games/scp/views/anomalies/AnomalyView.h"
#include "platform/audio/AudioDirector.h"

// Those that not everybody sees, or that nobody sees for long.
namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

/// Only night vision shows it, but it can be heard.
class SleepKillerView final : public ModelView<SleepKillerModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        Show(It.Root, Scene().NightVision);
        const float pace = std::min(Speed, 1.0f), swing = 26 * std::sin(Phase) * pace, bend = 32 * std::cos(Phase) * pace;
        Pose(It.LegL, swing - 12, 9);
        Pose(It.LegR, -swing - 12, 9);
        Pose(It.ShinL, 18 + std::max(-bend, 0.0f), 9);
        Pose(It.ShinR, 18 + std::max(bend, 0.0f), 9);
        Pose(It.ArmL, {-20 - 0.5f * swing, 0, 6}, 9);
        Pose(It.ArmR, {0.5f * swing - 20, 0, -6}, 9);
        Pose(It.Head, {-20, 20 * std::sin(0.9f * Time() + Phase), 0}, 4);
        Idle("scp966.hum", 1.5f, 0.5f, Any(0.9f, 1.1f), Any(3, 6), 10);
    }
};

class BurningView final : public ModelView<BurningModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        Show(It.Root, Now.State == BurningTraits::Burning);
        if (Now.State != BurningTraits::Burning)
            return;
        const float size = 3.0f * static_cast<float>(Now.Param) / 255.0f, t = Time();
        Scale(It.Root, Vec3(0.65f + 0.22f * size), 4);
        for (size_t i = 0; i < It.Tongues.size(); ++i)
            It.Tongues[i]->SetLocalScale({1, 0.3f + 0.5f * Zuvo::Noise(6 * t, 1.3f * static_cast<float>(i)), 1});
        It.Body->SetLocalRotation(Euler(3 * std::sin(3.1f * t), 0, 3 * std::sin(2.3f * t)));
        It.Light->Intensity = (0.6f + 0.25f * size) * (1.6f + 0.8f * Zuvo::Noise(7 * t, 0.5f));
        It.Light->Range = 5 + 2 * size;
        Idle("scp457.roar", 1, 0.5f + 0.15f * size, Any(0.9f, 1.1f), 0.9f, 22);
    }
};

class ShadowView final : public ModelView<ShadowModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        Show(It.Root, Now.State != ShadowTraits::Gone);
        if (Now.State == ShadowTraits::Gone)
            return;
        if (const Vec3 way = (Scene().Ear - Root().Position()) * Vec3(1, 0, 1); glm::length(way) > 0.1f)
            It.Root->SetRotation(Slerp(It.Root->Rotation(), LookRotation(way), 1 - std::exp(-3 * Delta())));
        It.Body->SetLocalPosition({0, 0.04f * std::sin(0.8f * Time()), 0});
        Idle("whisper", 1.6f, 0.55f, Any(0.8f, 0.95f), Any(4, 8), 12);
    }
};

/// Seen only by the player it haunts.
class HauntView final : public ModelView<HauntModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        Show(It.Root, Scene().Haunted);
        if (!Scene().Haunted)
            return;
        const bool closes = Now.State == HauntTraits::Closing;
        const float most = closes ? 18.0f : 0.0f, phase = 0.8f * Phase, swing = most * std::sin(phase),
                    bend = 1.2f * most * std::cos(phase);
        Pose(It.LegL, swing, 9);
        Pose(It.LegR, -swing, 9);
        Pose(It.ShinL, std::max(-bend, 0.0f), 9);
        Pose(It.ShinR, std::max(bend, 0.0f), 9);
        Pose(It.ArmL, {closes ? -25 : 4, 0, 3}, 3);
        Pose(It.ArmR, {closes ? -25 : 4, 0, -3}, 3);
        Pose(It.Head, {18, 0, 14 + 4 * std::sin(0.5f * Time())}, 3);
        Idle("whisper", 2, 0.45f, Any(0.7f, 0.85f), Any(5, 9), 14);
    }
};

class OnlookerView final : public ModelView<OnlookerModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        Show(It.Root, Scene().NightVision);
        const bool hostile = Now.State == OnlookerTraits::Hostile, curious = Now.State == OnlookerTraits::Curious;
        const float swing = (hostile ? 40.0f : 20.0f) * std::sin(Phase * (hostile ? 1.2f : 0.9f)) * std::min(Speed / 2, 1.0f);
        const float rate = hostile ? 10.0f : 4.0f;
        Pose(It.LegL, swing, 10);
        Pose(It.LegR, -swing, 10);
        Pose(It.ArmL, {hostile ? -100 : -0.4f * swing, 0, hostile ? 14 : 4}, rate);
        Pose(It.ArmR, {hostile ? -100 : 0.4f * swing, 0, hostile ? -14 : -4}, rate);
        Pose(It.Head, {curious ? 20 : 6, 0, curious ? 22 : 0}, 3);
        if (hostile)
            Idle("scp178.buzz", 1.8f, 0.7f, Any(0.95f, 1.1f), 0.9f, 18);
    }
};

/// Smoke that drifts around a small dark body, and is drawn along when it leaps.
class ShroudView final : public ModelView<ShroudModel>
{
public:
    using ModelView::ModelView;

private:
    struct Shape
    {
        float Body, Arms;    ///< Pitch.
        Vec3 Size;
        float Spread;
    };
    Shape Shaped(float eager) const
    {
        switch (Now.State)
        {
        case ShroudTraits::Leaping: return {70, -170, {0.8, 0.55, 2.4}, 1};
        case ShroudTraits::Held: return {0, 0, {0.9, 0.95, 0.9}, 0.55f};
        case ShroudTraits::Wrapping: return {0, -100, {2.3, 2.1, 2.3}, 2};
        default: return {35 * eager, -95 * eager, One, 1};
        }
    }
    void Move() override
    {
        const float eager = static_cast<float>(Now.Param) / 255.0f, t = Time();
        const bool leaps = Now.State == ShroudTraits::Leaping, held = Now.State == ShroudTraits::Held;
        const Shape shape = Shaped(eager);
        Scale(It.Root, shape.Size, leaps ? 18 : 6);
        It.Body->SetLocalPosition({0, 0.04f + 0.03f * std::sin(1.7f * t), 0});
        Pose(It.Body, {shape.Body, 0, held ? Any(-7, 7) : 3 * std::sin(1.3f * t)}, held ? 30 : 10);
        const float roll = Now.State == ShroudTraits::Wrapping ? 60 : 6;
        Pose(It.ArmL, {shape.Arms + 6 * std::sin(2.1f * t), 0, roll}, 10);
        Pose(It.ArmR, {shape.Arms + 6 * std::sin(2.1f * t + 1.4f), 0, -roll}, 10);
        Pose(It.Head, {20 * eager, 20 * (1 - eager) * std::sin(0.6f * t), 0}, 6);
        for (size_t i = 0; i < It.Puffs.size(); ++i)
            Drift(i, shape.Spread, leaps, held);
        if (Now.State == ShroudTraits::Drifting)
            Idle("scp017.rustle", 0.5f, 0.45f, Any(0.85f, 1.1f), Any(3, 6), 10);
    }
    void Drift(size_t i, float spread, bool leaps, bool held)
    {
        const float n = static_cast<float>(i), t = Time(), way = t * (0.7f + 0.13f * n);
        const Vec3 home = It.PuffHome[i];
        Vec3 goal = leaps ? Vec3(0.5f * home.x, 0.6f * home.y, -0.35f - 0.09f * n)
                          : Vec3(spread * home.x + 0.06f * std::sin(way + n), home.y + 0.03f * std::sin(2 * n + 0.7f * way),
                                 spread * home.z + 0.06f * std::cos(way + n));
        if (held)
            goal += Vec3(Any(-0.02f, 0.02f), 0, Any(-0.02f, 0.02f));
        It.Puffs[i]->SetLocalPosition(Approach(It.Puffs[i]->LocalPosition(), goal, leaps ? 14 : 3, Delta()));
        It.Puffs[i]->SetLocalRotation(AngleAxis(t * (20 + 9 * n), Up));
    }
};

/// Looks straight at whoever looks.
class FaceView final : public ModelView<FaceModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        const bool lunges = Now.State == FaceTraits::Lunging;
        const float t = Time(), jitter = Now.State == FaceTraits::Chasing ? 0.012f : Wrap(t, 5.3f) < 0.15f ? 0.008f : 0.0f;
        if (const Vec3 way = Scene().Ear - It.Root->Position(); glm::length(way) > 0.1f)
            It.Root->SetRotation(Slerp(It.Root->Rotation(), LookRotation(way), 1 - std::exp(-(lunges ? 20 : 6) * Delta())));
        It.Face->SetLocalPosition({Any(-jitter, jitter), 0.01f * std::sin(0.9f * t) + Any(-jitter, jitter), 0});
        Scale(It.Root, Vec3(lunges ? 1.25f : 1.0f), 12);
    }
};

/// Stands behind a door; all that comes through is a hand around its frame.
class DoormanView final : public ModelView<DoormanModel>
{
public:
    using ModelView::ModelView;

private:
    void Place() override
    {
        Root().SetLocalPosition(Now.Position());
        const SiteMap* map = Scene().Map;
        if (!map || Now.Ref >= map->Doors.size())
            return;
        const SiteDoor& door = map->Doors[Now.Ref];
        const Vec3 normal = door.AcrossX ? Forward : Right, along = door.AcrossX ? Right : Forward;
        const float side = glm::dot(Now.Position() - door.Center, normal) >= 0 ? 1.0f : -1.0f;
        const Quat facing = LookRotation(-side * normal);
        const Vec3 middle(door.Center.x, 0, door.Center.z);
        Root().SetLocalRotation(facing);
        It.Hand->SetPose(middle + normal * (0.12f * side) + along * (door.Width * 0.5f - 0.02f) + Up * 1.42f, facing);
        if (Due() && Near() < 14)
        {
            WaitFor(Any(2.4f, 3.6f));
            AudioDirector::Hit("scp303.wheeze", middle + Up * 1.6f, 0.75f, Any(0.9f, 1.05f));    // through the gap
        }
    }
};

/// Follows one phone, and is seen by its owner alone.
class MaloView final : public ModelView<MaloModel>
{
public:
    MaloView(Object& parent, const AnomalyNet& net) : ModelView(parent, net) { Root().SetActive(false); }

private:
    void Place() override
    {
        if (Root().IsActiveSelf() != Scene().Exposed)
        {
            Root().SetActive(Scene().Exposed);
            Snap();
        }
        GlideTo(Now.Position(), 8, 2);
        TurnTo(Heading(), 4);
    }
    void Move() override
    {
        if (!Scene().Exposed)
            return;
        const float t = Time() + Seed;
        It.Head->SetLocalRotation(Euler(10 + 4 * std::sin(0.31f * t), 8 * std::sin(0.17f * t), 16 * std::sin(0.43f * t)));
        It.Body->SetLocalRotation(Euler(0, 0, 1.2f * std::sin(0.6f * t)));
        Idle("scp1471.hum", 1.9f, 0.55f, Any(0.92f, 1.04f), Any(5, 9), 12);
    }
};

}

std::unique_ptr<AnomalyView> MakeApparitionView(Object& parent, const AnomalyNet& net)
{
    switch (net.Kind)
    {
    case AnomalyKind::SleepKiller: return MakeView<SleepKillerView>(parent, net);
    case AnomalyKind::Burning: return MakeView<BurningView>(parent, net);
    case AnomalyKind::Shadow: return MakeView<ShadowView>(parent, net);
    case AnomalyKind::Haunt: return MakeView<HauntView>(parent, net);
    case AnomalyKind::Onlooker: return MakeView<OnlookerView>(parent, net);
    case AnomalyKind::Shroud: return MakeView<ShroudView>(parent, net);
    case AnomalyKind::Face: return MakeView<FaceView>(parent, net);
    case AnomalyKind::Doorman: return MakeView<DoormanView>(parent, net);
    case AnomalyKind::Malo: return MakeView<MaloView>(parent, net);
    default: return nullptr;
    }
}

}
