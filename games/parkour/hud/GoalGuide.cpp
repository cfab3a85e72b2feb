#include "games/parkour/hud/GoalGuide.h"

#include "games/parkour/session/RunnerAgent.h"
#include "platform/core/App.h"
#include "platform/core/Arrows.h"
#include "platform/core/TapScreen.h"
#include "platform/logic/Flat.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

constexpr float BeamWidth = 0.9f, BeamHeight = 16.0f;
constexpr Color Light{0.58f, 0.95f, 0.8f, 0.45f};

}

GoalGuide::GoalGuide(Object& root)
    : _beam(Build::Part(root, "NextCheckpoint", PrimitiveType::Cylinder, ZuvoMaterials::NewFade(nullptr, Light), Zero,
                        {BeamWidth, 0.5f * BeamHeight, BeamWidth}))
{
    _beam->Get<MeshRenderer>()->Casting = ShadowCasting::Off;
    Hide();
}

std::string GoalGuide::LeadTo(const Vec3& goal, bool isFinish, const RunnerAgent& runner, const Logic::Surfaces& surfaces, const App& app)
{
    _beam->SetActive(true);
    _beam->SetPosition(goal + Up * (0.5f * BeamHeight));
    const Vec3 from = runner.Owner().Position();
    if (runner.Motor()->IsGrounded())
        _ahead = surfaces.HeadFor(from, runner.Motor()->RenderTime(), goal) - from;
    return Way::Along(TapScreen::CameraOf(app.CurrentCamera()), _ahead, Platform::Logic::Flat::DistanceXZ(goal, from))
        .Text(app.Loc, isFinish ? "parkour.way_finish" : "parkour.way");
}

}
