/*
 * Finds the function that dresses a figure from a costume's id, and holds the patterns that
 * costumes paint with. The patterns draw straight onto a face in texels, with rows counted
 * downward, and keep no state, so the order of calls decides which colour ends up on top.
 */
#include <algorithm>

#include "platform/avatar/CostumeKit.h"

namespace Zuvo::Platform
{

namespace
{

struct Costume
{
    std::string_view Id;
    Dresser Dress;
};

constexpr Costume Dressers[] = {{"knight", DressKnight},
                                {"astronaut", DressAstronaut},
                                {"ninja", DressNinja},
                                {"pirate", DressPirate},
                                {"wizard", DressWizard},
                                {"pumpkin_knight", DressPumpkinKnight},
                                {"ghost", DressGhost},
                                {"skeleton", DressSkeleton},
                                {"robot", DressRobot},
                                {"explorer", DressExplorer},
                                {"chef", DressChef},
                                {"chicken", DressChicken},
                                {"fox", DressFox},
                                {"bear", DressBear},
                                {"bee", DressBee},
                                {"lantern_keeper", DressLanternKeeper}};
// The table must list the catalogue's ids in the same order; a costume added on one side only
// stops the build.
static_assert(std::ranges::equal(Dressers, AvatarCatalog::Costume, {}, &Costume::Id));

}

Dresser FindDresser(std::string_view costume)
{
    // An id that isn't in the table yields null, so callers have to check.
    const auto* found = std::ranges::find(Dressers, costume, &Costume::Id);
    return found == std::end(Dressers) ? nullptr : found->Dress;
}

void Band(const BoxUv& b, float y, float height, const Color& c)
{
    // Units become texels two to one: y 9 and height 1 paint rows 18 and 19.
    for (const SkinFace& f : b.Around())
        f.Texels(0, RoundToInt(2 * y), f.W, RoundToInt(2 * height), c);
}

void Ragged(const SkinFace& f, int depth, const Color& c, int seed)
{
    for (int x = 0; x < f.W; ++x)
    {
        // Maps a hash from -1 to 1 onto 1 to depth texels, so each column gets at least one. f.X
        // lets faces with the same seed tear differently.
        const int torn = RoundToInt((PixelSkin::Hash(x, seed, f.X) + 1) * 0.5f * static_cast<float>(depth - 1)) + 1;
        f.Texels(x, f.H - torn, 1, torn, c);
    }
}

void Dashes(const SkinFace& f, const Color& c)
{
    for (int x = 1; x < f.W; x += 3)
        f.Texels(x, 0, 2, f.H, c);
}

void DashesDown(const SkinFace& f, const Color& c)
{
    for (int y = 1; y < f.H; y += 3)
        f.Texels(0, y, f.W, 2, c);
}

void Star(const SkinFace& f, int x, int y, const Color& c)
{
    f.Texel(x, y - 2, c);
    f.Texels(x - 2, y - 1, 5, 1, c);
    f.Texels(x - 1, y, 3, 1, c);
    f.Texel(x - 1, y + 1, c);
    f.Texel(x + 1, y + 1, c);
}

void Diamond(const SkinFace& f, int x, int y, int radius, const Color& c)
{
    for (int i = -radius; i <= radius; ++i)
    {
        // Radius 3 gives rows of 1, 3, 5, 7, 5, 3 and 1 texels.
        const int half = radius - std::abs(i);
        f.Texels(x - half, y + i, 2 * half + 1, 1, c);
    }
}

void Mail(const SkinFace& f, const Color& c)
{
    // Rows 0, 4 and 8 start at column 0, rows 2, 6 and 10 at column 1, which staggers the rings.
    for (int y = 0; y < f.H; y += 2)
        for (int x = y % 4 / 2; x < f.W; x += 2)
            f.Texel(x, y, c);
}

void Corners(const SkinFace& f, int x, int y, int w, int h, const Color& c)
{
    f.Texel(x, y, c);
    f.Texel(x + w - 1, y, c);
    f.Texel(x, y + h - 1, c);
    f.Texel(x + w - 1, y + h - 1, c);
}

void Border(const SkinFace& f, const Color& c)
{
    f.Texels(0, 0, f.W, 1, c);
    f.Texels(0, f.H - 1, f.W, 1, c);
    f.Texels(0, 0, 1, f.H, c);
    f.Texels(f.W - 1, 0, 1, f.H, c);
}

}
