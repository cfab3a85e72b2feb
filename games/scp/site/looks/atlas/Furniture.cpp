/*
 * Colours furniture and wall pieces one pixel at a time. Painters::Furniture picks the picture by
 * surface; short ones are painted inside its switch, longer ones by the helpers above it. Nearly
 * all are chains of early returns in which the first test that fits wins, so rims and small
 * details have to stand before the ground they lie on. Nothing is stored between calls: a colour
 * follows from the dot, its noise and fixed seeds, so pixels can be asked for in any order.
 */
#include <cmath>

#include "games/scp/site/looks/atlas/Painters.h"

// Fronts of furniture, and what hangs on walls. Pieces that stand free show a picture's lower part on their sides, by their
// height: 32 rows are 1.9 m. Those that reach the ceiling show all of it.
namespace Zuvo::Games::Scp
{

namespace
{

using Painters::Dot;
using Painters::Noise;

/// A box with a darker rim, so that pieces side by side read as several.
Color Body(const Dot& at, uint32_t face, uint32_t rim, float grain = 0.12f)
{
    // Row 31 gets no rim: a free-standing piece lower than 1.9 m would not show it.
    return at.X == 0 || at.X == 31 || at.Y == 0 ? at.Ink(rim, 0.1f) : at.Ink(face, grain);
}

Color LockerAt(const Dot& at)
{
    // Folds the picture into two doors of 16 columns, so every x below counts within one door.
    const int x = at.X % 16;
    if (x == 0 || at.Y == 0 || at.Y == 31)
        return at.Ink(0x24323C, 0.1f);
    // Slots in columns 5 to 11, two near the floor and two near the top, since y runs from the
    // bottom.
    if (x > 4 && x < 12 && (at.Y == 25 || at.Y == 27 || at.Y == 5 || at.Y == 7))
        return at.Ink(0x1E2A32, 0.1f);
    return x == 13 && at.Y > 13 && at.Y < 17 ? at.Ink(0xC8CCD0, 0.05f) : at.Ink(0x4E6C80, 0.1f);
}

Color ConsoleAt(const Dot& at)
{
    if (at.X == 0 || at.X == 31 || at.Y == 0)
        return at.Ink(0x1A1E24, 0.1f);
    // Leaves rows 11, 13 and 15, and two columns of every four: eight lamps to a row, with dark
    // gaps between them.
    if (at.Y >= 11 && at.Y <= 15 && at.X % 4 > 1 && at.Y % 2 == 1)
    {
        // Dividing by 4 and 2 gives both pixels of a lamp the same noise, and each row its own.
        // The factor 5.99 keeps the index at 5 or less even when the noise is exactly 1; it has to
        // follow the length of the list. The repeated grey makes some lamps look unlit.
        constexpr uint32_t Lamps[] = {0xFF5A3A, 0x5AF08A, 0xFFC84A, 0x3A4450, 0x3A4450, 0x6AB8FF};
        return at.Ink(Lamps[static_cast<int>(Noise(at.X / 4, at.Y / 2, 601) * 5.99f)], 0.05f);
    }
    return at.Y == 9 ? at.Ink(0x6A7480, 0.08f) : at.Ink(at.Y > 9 ? 0x39424E : 0x2C333C, 0.1f);
}

Color ServerAt(const Dot& at)
{
    // Units are five rows high and row 0 of each is the gap below it.
    const int unit = at.Y % 5;
    if (at.X < 2 || at.X > 29)
        return at.Ink(0x0E1014, 0.1f);
    if (unit == 0)
        return at.Ink(0x08090C, 0.1f);
    // Lights sit on columns 23, 25, 27 and 29; the side posts have already been returned.
    if (unit == 3 && at.X > 22 && at.X % 2 == 1)
        return at.Ink(Noise(at.X, at.Y, 603) > 0.5f ? 0x4AF08A : 0x3A8AFF, 0.05f);
    return at.X % 2 == 0 && at.X < 20 ? at.Ink(0x14171C, 0.1f) : at.Ink(0x262B33, 0.1f);
}

/// Backs of books, two boards to a metre.
Color BookcaseAt(const Dot& at)
{
    // Boards fall on rows 0, 11 and 22, and `high` counts the rows above the nearest one below.
    const int row = at.Y / 11, high = at.Y % 11;
    if (high == 0 || at.X == 0 || at.X == 31)
        return at.Ink(0x4A2E1A, 0.12f);
    constexpr uint32_t Backs[] = {0x7A2A22, 0x2E4A6A, 0x3E5E3A, 0x8A6A34, 0x4A3450, 0x9E8E6E, 0x5A2E1E};
    // Each shelf is shifted by two columns, so the backs don't line up from shelf to shelf. At X
    // 10 on shelf 1 this is 12 / 3, the first column of book 4.
    const int book = (at.X + row * 2) / 3;
    // Above a book's own top it is dark. Noise 0.5 gives a top of 8, leaving rows 9 and 10 empty;
    // no book ends below 6.
    if (high > 6 + static_cast<int>(Noise(book, row, 604) * 4.0f))
        return at.Ink(0x1A100A, 0.2f);
    const Color back = Color::Hex(Backs[static_cast<int>(Noise(book, row, 605) * 6.99f)]);
    // The darkened first column parts neighbours of the same colour. The gilt line is at 6 because
    // even the lowest book reaches that row.
    return (at.X + row * 2) % 3 == 0 ? at.Ink(back * 0.6f, 0.1f) : high == 6 ? at.Ink(0xC8A452, 0.1f) : at.Ink(back, 0.12f);
}

Color Rack(const Dot& at)
{
    if (at.X < 2 || at.X > 29)
        return at.Y % 4 == 1 ? at.Ink(0x14284A, 0.1f) : at.Ink(0x2A5A9A, 0.1f);
    // Two levels of 16 rows, each standing on a beam two rows thick.
    const int high = at.Y % 16;
    if (high < 2)
        return at.Ink(0xE07A22, 0.1f);
    // Uprights have taken columns 30 and 31, so this yields 0, 1 or 2.
    const int box = at.X / 10;
    // Boxes end at row 8 or higher, which keeps the pale strip at row 7 below on every one of
    // them.
    if (high > 8 + static_cast<int>(Noise(box, at.Y / 16, 606) * 6.0f))
        return at.Ink(0x16181B, 0.2f);
    return at.X % 10 == 0 ? at.Ink(0x5E4428, 0.1f) : high == 7 ? at.Ink(0xD8C8A0, 0.08f) : at.Ink(0xA07C4E, 0.14f);
}

Color CrateAt(const Dot& at)
{
    if (at.X < 3 || at.X > 28 || at.Y < 2 || at.Y == 14 || at.Y == 13)
        return at.Ink(0x6A4C2A, 0.14f);
    // A brace that climbs one row for every two columns: columns 3 to 7 at row 2, 23 to 27 at row
    // 12. It has to come after the frame, which cuts it off at both ends.
    if (std::abs(at.X - 2 * at.Y - 1) < 3)
        return at.Ink(0x7A5A34, 0.12f);
    if (at.Y % 4 == 0)
        return at.Ink(0x5E4426, 0.1f);
    return at.Ink(0x9A7646, 0.16f);
}

/// Twice as high as wide: the dials, pipes and doors of machines that reach the ceiling.
Color Machinery(const Dot& at, uint32_t body, uint32_t dark, uint32_t mark)
{
    if (at.X < 2 || at.X > 29)
        return at.Ink(dark, 0.1f);
    if (at.Y % 10 == 0)
        return at.Ink(dark, 0.1f);
    // Dials start at multiples of 8 and are five columns wide; the red pixel lands on columns 10
    // and 18.
    if (at.Y > 12 && at.Y < 17 && at.X > 5 && at.X < 26)
        return at.X % 8 < 5 ? at.Ink(at.Y == 14 && at.X % 8 == 2 ? 0xD84A2A : 0xD8D8C8, 0.06f) : at.Ink(body, 0.1f);
    // The 0.85 binds to the body colour alone, so the dark stripes keep their full value.
    if (at.Y > 1 && at.Y < 8)
        return at.X % 3 == 0 ? at.Ink(dark, 0.1f) : at.Ink(body, 0.1f) * 0.85f;
    // The stripe is the only use of `mark`.
    return at.Y == 19 ? at.Ink(mark, 0.1f) : at.Ink(body, 0.12f);
}

Color PianoAt(const Dot& at)
{
    // Keys lie at about 0.7 m: 12 of 32 rows, times 1.9 m.
    if (at.Y == 12 || at.Y == 13)
        return at.X % 3 == 0 ? at.Ink(0x0A0A0A, 0.1f) : at.Ink(0xE8E4D8, 0.05f);
    return at.Y == 11 ? at.Ink(0x4A3A30, 0.1f) : at.Ink(0x1A1412, 0.2f);
}

Color CarAt(const Dot& at)
{
    if (at.Y < 3)
        return at.Ink(0x16171A, 0.2f);
    if (at.Y >= 9 && at.Y <= 11 && (at.X < 6 || at.X > 25))
        return at.Ink(0xE8E0B8, 0.05f);
    // The bright line is tested first and so runs unbroken across the seam at column 15.
    return at.Y == 13 ? at.Ink(0xA84A40, 0.05f) : at.X == 15 ? at.Ink(0x5A1C1A, 0.07f) : at.Ink(0x8A2C28, 0.06f);
}

Color Fabric(const Dot& at, uint32_t base, uint32_t seam)
{
    return at.Y % 12 == 11 || at.X % 16 == 0 ? at.Ink(seam, 0.1f) : at.Ink(base, 0.18f);
}

/// A landscape at dusk in a gilded frame.
Color PaintingAt(const Dot& at)
{
    if (at.Border(3))
        return at.Ink(at.Frame(1) ? 0xD8B060 : 0x9A7434, 0.1f);
    // The cast cuts towards zero, so the ridge stays between rows 9 and 13. At X 5 it is 13: dark
    // below row 9, lighter from 9 to 12.
    const int hill = 11 + static_cast<int>(3.0f * std::sin(static_cast<float>(at.X) * 0.32f));
    if (at.Y < hill - 4)
        return at.Ink(0x2E4632, 0.2f);
    if (at.Y < hill)
        return at.Ink(0x4A6248, 0.15f);
    if (at.Round(21, 20, 2.6f))
        return at.Ink(0xFFE0A0, 0.04f);
    // Tested from the top down: blue above row 22, mauve from 18 to 22, orange between there and
    // the hills.
    return at.Ink(at.Y > 22 ? 0x4A5A82 : at.Y > 17 ? 0x8A6A7E : 0xC88A64, 0.08f);
}

/// Somebody who looks at you wherever you stand.
Color PortraitAt(const Dot& at)
{
    if (at.Border(3))
        return at.Ink(at.Frame(2) ? 0x33200F : 0x7E5A2E, 0.1f);
    // Eyes come before the face that would cover them, and a grain of 0 keeps them free of noise.
    if (at.Y == 18 && (at.X == 14 || at.X == 18))
        return at.Ink(0xF0F0E0, 0.0f);
    if (at.Round(16, 18, 4.6f))
        return at.Y > 20 ? at.Ink(0x2A1C14, 0.15f) : at.Ink(0xC09A7A, 0.08f);
    // The shoulders are the top of a large circle that ends at row 13, just under the face.
    if (at.Round(16, 4, 9.0f))
        return at.Ink(at.X > 14 && at.X < 18 && at.Y > 7 ? 0xD8D0C0 : 0x1E2230, 0.15f);
    return at.Ink(0x3E3226, 0.2f);
}

/// Bars of writing; what it says depends on who reads it.
bool Writing(const Dot& at, int seed, int from, int to)
{
    // Only rows that leave 1 when divided by 3 carry writing, so 3 to 11 gives lines at 4, 7 and
    // 10. Noise by row sets where a line ends, somewhere from column 16 to 26; noise by three
    // columns leaves gaps between words.
    return at.Y % 3 == 1 && at.Y >= from && at.Y <= to && at.X > 5 &&
           at.X < 17 + static_cast<int>(Noise(at.Y, 0, seed) * 10.0f) && Noise(at.X / 3, at.Y, seed) > 0.16f;
}

Color PosterAt(const Dot& at)
{
    if (at.Border(1))
        return at.Ink(0xE8E4D4, 0.06f);
    if (at.Y > 12)
    {
        // An eye over a warning triangle's colours
        const float x = (static_cast<float>(at.X) - 15.5f) / 10.0f, y = (static_cast<float>(at.Y) - 21.0f) / 5.5f;
        if (at.Round(15.5f, 21, 2.6f))
            return at.Ink(0x101014, 0.1f);
        // Two parabolas that meet in points left and right make the eye. At X 21, x is 0.55 and
        // its square about 0.3, so the white covers rows 18 to 24.
        return x * x + std::abs(y) < 1.0f ? at.Ink(0xF0ECD8, 0.05f) : at.Ink(0xC8382A, 0.1f);
    }
    return Writing(at, 611, 3, 11) ? at.Ink(0x2A2A30, 0.1f) : at.Ink(0xE0D8BE, 0.06f);
}

Color ChalkboardAt(const Dot& at)
{
    if (at.Border(2))
        return at.Ink(0x8A6238, 0.12f);
    // With the 3 taken off below, the wave swings around row 11 between 5 and 17, clear of the
    // writing, whose lowest line is row 22.
    const float curve = 14.0f + 6.0f * std::sin(static_cast<float>(at.X) * 0.5f);
    const bool chalk =
        Writing(at, 612, 20, 28) || (at.X > 6 && at.X < 26 && std::abs(static_cast<float>(at.Y) - curve + 3.0f) < 0.7f);
    return at.Ink(chalk ? 0xC8D4C8 : at.Patch(6, 3, 613) > 0.7f ? 0x2E4A3C : 0x264034, 0.08f);
}

Color RugAt(const Dot& at)
{
    if (at.Border(1))
        return at.X % 2 == 0 ? at.Ink(0xD8C090, 0.1f) : at.Ink(0x5E2420, 0.1f);
    // Frame compares single rows and columns, so these lines run on past each other at the
    // corners; Edge would close them to a rectangle.
    if (at.Frame(4) || at.Frame(6))
        return at.Ink(0xC89A4A, 0.12f);
    // Steps from the centre, sideways plus up or down, which makes the rings diamonds. X 20, Y 20
    // is 5 + 5 = 10 and falls on the brown ring.
    const int ring = std::abs(at.X - 15) + std::abs(at.Y - 15);
    return at.Ink(ring < 4                   ? 0xC89A4Au
                  : ring < 8                 ? 0x24364Eu
                  : ring == 10 || ring == 11 ? 0xA8743Au
                  : at.Border(6)             ? 0x24364Eu
                                             : 0x7A2A28u,
                  0.16f);
}

}

Color Painters::Furniture(SiteSurface surface, const Dot& at)
{
    switch (surface)
    {
        using enum SiteSurface;
    case Locker: return LockerAt(at);
    case Pod:
        if (at.X < 2 || at.X > 29 || at.Y < 2 || at.Y > 29)
            return at.Ink(0xA8B4BC, 0.08f);
        // One slanting gleam that moves left as it rises: columns 20 to 22 at row 4, 12 to 14 at
        // row 20.
        return (at.X + at.Y / 2) % 22 < 3 ? at.Ink(0x8AB0BC, 0.05f) : at.Ink(0x3E6470, 0.08f);
    case Console: return ConsoleAt(at);
    case Trolley:
        if (at.Y % 8 < 2)
            return at.Ink(0xB8C0C6, 0.06f);
        if (at.X < 2 || at.X > 29)
            return at.Ink(0x8A949A, 0.08f);
        // Patches are eight rows high like the shelves' spacing, so a load keeps its colour from
        // one shelf to the next.
        return at.Ink(at.Patch(5, 8, 602) > 0.5f ? 0x5E7A86 : 0x3A4850, 0.1f);
    case Curtain:
    {
        // Each fold of eight columns goes from 0.78 up to 1.08 and back; the rail on row 31 is
        // shaded with it.
        const float fold = 0.78f + 0.3f * std::sin(static_cast<float>(at.X % 8) / 8.0f * Pi);
        return at.Ink((at.Y > 30 ? Color::Hex(0x8A949A) : Color::Hex(0x8FC0B8)) * fold, 0.05f);
    }
    case Tank:
        if (at.Y < 4 || at.Y > 28)
            return Body(at, 0x5A666E, 0x3A444C);
        if (at.X < 3 || at.X > 28)
            return at.Ink(0x7A8890, 0.06f);
        return at.Ink(0x1E4A4E, 0.1f);
    case Bench:
        if (at.Y > 12)
            return at.Ink(0x2A3036, 0.08f);
        if (at.X % 16 == 0 || at.Y == 0)
            return at.Ink(0x8A949A, 0.08f);
        if (at.X % 16 == 13 && at.Y > 5 && at.Y < 9)
            return at.Ink(0x5E666C, 0.05f);
        return at.Ink(0xC0C8CC, 0.06f);
    case Server: return ServerAt(at);
    case Partition: return Flecked(at, 0x5E6E80, 0x4E5E70, 573);
    case Bookcase: return BookcaseAt(at);
    case PalletRack: return Rack(at);
    case Crate: return CrateAt(at);
    case Barrel:
        if (at.Y % 6 == 5)
            return at.Ink(0x143A5E, 0.1f);
        if (at.Y == 9 || at.Y == 8)
            return at.Ink(0xE8C040, 0.08f);
        if (at.Patch(3, 2, 574) > 0.9f)
            return at.Ink(0x7A4A2A, 0.2f);
        return at.Ink(0x2A5E8E, 0.12f);
    case Furnace:
        // Frame(7) gives the sides at columns 7 and 24, and also row 7, which puts a bar across
        // the mouth.
        if (at.In(7, 4, 24, 10))
            return at.Frame(7) || at.Y == 4 || at.Y == 10 ? at.Ink(0x1A1412, 0.1f) : at.Ink(0x3A1A0E, 0.2f);
        return Bricks(at, 0x6A4032, 0x2E2420, 0.24f, 575, {10, 3});
    case Machine:
        if (at.Y < 3)
            return at.Ink(0x22282A, 0.1f);
        if (at.In(4, 12, 13, 18))
            return at.Ink(at.Edge(4, 12, 13, 18) ? 0x22282A : 0x8AD0A0, 0.08f);
        if (at.In(18, 5, 27, 18) && at.Y % 3 == 0)
            return at.Ink(0x2E3A36, 0.1f);
        return Body(at, 0x5E7A6E, 0x33443E);
    case Generator: return Machinery(at, 0x9A7A2E, 0x3A3222, 0x1A1A1A);
    case Vat: return Machinery(at, 0x6E7A62, 0x33402C, 0xB8E03A);
    case Rubble: return Blotched(at, 0x6A6660, 0x4A4642, 0x858078, 577);
    case Stalagmite: return Blotched(at, 0x6E6458, 0x564E44, 0x8A7E6E, 578);
    case Pillar:
        // Stripes eight columns wide, shifted by three for each row. A pair takes 16 columns, so
        // the pattern meets itself at the picture's edge.
        if (at.Y > 3 && at.Y < 12)
            return (at.X + 3 * at.Y) / 8 % 2 == 0 ? at.Ink(0xD8B028, 0.12f) : at.Ink(0x1E1E1E, 0.2f);
        return at.Ink(0x8A8880, 0.1f);
    case Armchair: return Fabric(at, 0x7A4632, 0x4E2A1E);
    case Column:
        if (at.Y < 2 || at.Y > 29)
            return at.Ink(0xC8C0AE, 0.06f);
        return at.Ink(Color::Hex(0xB8B0A0) * (0.76f + 0.3f * std::sin(static_cast<float>(at.X % 6) / 6.0f * Pi)), 0.06f);
    case Piano: return PianoAt(at);
    case Boxes:
        if (at.Y % 10 == 9 || at.X % 16 == 0)
            return at.Ink(0x6A4E30, 0.1f);
        if (at.X % 16 > 6 && at.X % 16 < 10)
            return at.Ink(0xC8B48A, 0.08f);
        return at.Ink(0xA8845A, 0.12f);
    case Trunk:
        // Tested before the lock, so the band on row 7 passes over it.
        if (at.Y == 7 || at.X == 7 || at.X == 24)
            return at.Ink(0xB08A3E, 0.1f);
        if (at.In(14, 5, 17, 8))
            return at.Ink(0xD8B060, 0.08f);
        return at.Ink(0x5A3420, 0.16f);
    case Beam: return Planked(at, 0x5E4228, 0x4E3620, 580, 32, false);
    case Seat: return Fabric(at, 0x8A1E2A, 0x4E1018);
    case Flat: return at.X < 2 || at.X > 29 || at.Y % 11 == 0 ? at.Ink(0x8A6A42, 0.1f) : PaintingAt(at) * 0.85f;
    case Spotlight: return at.Ink(at.X % 8 == 0 ? 0x0C0D10 : 0x22252B, 0.1f);
    case Case:
        if (at.Y < 12)
            return Body(at, 0x5A4030, 0x33231A);
        if (at.X < 2 || at.X > 29 || at.Y == 12)
            return at.Ink(0xB08A4A, 0.08f);
        if ((at.X + at.Y) % 13 < 2)
            return at.Ink(0xA8C4CC, 0.05f);
        return at.Ink(0x4A626A, 0.08f);
    case Plinth: return at.Y < 3 || at.Y > 16 ? at.Ink(0xE0DCD2, 0.05f) : at.Ink(0xC8C4BA, 0.05f);
    case Pots:
        if (at.Y % 7 == 0)
            return at.Ink(0x5E3420, 0.1f);
        if (at.Y % 7 == 4 && at.X % 4 < 2)
            return at.Ink(0x2E2018, 0.1f);
        return at.Ink(0xA86A42, 0.14f);
    case Sarcophagus:
        if (at.Y % 8 == 0)
            return at.Ink(0x2A5E6E, 0.1f);
        if (at.X % 8 < 1)
            return at.Ink(0x7A5A2A, 0.1f);
        if (at.Patch(2, 2, 583) > 0.85f)
            return at.Ink(0x8E2E22, 0.1f);
        return at.Ink(0xC8A04A, 0.12f);
    case Crib: return at.X % 5 < 2 || at.Y > 14 || at.Y < 2 ? at.Ink(0xE8E0D0, 0.06f) : at.Ink(0x6E6480, 0.1f);
    case Toys:
    {
        constexpr uint32_t Blocks[] = {0xE04A3A, 0x3A8AD8, 0xF0C030, 0x4AB060, 0xE88AB0};
        if (at.X % 6 == 0 || at.Y % 5 == 0)
            return at.Ink(0x3A3440, 0.1f);
        // The patch size matches the grid of dark lines above, which gives each block a single
        // colour.
        return at.Ink(Blocks[static_cast<int>(at.Patch(6, 5, 585) * 4.99f)], 0.08f);
    }
    case Freezer:
        if (at.X == 0 || at.Y == 0)
            return at.Ink(0x6A7C88, 0.08f);
        if (at.X == 27 && at.Y > 8 && at.Y < 22)
            return at.Ink(0x3A4A54, 0.05f);
        // Frost grows from the floor, two columns at a time. Noise 0.5 gives 4, so rows 1 to 3 are
        // white above the rim.
        if (at.Y < static_cast<int>(Noise(at.X / 2, 0, 586) * 9.0f))
            return at.Ink(0xE8F2F8, 0.06f);
        return at.Ink(0xB4C4CE, 0.06f);
    case Nest: return at.Patch(3, 1, 587) > 0.6f ? at.Ink(0xB08E4E, 0.2f) : at.Ink(0x5E4422, 0.3f);
    case Rail:
    {
        constexpr uint32_t Clothes[] = {0x8A2E3A, 0x2E4A7A, 0xC8A86A, 0x3E5E4A, 0x6A4A7A, 0x26262C};
        const int dress = at.X / 4;
        const float fold = at.X % 4 == 0 ? 0.6f : 1.0f;
        // The noise ignores Y, so a garment has one colour from top to bottom.
        return at.Ink(Color::Hex(Clothes[static_cast<int>(Noise(dress, 0, 589) * 5.99f)]) * fold, 0.14f);
    }
    case Vanity:
        if (at.Y < 13)
            return Body(at, 0x8A5A3E, 0x4A2E1E);
        if (at.X < 3 || at.X > 28 || at.Y == 13)
            return at.Ink(0xE8D8B0, 0.06f);
        if ((at.X + at.Y) % 16 < 4)
            return at.Ink(0xB8CCD4, 0.04f);
        return at.Ink(0x7A929C, 0.05f);
    case Pew: return Planked(at, 0x3E2A1C, 0x2E2016, 588);
    case Candles: return at.Ink(at.X % 8 < 2 ? 0xE8E0C8 : 0xD0C4A4, 0.08f);
    case Oven:
        if (at.Y > 12)
            return at.X % 6 == 3 ? at.Ink(0xD8D8D8, 0.05f) : at.Ink(0x2A2C30, 0.08f);
        if (at.Edge(4, 2, 27, 11))
            return at.Ink(0x9AA2A8, 0.05f);
        if (at.In(5, 3, 26, 10))
            return at.Ink(0x16130F, 0.2f);
        return at.Ink(0xC4CACE, 0.06f);
    case Car: return CarAt(at);
    case Bed: return at.Y < 4 ? at.Ink(0x6A4A30, 0.12f) : at.X % 16 == 0 ? at.Ink(0xA8B0B8, 0.06f) : at.Ink(0xC8D0D6, 0.07f);
    case CounterTop:
        if (at.Y > 13)
            return at.Ink(0x3A3E44, 0.14f);
        if (at.X % 16 == 0 || at.Y == 0)
            return at.Ink(0x9A968A, 0.08f);
        if (at.X % 16 > 5 && at.X % 16 < 11 && at.Y == 11)
            return at.Ink(0x5A5A5A, 0.05f);
        return at.Ink(0xD4D0C4, 0.06f);
    case Painting: return PaintingAt(at);
    case Portrait: return PortraitAt(at);
    case Poster: return PosterAt(at);
    case Chalkboard: return ChalkboardAt(at);
    case Sign:
        // Below, a circle makes the head, two crossing diagonals the body and limbs, and a box
        // outline the door.
        if (at.Border(2))
            return at.Ink(0x1A1A1A, 0.1f);
        // A man who runs through a door
        if (at.Round(11, 23, 2.4f) || (std::abs(at.X - at.Y + 5) < 2 && at.Y > 9 && at.Y < 20) ||
            (std::abs(at.X + at.Y - 24) < 2 && at.Y > 6 && at.Y < 15) || at.Edge(20, 6, 26, 26))
            return at.Ink(0x1A1A1A, 0.1f);
        return at.Ink(0xE8C02E, 0.08f);
    case Vent: return at.Border(2) ? at.Ink(0x8A9096, 0.08f) : at.Y % 4 < 2 ? at.Ink(0x0E1012, 0.1f) : at.Ink(0x6A7076, 0.08f);
    // Any surface without a case of its own ends up as a rug.
    default: return RugAt(at);
    }
}

}
