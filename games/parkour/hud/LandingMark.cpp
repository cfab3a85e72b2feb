#include "games/parkour/hud/LandingMark.h"

#include "engine/physics/Physics.h"
#include "games/parkour/RunnerAgent.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

constexpr float Width = 0.9f, Thickness = 0.01f, Over = 0.03f, Farthest = 8.0f;    // metres
constexpr Color Light{1.0f, 1.0f, 1.0f, 0.55f};

}

LandingMark::LandingMark(Object& root)
    : _disc(Build::Part(root, "LandingMark", PrimitiveType::Cylinder, ZuvoMaterials::NewFade(nullptr, Light), Zero, {Width, Thickness, Width}))
{
    _disc->Get<MeshRenderer>()->Casting = ShadowCasting::Off;
    _disc->SetActive(false);
}

void LandingMark::Follow(const RunnerAgent& runner)
{
    const PredictedMotor& motor = *runner.Motor();
    const Vec3 feet = motor.Visual ? motor.Visual->Position() : runner.Owner().Position();
    const auto below = motor.IsGrounded() ? std::nullopt
                                          : Physics::In(runner.InWorld()).Ray(feet, -Up, Farthest, Layers::Only(ZuvoLayers::World()));
    _disc->SetActive(below.has_value());
    if (below)
        _disc->SetPosition(below->Point + Up * Over);
}

}
