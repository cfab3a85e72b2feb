#include "games/social/house/HouseFurniture.h"

#include <algorithm>
#include <array>

#include "games/social/house/HouseWorld.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

using enum Shape;

constexpr float T = HouseWorld::Tile;
constexpr float Smooth = 0.2f;
constexpr uint32_t Ink = 0x1A1720, Iron = 0x1F1C24, Wood = 0x6B4A33, DarkWood = 0x4A3324, OldWood = 0x3B2A20, Cream = 0xF2EAD8,
                   Flame = 0xFFC857, Pumpkin = 0xE8772E;

constexpr Piece Make(Shape form, uint32_t tint, const Vec3& position, const Vec3& scale, float smoothness = Smooth)
{
    return {form, tint, position, scale, Vec3(0.0f), smoothness};
}

constexpr Piece RugMoon[] = {Make(Cube, 0x2E3A66, {0, 0.01f, 0}, {0.95f * 3 * T, 0.02f, 0.95f * 2 * T}),
                             Make(Cylinder, Flame, {0.2f * 3 * T, 0.025f, 0}, {0.5f, 0.01f, 0.5f}, Glows),
                             // Leaves a crescent of the moon
                             Make(Cylinder, 0x2E3A66, {0.25f * 3 * T, 0.03f, 0.08f}, {0.42f, 0.01f, 0.42f})};
constexpr Piece RugRound[] = {Make(Cylinder, 0x7A3E5C, {0, 0.01f, 0}, {0.95f * 2 * T, 0.01f, 0.95f * 2 * T}),
                              Make(Cylinder, 0xE8A33D, {0, 0.015f, 0}, {0.5f * 2 * T, 0.01f, 0.5f * 2 * T})};
constexpr Piece Armchair[] = {Make(Cube, 0x6D597A, {0, 0.25f, 0}, {0.8f, 0.4f, 0.8f}),
                              Make(Cube, 0x6D597A, {0, 0.75f, 0.35f}, {0.8f, 0.6f, 0.15f}),
                              Make(Cube, 0x5A4866, {-0.42f, 0.5f, 0}, {0.12f, 0.3f, 0.8f}),
                              Make(Cube, 0x5A4866, {0.42f, 0.5f, 0}, {0.12f, 0.3f, 0.8f}),
                              Make(Ball, Flame, {0, 0.6f, 0.2f}, {0.46f, 0.36f, 0.2f})};
constexpr Piece Sofa[] = {Make(Cube, 0x355C7D, {0, 0.25f, 0}, {0.9f * 2 * T, 0.4f, 0.85f}),
                          Make(Cube, 0x355C7D, {0, 0.75f, 0.36f}, {0.9f * 2 * T, 0.6f, 0.15f}),
                          Make(Cube, 0x2B4A66, {-0.45f * 2 * T, 0.5f, 0}, {0.15f, 0.35f, 0.85f}),
                          Make(Cube, 0x2B4A66, {0.45f * 2 * T, 0.5f, 0}, {0.15f, 0.35f, 0.85f}),
                          Make(Ball, 0xE2675C, {-0.72f, 0.62f, 0.2f}, {0.44f, 0.4f, 0.2f}),
                          Make(Ball, Cream, {0.7f, 0.62f, 0.2f}, {0.44f, 0.4f, 0.2f})};
constexpr Piece TableRound[] = {Make(Cylinder, Wood, {0, 0.75f, 0}, {0.8f * 2 * T, 0.04f, 0.8f * 2 * T}, 0.5f),
                                Make(Cylinder, DarkWood, {0, 0.37f, 0}, {0.18f, 0.37f, 0.18f}),
                                Make(Cylinder, Flame, {0.15f, 0.85f, 0}, {0.08f, 0.06f, 0.08f}, Glows)};
constexpr auto Bookshelf = []
{
    constexpr uint32_t Covers[] = {0x8E6CEF, 0xE2574C, 0x94D2BD, 0xE8A33D, 0x4FB3C9, 0xE57F9A};
    std::array<Piece, 25> made{Make(Cube, DarkWood, {0, 1.05f, 0.2f}, {0.9f * 2 * T, 2.1f, 0.4f})};
    for (int shelf = 0; shelf < 4; ++shelf)
        for (int book = 0; book < 6; ++book)
            made[static_cast<size_t>(1 + shelf * 6 + book)] =
                Make(Cube, Covers[(shelf + book) % 6],
                     {0.15f * 2 * T * static_cast<float>(book) - 0.38f * 2 * T, 0.48f * static_cast<float>(shelf) + 0.35f, -0.02f},
                     {0.12f * 2 * T, 0.36f, 0.3f});
    return made;
}();
constexpr Piece BedQuilt[] = {Make(Cube, DarkWood, {0, 0.2f, 0}, {0.9f * 2 * T, 0.4f, 0.92f * 3 * T}),
                              Make(Cube, 0x8E6CEF, {0, 0.45f, -0.1f * 3 * T}, {0.88f * 2 * T, 0.12f, 0.7f * 3 * T}),
                              Make(Cube, Cream, {0, 0.5f, 0.36f * 3 * T}, {0.7f * 2 * T, 0.15f, 0.4f}),
                              Make(Cube, DarkWood, {0, 0.8f, 0.46f * 3 * T}, {0.9f * 2 * T, 0.9f, 0.1f})};
constexpr Piece Fireplace[] = {Make(Cube, 0x5E5A66, {0, 0.8f, 0.2f}, {0.9f * 2 * T, 1.6f, 0.5f}),
                               Make(Cube, Ink, {0, 0.45f, -0.02f}, {0.5f * 2 * T, 0.6f, 0.1f}),
                               Make(Cube, 0xFF8A3D, {0, 0.3f, -0.05f}, {0.35f * 2 * T, 0.25f, 0.06f}, Glows),
                               Make(Cone, Flame, {-0.14f, 0.22f, -0.1f}, {0.3f, 0.42f, 0.1f}, Glows),
                               Make(Cone, 0xFFA63D, {0.16f, 0.22f, -0.1f}, {0.3f, 0.5f, 0.1f}, Glows),
                               Make(Cube, DarkWood, {0, 0.2f, -0.14f}, {0.8f, 0.1f, 0.14f}),
                               Make(Cube, Wood, {0, 1.62f, 0.12f}, {0.95f * 2 * T, 0.08f, 0.6f})};
constexpr Piece Lantern[] = {Make(Cylinder, Iron, {0, 0.7f, 0}, {0.08f, 0.7f, 0.08f}),
                             Make(Cube, Flame, {0, 1.5f, 0}, {0.25f, 0.25f, 0.25f}, Glows)};
constexpr auto Candles = []
{
    std::array<Piece, 6> made{};
    for (size_t i = 0; i < 3; ++i)
    {
        const float n = static_cast<float>(i), x = 0.15f * n - 0.15f, z = 0.12f * static_cast<float>(i % 2);
        made[2 * i] = Make(Cylinder, Cream, {x, 0.03f * n + 0.1f, z}, {0.07f, 0.03f * n + 0.1f, 0.07f});
        made[2 * i + 1] = Make(Ball, 0xFFB45A, {x, 0.06f * n + 0.25f, z}, {0.06f, 0.06f, 0.06f}, Glows);
    }
    return made;
}();
constexpr Piece PumpkinLamp[] = {Make(Sphere, Pumpkin, {0, 0.3f, 0}, {0.6f, 0.5f, 0.6f}),
                                 Make(Cube, Flame, {0, 0.32f, -0.29f}, {0.25f, 0.08f, 0.02f}, Glows),
                                 Make(Cylinder, 0x3B5A2A, {0, 0.6f, 0}, {0.06f, 0.06f, 0.06f})};
constexpr Piece Cauldron[] = {Make(Sphere, Iron, {0, 0.35f, 0}, {0.7f, 0.6f, 0.7f}, 0.6f),
                              Make(Cylinder, 0x7BD389, {0, 0.64f, 0}, {0.5f, 0.02f, 0.5f}, Glows)};
constexpr Piece PlantFern[] = {Make(Cylinder, 0x8C5A3C, {0, 0.18f, 0}, {0.35f, 0.18f, 0.35f}),
                               Make(Cone, 0x2F6B45, {0, 0.35f, 0}, {0.7f, 0.9f, 0.7f})};
constexpr Piece GhostPlush[] = {Make(Sphere, 0xF2F2F7, {0, 0.35f, 0}, {0.45f, 0.45f, 0.45f}),
                                Make(Cone, 0xF2F2F7, {0, 0.02f, 0}, {0.5f, 0.35f, 0.5f}),
                                Make(Ball, Ink, {-0.08f, 0.42f, -0.2f}, {0.06f, 0.06f, 0.06f}),
                                Make(Ball, Ink, {0.08f, 0.42f, -0.2f}, {0.06f, 0.06f, 0.06f})};
constexpr Piece RavenPerch[] = {Make(Cylinder, DarkWood, {0, 0.65f, 0}, {0.08f, 0.65f, 0.08f}),
                                Make(Cube, DarkWood, {0, 1.3f, 0}, {0.5f, 0.05f, 0.06f}),
                                Make(Sphere, 0x15131A, {0.1f, 1.45f, 0}, {0.25f, 0.22f, 0.35f}),
                                Make(Ball, Flame, {0.1f, 1.5f, -0.14f}, {0.04f, 0.04f, 0.04f}, Glows)};
constexpr Piece Chest[] = {Make(Cube, Wood, {0, 0.25f, 0}, {0.85f, 0.5f, 0.6f}),
                           Make(Cube, 0xC9A227, {0, 0.3f, -0.31f}, {0.12f, 0.15f, 0.02f}, 0.6f)};
constexpr Piece GrandfatherClock[] = {Make(Cube, OldWood, {0, 1.1f, 0.1f}, {0.6f, 2.2f, 0.4f}),
                                      {Cylinder, Cream, {0, 1.75f, -0.11f}, {0.4f, 0.02f, 0.4f}, {90, 0, 0}, Glows}};
constexpr Piece HauntedMirror[] = {Make(Cube, OldWood, {0, 1, 0.3f}, {0.7f * 2 * T, 2, 0.12f}),
                                   Make(Cube, 0x8E6CEF, {0, 1.05f, 0.23f}, {0.55f * 2 * T, 1.6f, 0.02f}, Glows)};
// Five in a ring, 72° apart, and one on top
constexpr Piece PumpkinPile[] = {Make(Sphere, Pumpkin, {0.45f, 0.25f, 0}, {0.55f, 0.45f, 0.55f}),
                                 Make(Sphere, 0xD9652A, {0.139f, 0.25f, 0.428f}, {0.55f, 0.45f, 0.55f}),
                                 Make(Sphere, Pumpkin, {-0.364f, 0.25f, 0.2645f}, {0.55f, 0.45f, 0.55f}),
                                 Make(Sphere, 0xD9652A, {-0.364f, 0.25f, -0.2645f}, {0.55f, 0.45f, 0.55f}),
                                 Make(Sphere, Pumpkin, {0.139f, 0.25f, -0.428f}, {0.55f, 0.45f, 0.55f}),
                                 Make(Sphere, Pumpkin, {0, 0.6f, 0}, {0.5f, 0.42f, 0.5f})};
constexpr Piece Block[] = {Make(Cube, 0x596579, {0, 0.5f, 0}, {0.8f * T, 1, 0.8f * T})};

constexpr Vec3 OneSeat[] = {{0, 0, -0.05f}}, OnTop[] = {{0, 0, 0}};
constexpr Vec3 SofaSeats[] = {{-0.45f, 0, -0.05f}, {0.45f, 0, -0.05f}}, BedSeats[] = {{-0.5f, 0, -1.4f}, {0.5f, 0, -1.4f}};

constexpr bool Soft = false, Hard = true;
constexpr uint32_t FireLight = 0xFF8A3D;

constexpr Furniture Catalogue[] = {
    // id               W  D  solid height seats     look              light
    {"rug_moon",          3, 2, Soft, 1.0f, {},        RugMoon},
    {"rug_round",         2, 2, Soft, 1.0f, {},        RugRound},
    {"armchair",          1, 1, Soft, 1.0f, OneSeat,   Armchair},
    {"sofa",              2, 1, Soft, 1.0f, SofaSeats, Sofa},
    {"table_round",       2, 2, Hard, 0.8f, {},        TableRound},
    {"bookshelf",         2, 1, Hard, 2.1f, {},        Bookshelf},
    {"bed_quilt",         2, 3, Soft, 1.0f, BedSeats,  BedQuilt},
    {"fireplace",         2, 1, Hard, 1.6f, {},        Fireplace,        FireLight},
    {"lantern",           1, 1, Hard, 1.6f, {},        Lantern,          Flame},
    {"candles",           1, 1, Soft, 1.0f, {},        Candles,          Flame},
    {"pumpkin_lamp",      1, 1, Hard, 0.7f, {},        PumpkinLamp,      Flame},
    {"cauldron",          1, 1, Hard, 0.8f, {},        Cauldron},
    {"plant_fern",        1, 1, Hard, 1.2f, {},        PlantFern},
    {"ghost_plush",       1, 1, Soft, 1.0f, {},        GhostPlush},
    {"raven_perch",       1, 1, Hard, 1.5f, {},        RavenPerch},
    {"chest",             1, 1, Soft, 1.0f, OnTop,     Chest},
    {"grandfather_clock", 1, 1, Hard, 2.2f, {},        GrandfatherClock},
    {"haunted_mirror",    2, 1, Hard, 2.0f, {},        HauntedMirror},
    {"pumpkin_pile",      2, 2, Hard, 0.8f, {},        PumpkinPile},
};
constexpr Furniture Unknown{"", 1, 1, Hard, 1.0f, {}, Block};

}

const Furniture& Furniture::Of(std::string_view id)
{
    const auto found = std::ranges::find(Catalogue, id, &Furniture::Id);
    return found == std::end(Catalogue) ? Unknown : *found;
}

}
