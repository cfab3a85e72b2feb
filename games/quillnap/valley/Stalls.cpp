/*
 * Builds the things that stand around the plaza out of coloured boxes, prisms and flat shapes.
 * Stalls walks the layout's list, and DrawStall gives each entry a frame turned to its customers,
 * then picks a builder by kind. The plain shops share one body and one awning and differ in their
 * goods and sign; the other kinds have shapes of their own. Whatever is drawn goes into meshes
 * that the canvas owns. Lanterns also leave their places in the canvas's list, so building adds to
 * shared state and should happen once for a canvas.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/valley/Booth.h"

// What stands around the plaza. Each is drawn as seen from its front: x across, z toward the customer.
namespace Zuvo::Games::Quillnap
{

void Awning(const ModelFrame& stall, float width, float depth, float height, uint32_t even, uint32_t odd)
{
    // About one stripe for each metre, but at least three: a stall 2 m wide still gets three
    // narrower ones.
    const int stripes = std::max(RoundToInt(width), 3);
    // Stripes are placed by their middles. At a width of 4 they stand at −1.5, −0.5, 0.5 and 1.5,
    // edge to edge. The tilt of 16° lowers the end toward the customer, and the inner end reaches
    // back over the booth's front so that no gap shows.
    for (int i = 0; i < stripes; ++i)
        stall.Box({width * (i + 0.5f) / stripes - width / 2, height - 0.25f, depth / 2 + 0.75f}, {width / stripes, 0.08f, 1.9f}, Euler(16, 0, 0),
                  i % 2 ? odd : even);
}

// The walls stay inside width and depth, while the roof stands out 0.2 m on every side. The front
// stays open above the counter. Goods are placed by other builders with numbers that fit this
// counter, so moving it means changing them too.
void Booth(const ModelFrame& stall, float width, float depth, float height, const BoothColours& colours)
{
    stall.Box({0, height / 2, 0.15f - depth / 2}, {width, height, 0.3f}, colours.Wall);
    for (const float s : {-1.0f, 1.0f})
        stall.Box({s * (width / 2 - 0.12f), height / 2, 0}, {0.24f, height, depth}, colours.Sides);
    stall.Box({0, 0.55f, depth / 2 - 0.45f}, {width - 0.3f, 1.1f, 0.9f}, colours.Counter);
    // The slab spans y 1.09 to 1.15, sunk a little into the counter below. Goods stand at y 1.15
    // and z depth / 2 − 0.45, which is the middle of this slab.
    stall.Box({0, 1.12f, depth / 2 - 0.45f}, {width - 0.1f, 0.06f, 1.05f}, colours.Top);
    stall.Box({0, height + 0.1f, 0}, {width + 0.4f, 0.2f, depth + 0.4f}, colours.Roof);
}

namespace
{

constexpr int Glow = PaletteMesh::Glow, Lit = PaletteMesh::Lit;
constexpr uint32_t Gold = 0xF2C14E, Iron = 0x2B2F38;

/// Customers read from −x to +x of their own, which is from the stall's +x.
Vec3 ViewerRight(const ModelFrame& stall) { return stall.Turn * Vec3(-1, 0, 0); }

/// The stalls on each side look at the middle of the plaza.
Vec3 StallFront(const Stall& stall)
{
    if (stall.Kind == StallKind::RaceGate)
        return Forward;
    if (stall.Kind == StallKind::IndexBoard)
        return -Forward;
    // A stall at x = −20 faces Right and one at x = 20 faces −Right. Exactly 0 counts with the
    // positive side.
    return stall.Position.x < 0 ? Right : -Right;
}

void TrailIcon(const ModelFrame& sign)
{
    // Local +x is the customer's left, so the bar at x = −0.45, the highest, is the one on the
    // customer's right.
    for (int i = 0; i < 3; ++i)
        sign.Box({-0.45f + 0.45f * i, 0.12f - 0.12f * i, 0.07f}, {0.5f, 0.1f, 0.03f}, Euler(0, 0, 20), 0x9B6BE8, Glow);
}
void CoinIcon(const ModelFrame& sign)
{
    // Turned by 90° so that the round face looks at the customer. The coin fills z 0.07 to 0.11,
    // and the mark on it starts where the coin ends.
    sign.Prism({0, 0, 0.07f}, 0.36f, 0.36f, 0.04f, 12, Euler(90, 0, 0), Gold, Glow);
    sign.Box({0, 0, 0.12f}, {0.08f, 0.4f, 0.02f}, 0xC9932E, Glow);
}
void JarIcon(const ModelFrame& sign)
{
    sign.Box({0, 0, 0.07f}, {0.42f, 0.5f, 0.03f}, 0xA8243F, Glow);
    sign.Box({0, 0.3f, 0.07f}, {0.46f, 0.12f, 0.04f}, 0xE8C547, Glow);
}
/// A sign without words, over the roof.
ModelFrame SignPlate(const ModelFrame& stall, float y, float depth, uint32_t colour = Iron)
{
    // The frame returned has its origin in the middle of the plate, so icons are laid out around
    // 0. The plate is 0.12 thick, which puts its face at z 0.06; icons start close to that to stay
    // visible.
    const ModelFrame sign = stall.Part({0, y, depth / 2 - 0.2f});
    sign.Box(Zero, {1.8f, 1, 0.12f}, colour);
    return sign;
}

// `at` is the middle of the foot. The lid sits on top and adds a fifth, so a jar of height 0.2 is
// 0.24 tall in all.
void Jar(const ModelFrame& stall, const Vec3& at, float radius, float height)
{
    stall.Prism(at, radius, radius, height, 8, 0xA8243F);
    stall.Prism(at + Vec3(0, height, 0), radius * 1.08f, radius * 1.08f, height * 0.2f, 8, 0xE8C547);
}

void TrailShop(const ModelFrame& stall, float width, float depth)
{
    // Colour 0 is left out. Strip 1 stands 0.5 m from one end and strip 11 the same distance from
    // the other, so the divisor 10 belongs to eleven strips; a strip with a higher number would
    // pass that end. They hang 2 cm in front of the back wall, and from number 6 on they glow.
    for (size_t i = 1; i < TrailHex.size(); ++i)
        stall.Box({0.5f - width / 2 + (width - 1) * (i - 1) / 10, 1.9f, 0.34f - depth / 2}, {0.26f, 1.4f, 0.04f}, TrailHex[i], i > 5 ? Glow : Lit);
    TrailIcon(SignPlate(stall, 3.9f, depth));
}

void SellStand(const ModelFrame& stall, float width, float depth)
{
    // The remainder varies the piles: their heights are 0.08, 0.14, 0.20, 0.08 and 0.14. Their
    // feet are on the counter's top at 1.15.
    for (int i = 0; i < 5; ++i)
        stall.Prism({0.7f - width / 2 + (width - 1.4f) * i / 4, 1.15f, depth / 2 - 0.45f}, 0.16f, 0.16f, 0.08f + 0.06f * (i % 3), 8, Gold);
    CoinIcon(SignPlate(stall, 3.9f, depth));
}

void TrapStall(const ModelFrame& stall, float width, float depth)
{
    // The remainder picks one of three columns, and the first three jars take the lower row. Jar 4
    // is in column 1 of the upper row, at x = 0.
    for (int i = 0; i < 6; ++i)
        Jar(stall, {0.5f - width / 2 + (width - 1) * (i % 3) / 2, i < 3 ? 1.6f : 2.1f, 0.45f - depth / 2}, 0.12f, 0.24f);
    for (const float y : {1.45f, 1.95f})
        stall.Box({0, y, 0.45f - depth / 2}, {width - 0.5f, 0.05f, 0.4f}, 0x8A5A36);
    // This booth is 2.6 m high and its roof ends at 2.8, so the plate, 1 m tall, hangs lower than
    // at the other shops and just meets the roof.
    JarIcon(SignPlate(stall, 3.3f, depth));
}

// Stands without a booth. Its housing follows width and depth, but the funnels and the ball have
// fixed places, so a much smaller stall would leave them over the edge.
void FuseMachine(const ModelFrame& stall, float width, float depth)
{
    stall.Box({0, 0.8f, 0}, {width - 0.2f, 1.6f, depth - 0.2f}, 0x5B4E7A);
    stall.Box({0, 1.62f, 0}, {width, 0.08f, depth}, 0x8E7CC3);
    for (int i = -1; i <= 1; ++i)    // three eggs go in
    {
        // Each funnel widens from a radius of 0.18 at the foot to 0.55 at the rim. With 1.15 m
        // between middles, neighbouring rims are only 0.05 m apart.
        stall.Prism({1.15f * i, 1.65f, -0.5f}, 0.18f, 0.55f, 0.75f, 8, 0x8E7CC3);
        stall.Box({1.15f * i, 1.2f, depth / 2 - 0.05f}, {0.3f, 0.2f, 0.06f}, 0x7CFF8A, Glow);
    }
    stall.Prism({0, 1.65f, 0.7f}, 0.5f, 0.42f, 0.5f, 10, 0x3B3352);
    // Drawn on the mesh itself, which takes places in the world, hence Point. The ball's middle is
    // at 2.55 and its socket ends at 2.15, so it rests slightly sunk.
    stall.Mesh.Ball(stall.Point(0, 2.55f, 0.7f), Vec3(0.9f), 0xC77DFF, Glow);
    stall.Box({0, 0.9f, depth / 2 - 0.02f}, {1.4f, 0.6f, 0.06f}, Iron);
    // Text needs the reading direction in the world, so it gets ViewerRight and not the frame's
    // own x, which would mirror it. It floats 1 cm before the dark panel to stay visible.
    EggModels::Text(stall.Mesh, EggModels::Star, stall.Point(0, 0.9f, depth / 2 + 0.02f), ViewerRight(stall), Up, 0.07f, 0xFFD36B, Glow);
}

// One line of the index board: a colour for the strip at its left and up to eight species indices.
struct BoardRow
{
    uint32_t Colour;
    std::vector<int> Species;
};

/// All species in the order in which players meet them, eight in a row.
std::vector<BoardRow> BoardRows()
{
    std::vector<BoardRow> rows;
    const auto add = [&rows](uint32_t colour, const std::vector<int>& species, uint32_t later = 0)
    {
        // Twenty species give rows of 8, 8 and 4, and an empty list gives no row. Every call
        // starts a new row, so groups never share one. `later`, if not 0, colours the rows after
        // the first.
        for (size_t from = 0; from < species.size(); from += 8)
            rows.push_back({from > 0 && later ? later : colour, {species.begin() + from, species.begin() + std::min(from + 8, species.size())}});
    };
    const auto indices = [](std::span<const Species> list)
    {
        std::vector<int> all;
        for (const Species& species : list)
            all.push_back(species.Index);
        return all;
    };
    // The order of these calls is the order of the rows on the board. The hill passes two colours:
    // one for its first eight species, another for the rest.
    for (const BiomeSpec& biome : ValleyLayout::Biomes)
        if (biome.Index == ValleyLayout::HillBiome)
            add(0xFFE08A, indices(SpeciesCatalog::OfBiome(biome.Index)), 0x7A4FB8);
        else
            add(biome.Ground, indices(SpeciesCatalog::OfBiome(biome.Index)));
    // The colour table starts at the first dimension biome, so the index is counted from there.
    for (int biome = DimensionLayout::FirstBiome; biome <= DimensionLayout::LastBiome; ++biome)
        add(DimensionModels::GateGlow[biome - DimensionLayout::FirstBiome], indices(SpeciesCatalog::OfBiome(biome)));

    std::vector<int> pumpkins, others, machines, extinct;
    for (const Species& species : SpeciesCatalog::All)
    {
        // Only special species that belong neither to a rift nor to the lab are sorted here.
        if (!species.Special() || species.Rift() || species.Lab())
            continue;
        const SpeciesSource from = species.Source;
        // A source that no arm names falls into `others`, so a newly added one still reaches the
        // board.
        std::vector<int>& group = from == SpeciesSource::Experiment || from == SpeciesSource::MechMastery  ? machines
                                  : from == SpeciesSource::Extinct                                         ? extinct
                                  : from == SpeciesSource::GiantPumpkin || from == SpeciesSource::Echo     ? pumpkins
                                                                                                           : others;
        group.push_back(species.Index);
    }
    add(0xF28A2E, pumpkins);
    add(0xFFF3C4, others);
    for (int i = 0; i < SpeciesCatalog::BannerCount; ++i)
        add(0xB57CFF, indices(SpeciesCatalog::Banner(i)));
    for (int i = 0; i < SpeciesCatalog::LabBannerCount; ++i)
        add(0x4DFFB8, indices(SpeciesCatalog::LabBanner(i)));
    add(0xFF4FD8, machines);
    add(0xD9C39A, extinct);
    return rows;
}

void IndexBoard(const ModelFrame& stall, float width)
{
    for (const float s : {-1.0f, 1.0f})
        stall.Box({s * (width / 2 - 0.35f), 0.5f, 0}, {0.3f, 1, 0.3f}, 0x6B4A31);
    stall.Box({0, 3.3f, 0}, {width - 0.1f, 5, 0.3f}, 0x6B4A31);
    stall.Box({0, 3.3f, 0.12f}, {width - 0.4f, 4.7f, 0.1f}, 0x16222E);
    stall.Box({0, 5.95f, 0}, {width + 0.3f, 0.3f, 0.6f}, 0xA8322B);

    const std::vector<BoardRow> rows = BoardRows();
    // From 15 rows on there are two columns, and `lines` rounds up: 21 rows need 11 lines. With no
    // rows `lines` is 0, but nothing divides by it, as the size below 8 rows is fixed and the loop
    // doesn't run.
    const int count = static_cast<int>(rows.size()), columns = count < 15 ? 1 : 2, lines = (count + columns - 1) / columns;
    const float gap = count < 8 ? 0.06f : 0.05f;
    // Up to seven rows take cells of 0.6 m. More rows share 4.6 m of the panel's 4.7 m height
    // after their gaps: ten lines give (4.6 − 0.45) / 10 = 0.415.
    float cell = count < 8 ? 0.6f : (4.6f - 0.05f * (lines - 1)) / lines;
    if (columns == 2)
        cell = std::min(cell, (width - 2.14f) / 16);
    const float rowWidth = 8 * cell + 7 * gap, wide = columns * rowWidth + 0.36f * (columns - 1);
    // The middle of the first line, with the whole block centred on the board's own middle at 3.3.
    const float top = 3.3f + (lines * cell + (lines - 1) * gap) / 2 - cell / 2;
    const Vec3 right = ViewerRight(stall), half = right * (cell / 2);
    for (int i = 0; i < count; ++i)
    {
        const float first = cell / 2 - wide / 2 + i / lines * (rowWidth + 0.36f) + 0.15f, y = top - i % lines * (cell + gap);
        const auto at = [&](float x) { return stall.Point(0, y, 0.18f) + right * x; };
        // The strip's middle is 0.18 m left of the first portrait. In the second column it
        // therefore stands halfway across the 0.36 m between the columns. Quads lie 1 cm before
        // the dark panel.
        stall.Mesh.Quad(at(first - cell / 2 - 0.18f), right * 0.06f, Up * (0.45f * cell), rows[i].Colour, Glow);
        for (size_t k = 0; k < rows[i].Species.size(); ++k)
            stall.Mesh.QuadUv(at(first + (cell + gap) * k), half, Up * (cell / 2), EggArtKit::PortraitRect(rows[i].Species[k]),
                              PaletteMesh::Portrait);
    }
}

void RiftAltar(const ModelFrame& altar)
{
    altar.Prism(Zero, 1.95f, 1.85f, 0.22f, 12, 0x3A3048);
    altar.Prism({0, 0.22f, 0}, 1.5f, 1.45f, 0.08f, 12, 0x2A2236);
    // The step below ends at 0.30. The disc and ring are laid 5 and 10 mm above it, since faces at
    // the same height would flicker.
    altar.Disc({0, 0.305f, 0}, 0.85f, 0.85f, 12, 0x6A3E9E, Glow);
    altar.Ring({0, 0.31f, 0}, 0.85f, 1, 12, 0xC77DFF, Glow);
    altar.Box({0, 0.32f, 1.65f}, {1.8f, 0.64f, 0.6f}, 0x3A3048);
    for (int i = -1; i <= 1; ++i)
        altar.Disc({0.6f * i, 0.965f, 1.65f}, 0.18f, 0.18f, 8, 0x7A4FB8, Glow);
    for (int i = 0; i < 7; ++i)    // standing stones that lean inward, open to the front
    {
        const float angle = (i + 0.5f) * 2 * Pi / 7;
        const Vec3 way(std::cos(angle), 0, std::sin(angle));
        // Leaves out stones within about 32° of the front. Facing +x, stones 0 and 6 go, each
        // 25.7° off; facing −x only stone 3 does. Directions here are the world's, so the front is
        // turned into the world first.
        if (glm::dot(way, altar.Turn * Forward) > 0.85f)
            continue;
        // The hash depends on the stone's number alone, so the altar looks the same whenever it is
        // built. The shifts take different bits, which keeps height, lean and roll from changing
        // together.
        const uint32_t hash = ArtHash::Of(i, 3, 951);
        const float height = 1.7f + 0.9f * ArtHash::Unit(hash);
        // The stone's z points outward, so the negative pitch tips its top toward the middle, and
        // its inner face is at negative z, where the glowing marks go. Its foot is at ground
        // level, hidden in the base.
        const ModelFrame stone{altar.Mesh, altar.At + way * 1.62f,
                               LookRotation(way) * Euler(-(6 + 6 * ArtHash::Unit(hash >> 6)), 0, 5 * ArtHash::Signed(hash >> 10))};
        stone.Box({0, height / 2, 0}, {0.5f, height, 0.32f}, i % 2 ? 0x3A3048 : 0x2A2236);
        stone.Box({0, 0.62f * height, -0.165f}, {0.12f, 0.36f, 0.02f}, Euler(0, 0, 20), 0xC77DFF, Glow);
        stone.Box({0, 0.4f * height, -0.165f}, {0.18f, 0.06f, 0.02f}, 0xC77DFF, Glow);
    }
}

void BossShop(ValleyCanvas& canvas, const ModelFrame& stall, float width, float depth)
{
    constexpr uint32_t Night = 0x1E1826, Plum = 0x5B2A6E;
    Booth(stall, width, depth, 3.1f, {Night, 0x2A2232, 0x2A2232, Plum, Night});
    stall.Box({0, 0.8f, depth / 2 + 0.02f}, {width - 0.3f, 0.5f, 0.04f}, Plum);
    Awning(stall, width, depth, 3.1f, 0x7A4FB8, 0x2A2232);

    /// −1 is the counter's left end for a customer, 1 its right.
    const auto good = [&](float along) { return stall.Part({-(width / 2 - 0.35f) * along, 1.15f, depth / 2 - 0.45f}); };
    // The coin's frame is a part of a part, so its offsets add up: it hangs at y 1.9, 0.3 m behind
    // the other goods.
    const ModelFrame potion = good(-0.95f), flask = good(-0.5f), coin = good(0).Part({0, 0.75f, -0.3f}), egg = good(0.95f);
    potion.Prism(Zero, 0.17f, 0.17f, 0.26f, 8, 0x9B6BE8, Glow);
    potion.Prism({0, 0.26f, 0}, 0.17f, 0.05f, 0.12f, 8, 0x9B6BE8, Glow);
    potion.Box({0, 0.44f, 0}, {0.07f, 0.1f, 0.07f}, 0x6B4A31);
    potion.Box({0, 0.14f, 0.175f}, {0.02f, 0.16f, 0.01f}, Euler(0, 0, 25), 0xFFF2FF, Glow);
    flask.Prism(Zero, 0.16f, 0.12f, 0.06f, 8, 0xB8A040);
    flask.Ball({0, 0.26f, 0}, {0.36f, 0.44f, 0.36f}, 0x2A1A44);
    flask.Box({0, 0.3f, 0.181f}, {0.03f, 0.36f, 0.01f}, Euler(0, 0, 30), 0xE07CFF, Glow);
    flask.Box({0, 0.36f, 0.18f}, {0.025f, 0.12f, 0.01f}, Euler(0, 0, -35), 0x8FE3FF, Glow);
    coin.Box({0, 0.25f, 0}, {0.015f, 0.4f, 0.015f}, 0xB8A040);
    coin.Prism(Zero, 0.16f, 0.16f, 0.03f, 10, Euler(90, 0, 0), Gold, Glow);
    coin.Box({0, 0, 0.035f}, {0.05f, 0.14f, 0.01f}, 0xC9932E, Glow);
    // The jars take 0.25, 0.42 and 0.59, between the coin at 0 and the egg at 0.95. Their spacing
    // grows with the shop's width.
    for (int i = 0; i < 3; ++i)
        Jar(good(0.25f + 0.17f * i), Zero, 0.1f, 0.2f);
    egg.Box({0, 0.04f, 0}, {0.36f, 0.08f, 0.36f}, Plum);
    egg.Ball({0, 0.3f, 0}, {0.34f, 0.42f, 0.34f}, 0xFFF3C4, Glow);

    const ModelFrame sign = SignPlate(stall, 3.9f, depth, Night);
    sign.Prism({0, 0, 0.07f}, 0.36f, 0.36f, 0.04f, 12, Euler(90, 0, 0), Gold, Glow);
    sign.Box({0, 0, 0.12f}, {0.07f, 0.56f, 0.02f}, Euler(0, 0, 14), 0xC77DFF, Glow);
    canvas.Lantern(stall.Mesh, stall.Point(width / 2 - 0.4f, 2.5f, depth / 2 + 0.2f), 0.36f);
}

/// The hungry frog's pond. Its sign says in pictures what five pets are worth.
void FrogPlace(ValleyCanvas& canvas, const ModelFrame& stall)
{
    // The pond is round and needs no turn. The pad and the post are placed through the stall's
    // frame, so they keep their side toward the customer.
    const ModelFrame pond{stall.Mesh, stall.At};
    pond.Prism(Zero, 1.68f, 1.6f, 0.32f, 14, 0x9A9488);
    // Rim, water and leaf lie at 0.322, 0.325 and 0.34 over the stone at 0.32. The water overlaps
    // the rim's inner edge by 3 cm, so these heights must keep their order.
    pond.Ring({0, 0.322f, 0}, 1.42f, 1.62f, 14, 0xB5AEA0);
    pond.Disc({0, 0.325f, 0}, 1.45f, 1.45f, 14, 0x3F86A8);
    pond.Disc({0, 0.34f, 0}, 1.34f, 1.3f, 12, 0x4F8F3A, Lit, 0.4f);
    const ModelFrame pad{stall.Mesh, stall.Point(-1.05f, 0.35f, 0.75f)};
    pad.Disc(Zero, 0.36f, 0.36f, 8, 0x5E9E3E);
    // Six petals, 60° apart, each turned along its own heading with the outer tip raised by 35°.
    for (int i = 0; i < 6; ++i)
        pad.Box(HeadingVector(60.0f * i) * 0.1f + Vec3(0, 0.05f, 0), {0.09f, 0.04f, 0.17f}, Euler(-35, 60.0f * i, 0), 0xF7A8C8);
    pad.Box({0, 0.07f, 0}, {0.07f, 0.05f, 0.07f}, 0xF7D547);

    const ModelFrame post = stall.Part({1.95f, 0, 1.25f});
    post.Box({0, 1.3f, 0}, {0.12f, 2.6f, 0.12f}, 0x7A5636);
    post.Box({0, 1.55f, 0.08f}, {1.9f, 0.8f, 0.08f}, 0x5C3D26);
    // Read from left to right, so x counts the customer's way
    const auto draw = [&post](float x, float y, const Vec3& size, uint32_t colour, float roll = 0)
    {
        post.Box({-x, 1.55f + y, 0.13f}, size, Euler(0, 0, roll), colour, Glow);
    };
    EggModels::Text(stall.Mesh, EggModels::Number(5, canvas.Persian), post.Point(0.66f, 1.55f, 0.13f), ViewerRight(stall), Up, 0.065f, 0xFFE9A0,
                    Glow);
    // Four links, 0.09 wide and 0.08 apart, so they overlap; the remainder moves every second one
    // up and makes the body wavy.
    for (int i = 0; i < 4; ++i)
        draw(0.08f * i - 0.36f, 0.05f * (i % 2) - 0.02f, {0.09f, 0.07f, 0.02f}, 0x8BD13B);
    draw(0.06f, 0, {0.24f, 0.04f, 0.02f}, 0xFFE9A0);
    // The upper bar falls and the lower one rises toward the customer's right, which together
    // makes an arrowhead pointing there.
    for (const float s : {-1.0f, 1.0f})
        draw(0.15f, 0.04f * s, {0.1f, 0.035f, 0.02f}, 0xFFE9A0, 40 * s);
    // All three pieces share one middle in depth, so the thicker ones stand out before the
    // thinner: 0.02, 0.025, then 0.03.
    draw(0.55f, 0, {0.34f, 0.24f, 0.02f}, 0x6A3E80);
    draw(0.55f, 0.05f, {0.36f, 0.03f, 0.025f}, 0xE8C547);
    draw(0.55f, -0.01f, {0.06f, 0.05f, 0.03f}, 0x9BFF5A);
    canvas.Lantern(stall.Mesh, post.Point(0, 2.82f, 0), 0.34f);
}

void RaceGate(ValleyCanvas& canvas, const ModelFrame& stall)
{
    // Place and turn come from RaceGateFrame, not from the stall's frame, which gives only the
    // mesh.
    const auto [at, turn] = ForestModels::RaceGateFrame();
    ForestModels::RaceGateBase(stall.Mesh, at, turn);
    const ValleyLayout& layout = ValleyLayout::Current();
    // The line is drawn into the mesh of the chunk where the race starts, which may not be the
    // gate's. It needs at least one ring to know its direction.
    ForestModels::StartLine(canvas.At(layout.RaceStart), layout.RaceStart, layout.RaceRings[0] - layout.RaceStart);
}

void DrawStall(ValleyCanvas& canvas, const Stall& spec)
{
    const Vec3 front = StallFront(spec);
    const bool sideways = std::abs(front.x) > 0.5f;
    // The layout's width and depth run along the map's x and z. A stall that faces sideways has
    // its front along z, so they swap: 3 by 6 becomes a front of 6 with a depth of 3.
    const float width = sideways ? spec.Depth : spec.Width, depth = sideways ? spec.Width : spec.Depth;
    // The whole stall goes into the mesh of the chunk that holds its position, even where parts
    // reach over the border.
    const ModelFrame stall = canvas.Model(spec.Position, LookRotation(front));
    const auto lantern = [&](float x, float y, float z, float size) { canvas.Lantern(stall.Mesh, stall.Point(x, y, z), size); };
    const auto shop = [&](float height, uint32_t awning, void (*goods)(const ModelFrame&, float, float))
    {
        Booth(stall, width, depth, height, {0x5C3D26, 0x8A5A36, 0x8A5A36, 0xE8D9B8, 0x5C3D26});
        Awning(stall, width, depth, height, awning, 0xFFFFFF);
        goods(stall, width, depth);
        // Hung 0.6 m below the booth's top and 0.2 m before its front, at the customer's left end.
        lantern(width / 2 - 0.4f, height - 0.6f, depth / 2 + 0.2f, 0.36f);
    };
    switch (spec.Kind)
    {
    case StallKind::TrailShop: return shop(3.1f, 0xF2A7C9, TrailShop);
    case StallKind::SellStand: return shop(3.1f, 0x6BCB77, SellStand);
    case StallKind::TrapStall: return shop(2.6f, 0xE8584A, TrapStall);
    case StallKind::FuseMachine:
        FuseMachine(stall, width, depth);
        return lantern(0.3f - width / 2, 2.4f, depth / 2 + 0.1f, 0.32f);
    case StallKind::IndexBoard: return IndexBoard(stall, width);
    case StallKind::Frog: return FrogPlace(canvas, stall);
    case StallKind::RiftAltar: return RiftAltar(stall);
    case StallKind::BossShop: return BossShop(canvas, stall, width, depth);
    case StallKind::ExperimentShop: return ExperimentShop(canvas, stall, width, depth);
    case StallKind::Laboratory: return Laboratory(canvas, stall, width, depth);
    case StallKind::RaceGate: return RaceGate(canvas, stall);
    // The portal reports its lamps through this callback. It drops their kind, so they are listed
    // as Warm, and it draws no lantern of its own.
    case StallKind::Portal: return DimensionModels::MainPortal(stall.Mesh, spec.Position, [&](const Vec3& at, LampKind) { canvas.AddLantern(at); });
    default: return;
    }
}

}

void Stalls(ValleyCanvas& canvas)
{
    for (const Stall& stall : ValleyLayout::Stalls)
        DrawStall(canvas, stall);
}

}
