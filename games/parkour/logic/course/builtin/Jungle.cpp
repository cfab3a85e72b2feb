/*
 * Lays out the jungle course as a valley: it starts on a top of 14, goes down to 5 at the second
 * checkpoint, and climbs by steps, a lift and blinkers to 15.5 at the finish. The down and up
 * halves use different spacings, because drops give more air time than climbs. The parts are
 * placed again for each leg, and the start, checkpoint and finish heights have to follow the tops
 * of their decks.
 */
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/course/CourseBuilder.h"

namespace Zuvo::Games::Parkour::Logic
{

CourseLayout BuiltinCourses::BuildJungle()
{
    CourseBuilder b(Jungle, 227.0f);
    b.Finish(0, 16.1f, 212);
    b.Start(14.2f);
    for (int leg = 0; leg < b.Legs; ++leg)
    {
        b.Leg(leg);
        b.Block(0, 13.5f, 0, 14, 1, 12);
        b.Decor(-9, 13.5f, 0, 4, 9, 12);
        b.Decor(9, 13.5f, 0, 4, 9, 12);
        // Three ledges lead down with drops of 1, 1.2 and 1.2 m, each across a 2 m gap.
        b.Block(0, 12.3f, 10, 10, 1.4f, 4);
        b.Block(0, 11.1f, 16, 10, 1.4f, 4);
        b.Block(0, 9.9f, 22, 10, 1.4f, 4);
        b.Block(0, 9, 34, 8, 1, 16);
        b.Sweeper(0, 10.3f, 34, 3.6f, 85);
        b.Block(0, 9, 48, 12, 1, 8);
        // This row goes down by 0.4 m a step and ends at y 7.2 and z 76.5, 1.8 m before the next
        // deck.
        for (int i = 0; i < 5; ++i)
            b.Blinker(i % 2 == 0 ? -2 : 2, 8.8f - 0.4f * i, 56.5f + 5 * i, 3.4f, 0.18f * i);
        b.Block(0, 6.6f, 82, 6, 1, 4);
        b.Block(0, 5.6f, 88, 6, 1, 4);
        b.Block(0, 4.5f, 105, 8, 1, 26);
        b.Sweeper(0, 5.8f, 99, 3, -90, 90);
        b.Sweeper(0, 5.8f, 111, 3, 75, 180);
        b.Block(0, 4.5f, 124, 12, 1, 8);
        // Steps of 1 m up over 2 m gaps: 2.9 m with the insets, which a walking jump of 3.26 m
        // still covers.
        b.Block(0, 5.5f, 132, 5, 1, 4);
        b.Block(0, 6.5f, 138, 5, 1, 4);
        b.Block(0, 7.5f, 144, 5, 1, 4);
        b.Block(0, 8.5f, 150, 5, 1, 4);
        b.Block(0, 8.5f, 158, 12, 1, 8);
        // The top moves between 9.4 and 12.4; the upper end is level with the next deck.
        b.Mover({0, 9, 167}, {0, 12, 167}, {4, 0.8f, 4}, 6);
        b.Block(0, 11.9f, 173, 6, 1, 4);
        for (int i = 0; i < 3; ++i)
            b.Blinker(i % 2 == 0 ? 2 : -2, 12.4f + 0.3f * i, 179.5f + 5 * i, 3.4f, 0.18f * i);
        b.Block(0, 13.3f, 195, 5, 1, 4);
        b.Block(0, 14.3f, 201, 5, 1, 4);
        b.Block(0, 15, 212, 14, 1, 14);
        b.Decor(-10, 15, 212, 6, 11, 14);
        b.Decor(10, 15, 212, 6, 11, 14);

        b.Checkpoint(0, 9.7f, 48);
        b.Checkpoint(0, 5.2f, 124);
        b.Checkpoint(0, 9.2f, 158);
    }

    b.C.Look = {.Decor = DecorKind::Jungle,
                .Deck = Color::Hex(0x5E6B4A), .Trim = Color::Hex(0x9BE564), .Mover = Color::Hex(0x6B5E48),
                .Blink = Color::Hex(0xC9B458), .Scythe = Color::Hex(0x8B5A2B), .Cloud = Color::Hex(0x1B2E1A),
                .Arch = Color::Hex(0xE3C96B),
                .Fog = {0.08f, 0.16f, 0.1f}, .FogStart = 30, .FogEnd = 140, .Ambient = {0.22f, 0.32f, 0.2f},
                .Moon = {0.7f, 0.9f, 0.7f}, .MoonIntensity = 0.6f, .MoonPitch = 60, .MoonYaw = 0,
                .MusicStyle = "tomb", .MusicSeed = 900004, .Ambience = "amb.swamp"};
    return b.C;
}

}
