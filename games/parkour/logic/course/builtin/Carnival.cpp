/*
 * Lays out the carnival course: stepping decks, crossing movers, a long deck with two arms, a row
 * of blinkers and a lift up to the finish. The same local coordinates are placed once for each
 * leg, after b.Leg has told the builder which leg they belong to. The first leg differs: it has
 * the side pads for the shortcut and a narrower deck near its end. The builder gathers everything
 * in b.C, which is returned once the look is set.
 */
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/course/CourseBuilder.h"

namespace Zuvo::Games::Parkour::Logic
{

CourseLayout BuiltinCourses::BuildCarnival()
{
    CourseBuilder b(Carnival, 206.0f);

    // Two friends on the side pads open the long bridge past the arms of the first leg.
    b.C.HasShortcut = true;
    // These positions are read again for Definition.Shortcuts below, so they must be set before
    // it, and they must match the pads that the first leg places at x -10, 10 and -13.
    b.C.SwitchA = {-10.0f, 10.6f, 50.0f};
    b.C.SwitchB = {10.0f, 10.6f, 50.0f};
    b.C.ShortcutGate = {-13.0f, 10.6f, 56.0f};
    b.C.ShortcutBridge = {{-13.0f, 10.0f, 72.0f}, {2.2f, 0.6f, 34.0f}};
    // Joins the bridge, which ends at z 89, to the checkpoint deck at z 92: it reaches to x -5.8,
    // and that deck begins at -6.
    b.C.ShortcutBridgeEnd = {{-9.5f, 10.0f, 89.5f}, {7.4f, 0.6f, 2.2f}};
    b.C.Definition.Shortcuts = {{.Id = 1, .SwitchA = b.C.SwitchA, .SwitchB = b.C.SwitchB, .SwitchRadius = 1.6f,
                                 .PairWindowSeconds = 3.0f, .OpenSeconds = 10.0f, .GatePosition = b.C.ShortcutGate, .GateRadius = 1.8f,
                                 .AvailableFromCheckpoint = 1, .SkipsTo = 3}};

    b.Finish(0, 16.6f, 196);
    b.Start(10.2f);
    for (int leg = 0; leg < b.Legs; ++leg)
    {
        const bool first = leg == 0;
        b.Leg(leg);
        b.Block(0, 9.5f, 0, 14, 1, 12);
        b.Block(-2.5f, 9.5f, 10, 3.5f, 1, 3.5f);
        b.Block(2.5f, 9.8f, 15.5f, 3.5f, 1, 3.5f);
        b.Block(-1, 10.1f, 21, 3.5f, 1, 3.5f);
        b.Mover({-5, 9.8f, 28}, {5, 9.8f, 28}, {3.5f, 0.8f, 3.5f}, 4);
        // Its ends are swapped against the mover before it, so the two cross the course in
        // opposite directions.
        b.Mover({5, 9.8f, 34.5f}, {-5, 9.8f, 34.5f}, {3.5f, 0.8f, 3.5f}, 4, 0.25f);
        b.Block(0, 9.5f, 41, 4, 1, 4);
        b.Block(0, 9.5f, 48, 12, 1, 8);
        if (first)
        {
            b.Block(-10, 9.5f, 50, 3, 1, 3);
            b.Block(10, 9.5f, 50, 3, 1, 3);
            b.Block(-13, 9.5f, 55.5f, 3, 1, 3);
        }
        b.Block(0, 9.5f, 70, 8, 1, 36);
        b.Sweeper(0, 10.8f, 62, 4.6f, 90);
        b.Sweeper(0, 10.8f, 77, 4.6f, -110, 90);
        b.Block(0, 9.5f, 92, 12, 1, 8);
        // The last one is centred at z 127.5 and ends at 129.3, which leaves 4.7 m to the deck
        // that begins at 134, just under the 4.8 m that JumpRules::Design allows.
        for (int i = 0; i < 6; ++i)
            b.Blinker(i % 2 == 0 ? -2 : 2, 10 + 0.35f * i, 100 + 5.5f * i, 3.6f, 0.18f * i);
        b.Block(0, 11, 136, 6, 1, 4);
        b.Block(0, 12.5f, 144, 12, 1, 8);
        // The lift's top goes from 13 to 16, level with the deck before it and the deck after it.
        b.Mover({0, 12.6f, 153}, {0, 15.6f, 153}, {4, 0.8f, 4}, 5);
        b.Block(0, 15.5f, 162, first ? 2.2f : 6, 1, 14);
        b.Sweeper(0, 16.8f, first ? 164 : 162, 3.4f, 75, 180);
        b.Block(0, 15.5f, 176, 6, 1, 6);
        b.Block(0, 15.5f, 190, 14, 1, 16);

        b.Checkpoint(0, 10.2f, 48);
        b.Checkpoint(0, 10.2f, 92);
        b.Checkpoint(0, 13.2f, 144);
    }

    b.C.Look = {.Decor = DecorKind::Carnival,
                .Deck = Color::Hex(0x3D2F4F), .Trim = Color::Hex(0xE8A33D), .Mover = Color::Hex(0x5A4A7A),
                .Blink = Color::Hex(0xFFC857), .Scythe = Color::Hex(0xC9D7FF), .Cloud = Color::Hex(0x2A2F4A),
                .Arch = Color::Hex(0x8E6CEF),
                .Fog = {0.18f, 0.14f, 0.3f}, .FogStart = 40, .FogEnd = 180, .Ambient = {0.32f, 0.28f, 0.45f},
                .Moon = {0.75f, 0.72f, 1.0f}, .MoonIntensity = 0.8f, .MoonPitch = 50, .MoonYaw = 30,
                .MusicSeed = 900000, .Ambience = "amb.carnival"};
    return b.C;
}

}
