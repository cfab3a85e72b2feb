/*
 * Lays out the harbour course: crates as stepping stones, three lifts, long decks with arms and
 * one big drop in the middle. Each lift ends level with the deck behind it, so its upper end and
 * that deck have to be changed together. The parts are placed again for each leg, and the finish
 * height given at the top must fit the last deck.
 */
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/course/CourseBuilder.h"

namespace Zuvo::Games::Parkour::Logic
{

CourseLayout BuiltinCourses::BuildHarbor()
{
    CourseBuilder b(Harbor, 186.0f);
    b.Finish(0, 16.3f, 172);
    b.Start(10.2f);
    for (int leg = 0; leg < b.Legs; ++leg)
    {
        b.Leg(leg);
        b.Block(0, 9.5f, 0, 14, 1, 12);
        // These crates are the way, although they are placed with b.Decor: the start deck ends at
        // z 6, the lift begins at 29.5, and no b.Block lies between.
        b.Decor(-4, 8.8f, 11, 6, 2.6f, 2.4f);
        b.Decor(4, 9.3f, 16, 6, 2.6f, 2.4f);
        b.Decor(-4, 9.8f, 21, 6, 2.6f, 2.4f);
        b.Decor(4, 10.3f, 26, 6, 2.6f, 2.4f);
        // Its top rises from 11.5, just below the last crate at 11.6, to 14.5, the top of the next
        // deck.
        b.Mover({0, 11.1f, 31.5f}, {0, 14.1f, 31.5f}, {4, 0.8f, 4}, 6);
        b.Block(0, 14, 38, 10, 1, 6);
        b.Block(0, 14, 56, 8, 1, 28);
        b.Sweeper(0, 15.3f, 49, 3.4f, 80);
        b.Sweeper(0, 15.3f, 63, 3.4f, -95, 90);
        // Touches the arm deck at z 70 but lies 2.5 m lower, so runners simply drop down.
        b.Block(0, 11.5f, 75, 8, 1, 10);
        b.Block(0, 11.5f, 85, 12, 1, 8);
        b.Mover({0, 11.3f, 93}, {0, 13.3f, 93}, {4, 0.8f, 4}, 5);
        b.Block(0, 13.2f, 99, 6, 1, 4);
        b.Mover({0, 13.3f, 105}, {0, 15.3f, 105}, {4, 0.8f, 4}, 5, 0.5f);
        b.Block(0, 15.2f, 111, 6, 1, 4);
        b.Block(0, 15.2f, 119, 12, 1, 8);
        // Crates carry the way here too, over the 23 m between the decks that end at z 123 and
        // begin at 146.
        b.Decor(-3, 14.5f, 128, 6, 2.6f, 2.4f);
        b.Decor(3, 14.5f, 133, 6, 2.6f, 2.4f);
        b.Decor(-3, 14.5f, 138, 6, 2.6f, 2.4f);
        b.Decor(3, 14.5f, 143, 6, 2.6f, 2.4f);
        b.Block(0, 15.2f, 155, 8, 1, 18);
        b.Sweeper(0, 16.5f, 155, 3.4f, -85, 45);
        b.Block(0, 15.2f, 172, 14, 1, 12);

        b.Checkpoint(0, 14.7f, 38);
        b.Checkpoint(0, 12.2f, 85);
        b.Checkpoint(0, 15.9f, 119);
    }

    b.C.Look = {.Decor = DecorKind::Harbor,
                .Deck = Color::Hex(0x54606C), .Trim = Color::Hex(0xFF8C3A), .Mover = Color::Hex(0x4B5868),
                .Blink = Color::Hex(0xFFB347), .Scythe = Color::Hex(0xF2C94C), .Cloud = Color::Hex(0x0B1626),
                .Arch = Color::Hex(0x3FA7D6),
                .Fog = {0.05f, 0.09f, 0.15f}, .FogStart = 35, .FogEnd = 160, .Ambient = {0.2f, 0.26f, 0.36f},
                .Moon = {0.72f, 0.82f, 1.0f}, .MoonIntensity = 0.6f, .MoonPitch = 55, .MoonYaw = -40,
                .MusicStyle = "warehouse", .MusicSeed = 900001, .Ambience = "amb.harbor"};
    return b.C;
}

}
