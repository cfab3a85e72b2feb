/*
 * Builds the carnival course and freezes a chase on it, with one avatar leaping before an
 * oversized moon and three running. The scythes are turned in the Before callback, after the
 * course's view has been switched off.
 */
#include "app/studios/posters/Stages.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/world/CourseView.h"
#include "games/parkour/world/ParkourWorld.h"
#include "platform/scenery/Sky.h"

namespace Zuvo::Shell
{

using namespace Games::Parkour;
using namespace Staging;

namespace
{

/// Turns the course's first scythes, each to its angle in degrees.
void SetScythes(Object& course, std::span<const float> angles)
{
    // Counts scythes and not children, so other objects in between use up no angle. Scythes beyond
    // the last angle keep their rotation, and spare angles are ignored.
    size_t next = 0;
    for (size_t i = 0; i < course.ChildCount(); ++i)
        if (Object& child = course.Child(i); child.Name == "Scythe" && next < angles.size())
            child.SetLocalRotation(AngleAxis(angles[next++], Up));
}

}

/// A leap over a scythe, high above the clouds.
Shot Stages::Parkour(Object& root)
{
    ParkourWorld& world = root.AddChild("ParkourWorld").Add<ParkourWorld>();
    world.GateClosed = [](double) { return false; };
    world.Build(BuiltinCourses::ById(BuiltinCourses::Carnival));

    // Large enough to hide the course's own
    const Vec3 eye(2.0f, 10.7f, 56), toMoon = HeadingVector(-15) + Up * 0.25f, leaper = eye + toMoon * 5.2f - Up * 0.95f;
    // The leaper hangs on the ray from the eye toward this moon, 0.95 lower, which puts the disc
    // behind the body. With a level heading the feet are at 10.7 + 5.2 * 0.25 - 0.95 = 11.05,
    // above the runners' 10.
    root.GetBelow<Platform::Sky>()->AddMoon(toMoon, 2.6f, Color::Hex(0xF3E0A8), Color::Hex(0x8F73C9, 0.6f));
    Fill(root, {0.9f, 12.6f, 57.8f}, {1, 0.86f, 0.7f}, 0.9f, 6);
    Figure(root, Outfit(0), leaper, 165, Air(2.5f));
    Hero(root, eye, Outfit(6), {-1.75f, 10, 60.6f}, -24, Run(8, 1.3f, true));
    Hero(root, eye, Outfit(1), {2.6f, 10, 63.4f}, 20, Run(8, 2.9f, true));
    Figure(root, Outfit(3), {-1.6f, 10, 72.6f}, 10, Run(6.4f, 3.6f, false));

    const auto swing = [&world]
    {
        world.Owner().Get<CourseView>()->SetEnabled(false);
        SetScythes(world.Owner(), std::array{-30.0f, 150.0f, 200.0f});
    };
    return {.Eye = eye, .Target = leaper + Vec3(0.1f, 0.85f, 0), .Fov = 38, .Glow = 0.3f, .Vignette = 0.35f, .Before = swing};
}

}
