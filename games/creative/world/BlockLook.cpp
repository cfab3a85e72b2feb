#include "games/creative/world/BlockLook.h"

#include <algorithm>
#include <array>

#include "platform/scenery/PrimitiveMeshes.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

/// A rectangle on a face, in sixteenths from its lower left, in one of the kind's shades.
struct Tile
{
    float X, Y, W, H;
    int Shade;
};

constexpr Tile Boards[] = {{0.2f, 0.2f, 15.6f, 3.6f, 1}, {0.2f, 4.2f, 15.6f, 3.6f, 2}, {0.2f, 8.2f, 15.6f, 3.6f, 1}, {0.2f, 12.2f, 15.6f, 3.6f, 3}};
constexpr Tile Bricks[] = {{0.2f, 0.2f, 7.6f, 3.6f, 1},  {8.2f, 0.2f, 7.6f, 3.6f, 2},  {0, 4.2f, 3.8f, 3.6f, 3},    {4.2f, 4.2f, 7.6f, 3.6f, 1},
                           {12.2f, 4.2f, 3.8f, 3.6f, 3}, {0.2f, 8.2f, 7.6f, 3.6f, 2},  {8.2f, 8.2f, 7.6f, 3.6f, 1}, {0, 12.2f, 3.8f, 3.6f, 2},
                           {4.2f, 12.2f, 7.6f, 3.6f, 3}, {12.2f, 12.2f, 3.8f, 3.6f, 2}};
constexpr Tile Ashlar[] = {{0.25f, 0.25f, 9.3f, 7.4f, 1}, {10, 0.25f, 5.75f, 7.4f, 2}, {0.25f, 8.1f, 5.6f, 7.65f, 3}, {6.3f, 8.1f, 9.45f, 7.65f, 1}};
constexpr Tile Ripples[] = {
    {1.5f, 2.5f, 5, 0.8f, 1}, {9, 4.8f, 5.5f, 0.8f, 2}, {3, 7.6f, 6, 0.8f, 1}, {10.5f, 10.4f, 4, 0.8f, 1}, {1, 12.8f, 5, 0.8f, 2}};
constexpr Tile Turf[] = {{1, 1.5f, 4, 3, 2}, {8, 0.5f, 5, 2.5f, 1}, {3, 7, 5, 3.5f, 1},
                         {11, 6, 4, 4, 2},   {0.5f, 12, 4, 3, 2},   {8, 11.5f, 4.5f, 3.5f, 1}};
constexpr Tile Earth[] = {{0, 12.4f, 16, 3.6f, 0}, {1.5f, 11, 3, 1.5f, 0}, {7, 11.4f, 2.4f, 1.1f, 0},  {12, 10.6f, 2.5f, 1.9f, 0},
                          {3, 3, 2.4f, 1.5f, 4},  {10, 6, 2, 1.3f, 4},     {7.5f, 1.6f, 1.6f, 1.1f, 4}};
constexpr Tile Slats[] = {{0, 0, 16, 2.6f, 2},           {0, 13.4f, 16, 2.6f, 2},      {0, 2.6f, 2.6f, 10.8f, 2},      {13.4f, 2.6f, 2.6f, 10.8f, 2},
                          {3, 2.9f, 3, 10.2f, 1}, {6.4f, 2.9f, 3.1f, 10.2f, 3}, {9.9f, 2.9f, 3.1f, 10.2f, 1}};
constexpr Tile Frame[] = {{0, 0, 16, 0.9f, 1}, {0, 15.1f, 16, 0.9f, 1}, {0, 0.9f, 0.9f, 14.2f, 1}, {15.1f, 0.9f, 0.9f, 14.2f, 1}};

constexpr uint32_t Iron = 0x1F1C24, Candle = 0xFFE08A;
constexpr Piece Roof[] = {{Shape::Wedge, 0x2E3A56, {0, 0, 0}, {1, 1, 1}},
                          {Shape::Cube, 0x3E4C70, {0, -0.34f, -0.36f}, {1, 0.05f, 0.4f}, {-41, 0, 0}, 0.3f},
                          {Shape::Cube, 0x485881, {0, -0.1f, -0.12f}, {1, 0.05f, 0.4f}, {-41, 0, 0}, 0.3f},
                          {Shape::Cube, 0x3E4C70, {0, 0.14f, 0.12f}, {1, 0.05f, 0.4f}, {-41, 0, 0}, 0.3f},
                          {Shape::Cube, 0x485881, {0, 0.37f, 0.35f}, {1, 0.05f, 0.36f}, {-41, 0, 0}, 0.3f}};
constexpr Piece Lantern[] = {{Shape::Cube, Iron, {0, -0.44f, 0}, {0.62f, 0.12f, 0.62f}},
                             {Shape::Cube, 0xFFC857, {0, -0.08f, 0}, {0.42f, 0.58f, 0.42f}, {0, 0, 0}, Glows},
                             {Shape::Cube, Iron, {-0.23f, -0.08f, -0.23f}, {0.06f, 0.62f, 0.06f}},
                             {Shape::Cube, Iron, {0.23f, -0.08f, -0.23f}, {0.06f, 0.62f, 0.06f}},
                             {Shape::Cube, Iron, {-0.23f, -0.08f, 0.23f}, {0.06f, 0.62f, 0.06f}},
                             {Shape::Cube, Iron, {0.23f, -0.08f, 0.23f}, {0.06f, 0.62f, 0.06f}},
                             {Shape::Cone, Iron, {0, 0.21f, 0}, {0.74f, 0.26f, 0.74f}}};
constexpr Piece Pumpkin[] = {{Shape::Gourd, 0xE8772E, {0, -0.1f, 0}, {0.98f, 0.8f, 0.98f}},
                             {Shape::Cube, 0x3E5A2A, {0.02f, 0.32f, 0}, {0.11f, 0.22f, 0.11f}, {8, 20, -12}},
                             {Shape::Plate, Candle, {-0.17f, 0.03f, 0.435f}, {0.15f, 0.15f, 1}, {0, -16, 45}, Glows},
                             {Shape::Plate, Candle, {0.17f, 0.03f, 0.435f}, {0.15f, 0.15f, 1}, {0, 16, 45}, Glows},
                             {Shape::Plate, Candle, {0, -0.22f, 0.445f}, {0.2f, 0.07f, 1}, {0, 0, 0}, Glows},
                             {Shape::Plate, Candle, {-0.15f, -0.18f, 0.435f}, {0.15f, 0.07f, 1}, {0, -12, -32}, Glows},
                             {Shape::Plate, Candle, {0.15f, -0.18f, 0.435f}, {0.15f, 0.07f, 1}, {0, 12, 32}, Glows}};
constexpr Piece Fence[] = {{Shape::Cube, 0x6E5038, {-0.4f, -0.05f, 0}, {0.14f, 0.9f, 0.14f}},
                           {Shape::Cube, 0x6E5038, {0.4f, -0.05f, 0}, {0.14f, 0.9f, 0.14f}},
                           {Shape::Cube, 0x7E5E44, {0, 0.2f, 0}, {1, 0.12f, 0.08f}},
                           {Shape::Cube, 0x7E5E44, {0, -0.2f, 0}, {1, 0.12f, 0.08f}}};

struct Look
{
    std::string_view Kind;
    uint32_t Tint;
    /// A cube: what lies behind the tiles, and their shades. The top may differ from the sides.
    std::array<uint32_t, 5> Shades{};
    std::span<const Tile> Sides{}, Top{};
    /// Anything else.
    std::span<const Piece> Pieces{};
    float Smoothness = 0.12f;
};
constexpr Look Looks[] = {
    {"plank", 0xA9773F, {0x6B4826, 0xA9773F, 0xB4834A, 0x9D6C37}, Boards, Boards},
    {"dark_plank", 0x5B3B27, {0x33201A, 0x5B3B27, 0x66442E, 0x523422}, Boards, Boards},
    {"stone", 0x7D8088, {0x53555E, 0x7D8088, 0x888B93, 0x74777F}, Ashlar, Ashlar, {}, 0.25f},
    {"brick", 0x9E4B3B, {0x6E4A42, 0x9E4B3B, 0xAA5645, 0x914233}, Bricks, Bricks},
    {"roof", 0x3E4C70, {}, {}, {}, Roof},
    {"glass", 0x9FD6E8, {0x9FD6E8, 0x4A5560}, Frame, Frame, {}, 0.3f},
    {"grass", 0x3F7D3B, {0x3F7D3B, 0x488A43, 0x397336, 0x5B4330, 0x6D5340}, Earth, Turf},
    {"sand", 0xD9C48C, {0xD9C48C, 0xCCB57B, 0xE3D09B}, Ripples, Ripples},
    {"lantern", 0xFFC857, {}, {}, {}, Lantern},
    {"pumpkin", 0xE8772E, {}, {}, {}, Pumpkin},
    {"fence", 0x6E5038, {}, {}, {}, Fence},
    {"crate", 0x8B6B41, {0x4E3A24, 0x8B6B41, 0x6E5230, 0x957449}, Slats, Slats},
};
constexpr Look Unknown{"", 0xFF00FF, {0xFF00FF, 0xFF00FF}};

const Look& LookOf(std::string_view kind)
{
    const auto found = std::ranges::find(Looks, kind, &Look::Kind);
    return found == std::end(Looks) ? Unknown : *found;
}

constexpr std::string_view Glass = "glass", Grass = "grass";

/// Lets others see through it.
const std::shared_ptr<Material>& Pane()
{
    static const auto pane = ZuvoMaterials::NewFade(nullptr, Color::Hex(0xA8D8EA, 0.2f));
    return pane;
}

void AddCube(BlockLook::BlockParts& parts, const Look& look, const Vec3& center, const Quat& turn, const BlockLook::Covered& covered)
{
    struct Face
    {
        Vec3 Out;
        Quat Turn;    ///< Turn of the quad that lies on it.
    };
    static const Face faces[] = {{Forward, AngleAxis(180, Up)}, {-Forward, NoRotation},     {Right, AngleAxis(-90, Up)},
                                 {-Right, AngleAxis(90, Up)},   {Up, Euler(90, 0, 0)},      {-Up, Euler(-90, 0, 0)}};
    constexpr float Raised = 0.008f;
    const auto& quad = PrimitiveMeshes::Get(PrimitiveType::Quad);
    for (const Face& face : faces)
    {
        const Vec3 out = turn * face.Out;
        if (covered(Int3(glm::round(out))))
            continue;
        const Quat lie = turn * face.Turn;
        const bool isTop = face.Out.y > 0.5f, isGrassSide = look.Kind == Grass && !isTop;
        if (look.Kind == Glass)
            parts.Glass.Add(quad, Pane(), center + out * 0.49f, One, lie);
        else
            parts.Body.Add(quad, MaterialOf(look.Shades[isGrassSide ? 3 : 0], look.Smoothness), center + out * 0.5f, One, lie);
        for (const Tile& tile : isTop ? look.Top : look.Sides)
        {
            const Vec3 middle((tile.X + tile.W / 2) / 16 - 0.5f, (tile.Y + tile.H / 2) / 16 - 0.5f, 0);
            parts.Detail.Add(quad, MaterialOf(look.Shades[static_cast<size_t>(tile.Shade)], look.Smoothness),
                             center + out * (0.5f + Raised) + lie * middle, {tile.W / 16, tile.H / 16, 1}, lie);
        }
    }
}

}

Color BlockLook::ColorOf(std::string_view kind)
{
    return Color::Hex(LookOf(kind).Tint);
}

bool BlockLook::IsSolid(std::string_view kind)
{
    return LookOf(kind).Pieces.empty() && !IsGlass(kind);
}

bool BlockLook::IsGlass(std::string_view kind)
{
    return kind == Glass;
}

bool BlockLook::Shines(std::string_view kind)
{
    return kind == "lantern";
}

bool BlockLook::HasFront(std::string_view kind)
{
    return !LookOf(kind).Pieces.empty() && !Shines(kind);
}

void BlockLook::BlockParts::ShowOn(Object& object)
{
    Body.Finish(object.AddChild("Body"));
    Detail.Finish(object.AddChild("Detail"), false);
    Glass.Finish(object.AddChild("Glass"), false);
}

void BlockLook::Add(BlockParts& parts, std::string_view kind, const Vec3& center, int rot, const Covered& covered)
{
    const Look& look = LookOf(kind);
    const Quat turn = AngleAxis(90.0f * static_cast<float>(rot), Up);
    if (look.Pieces.empty())
        AddCube(parts, look, center, turn, covered);
    else
        parts.Body.Add(look.Pieces, Compose(center, turn, One));
}

void BlockLook::Dress(Object& object, std::string_view kind)
{
    BlockParts parts;
    Add(parts, kind, Zero, 0, [](const Int3&) { return false; });
    parts.ShowOn(object);
}

}
