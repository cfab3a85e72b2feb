/*
 * Paints one sheet of small portraits, a cell for each species and one for the egg. The sheet is
 * first filled with dark stripes, then each cell gets a border in its rarity's colour and a
 * picture made of letters, which PortraitColours turns into colours. Letters without a colour let
 * the stripes show through. The picture comes from a shared drawing, the species' own or its
 * family's, in that order.
 */
#include <algorithm>

#include "games/quillnap/art/pets/PetPaint.h"
#include "games/quillnap/art/pets/PortraitArt.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

constexpr Color32 ScreenDark = Palette::Hex(0x16222E), ScreenLine = Palette::Hex(0x1C2A38);

std::string_view FamilyArt(Family family)
{
    // Looked up by the family's number, so the names must keep the order of the enum.
    constexpr std::string_view Names[] = {"Bird", "Small", "Hoofed", "Big", "Reptile", "Bug", "Spirit", "Fish"};
    const size_t i = static_cast<size_t>(family);
    return i < std::size(Names) ? Names[i] : "Small";
}

/// Species that look alike share a picture.
std::string_view SharedArt(std::string_view species)
{
    // A row holds at most seven ids; a longer one needs a larger array. The first row that lists a
    // species wins.
    constexpr struct
    {
        std::string_view Art;
        std::array<std::string_view, 7> Species;
    } Shared[] = {
        {"Ray", {"rift.abyssray", "lab.plasmaray"}},
        {"Bat", {"lab.teslabat", "rift.wispbat", "hill.emberbat", "graveyard.batling", "crater.ashbat"}},
        {"Dragon", {"lab.elixirdragon", "rift.leviathan", "hill.duskwyrm", "blossom.dragon"}},
        {"WingedSpirit", {"lab.whisketernal", "hill.archon", "hill.burner", "hill.aetheron"}},
        {"Robot", {"lab.titanbot", "lab.stormgolem"}},
        {"Hare", {"meadow.bunny", "snow.hare", "lab.zapbunny", "blossom.moonhare", "blossom.petalbunny", "hill.nighthare", "hill.sunhare"}},
        {"Fox", {"meadow.foxkit", "snow.arcticfox", "desert.fennec", "blossom.kitsune", "rift.cometfox", "rift.hollowwolf", "lab.voltwolf"}},
        {"Owl", {"meadow.owlet", "snow.snowyowl", "rift.orbitowl", "lab.potionowl"}},
        {"Stag", {"special.moonstag", "hill.lightstag", "rift.quasarstag", "blossom.deer", "woods.mossdeer", "hill.hornstag"}},
        {"Turtle", {"lake.turtle", "desert.tortoise", "temple.mossturtle"}},
        {"Steed", {"hill.skysteed", "hill.cindersteed"}},
        {"Woolly", {"meadow.lamb", "hill.glowlamb", "hill.ashlamb"}},
    };
    for (const auto& shared : Shared)
        if (std::ranges::find(shared.Species, species) != shared.Species.end())
            return shared.Art;
    // Not shared: the id itself is the name to look for.
    return species;
}

PortraitArt ArtOf(const Species& species)
{
    const std::optional<PortraitArt> own = PortraitArt::Find(SharedArt(species.Id));
    // Dereferenced without a check, so every name FamilyArt can return must have a picture.
    return own ? *own : *PortraitArt::Find(FamilyArt(species.Family));
}

Color32 RarityBorder(Rarity rarity)
{
    switch (rarity)
    {
    case Rarity::Uncommon: return Palette::Hex(0x6BCB77);
    case Rarity::Rare: return Palette::Hex(0x4FA3FF);
    case Rarity::Epic: return Palette::Hex(0xB57CFF);
    case Rarity::Legendary: return Palette::Hex(0xFFC93C);
    case Rarity::Mythic: return Palette::Hex(0xFF4F7B);
    case Rarity::Divine: return Palette::Hex(0xFFF3C4);
    case Rarity::Secret: return Palette::Hex(0xD9A3FF);
    case Rarity::Eternal: return Palette::Hex(0xFF4FD8);
    default: return Palette::Hex(0x7D8794);
    }
}

/// Dark pets would vanish on a dark screen.
Color32 OnScreen(Color32 colour)
{
    constexpr float Least = 0.42f;
    // The strongest channel counts, so a deep but vivid colour is left alone. With a top channel
    // of 51, bright is 0.2 and the colour moves 0.22 * 0.8 = 0.176 of the way to white. The share
    // shrinks to 0 at the limit, so there is no sudden jump.
    const float bright = std::max({colour.R, colour.G, colour.B}) / 255.0f;
    return bright < Least ? Palette::Mix(colour, White, (Least - bright) * 0.8f) : colour;
}

struct PortraitColours
{
    Color32 Body, Accent, Border;

    std::optional<Color32> Of(char letter) const
    {
        switch (letter)
        {
        case 'B': return Body;
        case 'A': return Accent;
        // This shade and the light one below use the same shares as PetPaint, so portraits match
        // the models; change them together.
        case 'D': return Palette::Shade(Body, 0.68f);
        case 'L': return Palette::Mix(Body, White, 0.35f);
        case 'E': return Eye;
        case 'W': return White;
        case 'O': return Beak;
        case 'P': return Pink;
        default: return std::nullopt;
        }
    }
};

/// `left` and `top` are its first column and its highest row; rows count from the bottom.
void PaintCell(Picture& sheet, int left, int top, int side, const PortraitArt& art, const PortraitColours& colours)
{
    for (int i = 0; i < side; ++i)
        for (int j = 0; j < side; ++j)
        {
            // Row 0 of the art is its top, while the sheet counts upward, hence the minus.
            Color32& pixel = sheet.At(left + j, top - i);
            // Tested before the art is read, as a cell may be larger than the drawing; the surplus
            // keeps its stripes.
            const bool inside = i < PortraitArt::Side && j < PortraitArt::Side;
            // The border takes the outermost ring, so the art's first row and column never show.
            if (i == 0 || j == 0 || i == side - 1 || j == side - 1)
                pixel = colours.Border;
            else if (const auto colour = inside ? colours.Of(art.Rows[i][j]) : std::nullopt)
                pixel = *colour;
        }
}

}

Picture PaintPortraits(int columns, int rows, int side)
{
    Picture sheet(columns * side, rows * side);
    for (int y = 0; y < sheet.Height; ++y)
        for (int x = 0; x < sheet.Width; ++x)
            sheet.At(x, y) = y % 2 == 0 ? ScreenDark : ScreenLine;
    const auto paint = [&](int cell, const PortraitArt& art, const PortraitColours& colours)
    {
        // Cells past the end of the grid are skipped. Cell 0 is at the top left: with 8 columns, 4
        // rows and side 16, cell 10 starts at column 32 and its highest row is 47.
        if (cell < columns * rows)
            PaintCell(sheet, cell % columns * side, (rows - cell / columns) * side - 1, side, art, colours);
    };
    for (const Species& species : SpeciesCatalog::All)
        paint(species.Index, ArtOf(species), {OnScreen(Palette::Hex(species.Colour)), Palette::Hex(species.Accent), RarityBorder(species.Rarity)});
    // The egg takes cell Count, so the grid needs at least Count + 1 cells to show it.
    paint(SpeciesCatalog::Count, *PortraitArt::Find("Egg"), {Palette::Hex(0xF4E9D2), Palette::Hex(0xE8A33D), Palette::Hex(0xFFC93C)});
    return sheet;
}

}
