/*
 * Lays out and paints the one picture that the game's meshes take their colours from. The
 * constructor fills it with grey and paints the egg shells; ground arrives when a caller hands
 * over a colour function, and a single colour gets its swatch when `Swatch` first meets it.
 * Painting and looking up come in pairs that must agree on place and scale: `GroundRegion` does
 * both for the lesser maps, while `PaintSkins` and `SkinRect` share one tile layout. All regions
 * are placed by hand in texels, so whoever moves or widens one must check it against the others.
 */
#include "games/quillnap/art/Palette.h"

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Block = 4;    // texels a side of a swatch: reading its middle never mixes in a neighbour

/// Where swatches lie, column after column, row after row.
struct SwatchArea
{
    int X, Y, Columns, Rows;
    int Count() const { return Columns * Rows; }
};
// Room for 18 × 256 = 4608 colours, then 64 × 64 = 4096 more at the end of the atlas. The first
// area starts at x 184 because the valley fills columns 0 to 179 and its copied edge column 180.
constexpr SwatchArea SwatchAreas[] = {{184, 0, 18, 256}, {0, 1792, 64, 64}};

// Sixteen tiles fill the atlas's width, so 384 species take 24 rows of them, y 1024 to 1407.
// `Dimension` and `Hollow` begin right after, at 1408.
constexpr int SkinY = 1024, SkinSide = 16, SkinColumns = 16;

float Fraction(float x) { return x - std::floor(x); }

/// 1 inside the inner two thirds of a radius, 0 beyond it.
float Spot(float distance, float radius) { return SmoothStep(1.0f, 0.0f, InverseLerp(0.65f * radius, radius, distance)); }
float Band(float v, float at, float half) { return Spot(std::abs(v - at), half); }

// Places depend on nothing but seed and spot number. The strongest spot counts, not the sum, so
// overlapping spots never push the weight above 1.
float Spots(int seed, float u, float v, int count, float radius)
{
    float most = 0.0f;
    for (int i = 0; i < count; ++i)
    {
        const uint32_t hash = ArtHash::Of(seed, i, 77);
        const float r = radius * (0.75f + 0.5f * ArtHash::Unit(hash >> 7));
        const float across = std::abs(u - ArtHash::Unit(hash));
        // Distance goes the shorter way round: from u = 0.95 to a spot at 0.05 it is 0.1, not 0.9.
        const float x = 1.7f * std::min(across, 1.0f - across);    // the shell closes at its back
        const float y = v - (0.12f + 0.76f * ArtHash::Unit(hash * 3635633u));
        most = std::max(most, Spot(std::sqrt(x * x + y * y), r));
    }
    return most;
}

/// What an egg looks like at a point of its shell: the rarer, the busier.
Color32 SkinColour(const Species& species, int row, int column)
{
    constexpr uint32_t Gold = 0xF2C14E;
    // `SkinRect` shows rows 1 to 14, whose middles run from v = 0.036 to 0.964. Rows and columns 0
    // and 15 lie just outside and carry the pattern on, so filtering at the tile's edge finds a
    // fitting colour.
    const float v = (row - 0.5f) / 14.0f, u = (column - 0.5f) / 14.0f;
    const int seed = species.Index;
    Paint base = species.Colour, pattern = species.Accent;
    float weight = 0.0f;
    // Waves and stripes go round the shell a whole number of times, such as 3 for rare and 8 for
    // divine. With a fraction they would not meet where u returns from 1 to 0.
    switch (species.Rarity)
    {
    case Rarity::Common: weight = Spots(seed, u, v, 4, 0.16f); break;
    case Rarity::Uncommon: weight = Spots(seed, u, v, 16, 0.065f); break;
    case Rarity::Rare: weight = Band(v, 0.5f + 0.07f * std::sin(6.0f * Pi * u), 0.09f); break;
    case Rarity::Epic:
        weight = std::max(Spots(seed, u, v, 6, 0.05f), Band(v, 0.38f + 0.2f * std::abs(2.0f * Fraction(4.0f * u) - 1.0f), 0.07f));
        break;
    case Rarity::Legendary:
        weight = std::max(Band(v, 0.34f, 0.05f), Band(v, 0.66f, 0.05f));
        // A point mixes in only one pattern colour, so spots are left to the places that no gold
        // band touches.
        if (weight > 0.01f)
            pattern = Gold;
        else
            weight = Spots(seed, u, v, 8, 0.06f);
        break;
    case Rarity::Mythic: weight = Fraction(2.0f * u + 1.6f * v) < 0.32f ? 1.0f : 0.0f; break;
    case Rarity::Divine:
        pattern = Palette::Mix(species.Accent, 0xFFFFFF, 0.4f);
        weight = v > 0.85f ? 1.0f : v > 0.18f && Fraction(8.0f * u) < 0.36f ? 0.75f : 0.0f;
        break;
    case Rarity::Eternal:
    {
        const float f = Fraction(2.2f * v + 3.0f * u);
        weight = f < 0.22f ? 1.0f : f < 0.44f ? 0.85f : 0.0f;
        if (f >= 0.22f && f < 0.44f)
            pattern = Gold;
        if (weight == 0.0f && Spots(seed, u, v, 10, 0.04f) > 0.5f)
        {
            pattern = 0xFFFFFF;
            weight = 1.0f;
        }
        break;
    }
    default:
        // Secret eggs land here, with any rarity not named above. Each texel draws its own lot
        // between white and the accent, so the spots are speckled.
        base = Palette::Shade(base, 0.55f);
        weight = Spots(seed, u, v, 22, 0.045f);
        if (ArtHash::Unit(ArtHash::Of(seed, column, row)) >= 0.5f)
            pattern = 0xFFFFFF;
    }
    return Palette::Mix(base, pattern, weight);
}

/// A map's ground in the atlas, its southern edge in the lowest row.
struct GroundRegion
{
    int X, Y, Columns, Rows;
    float Texel, MinX, MinZ;    ///< Metres; on the sides x counts outward from the road.

    /// Between the middles of the outermost texels, so that no neighbour shows.
    Vec2 Uv(float x, float z) const
    {
        const float u = std::clamp((x - MinX) / Texel, 0.5f, Columns - 0.5f), v = std::clamp((z - MinZ) / Texel, 0.5f, Rows - 0.5f);
        return {(u + X) / Palette::AtlasWidth, (v + Y) / Palette::AtlasHeight};
    }
    void Paint(Texture& atlas, const Palette::GroundColour& colourAt, float zFrom, float zTo, float side = 1.0f) const
    {
        // Rows are rounded outward, so a strip that starts or ends inside a texel still repaints
        // it. In the valley z from 0 to 3 gives rows 60 to 62.
        const int first = std::clamp(static_cast<int>(std::floor((zFrom - MinZ) / Texel)), 0, Rows - 1);
        const int last = std::clamp(static_cast<int>(std::ceil((zTo - MinZ) / Texel)), 0, Rows - 1);
        Picture& picture = atlas.EditRows(Y + first, last - first + 1);
        for (int row = first; row <= last; ++row)
            for (int column = 0; column < Columns; ++column)
                picture.At(X + column, Y + row) = colourAt(side * ((column + 0.5f) * Texel + MinX), (row + 0.5f) * Texel + MinZ);
    }
};

constexpr GroundRegion Valley{0, 0, Palette::GroundColumns, Palette::GroundRows, Palette::GroundTexel, Palette::GroundMinX, Palette::GroundMinZ};
constexpr GroundRegion Dimension{0, 1408, 160, 360, 2.0f, 1990.0f, -10.0f};
constexpr GroundRegion Hollow{168, 1408, 34, 34, 2.0f, 2576.0f, 8.0f};
// The sides reach from 164 m to 164 + 94 × 16 = 1668 m outward, and so begin 16 m inside the
// valley's edge at 180.
constexpr GroundRegion WestSide{160, 1442, 94, 117, 16.0f, 164.0f, Palette::GroundMinZ};
constexpr GroundRegion EastSide{160, 1559, 94, 117, 16.0f, 164.0f, Palette::GroundMinZ};

}

Palette::Palette()
    : _atlas(MakeTexture("DarudoveAtlas", Picture(AtlasWidth, AtlasHeight, Hex(0x808080)),
                         {.Filter = TextureFilter::Bilinear, .Wrap = TextureWrap::Clamp}))
{
    PaintSkins();
}

Color32 Palette::Shade(Paint colour, float factor)
{
    // Clamped before the cast, as a byte cannot hold more: 200 at factor 1.5 becomes 255, not 300.
    const auto channel = [factor](uint8_t c) { return static_cast<uint8_t>(std::clamp(c * factor, 0.0f, 255.0f)); };
    return {channel(colour.Texel.R), channel(colour.Texel.G), channel(colour.Texel.B)};
}

Color32 Palette::Mix(Paint a, Paint b, float t)
{
    // The channels come in as int so that the difference may be negative: from 200 to 100 at 0.5
    // gives 150. Alpha is mixed too, unlike in `Shade`.
    const auto channel = [t = Clamp01(t)](int x, int y) { return static_cast<uint8_t>(x + (y - x) * t); };
    const Color32 from = a, to = b;
    return {channel(from.R, to.R), channel(from.G, to.G), channel(from.B, to.B), channel(from.A, to.A)};
}

Color Palette::RimColour(Rarity rarity)
{
    switch (rarity)
    {
    case Rarity::Epic: return Color::Hex(0xB57CFF);
    case Rarity::Legendary: return Color::Hex(0xFFC93C);
    case Rarity::Mythic: return Color::Hex(0xFF4F7B);
    case Rarity::Divine: return Color::Hex(0xFFF6D6);
    case Rarity::Secret: return Color::Hex(0xD9A3FF);
    case Rarity::Eternal: return Color::Hex(0xFF4FD8);
    default: return White;
    }
}

Vec2 Palette::Swatch(Paint colour)
{
    const Color32 texel{colour.Texel.R, colour.Texel.G, colour.Texel.B};
    const auto [known, isNew] = _swatches.try_emplace(texel.Packed());
    if (!isNew)
        return known->second;

    // The map's size numbers the swatches, so entries must not be removed once painted. Number
    // 5000 passes the first area and becomes 392 in the second: column 8, row 6.
    int n = static_cast<int>(_swatches.size()) - 1;
    const SwatchArea* area = &SwatchAreas[0];
    if (n >= area->Count())
        n -= (area++)->Count();
    if (n >= area->Count())
    {
        _swatches.erase(known);    // full: everything new shows the first colour
        return _firstSwatch;
    }
    const int x = area->X + n % area->Columns * Block, y = area->Y + n / area->Columns * Block;
    Picture& picture = _atlas->EditRows(y, Block);
    for (int i = 0; i < Block * Block; ++i)
        picture.At(x + i % Block, y + i / Block) = texel;
    known->second = {(x + 2.0f) / AtlasWidth, (y + 2.0f) / AtlasHeight};
    if (_swatches.size() == 1)
        _firstSwatch = known->second;
    return known->second;
}

// At x = 180 this gives 360 / 512, the border between columns 179 and 180. Filtering there reads
// both, hence the copied edge in `RepaintGround`.
Vec2 Palette::GroundUv(float x, float z)
{
    return {std::clamp(x - GroundMinX, 0.0f, 360.0f) / (GroundTexel * AtlasWidth),
            std::clamp(z - GroundMinZ, 0.0f, 1860.0f) / (GroundTexel * AtlasHeight)};
}
Vec2 Palette::DimensionGroundUv(float x, float z) { return Dimension.Uv(x, z); }
Vec2 Palette::HollowGroundUv(float x, float z) { return Hollow.Uv(x, z); }
Vec2 Palette::SidesGroundUv(float x, float z) { return (x < 0.0f ? WestSide : EastSide).Uv(std::abs(x), z); }

void Palette::RepaintGround(const GroundColour& colourAt, float zFrom, float zTo)
{
    Valley.Paint(*_atlas, colourAt, zFrom, zTo);
    // The valley is read up to its very edge: a copy of its last column and row lies beyond.
    Picture& picture = _atlas->EditRows(0, GroundRows + 1);
    for (int row = 0; row < GroundRows; ++row)
        picture.At(GroundColumns, row) = picture.At(GroundColumns - 1, row);
    // Rows come after columns and include column 180, so the corner texel is filled as well.
    for (int column = 0; column <= GroundColumns; ++column)
        picture.At(column, GroundRows) = picture.At(column, GroundRows - 1);
}

void Palette::PaintDimensionGround(const GroundColour& dimension, const GroundColour& hollow)
{
    Dimension.Paint(*_atlas, dimension, -10.0f, 710.0f);
    Hollow.Paint(*_atlas, hollow, 8.0f, 76.0f);
}

void Palette::RepaintSidesGround(const GroundColour& colourAt, float zFrom, float zTo)
{
    // Side -1 turns outward metres into world x: the middle of column 0 is asked for as -172.
    // `SidesGroundUv` undoes this with the sign and `abs`.
    WestSide.Paint(*_atlas, colourAt, zFrom, zTo, -1.0f);
    EastSide.Paint(*_atlas, colourAt, zFrom, zTo);
}

void Palette::PaintSkins()
{
    Picture& picture = _atlas->Edit();
    // A species from `SkinCapacity` on gets no tile, as it would land in the ground below;
    // `SkinRect` gives it the tile of species 0.
    for (const Species& species : SpeciesCatalog::All)
        for (int i = 0; i < SkinSide * SkinSide && species.Index < SkinCapacity; ++i)
        {
            const int column = i % SkinSide, row = i / SkinSide;
            picture.At(species.Index % SkinColumns * SkinSide + column, SkinY + species.Index / SkinColumns * SkinSide + row) =
                SkinColour(species, row, column);
        }
}

UvRect Palette::SkinRect(int species)
{
    if (species < 0 || species >= SkinCapacity)
        species = 0;
    // Species 17 has its tile at (16, 1040). The rectangle starts one texel further in and is 14
    // wide, which leaves the border out.
    return {(species % SkinColumns * SkinSide + 1.0f) / AtlasWidth, (SkinY + species / SkinColumns * SkinSide + 1.0f) / AtlasHeight,
            14.0f / AtlasWidth, 14.0f / AtlasHeight};
}

}
