/*
 * Colours screens, lamps, flames and lit glass pixel by pixel, and brass and a dark metal besides.
 * Painters::Glowing chooses by surface and hands the longer pictures to the helpers above it.
 * Colours returned straight from Color::Hex are perfectly even; those that go through Ink carry
 * the dot's grain. The first test that fits wins.
 */
#include <cmath>

#include "games/scp/site/looks/atlas/Painters.h"

// What shines by itself, and two metals.
namespace Zuvo::Games::Scp
{

namespace
{

using Painters::Dot;
using Painters::Noise;

Color Screen(const Dot& at)
{
    if (at.Border(1))
        return Color::Hex(0x0A1418);
    if (at.Y < 12)
    {
        // A pulse, still beating
        const int x = at.X % 16, beat = x == 7 ? 9 : x == 8 ? 3 : x == 6 || x == 9 ? 7 : 6;
        // For whole numbers a distance below 1 means equal, so the line is one pixel thick: row 9
        // at column 7, row 3 at column 8.
        return std::abs(at.Y - beat) < 1 ? Color::Hex(0xA8FFD0) : Color::Hex(0x0E3A34);
    }
    if (at.Y % 3 == 1 && at.X > 3 && at.X < 10 + static_cast<int>(Noise(at.Y, 0, 631) * 18.0f))
        return Color::Hex(0x6AE8C0);
    return Color::Hex(0x12463E);
}

Color Stained(const Dot& at)
{
    if (at.Border(2) || at.X == 15 || at.Y % 10 == 0)
        return Color::Hex(0x14100E);
    constexpr uint32_t Panes[] = {0xC8402E, 0x2E6AC8, 0xE8B03A, 0x3A9A5A, 0x8A4AB8};
    // Distance from the middle bar mirrors the colours: columns 10 and 20 both give pane 1.
    const int pane = std::abs(at.X - 15) / 5;
    // Comes after the lead, so the bars still cross the bright disc.
    if (at.Round(15.5f, 22, 5.0f))
        return at.Ink(0xFFE08A, 0.15f);
    return at.Ink(Panes[static_cast<int>(Noise(pane, at.Y / 5, 634) * 4.99f)], 0.2f);
}

/// Moonlight through bars.
Color Moonlit(const Dot& at)
{
    if (at.Border(2) || at.X == 15 || at.X == 16 || at.Y == 15)
        return Color::Hex(0x1E2228);
    return at.Ink(Lerp(Color::Hex(0x4E6A9A), Color::Hex(0xA8C4E8), static_cast<float>(at.Y) / 32.0f), 0.08f);
}

// The head narrows by a row on each side per column, from rows 7 to 23 at column 19 to row 15
// alone at 27.
Color Exit(const Dot& at)
{
    // A green board with an arrow
    const bool arrow =
        (at.Y > 13 && at.Y < 18 && at.X > 5 && at.X < 20) || (at.X >= 19 && at.X < 28 && std::abs(at.Y - 15) <= 27 - at.X);
    return arrow ? Color::Hex(0xF0FFF4) : at.Border(1) ? Color::Hex(0x0E6A3A) : Color::Hex(0x18A058);
}

}

Color Painters::Glowing(SiteSurface surface, const Dot& at)
{
    switch (surface)
    {
        using enum SiteSurface;
    case GlowScreen: return Screen(at);
    case GlowLeds:
        // Swapped coordinates and another seed keep a light's colour independent of whether it is
        // lit.
        if (at.X % 4 == 2 && at.Y % 4 == 2 && Noise(at.X, at.Y, 632) > 0.35f)
            return Color::Hex(Noise(at.Y, at.X, 633) > 0.7f ? 0xFFB040 : 0x4AE0FF);
        return Color::Hex(0x0C1218);
    case GlowFlame: return at.Round(15.5f, 8, 7.0f) ? Color::Hex(0xFFF4C8) : Color::Hex(0xFFB84A);
    case GlowStained: return Stained(at);
    case GlowTank:
        // Bubbles lie over the dark shape, and that over the water.
        return at.Round(9, 9, 1.6f) || at.Round(21, 19, 1.3f) || at.Round(14, 26, 1.0f) ? Color::Hex(0xB8FFF0)
               : at.Round(16, 13, 4.4f) || at.Round(16, 18, 3.0f)
                   ? Color::Hex(0x0E4A4A)
                   : at.Ink(Lerp(Color::Hex(0x1E8A86), Color::Hex(0x3AC8B8), static_cast<float>(at.Y) / 32.0f), 0.08f);
    case GlowWindow: return Moonlit(at);
    case GlowNeon: return Color::Hex(0xFF5AB0);
    case GlowExit: return Exit(at);
    case GlowFurnace:
        if (at.X % 6 == 0)
            return Color::Hex(0x2A0E06);
        return at.Ink(at.Patch(3, 3, 635) > 0.55f ? 0xFFC04A : 0xF0601A, 0.2f);
    case Brass: return at.Ink(0xC09444, 0.1f);
    default: return at.Ink(0x3A3D42, 0.12f);
    }
}

}
