/*
 * Lays out the ice course: narrow beams, movers that slide sideways, small slabs set off to the
 * sides and a climb to the finish. It has no blinkers, so its timing comes from movers and arms.
 * The same parts are placed for each leg after b.Leg, and the scenery blocks stand 11 m or more
 * from the middle line, clear of the way.
 */
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/course/CourseBuilder.h"

namespace Zuvo::Games::Parkour::Logic
{

CourseLayout BuiltinCourses::BuildFrost()
{
    CourseBuilder b(Frost, 208.0f);
    b.Finish(0, 14.1f, 193);
    b.Start(10.2f);
    for (int leg = 0; leg < b.Legs; ++leg)
    {
        b.Leg(leg);
        b.Block(0, 9.5f, 0, 14, 1, 12);
        b.Block(0, 9.7f, 14.5f, 2.2f, 0.6f, 13);
        b.Block(0, 9.2f, 30, 8, 1, 14);
        b.Sweeper(0, 10.5f, 30, 3.2f, 45);
        // Both movers share their ends in x and their period, so they slide side by side and the 3
        // m between them stay the same.
        b.Mover({-4, 9.3f, 40.5f}, {4, 9.3f, 40.5f}, {3, 0.6f, 3}, 6);
        b.Mover({-4, 9.3f, 46.5f}, {4, 9.3f, 46.5f}, {3, 0.6f, 3}, 6);
        b.Block(0, 9.4f, 52.5f, 2.2f, 0.6f, 7);
        b.Block(0, 9.5f, 60, 10, 1, 6);
        b.Block(0, 8.9f, 69.5f, 2.6f, 0.6f, 5);
        b.Block(2.5f, 8.3f, 77.1f, 2.6f, 0.6f, 5);
        // The longest diagonal here: 2.4 m apart in x and 2.5 m in z make a gap of 3.47 m, helped
        // by a drop of 0.4 m.
        b.Block(-2.5f, 7.9f, 84.6f, 2.6f, 0.6f, 5);
        b.Block(0, 8.2f, 93, 6, 1, 6);
        b.Block(0, 8.4f, 106, 10, 1, 16);
        b.Sweeper(0, 9.7f, 106, 3.6f, -40, 90);
        b.Block(0, 8.4f, 119, 8, 1, 6);
        b.Mover({-3, 8.5f, 125}, {3, 8.5f, 125}, {3, 0.6f, 3}, 5);
        b.Mover({-3, 8.5f, 131}, {3, 8.5f, 131}, {3, 0.6f, 3}, 5);
        b.Mover({-3, 8.5f, 137}, {3, 8.5f, 137}, {3, 0.6f, 3}, 5);
        b.Block(0, 8.6f, 144, 2.2f, 0.6f, 8);
        b.Block(0, 8.5f, 154, 10, 1, 6);
        // Each of these four steps rises 1 m over a 3 m gap. With the insets that is 3.9 m to
        // cover; a walking jump makes 3.26 m and a sprinting one 4.27 m, so there is little room
        // to move them apart.
        b.Block(0, 9.5f, 162, 4, 1, 4);
        b.Block(0, 10.5f, 169, 4, 1, 4);
        b.Block(0, 11.5f, 176, 4, 1, 4);
        b.Block(0, 12.5f, 183, 4, 1, 4);
        b.Block(0, 13, 193, 14, 1, 14);
        b.Decor(-11, 12, 30, 3, 24, 3);
        b.Decor(12, 11, 75, 2.5f, 22, 2.5f);
        b.Decor(-12, 10, 125, 3, 20, 3);
        b.Decor(11, 12, 170, 2.5f, 24, 2.5f);

        b.Checkpoint(0, 10.2f, 60);
        b.Checkpoint(0, 9.1f, 119);
        b.Checkpoint(0, 9.2f, 154);
    }

    b.C.Look = {.Decor = DecorKind::Frost,
                .Deck = Color::Hex(0x8FC3DC), .Trim = Color::Hex(0xF2FBFF), .Mover = Color::Hex(0x6FA8C8),
                .Blink = Color::Hex(0xBDF5FF), .Scythe = Color::Hex(0xE6F8FF), .Cloud = Color::Hex(0xC7DCE9),
                .Arch = Color::Hex(0x7FD3F7),
                .Fog = {0.62f, 0.7f, 0.8f}, .FogStart = 25, .FogEnd = 120, .Ambient = {0.5f, 0.58f, 0.7f},
                .Moon = {0.9f, 0.95f, 1.0f}, .MoonIntensity = 1.0f, .MoonPitch = 45, .MoonYaw = -20,
                .MusicStyle = "frost", .MusicSeed = 900003, .Ambience = "amb.frost"};
    return b.C;
}

}
