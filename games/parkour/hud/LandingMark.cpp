#include "games/parkour/hud/LandingMark.h"

#include "engine/physics/Physics.h"
#include "games/parkour/logic/course/RunnerMoves.h"
#include "games/parkour/session/ParkourRunner.h"
#include "games/parkour/session/RunnerAgent.h"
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

/// What comes and goes, and will be there when the runner is: the height of its top, or that of `other` if there is none above it.
float ComingDeck(const CourseLayout& course, const Vec3& feet, double now, float other)
{
    for (const TimedPlatform& tile : course.Blinkers)
    {
        const StaticBlock deck{tile.Center, tile.Size};
        const float over = feet.y - deck.Top();
        if (over > 0.0f && deck.Top() > other && deck.IsUnder(feet) && tile.Solid(now + std::sqrt(2.0f * over / RunnerMoves::Gravity)))
            other = deck.Top();
    }
    return other;
}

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
    const float deepest = feet.y - Farthest;
    float top = deepest;
    if (!motor.IsGrounded())
    {
        const auto below = Physics::In(runner.InWorld()).Ray(feet, -Up, Farthest, Layers::Only(ZuvoLayers::World()));
        const ParkourRunner* session = ParkourRunner::Instance();
        top = below ? below->Point.y : deepest;
        if (session && session->Layout())
            top = ComingDeck(*session->Layout(), feet, motor.RenderTime(), top);
    }
    _disc->SetActive(top > deepest);
    _disc->SetPosition({feet.x, top + Over, feet.z});
}

}
