/*
 * Lays out three towers in a row, each climbed half way round, with an arm deck and three blinkers
 * leading from one to the next. Heights are carried along in level and landing, so each tower
 * builds on the one before and the final decks use the last landing. These two start afresh on
 * each leg, while the checkpoints are fixed numbers that have to agree with the result.
 */
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/course/CourseBuilder.h"

namespace Zuvo::Games::Parkour::Logic
{

CourseLayout BuiltinCourses::BuildClocktower()
{
    constexpr float Towers[] = {16, 64, 112};

    CourseBuilder b(Clocktower, 168.0f);
    b.Finish(-6, 16, 154);
    b.Start(10.2f);
    for (int leg = 0; leg < b.Legs; ++leg)
    {
        b.Leg(leg);
        b.Block(0, 9.5f, 0, 14, 1, 12);
        float level = 10.4f, landing = 0;
        for (int floor = 0; floor < 3; ++floor)
        {
            // Half round the tower, and up by a step at each corner
            const float z = Towers[floor];
            // The three ledges have their tops at level, level + 0.4 and level + 0.8, so landing
            // is the top of the last: 11.2, 13.3 and 15.4 for the three towers.
            landing = level + 0.8f;
            b.Decor(0, 17, z, 8, 34, 8);
            b.Block(-2.25f, level - 0.3f, z - 6, 11.5f, 0.6f, 4);
            b.Block(6, level + 0.1f, z, 4, 0.6f, 16);
            b.Block(-2.25f, level + 0.5f, z + 6, 11.5f, 0.6f, 4);
            // No blinkers follow the last tower; landing keeps its 15.4 for the decks after the
            // loop.
            if (floor == 2)
                break;
            b.Block(-6, landing - 0.5f, z + 16, 8, 1, 12);
            b.Sweeper(-6, landing + 0.8f, z + 16, 2.8f, floor == 0 ? 70 : -70, 120.0f * floor);
            // Edges are 5.4 - 3.4 = 2 m apart, and the sideways shift of 3 m is less than the
            // width, so it adds nothing to the gap.
            for (int j = 0; j < 3; ++j)
                b.Blinker(j % 2 == 0 ? -7.5f : -4.5f, landing + (j + 1) * 0.3f - 0.3f, z + 25.7f + 5.4f * j, 3.4f, 0.18f * j);
            level = landing + 0.9f + 0.4f;
        }
        b.Block(-6, landing - 0.5f, 134, 6, 1, 24);
        b.Sweeper(-6, landing + 0.8f, 128, 2.4f, 75);
        b.Sweeper(-6, landing + 0.8f, 140, 2.4f, -90, 180);
        b.Block(-6, landing - 0.5f, 154, 12, 1, 12);

        // The heights are landing + 0.2, worked out by hand: a change to level or landing has to
        // be repeated here.
        b.Checkpoint(-6, 11.4f, 22);
        b.Checkpoint(-6, 13.5f, 70);
        b.Checkpoint(-6, 15.6f, 118);
    }

    b.C.Look = {.Decor = DecorKind::Clockwork,
                .Deck = Color::Hex(0x4A3426), .Trim = Color::Hex(0xD9A441), .Mover = Color::Hex(0x5C4634),
                .Blink = Color::Hex(0xF2C94C), .Scythe = Color::Hex(0xE0B14A), .Cloud = Color::Hex(0x3B2E44),
                .Arch = Color::Hex(0x8C5A2B),
                .Fog = {0.3f, 0.2f, 0.22f}, .FogStart = 30, .FogEnd = 150, .Ambient = {0.36f, 0.3f, 0.3f},
                .Moon = {1.0f, 0.85f, 0.6f}, .MoonIntensity = 0.7f, .MoonPitch = 35, .MoonYaw = 120,
                .MusicStyle = "archive", .MusicSeed = 900002, .Ambience = "amb.manor"};
    return b.C;
}

}
