/*
 * Draws the egg above each agent who carries one and a ring of stars around the head of each who
 * is still stunned. Draw goes through all agents and tests the two states separately, so one agent
 * can show both. Carrying also changes the avatar itself, as its arms are turned upwards on every
 * draw within range.
 */
#include "games/quillnap/session/ThiefBody.h"
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/valley/EggPainter.h"
#include "platform/core/App.h"
#include "platform/core/ThirdPersonCamera.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float Range = 170;

/// What players carry over their heads, and the stars around those who were knocked down.
class ThiefView final : public EggView
{
public:
    explicit ThiefView(ViewStage& stage) : EggView(stage), _painter(stage) {}

    void Draw(const Moment& now) override
    {
        float phase = 0;
        for (const EggAgent* a : EggAgent::All())
        {
            if (a->Carrying())
                Carry(*a, phase, now);
            if (now.Now < a->StunnedUntil)
                Stars(ThiefBody::Head(*a), now.Time);
            // Counts agents who carry nothing too, so an egg's bobbing doesn't jump when somebody
            // else picks one up or drops it.
            ++phase;
        }
    }

private:
    void Carry(const EggAgent& a, float phase, const Moment& now)
    {
        if (!now.Eye.Near(a.Feet(), Range))
            return;
        // Comes before the test for closeness, so the local player's arms stay up even when their
        // egg is left out.
        RaiseArms(a.Player()->Rig());
        if (&a == EggAgent::Local() && IsTooNear())
            return;
        const std::optional<Vec3> hands = ThiefBody::BetweenHands(a);
        // Without a point between the hands, a fixed height above the feet stands in.
        const Vec3 at = hands ? *hands + Up * 0.3f : a.Feet() + Up * 2.35f;
        const float bob = 0.03f * std::sin(phase + 6 * now.Time);
        _painter.Draw(ShownEgg(a.Carry.Value()), at + Up * bob, Euler(8, 40 * now.Time, 0), 1.25f, now.Time);
    }

    /// The camera stands so close that it hides the player, and their egg would fill the picture.
    static bool IsTooNear()
    {
        const App* app = App::Instance();
        const ThirdPersonCamera* view = app ? app->CurrentCamera() : nullptr;
        return view && view->HidesFigure();
    }

    static void RaiseArms(const AvatarRig* figure)
    {
        if (!figure || !figure->ArmL || !figure->ArmR)
            return;
        figure->ArmL->SetLocalRotation(Euler(-170, 0, 12));
        figure->ArmR->SetLocalRotation(Euler(-170, 0, -12));
        for (const Ref<Object>& forearm : {figure->ForearmL, figure->ForearmR})
            if (forearm)
                forearm->SetLocalRotation(Euler(-15, 0, 0));
    }

    void Stars(const Vec3& head, float time)
    {
        // The stars stand a third of a turn apart and circle together.
        for (int i = 0; i < 3; ++i)
            _stars.Add(head + EggModels::Around(5 * time + i * 2 * Pi / 3, 0.38f, 0.45f), Euler(0, 200 * time, 0), Vec3(0.15f));
    }

    EggPainter _painter;
    InstanceSet& _stars = Stage.Gems(SparkColours::Star);
};

// Joins the view while statics are initialised, so no other code has to name this class.
const bool Joined = EggViews::Join<ThiefView>();

}

}
