/*
 * Holds tables of boxes for hair, clothes, hats and accessories, and adds those whose id matches
 * to a figure. The functions at the end each pass their own table to AddPieces, which resolves a
 * box's colour from the Look and then picks one of three ways to build it. Painters run after
 * their box is made, because they draw on the faces it was given. The tables are constant, so all
 * that changes is the Kit passed in.
 */
#include <span>

#include "platform/avatar/AvatarKit.h"

// Hair, clothes, hats and accessories, as far as they stand out from the body: one box a line, in skin units.
namespace Zuvo::Platform
{

namespace
{

/// A colour of the figure, or one of the thing's own.
struct Tint
{
    Color Look::*Of = nullptr;
    Color Fixed;

    constexpr Tint(Color Look::*of) : Of(of) {}
    constexpr Tint(const Color& fixed) : Fixed(fixed) {}
    constexpr Tint(uint32_t rgb) : Fixed(Color::Hex(rgb)) {}
    // Hands out a reference into the Look or into this Tint, so it holds no longer than they do.
    const Color& In(const Look& look) const { return Of ? look.*Of : Fixed; }
};

struct Piece
{
    std::string_view Id;    ///< The piece whose box it is.
    int Bone;
    Vec3 Center, Size;
    // The rows below fill these fields by position, so a new one belongs at the end, with a
    // default. A glowing row has to spell out the nullptr before its true.
    Tint Color;
    void (*Paint)(const BoxUv&, const Look&) = nullptr;    ///< What is on it, if not just the colour.
    bool Glows = false;
};

// Goes through the whole table, because a thing may have several boxes, on different bones too:
// the raincoat has one on the chest and one on the hips. An id without a row adds nothing.
void AddPieces(Kit& k, std::span<const Piece> pieces, std::string_view id)
{
    for (const Piece& piece : pieces)
    {
        if (piece.Id != id)
            continue;
        const Color& color = piece.Color.In(k.L);
        // Paint comes before Glows, so a row with both would be painted and not lit.
        if (piece.Paint)
            piece.Paint(k.PaintedBox(piece.Bone, piece.Center, piece.Size, color), k.L);
        else if (piece.Glows)
            k.Lamp(piece.Bone, piece.Center, piece.Size, color);
        else
            k.Box(piece.Bone, piece.Center, piece.Size, color);
    }
}

void PaintPleats(const BoxUv& b, const Look& look)
{
    for (const SkinFace& f : b.Around())
        for (int x = 1; x < f.W; x += 4)
            f.Texels(x, 0, 1, f.H, look.BottomDark);
}

void PaintBeanie(const BoxUv& b, const Look& look)
{
    for (const SkinFace& f : b.Around())
        f.Texels(0, f.H - 3, f.W, 3, look.TopDark);
}

void PaintPumpkin(const BoxUv& b, const Look&)
{
    constexpr Color Rib = Color::Hex(0xB85F1E);
    // The ribs go first because the face must cover them: column 13 runs through the second eye
    // and the end of the mouth. The face is symmetrical about column 9.
    for (const SkinFace& f : b.Around())
        for (int x = 3; x < f.W; x += 5)
            f.Texels(x, 0, 1, f.H, Rib);
    const SkinFace& f = b.Front;
    f.Texels(4, 6, 3, 3, Look::Flame);
    f.Texels(12, 6, 3, 3, Look::Flame);
    f.Texels(5, 13, 9, 2, Look::Flame);
    f.Texel(4, 12, Look::Flame);
    f.Texel(14, 12, Look::Flame);
    f.Texel(9, 11, Look::Flame);
}

void PaintScarf(const BoxUv& b, const Look& look)
{
    // The same row on each of these faces, so that the stripes join into one line around the neck.
    for (const SkinFace& f : b.Around())
        f.Texels(0, 2, f.W, 1, Lerp(look.Scarf, White, 0.35f));
}

void PaintLens(const BoxUv& b, const Look&)
{
    // One texel is left on each side, where the box's own colour shows as the rim.
    b.Front.Texels(1, 1, b.Front.W - 2, b.Front.H - 2, Color::Hex(0x9FB7CF));
}

void PaintBackpack(const BoxUv& b, const Look&)
{
    b.Back.Texels(0, 0, b.Back.W, 5, Color::Hex(0x5A4330));
    // Covers rows 4 and 5, across the lower border of the strip above, which fills rows 0 to 4.
    // Drawn earlier it would lose its upper half.
    b.Back.Texels(5, 4, 2, 2, Look::Gold);
}

void PaintGhost(const BoxUv& b, const Look&)
{
    b.Front.Texels(1, 2, 1, 2, Look::Eye);
    b.Front.Texels(4, 2, 1, 2, Look::Eye);
    b.Front.Texels(2, 5, 2, 1, Look::Eye);
}

void PaintCape(const BoxUv& b, const Look& look)
{
    const SkinFace& f = b.Back;
    // Three layers, each inside the last: the border keeps the box's colour, the gold square is 4
    // texels wide, and the 2 in its middle turn it into a ring.
    f.Texels(1, 1, f.W - 2, f.H - 2, look.Top);
    f.Texels(6, 8, 4, 4, Look::Gold);
    f.Texels(7, 9, 2, 2, look.Top);
}

constexpr Piece Hair[] = {
    {"mohawk", BHead, {0, 9, 0}, {2, 2.4f, 8}, &Look::Hair},
    {"mohawk", BHead, {0, 10.6f, 0.5f}, {1.2f, 1.2f, 5}, &Look::HairDark},
    {"bun", BHead, {0, 7, -5}, {3.2f, 3.2f, 3.2f}, &Look::Hair},
    {"messy", BHead, {-2.2f, 8.5f, 1.5f}, {1.6f, 1.4f, 1.6f}, &Look::Hair},
    {"messy", BHead, {1.8f, 8.7f, -1.2f}, {1.6f, 1.8f, 1.6f}, &Look::HairDark},
    {"messy", BHead, {0.2f, 8.4f, -3.2f}, {2.2f, 1.2f, 1.6f}, &Look::Hair},
    {"messy", BHead, {-3.6f, 6.2f, -3.4f}, {1.2f, 2, 1.6f}, &Look::Hair},
    {"long", BChest, {0, 9, -2.6f}, {7, 6.5f, 1.4f}, &Look::Hair},
    {"long", BHead, {0, 2.5f, -4.3f}, {8.4f, 3.4f, 0.8f}, &Look::HairDark}};

constexpr Piece Tops[] = {
    {"hoodie", BChest, {0, 10.6f, -2.4f}, {8.6f, 3.2f, 2.6f}, &Look::TopDark},
    {"raincoat", BChest, {0, 10.6f, -2.4f}, {8.6f, 3.2f, 2.6f}, &Look::Top},
    {"raincoat", BHips, {0, -1.6f, 0}, {9.2f, 3.2f, 5.2f}, &Look::Top}};

// It spans from 0 down to -5.2 and hangs on the hips alone, so the legs move without bending it.
constexpr Piece Bottoms[] = {{"skirt", BHips, {0, -2.6f, 0}, {10, 5.2f, 6.2f}, &Look::Bottom, PaintPleats}};

constexpr uint32_t WitchCloth = 0x3A2B4F, Feathers = 0x1C1C24;
// What lies on something else is made slightly larger or set further out, as faces in one plane
// would flicker. The witch's gold band is 6.8 wide around a 6.4 block, and the headlamp's light
// ends at z 5.2, in front of its housing at 5.0.
constexpr Piece Hats[] = {
    {"beanie", BHead, {0, 6.6f, 0}, {9, 4, 9}, &Look::Top, PaintBeanie},
    {"beanie", BHead, {0, 9.3f, 0}, {2.2f, 2.2f, 2.2f}, &Look::TopLight},
    {"cap", BHead, {0, 6.8f, 0}, {9, 3.6f, 9}, &Look::TopDark},
    {"cap", BHead, {0, 5.4f, 6.2f}, {7.2f, 0.8f, 4.2f}, &Look::TopDark},
    {"cap", BHead, {0, 8.8f, 0}, {1, 0.8f, 1}, &Look::Top},
    {"witch", BHead, {0, 8.4f, 0}, {12.5f, 0.8f, 12.5f}, WitchCloth},
    {"witch", BHead, {0, 10.1f, 0}, {6.4f, 2.8f, 6.4f}, WitchCloth},
    {"witch", BHead, {0, 9.3f, 0}, {6.8f, 1.2f, 6.8f}, Look::Gold},
    {"witch", BHead, {0.3f, 12.6f, -0.4f}, {4.2f, 2.4f, 4.2f}, WitchCloth},
    {"witch", BHead, {0.9f, 14.6f, -1.4f}, {2.2f, 2.2f, 2.2f}, WitchCloth},
    {"pumpkin", BHead, {0, 4, 0}, {9.6f, 9.6f, 9.6f}, 0xE8862E, PaintPumpkin},
    {"pumpkin", BHead, {0, 9.4f, 0}, {1.6f, 1.6f, 1.6f}, 0x4F7A3A},
    {"headlamp", BHead, {0, 6, 0}, {8.6f, 1.2f, 8.6f}, Look::Iron},
    {"headlamp", BHead, {0, 6, 4.4f}, {2.8f, 2.2f, 1.2f}, Look::Iron},
    {"headlamp", BHead, {0, 6, 4.8f}, {2, 1.4f, 0.8f}, 0xFFF1B8, nullptr, true},
    {"raven", BHead, {2.6f, 9.1f, -0.6f}, {2, 2, 3.6f}, Feathers},
    {"raven", BHead, {2.6f, 10.7f, 1.2f}, {1.6f, 1.6f, 1.6f}, Feathers},
    {"raven", BHead, {2.6f, 10.5f, 2.5f}, {0.7f, 0.6f, 1.2f}, 0xE0B33A},
    {"raven", BHead, {2.6f, 8.6f, -2.8f}, {1.2f, 0.5f, 1.6f}, Feathers},
    {"candle_crown", BHead, {0, 8.3f, 0}, {8.8f, 0.8f, 8.8f}, Look::Gold},
    {"candle_crown", BHead, {-2.6f, 9.7f, 0.4f}, {1, 2, 1}, Look::Sock},
    {"candle_crown", BHead, {-2.6f, 11.2f, 0.4f}, {0.6f, 0.9f, 0.6f}, Look::Flame, nullptr, true},
    {"candle_crown", BHead, {0, 9.9f, -2.4f}, {1, 2, 1}, Look::Sock},
    {"candle_crown", BHead, {0, 11.4f, -2.4f}, {0.6f, 0.9f, 0.6f}, Look::Flame, nullptr, true},
    {"candle_crown", BHead, {2.6f, 9.7f, 0.4f}, {1, 2, 1}, Look::Sock},
    {"candle_crown", BHead, {2.6f, 11.2f, 0.4f}, {0.6f, 0.9f, 0.6f}, Look::Flame, nullptr, true}};

constexpr uint32_t Frame = 0x2B2B33, Sheet = 0xF2F4FF;
// The lantern's light runs from -3.65 to -1.65, exactly between its two iron plates. The cape
// spans from 0 down to -12, so it swings from its bone by the upper edge.
constexpr Piece Accessories[] = {
    {"scarf", BChest, {0, 11.2f, 0}, {9.4f, 2.6f, 5.4f}, &Look::Scarf, PaintScarf},
    {"scarf", BChest, {-2, 8.6f, 2.8f}, {2, 4.2f, 0.8f}, &Look::Scarf},
    {"glasses", BHead, {-2.5f, 4, 4.35f}, {2.6f, 1.6f, 0.5f}, Frame, PaintLens},
    {"glasses", BHead, {2.5f, 4, 4.35f}, {2.6f, 1.6f, 0.5f}, Frame, PaintLens},
    {"glasses", BHead, {0, 4.3f, 4.35f}, {1.2f, 0.5f, 0.5f}, Frame},
    {"glasses", BHead, {-3.9f, 4.3f, 2.2f}, {0.4f, 0.4f, 4.4f}, Frame},
    {"glasses", BHead, {3.9f, 4.3f, 2.2f}, {0.4f, 0.4f, 4.4f}, Frame},
    {"backpack", BChest, {0, 6.4f, -3.4f}, {6, 7, 2.8f}, 0x6B5138, PaintBackpack},
    {"backpack", BChest, {0, 3.2f, -3.2f}, {3, 1.6f, 1.6f}, 0x5A4330},
    {"lantern", BHandR, {0, -1.4f, 1.6f}, {1.6f, 0.5f, 1.6f}, Look::Iron},
    {"lantern", BHandR, {0, -3.9f, 1.6f}, {1.6f, 0.5f, 1.6f}, Look::Iron},
    {"lantern", BHandR, {0, -0.6f, 1.6f}, {0.4f, 1.2f, 0.4f}, Look::Iron},
    {"lantern", BHandR, {0, -2.65f, 1.6f}, {1.1f, 2, 1.1f}, Look::Flame, nullptr, true},
    {"ghost_buddy", BBuddy, {0, 0, 0}, {3, 3, 3}, Sheet, PaintGhost},
    {"ghost_buddy", BBuddy, {-0.8f, -1.9f, 0}, {1.4f, 1, 1.4f}, Sheet},
    {"ghost_buddy", BBuddy, {0.8f, -1.9f, 0}, {1.4f, 1, 1.4f}, Sheet},
    {"cape", BCape, {0, -6, -0.4f}, {8, 12, 0.6f}, &Look::TopDark, PaintCape}};

}

// Ids are looked up in one table per kind, so the same id in two tables wouldn't mix them.
void HairBoxes(Kit& k, std::string_view hair)
{
    AddPieces(k, Hair, hair);
}

void TopBoxes(Kit& k, std::string_view top)
{
    AddPieces(k, Tops, top);
}

void BottomBoxes(Kit& k, std::string_view bottom)
{
    AddPieces(k, Bottoms, bottom);
}

void HatBoxes(Kit& k, std::string_view hat)
{
    AddPieces(k, Hats, hat);
}

void AccessoryBoxes(Kit& k, std::string_view accessory)
{
    AddPieces(k, Accessories, accessory);
}

void ZombieEyes(Kit& k)
{
    // The boxes reach from z 3.95 to 4.25, which keeps their fronts behind those of the glasses at
    // 4.6.
    for (const float x : {-1.5f, 1.5f})
        k.Lamp(BHead, {x, 4, 4.1f}, {2, 1, 0.3f}, Color::Hex(0xC8F2A0));
}

}
