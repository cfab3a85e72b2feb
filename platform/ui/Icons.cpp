#include "platform/ui/Icons.h"

#include <array>

#include "platform/ui/IconGrid.h"

namespace Zuvo::Platform
{

namespace
{

using Icons::Grid;
constexpr ArcWay Cw = ArcWay::Clockwise, Ccw = ArcWay::CounterClockwise;

// Shapes that several icons share

Vec2 Round(float cx, float cy, float r, float degrees)
{
    return {cx + r * std::cos(degrees * DegToRad), cy + r * std::sin(degrees * DegToRad)};
}

void Hand(const Grid& g)
{
    g.Line(11, {{34, 50}, {34, 28}});
    g.Line(11, {{46, 46}, {46, 15}});
    g.Line(11, {{58, 46}, {58, 17}});
    g.Line(11, {{70, 50}, {70, 30}});
    g.Line(11, {{30, 70}, {16, 55}});
    g.RoundRect(28, 44, 76, 88, 14);
}

void ArcArrow(const Grid& g, float cx, float cy, float r, float from, float to, ArcWay way, float w, float head)
{
    g.Arc(cx, cy, r, from, to, way, w);
    const Vec2 end = Round(cx, cy, r, to);
    const Vec2 along = Round(0, 0, 1, to + (way == Cw ? 90.0f : -90.0f)), across(-along.y, along.x);
    const Vec2 back = end - 0.25f * head * along;
    g.Fill({end + 0.8f * head * along, back + 0.62f * head * across, back - 0.62f * head * across});
}

void Cube(const Grid& g, bool plus)
{
    g.Line(6, {{38, 34}, {62, 46}, {62, 76}, {38, 90}, {14, 76}, {14, 46}, {38, 34}});
    g.Line(6, {{14, 46}, {38, 58}, {62, 46}});
    g.Line(6, {{38, 58}, {38, 90}});
    g.Begin();
    g.AddCircle(76, 26, 21);
    g.AddCapsule(7, {66, 26}, {86, 26});
    if (plus)
    {
        g.AddCapsule(7, {76, 14}, {76, 18.5f});
        g.AddCapsule(7, {76, 33.5f}, {76, 38});
    }
    g.FillHoles();
}

void Phone(const Grid& g)
{
    g.RoundFrame(28, 6, 72, 94, 9, 7);
    g.Line(6, {{44, 17}, {56, 17}});
    g.Disc(50, 82, 5);
}

/// An outline to cut into.
void BeginBubble(const Grid& g)
{
    VectorPainter& p = g.Begin();
    const float r = 16 * g.S;
    p.MoveTo(g.V(24, 12));
    p.LineTo(g.V(76, 12));
    p.ArcTo(g.V(92, 12), g.V(92, 28), r);
    p.LineTo(g.V(92, 50));
    p.ArcTo(g.V(92, 66), g.V(76, 66), r);
    p.LineTo(g.V(46, 66));
    p.LineTo(g.V(22, 90));
    p.LineTo(g.V(28, 66));
    p.LineTo(g.V(24, 66));
    p.ArcTo(g.V(8, 66), g.V(8, 50), r);
    p.LineTo(g.V(8, 28));
    p.ArcTo(g.V(8, 12), g.V(24, 12), r);
    p.ClosePath();
}

struct Drawing
{
    IconId Icon;
    void (*Draw)(const Grid& g);
};

/// Shapes that touch run on below each other a little, or a line as thin as a hair would show between them.
constexpr std::array<Drawing, Icons::Count> Drawings{{
    {IconId::Jump, [](const Grid& g)
    {
        g.Fill({{50, 8}, {82, 44}, {61, 44}, {61, 72}, {39, 72}, {39, 44}, {18, 44}});
        g.Line(8, {{22, 88}, {78, 88}});
    }},
    {IconId::Sprint, [](const Grid& g)
    {
        g.Disc(64, 16, 9);
        g.Line(9, {{58, 31}, {46, 57}});
        g.Line(8, {{37, 38}, {55, 31}, {70, 42}});
        g.Line(9, {{46, 57}, {32, 71}, {21, 66}});
        g.Line(9, {{46, 57}, {62, 70}, {60, 89}});
        g.Line(6, {{8, 43}, {24, 43}});
        g.Line(6, {{4, 57}, {20, 57}});
    }},
    {IconId::Interact, Hand},
    {IconId::Strike, [](const Grid& g)    // an axe
    {
        g.Line(9, {{20, 94}, {58, 22}});
        VectorPainter& p = g.Begin();
        p.MoveTo(g.V(46, 26));
        p.LineTo(g.V(58, 12));
        p.LineTo(g.V(76, 6));
        p.QuadraticCurveTo(g.V(102, 34), g.V(82, 62));
        p.LineTo(g.V(66, 50));
        p.LineTo(g.V(54, 42));
        p.ClosePath();
        p.Fill();
    }},
    {IconId::Ping, [](const Grid& g)    // a pin on a map
    {
        VectorPainter& p = g.Begin();
        p.MoveTo(g.V(50, 92));
        p.LineTo(g.V(25, 52));
        p.Arc(g.V(50, 38), 28 * g.S, 150, 390);
        p.ClosePath();
        g.AddCircle(50, 38, 11);
        g.FillHoles();
    }},
    {IconId::Shoot, [](const Grid& g)    // a drawn bow
    {
        g.Arc(22, 50, 46, -62, 62, Cw, 9);
        g.Line(3.5f, {{43.6f, 9.4f}, {12, 50}, {43.6f, 90.6f}});
        g.Line(6, {{12, 50}, {84, 50}});
        g.Fill({{97, 50}, {80, 40}, {80, 60}});
        g.Line(5, {{6, 42}, {14, 50}, {6, 58}});
    }},
    {IconId::Fire, [](const Grid& g)    // a crosshair
    {
        g.Ring(50, 50, 28, 7);
        g.Line(7, {{50, 6}, {50, 30}});
        g.Line(7, {{50, 70}, {50, 94}});
        g.Line(7, {{6, 50}, {30, 50}});
        g.Line(7, {{70, 50}, {94, 50}});
        g.Disc(50, 50, 6);
    }},
    {IconId::Build, [](const Grid& g)    // a wall
    {
        g.RoundFrame(10, 20, 90, 82, 4, 7);
        g.Line(6, {{10, 41}, {90, 41}});
        g.Line(6, {{10, 61}, {90, 61}});
        g.Line(6, {{50, 20}, {50, 41}});
        g.Line(6, {{30, 41}, {30, 61}});
        g.Line(6, {{70, 41}, {70, 61}});
        g.Line(6, {{50, 61}, {50, 82}});
    }},
    {IconId::Place, [](const Grid& g) { Cube(g, true); }},
    {IconId::Remove, [](const Grid& g) { Cube(g, false); }},
    {IconId::Rotate, [](const Grid& g) { ArcArrow(g, 50, 52, 31, 125, 395, Cw, 9, 20); }},
    {IconId::Undo, [](const Grid& g)
    {
        g.Fill({{8, 36}, {32, 20}, {32, 52}});
        g.Line(9, {{28, 36}, {58, 36}});
        g.Arc(58, 59, 23, -90, 90, Cw, 9);
        g.Line(9, {{58, 82}, {34, 82}});
    }},
    {IconId::Redo, [](const Grid& g)
    {
        g.Fill({{92, 36}, {68, 20}, {68, 52}});
        g.Line(9, {{72, 36}, {42, 36}});
        g.Arc(42, 59, 23, 270, 90, Ccw, 9);
        g.Line(9, {{42, 82}, {66, 82}});
    }},
    {IconId::Freeze, [](const Grid& g)    // a snowflake
    {
        for (const float a : {90.0f, 150.0f, 210.0f})
            g.Line(7, {Round(50, 50, -42, a), Round(50, 50, 42, a)});
        constexpr float Spread = 0.8f * RadToDeg;
        for (float a = 90; a <= 390; a += 60)
        {
            const Vec2 fork = Round(50, 50, 27, a);
            g.Line(6, {Round(fork.x, fork.y, 13, a - Spread), fork, Round(fork.x, fork.y, 13, a + Spread)});
        }
    }},
    {IconId::Dig, [](const Grid& g)    // a pickaxe
    {
        g.Line(9, {{20, 94}, {60, 28}});
        VectorPainter& p = g.Begin();
        p.MoveTo(g.V(Round(56, 72, 56, 232)));
        p.Arc(g.V(56, 72), 56 * g.S, 232, 308);
        p.Arc(g.V(56, 72), 44 * g.S, 300, 240, Ccw);
        p.ClosePath();
        p.Fill();
    }},
    {IconId::NextSlot, [](const Grid& g)
    {
        g.RoundFrame(6, 36, 30, 64, 5, 6);
        g.RoundRect(36, 36, 60, 64, 5);
        g.Line(8, {{66, 50}, {84, 50}});
        g.Fill({{97, 50}, {80, 37}, {80, 63}});
    }},
    {IconId::Craft, [](const Grid& g)    // the crafting grid, with a cross in it
    {
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column)
            {
                const float x = 13.0f + 26.0f * column, y = 13.0f + 26.0f * row;
                if (row == 1 || column == 1)
                    g.RoundRect(x, y, x + 22, y + 22, 4);
                else
                    g.RoundFrame(x, y, x + 22, y + 22, 4, 5);
            }
    }},
    {IconId::Flashlight, [](const Grid& g)
    {
        g.RoundRect(6, 42, 44, 58, 4);
        g.Fill({{40, 34}, {54, 30}, {54, 70}, {40, 66}});
        g.Line(6, {{62, 36}, {90, 20}});
        g.Line(6, {{64, 50}, {94, 50}});
        g.Line(6, {{62, 64}, {90, 80}});
    }},
    {IconId::Blink, [](const Grid& g)    // a closed eye
    {
        g.Arc(50, 26, 42, 25, 155, Cw, 8);
        g.Line(7, {{24, 58}, {16, 72}});
        g.Line(7, {{50, 68}, {50, 85}});
        g.Line(7, {{76, 58}, {84, 72}});
    }},
    {IconId::Goggles, [](const Grid& g)
    {
        g.Line(6, {{4, 44}, {96, 44}});
        g.Begin();
        for (const float x : {29.0f, 71.0f})
        {
            g.AddCircle(x, 56, 21);
            g.AddCircle(x, 56, 9);
        }
        g.FillHoles();
        g.RoundRect(46, 45, 54, 60, 2);
    }},
    {IconId::Spray, [](const Grid& g)
    {
        g.RoundRect(14, 40, 48, 92, 7);
        g.RoundRect(22, 26, 40, 43, 3);
        g.Line(6, {{40, 31}, {50, 31}});
        for (const Vec2& drop : {Vec2(62, 25), Vec2(75, 33), Vec2(87, 22), Vec2(72, 14), Vec2(86, 42)})
            g.Disc(drop.x, drop.y, 4);
    }},
    {IconId::Glasses, [](const Grid& g)
    {
        g.Ring(28, 56, 17, 7);
        g.Ring(72, 56, 17, 7);
        g.Line(6, {{45, 54}, {50, 49}, {55, 54}});
        g.Line(6, {{11, 52}, {4, 36}});
        g.Line(6, {{89, 52}, {96, 36}});
    }},
    {IconId::Scream, [](const Grid& g)    // an open mouth
    {
        g.Begin();
        g.AddEllipse(32, 50, 21, 29);
        g.AddEllipse(32, 50, 10, 17);
        g.FillHoles();
        g.Arc(52, 50, 24, -40, 40, Cw, 7);
        g.Arc(52, 50, 38, -40, 40, Cw, 7);
    }},
    {IconId::Acid, [](const Grid& g)    // a drop
    {
        VectorPainter& p = g.Begin();
        p.MoveTo(g.V(44, 16));
        p.CurveTo(g.V(54, 40), g.V(72, 54), g.V(72, 68));
        p.Arc(g.V(44, 68), 28 * g.S, 0, 180);
        p.CurveTo(g.V(16, 54), g.V(34, 40), g.V(44, 16));
        p.ClosePath();
        p.Fill();
        g.Ring(79, 22, 7, 5);
        g.Ring(89, 43, 5, 4);
    }},
    {IconId::Smash, [](const Grid& g)    // a hammer
    {
        g.Line(10, {{46, 48}, {18, 90}});
        g.Fill({{34, 18}, {68, 4}, {92, 42}, {58, 56}});
    }},
    {IconId::Hide, [](const Grid& g)    // a wardrobe
    {
        g.RoundFrame(20, 6, 80, 86, 5, 7);
        g.Line(6, {{50, 6}, {50, 86}});
        g.Disc(42, 48, 5);
        g.Disc(58, 48, 5);
        g.Line(7, {{26, 86}, {26, 95}});
        g.Line(7, {{74, 86}, {74, 95}});
    }},
    {IconId::Seal, [](const Grid& g)    // a padlock
    {
        g.Arc(50, 44, 19, 180, 360, Cw, 9);
        g.Line(9, {{31, 44}, {31, 50}});
        g.Line(9, {{69, 44}, {69, 50}});
        VectorPainter& p = g.Begin();
        g.AddRoundRect(20, 46, 80, 92, 8);
        p.MoveTo(g.V(53.5f, 68.1f));
        p.Arc(g.V(50, 62), 7 * g.S, 60, -240, Ccw);
        p.LineTo(g.V(45, 81));
        p.LineTo(g.V(55, 81));
        p.ClosePath();
        g.FillHoles();
    }},
    {IconId::Led, [](const Grid& g)    // a light bulb
    {
        g.Disc(50, 42, 24);
        g.Fill({{37, 56}, {63, 56}, {60, 72}, {40, 72}});
        g.Line(6, {{40, 80}, {60, 80}});
        g.Line(6, {{43, 90}, {57, 90}});
        g.Line(5, {{50, 4}, {50, 10}});
        g.Line(5, {{17, 17}, {22, 22}});
        g.Line(5, {{83, 17}, {78, 22}});
    }},
    {IconId::Phone, Phone},
    {IconId::PhoneOff, [](const Grid& g)
    {
        Phone(g);
        g.Line(8, {{10, 12}, {90, 90}});
    }},
    {IconId::Answer, [](const Grid& g)
    {
        BeginBubble(g);
        g.AddCapsule(8, {50, 21}, {50, 41});
        g.AddCircle(50, 54, 5);
        g.FillHoles();
    }},
    {IconId::Chalk, [](const Grid& g)
    {
        g.Line(12, {{60, 40}, {88, 10}});
        g.Line(6, {{8, 76}, {52, 76}});
        g.Line(6, {{40, 64}, {54, 76}, {40, 88}});
    }},
    {IconId::Flare, [](const Grid& g)
    {
        g.Line(10, {{28, 92}, {54, 52}});
        VectorPainter& p = g.Begin();
        p.MoveTo(g.V(62, 4));
        p.CurveTo(g.V(88, 22), g.V(84, 48), g.V(64, 50));
        p.CurveTo(g.V(44, 52), g.V(42, 34), g.V(56, 28));
        p.CurveTo(g.V(54, 18), g.V(58, 10), g.V(62, 4));
        p.ClosePath();
        p.Fill();
    }},
    {IconId::Chat, [](const Grid& g)
    {
        BeginBubble(g);
        for (const float x : {31.0f, 50.0f, 69.0f})
            g.AddCircle(x, 39, 6);
        g.FillHoles();
    }},
    {IconId::Leave, [](const Grid& g)    // out through a door
    {
        g.Line(8, {{54, 26}, {54, 10}, {14, 10}, {14, 90}, {54, 90}, {54, 74}});
        g.Line(9, {{34, 50}, {76, 50}});
        g.Fill({{96, 50}, {74, 33}, {74, 67}});
    }},
    {IconId::Mic, [](const Grid& g)
    {
        g.RoundRect(36, 6, 64, 60, 14);
        g.Arc(50, 44, 26, 0, 180, Cw, 7);
        g.Line(7, {{50, 70}, {50, 88}});
        g.Line(7, {{34, 90}, {66, 90}});
    }},
    {IconId::Hear, [](const Grid& g)    // headphones
    {
        g.Arc(50, 54, 37, 180, 360, Cw, 8);
        g.RoundRect(9, 52, 30, 88, 6);
        g.RoundRect(70, 52, 91, 88, 6);
    }},
    {IconId::Sound, [](const Grid& g)
    {
        g.Fill({{8, 36}, {27, 36}, {50, 15}, {50, 85}, {27, 64}, {8, 64}});
        g.Arc(52, 50, 18, -50, 50, Cw, 7);
        g.Arc(52, 50, 34, -50, 50, Cw, 7);
    }},
    {IconId::Home, [](const Grid& g)
    {
        g.Line(9, {{8, 48}, {50, 10}, {92, 48}});
        g.Fill({{50, 22}, {78, 46}, {78, 90}, {60, 90}, {60, 66}, {40, 66}, {40, 90}, {22, 90}, {22, 46}});
    }},
    {IconId::Upgrade, [](const Grid& g)
    {
        g.Line(11, {{18, 50}, {50, 20}, {82, 50}});
        g.Line(11, {{18, 82}, {50, 52}, {82, 82}});
    }},
    {IconId::Photo, [](const Grid& g)
    {
        g.Fill({{32, 30}, {39, 16}, {61, 16}, {68, 30}});
        g.Begin();
        g.AddRoundRect(8, 26, 92, 86, 10);
        g.AddCircle(50, 57, 21);
        g.AddCircle(50, 57, 12);
        g.FillHoles();
    }},
    {IconId::Invite, [](const Grid& g)
    {
        g.Disc(38, 30, 16);
        g.RoundRect(8, 56, 68, 94, 18);
        g.Line(8, {{82, 30}, {82, 62}});
        g.Line(8, {{66, 46}, {98, 46}});
    }},
    {IconId::Wave, [](const Grid& g)
    {
        Hand({g.P, g.V(0, 12), 0.78f * g.S, g.C});
        g.Arc(42, 60, 46, -78, -38, Cw, 6);
        g.Arc(42, 60, 58, -78, -38, Cw, 6);
    }},
    {IconId::Dance, [](const Grid& g)
    {
        g.Disc(58, 13, 9);
        g.Line(9, {{56, 26}, {50, 56}});
        g.Line(8, {{56, 30}, {72, 22}, {80, 6}});
        g.Line(8, {{56, 30}, {40, 36}, {26, 28}});
        g.Line(9, {{50, 56}, {40, 74}, {42, 92}});
        g.Line(9, {{50, 56}, {68, 66}, {82, 58}});
        g.Disc(14, 84, 7);
        g.Line(5, {{20.5f, 82}, {20.5f, 58}, {29, 65}});
    }},
    {IconId::Cheer, [](const Grid& g)
    {
        g.Disc(50, 34, 9);
        g.Line(9, {{50, 46}, {50, 68}});
        g.Line(8, {{50, 50}, {32, 36}, {26, 16}});
        g.Line(8, {{50, 50}, {68, 36}, {74, 16}});
        g.Line(9, {{50, 68}, {38, 92}});
        g.Line(9, {{50, 68}, {62, 92}});
        g.Line(5, {{50, 6}, {50, 16}});
        g.Line(5, {{36, 10}, {40, 18}});
        g.Line(5, {{64, 10}, {60, 18}});
    }},
    {IconId::Spirit, [](const Grid& g)    // a ghost
    {
        VectorPainter& p = g.Begin();
        p.MoveTo(g.V(18, 92));
        p.LineTo(g.V(18, 44));
        p.Arc(g.V(50, 44), 32 * g.S, 180, 360);
        for (const Vec2& hem : {Vec2(82, 92), Vec2(71, 82), Vec2(61, 92), Vec2(50, 82), Vec2(39, 92), Vec2(29, 82)})
            p.LineTo(g.V(hem));
        p.ClosePath();
        g.AddEllipse(38, 44, 6, 8);
        g.AddEllipse(62, 44, 6, 8);
        g.FillHoles();
    }},
    {IconId::Clues, [](const Grid& g)    // a magnifying glass
    {
        g.Ring(42, 42, 26, 9);
        g.Line(13, {{62, 62}, {86, 86}});
    }},
    {IconId::Tap, [](const Grid& g)
    {
        g.Disc(50, 50, 13);
        g.Ring(50, 50, 28, 6);
        g.Ring(50, 50, 42, 5);
    }},
    {IconId::Eat, [](const Grid& g)    // an apple
    {
        VectorPainter& p = g.Begin();
        p.MoveTo(g.V(50, 31));
        p.CurveTo(g.V(62, 22), g.V(86, 23), g.V(88, 47));
        p.CurveTo(g.V(90, 68), g.V(78, 92), g.V(64, 92));
        p.CurveTo(g.V(58, 92), g.V(55, 89), g.V(50, 89));
        p.CurveTo(g.V(45, 89), g.V(42, 92), g.V(36, 92));
        p.CurveTo(g.V(22, 92), g.V(10, 68), g.V(12, 47));
        p.CurveTo(g.V(14, 23), g.V(38, 22), g.V(50, 31));
        p.ClosePath();
        g.AddEllipse(31, 50, 5, 10);
        g.FillHoles();
        g.Line(7, {{50, 29}, {53, 11}});
        g.Begin();
        p.MoveTo(g.V(59, 17));
        p.QuadraticCurveTo(g.V(65, 3), g.V(84, 6));
        p.QuadraticCurveTo(g.V(77, 20), g.V(59, 17));
        p.ClosePath();
        p.Fill();
    }},
    {IconId::Pumpkin, [](const Grid& g)
    {
        g.Begin();
        g.AddEllipse(50, 60, 43, 34);
        g.AddPoly({{24, 56}, {42, 56}, {33, 41}});
        g.AddPoly({{58, 56}, {76, 56}, {67, 41}});
        g.AddPoly({{24, 67}, {32, 72}, {38, 67}, {44, 73}, {50, 68}, {56, 73},
                   {62, 67}, {68, 72}, {76, 67}, {70, 81}, {50, 86}, {30, 81}});
        g.FillHoles();
        g.Line(9, {{49, 27}, {54, 12}});
    }},
    {IconId::Trap, [](const Grid& g)    // a jam jar
    {
        g.RoundRect(22, 12, 78, 27, 5);
        g.Begin();
        g.AddRoundRect(25, 31, 75, 92, 13);
        g.AddRoundRect(33, 48, 67, 76, 5);
        g.FillHoles();
        g.Disc(44, 58, 6);
        g.Disc(56, 58, 6);
        g.Fill({{38.6f, 61}, {50, 58}, {61.4f, 61}, {50, 71}});
    }},
    {IconId::Pen, [](const Grid& g)    // a paw
    {
        const auto pad = [&](float x, float y, float rx, float ry)
        {
            g.Begin();
            g.AddEllipse(x, y, rx, ry);
            g.P.Fill();
        };
        pad(50, 68, 22, 18);
        pad(22, 44, 8, 11);
        pad(39, 26, 8, 11);
        pad(61, 26, 8, 11);
        pad(78, 44, 8, 11);
    }},
    {IconId::Shop, [](const Grid& g)    // a market stall
    {
        g.Begin();
        g.AddPoly({{16, 10}, {84, 10}, {94, 34}, {6, 34}});
        g.AddPoly({{33, 10}, {41, 10}, {43, 34}, {35, 34}});
        g.AddPoly({{59, 10}, {67, 10}, {65, 34}, {57, 34}});
        g.FillHoles();
        for (float x = 14; x <= 86; x += 18)
            g.Disc(x, 36, 8);
        g.Line(7, {{16, 46}, {16, 90}});
        g.Line(7, {{84, 46}, {84, 90}});
        g.RoundRect(8, 62, 92, 74, 3);
    }},
    {IconId::Index, [](const Grid& g)    // an open book
    {
        g.Begin();
        g.AddPoly({{6, 20}, {46, 28}, {46, 88}, {6, 80}});
        g.AddCapsule(5, {14, 38}, {38, 42});
        g.AddCapsule(5, {14, 52}, {38, 56});
        g.AddCapsule(5, {14, 66}, {30, 69});
        g.FillHoles();
        g.Begin();
        g.AddPoly({{54, 28}, {94, 20}, {94, 80}, {54, 88}});
        g.AddCapsule(5, {62, 42}, {86, 38});
        g.AddCapsule(5, {62, 56}, {86, 52});
        g.AddCapsule(5, {62, 70}, {78, 67});
        g.FillHoles();
    }},
    {IconId::Sling, [](const Grid& g)
    {
        g.Line(11, {{50, 95}, {50, 66}});
        g.Line(9, {{20, 12}, {50, 66}, {80, 12}});
        g.Line(4, {{20, 12}, {50, 34}, {80, 12}});
        g.Disc(50, 34, 8);
    }},
    {IconId::Mount, [](const Grid& g)    // a horseshoe
    {
        constexpr std::array NailAngles{150.0f, 195.0f, 240.0f, 300.0f, 345.0f, 30.0f};
        VectorPainter& p = g.Begin();
        p.MoveTo(g.V(Round(50, 50, 40, 120)));
        p.Arc(g.V(50, 50), 40 * g.S, 120, 420);
        p.Arc(g.V(50, 50), 21 * g.S, 420, 120, Ccw);
        p.ClosePath();
        for (const float angle : NailAngles)
        {
            const Vec2 nail = Round(50, 50, 30.5f, angle);
            g.AddCircle(nail.x, nail.y, 4);
        }
        g.FillHoles();
    }},
    {IconId::Lute, [](const Grid& g)
    {
        g.Begin();
        g.AddEllipse(50, 68, 21, 24);
        g.AddCircle(50, 62, 6);
        g.AddRoundRect(42, 79, 58, 84, 2);
        g.FillHoles();
        g.Line(9, {{50, 46}, {50, 16}});
        g.RoundRect(43, 4, 57, 19, 4);
        g.Line(5, {{43, 8}, {34, 6}});
        g.Line(5, {{43, 15}, {34, 13}});
        g.Line(5, {{57, 8}, {66, 6}});
        g.Line(5, {{57, 15}, {66, 13}});
    }},
    {IconId::Boost, [](const Grid& g)
    {
        g.Fill({{64, 6}, {88, 6}, {70, 40}, {86, 40}, {46, 95}, {55, 57}, {40, 57}});
        g.Line(7, {{16, 24}, {42, 24}});
        g.Line(7, {{10, 72}, {40, 72}});
    }},
    {IconId::Skin, [](const Grid& g)    // a shirt; the line rounds its corners
    {
        const std::initializer_list<Vec2> shirt{{36, 12}, {16, 20}, {4, 40}, {17, 51}, {27, 44}, {27, 90}, {73, 90}, {73, 44},
                                                {83, 51}, {96, 40}, {84, 20}, {64, 12}, {58, 21}, {50, 24}, {42, 21}, {36, 12}};
        g.Fill(shirt);
        g.Line(5, shirt);
    }},
    {IconId::Cheat, [](const Grid& g)    // a magic wand
    {
        g.Fill({{68, 6}, {74.5f, 23.1f}, {92.7f, 24}, {78.5f, 35.4f}, {83.3f, 53},
                {68, 43}, {52.7f, 53}, {57.5f, 35.4f}, {43.3f, 24}, {61.5f, 23.1f}});
        g.Line(10, {{12, 90}, {46, 56}});
        g.Disc(26, 30, 5);
        g.Disc(88, 76, 4);
    }},
}};

constexpr bool StandInOrder()
{
    for (size_t i = 0; i < Drawings.size(); ++i)
        if (Drawings[i].Icon != static_cast<IconId>(i + 1))
            return false;
    return true;
}
static_assert(StandInOrder());

}

void Icons::Draw(VectorPainter& painter, IconId icon, const Rect& rect, const Color& color)
{
    const int index = static_cast<int>(icon) - 1;
    if (index >= 0 && index < Count)
        Drawings[index].Draw(Grid::In(rect, painter, color));
}

IconView::IconView(IconId icon) : _icon(icon)
{
    AddClass("icon");
    SetPickable(false);
    SetDrawing([this](VectorPainter& painter)
    {
        const Rect& box = painter.Content;
        if (box.Width >= 2.0f && box.Height >= 2.0f)
            Icons::Draw(painter, _icon, box, painter.TextColor);
    });
}

void IconView::SetIcon(IconId icon)
{
    if (std::exchange(_icon, icon) != icon)
        Repaint();
}

}
