#include "app/studios/posters/Stages.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/world/CourseView.h"
#include "games/parkour/world/ParkourWorld.h"

namespace Zuvo::Shell
{

using namespace Games::Parkour;
using namespace Staging;

/// A leap over a scythe, high above the clouds.
Shot Stages::Parkour(Object& root)
{
    ParkourWorld& world = root.AddChild("ParkourWorld").Add<ParkourWorld>();
    world.GateClosed = [](double) { return false; };
    world.Build(BuiltinCourses::ById(BuiltinCourses::Carnival));

    const Vec3 eye(2.2f, 10.6f, 56);
    Fill(root, {0.9f, 12.4f, 57.6f}, {1, 0.86f, 0.7f}, 1.3f, 6);
    Fill(root, {-3.6f, 12.4f, 70}, Color::Hex(0xFFC857), 1.4f, 7);
    Fill(root, {3.6f, 12.4f, 70}, Color::Hex(0xFFC857), 1.4f, 7);
    Figure(root, Outfit(5), {0.55f, 11.25f, 61.2f}, 165, Air(2.5f));
    Hero(root, eye, Outfit(6), {-1.5f, 10, 60.2f}, -24, Run(8, 1.3f, true));
    Figure(root, Outfit(7), {-1.6f, 10, 72.6f}, 10, Run(6.4f, 3.6f, false));
    Figure(root, Outfit(3), {1.4f, 11.3f, 76.4f}, -5, Air(-1.5f));

    const auto setScythes = [&world]
    {
        world.Owner().Get<CourseView>()->SetEnabled(false);
        const std::array<float, 3> angles{-30, 150, 200};
        size_t next = 0;
        for (size_t i = 0; i < world.Owner().ChildCount(); ++i)
            if (Object& child = world.Owner().Child(i); child.Name == "Scythe" && next < angles.size())
                child.SetLocalRotation(AngleAxis(angles[next++], Up));
    };
    return {.Eye = eye, .Target = {0.15f, 12.9f, 64}, .Fov = 52, .Glow = 0.3f, .Vignette = 0.35f, .Before = setScythes};
}

}
