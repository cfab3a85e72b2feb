#include "games/social/house/HouseScenery.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/graphics/Environment.h"
#include "games/social/house/HouseFurniture.h"
#include "games/social/house/HouseWorld.h"
#include "platform/scenery/DaySky.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"
#include "platform/scenery/Mosaic.h"
#include "platform/scenery/Plants.h"
#include "platform/scenery/PrimitiveMeshes.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

using enum Shape;

constexpr int MostLights = 4;    // of the furniture's: more would push each other out
constexpr float Half = HouseWorld::Half, Height = HouseWorld::WallHeight;
constexpr uint32_t Wood = 0x6B4A33, DarkWood = 0x4A3324, Iron = 0x2A2633, Flame = 0xFFC857;

constexpr uint32_t Shade(uint32_t tint, float factor)
{
    uint32_t shaded = 0;
    for (const int shift : {0, 8, 16})
        shaded |= static_cast<uint32_t>(std::min(255.0f, static_cast<float>(tint >> shift & 255) * factor)) << shift;
    return shaded;
}

/// A wall from within: x runs along it to the right of whoever looks at it, z into the room.
struct Side
{
    Vec3 Middle;
    float Heading;
    float Length;
};
constexpr float Inside = Half - 0.15f;
constexpr Side Walls[] = {{{0, 0, Inside}, 180, 2 * Inside}, {{-Inside, 0, 0}, 90, 2 * Inside}, {{Inside, 0, 0}, 270, 2 * Inside},
                          {{-4.125f, 0, -Inside}, 0, 5.85f}, {{4.125f, 0, -Inside}, 0, 5.85f}};

// What makes each theme its own. Every wall gets it; `seed` differs from wall to wall

void Logs(Scenery& scenery, const Side& wall, uint32_t tint)
{
    constexpr int Count = 8;
    for (int i = 0; i < Count; ++i)
    {
        const float thick = Height / Count;
        const Piece log = {Cylinder,
                           Shade(tint, i % 2 ? 1.12f : 0.96f),
                           {0, thick * (static_cast<float>(i) + 0.5f), 0.02f},
                           {thick, wall.Length / 2, 0.22f},
                           {0, 0, 90}};
        scenery.Add(std::span(&log, 1), wall.Middle, wall.Heading);
    }
}

void Rafters(Scenery& scenery, const Side& wall, uint32_t tint)
{
    for (float x = -wall.Length / 2 + 0.3f; x < wall.Length / 2; x += 1.75f)
    {
        const Piece rafter[] = {{Cube, Shade(tint, 0.7f), {x, Height / 2, 0.06f}, {0.2f, Height, 0.12f}},
                                {Cube, Shade(tint, 0.7f), {x, Height - 0.25f, 0.42f}, {0.2f, 0.16f, 1.3f}, {-35, 0, 0}}};
        scenery.Add(rafter, wall.Middle, wall.Heading);
    }
    const Piece boards = {Cube, Shade(tint, 1.2f), {0, 0.5f, 0.03f}, {wall.Length, 1, 0.06f}};
    scenery.Add(std::span(&boards, 1), wall.Middle, wall.Heading);
}

void Stripes(Scenery& scenery, const Side& wall, uint32_t tint)
{
    const Piece bands[] = {{Cube, 0xDDE6EA, {0, 0.55f, 0.03f}, {wall.Length, 1.1f, 0.06f}},
                           {Cube, Shade(tint, 1.5f), {0, 1.14f, 0.05f}, {wall.Length, 0.08f, 0.1f}},
                           {Cube, 0xC9566B, {0, 2.85f, 0.03f}, {wall.Length, 0.3f, 0.06f}}};
    scenery.Add(bands, wall.Middle, wall.Heading);
}

void Wallpaper(Scenery& scenery, const Side& wall, uint32_t tint)
{
    for (float x = -wall.Length / 2 + 0.3f; x < wall.Length / 2 - 0.1f; x += 0.6f)
    {
        const Piece stripe = {Cube, Shade(tint, 1.18f), {x, 2.1f, 0.01f}, {0.24f, 2.2f, 0.02f}};
        scenery.Add(std::span(&stripe, 1), wall.Middle, wall.Heading);
    }
    const Piece panels[] = {{Cube, 0xE6D6C4, {0, 0.5f, 0.04f}, {wall.Length, 1, 0.08f}},
                            {Cube, 0xC9B49C, {0, 1.02f, 0.06f}, {wall.Length, 0.08f, 0.12f}}};
    scenery.Add(panels, wall.Middle, wall.Heading);
}

struct Theme
{
    std::string_view Name;
    uint32_t Wall, Floor, Accent;
    void (*Dress)(Scenery&, const Side&, uint32_t);
};
constexpr Theme Themes[] = {{"cabin", 0x5C3B28, 0x7A5233, 0xE8A33D, Logs},
                            {"attic", 0x3E3550, 0x5A4A3A, 0x8E6CEF, Rafters},
                            {"lighthouse", 0x3B4A5C, 0x6B7F8C, 0x4FB3C9, Stripes},
                            {"townhouse", 0x6E4A55, 0x8C6A4A, 0xE57F9A, Wallpaper}};

/// The first one for an unknown name.
const Theme& Palette(std::string_view name)
{
    const auto found = std::ranges::find(Themes, name, &Theme::Name);
    return found == std::end(Themes) ? Themes[0] : *found;
}

/// Walls are seen from within only: whoever looks in from outside sees a doll's house.
void BuildWalls(Object& room, Scenery& scenery, const Theme& theme)
{
    for (const Side& wall : Walls)
    {
        const Quat turn = AngleAxis(wall.Heading, Up);
        scenery.Add(PrimitiveMeshes::Get(PrimitiveType::Quad), MaterialOf(theme.Wall, 0.25f),
                    wall.Middle + Up * (Height / 2), {wall.Length, Height, 1}, turn * AngleAxis(180, Up));
        if (wall.Heading != 0.0f)    // the front is where cameras stand
            theme.Dress(scenery, wall, theme.Wall);
        const Piece skirting = {Cube, Shade(theme.Floor, 0.7f), {0, 0.09f, 0.05f}, {wall.Length, 0.18f, 0.1f}};
        scenery.Add(std::span(&skirting, 1), wall.Middle, wall.Heading);
    }
    // Two windows in each side wall, with the night behind them
    const Piece window[] = {{Cube, 0x22305A, {0, 1.7f, 0.1f}, {1.2f, 1, 0.04f}, Zero, Glows},
                            {Cube, 0x35477C, {0.2f, 1.85f, 0.12f}, {0.5f, 0.5f, 0.02f}, {0, 0, 45}, Glows},
                            {Cube, DarkWood, {0, 1.7f, 0.14f}, {0.06f, 1, 0.06f}},
                            {Cube, DarkWood, {0, 1.7f, 0.14f}, {1.2f, 0.06f, 0.06f}},
                            {Cube, DarkWood, {0, 1.16f, 0.18f}, {1.5f, 0.08f, 0.26f}},
                            {Cube, DarkWood, {0, 2.24f, 0.14f}, {1.4f, 0.08f, 0.1f}},
                            {Cube, theme.Accent, {-0.78f, 1.7f, 0.16f}, {0.34f, 1.24f, 0.1f}},
                            {Cube, theme.Accent, {0.78f, 1.7f, 0.16f}, {0.34f, 1.24f, 0.1f}},
                            {Cylinder, Iron, {0, 2.36f, 0.18f}, {0.05f, 1.1f, 0.05f}, {0, 0, 90}}};
    for (const Side& wall : {Walls[1], Walls[2]})
        for (const float along : {-2.88f, 2.88f})
            scenery.Add(window, wall.Middle * 0.99f + Vec3(0, 0, along), wall.Heading);

    const uint32_t trim = Shade(theme.Accent, 0.6f);
    const Piece edges[] = {{Cube, trim, {0, Height, Half}, {2 * Half, 0.06f, 0.32f}, Zero, Glows},
                           {Cube, Shade(theme.Wall, 0.8f), {-Half, Height, 0}, {0.32f, 0.08f, 2 * Half}},
                           {Cube, Shade(theme.Wall, 0.8f), {Half, Height, 0}, {0.32f, 0.08f, 2 * Half}}};
    for (const Piece& edge : edges)
        scenery.Add(edge);

    // Bulbs along the back wall and round the corners
    constexpr float Hang = Height - 0.25f, Out = Half - 0.4f;
    Lamps::AddString(scenery, {-Out, Hang, Out}, {0, Hang, Out}, 11, 0.4f);
    Lamps::AddString(scenery, {0, Hang, Out}, {Out, Hang, Out}, 11, 0.4f);
    for (const float side : {-Out, Out})
        Lamps::AddString(scenery, {side, Hang, Out}, {side, Hang, 0}, 11, 0.4f);
    Halo::Add(room, std::array{Vec3(-3.4f, 2.7f, Out), Vec3(3.4f, 2.7f, Out)}, 5, Color::Hex(Flame, 0.16f));
}

void BuildYard(Object& room, Scenery& scenery)
{
    constexpr uint32_t Meadow[] = {0x2A4A3A, 0x30523F, 0x264335, 0x365A44};
    Mosaic grass(Meadow);
    grass.AddMeadow(31, 2.4f, -0.03f, 5);    // As far as the wood.
    grass.Finish(room, "Meadow");
    const Piece porch[] = {{Cube, 0x4A3B33, {0, 0.02f, -8.7f}, {3, 0.04f, 3}},
                           {Cube, 0x8C5A3C, {0, 0.05f, -8}, {1.4f, 0.03f, 0.8f}}};
    for (const Piece& piece : porch)
        scenery.Add(piece);
    for (int stone = 0; stone < 5; ++stone)
        scenery.Add(
            Piece{Ball, 0x7A7484, {stone % 2 ? 0.3f : -0.25f, 0, -10.9f - 1.1f * static_cast<float>(stone)}, {0.9f, 0.1f, 0.7f}});

    // A fence where the ground ends, and the wood behind it
    constexpr Vec2 Low = HouseWorld::YardMin, High = HouseWorld::YardMax;
    const auto fence = [&](const Vec3& from, const Vec3& to)
    {
        const Vec3 way = to - from;
        const float length = glm::length(way), heading = HeadingOf(way);
        const int posts = static_cast<int>(length / 1.6f);
        for (int i = 0; i <= posts; ++i)
            scenery.Add(Piece{Cube,
                              DarkWood,
                              Lerp(from, to, static_cast<float>(i) / static_cast<float>(posts)) + Up * 0.5f,
                              {0.14f, 1, 0.14f},
                              {0, heading, 0}});
        for (const float height : {0.45f, 0.8f})
            scenery.Add(Piece{Cube, Wood, (from + to) / 2.0f + Up * height, {0.07f, 0.1f, length}, {0, heading, 0}});
    };
    const Vec3 corners[] = {{Low.x, 0, Low.y}, {Low.x, 0, High.y}, {High.x, 0, High.y}, {High.x, 0, Low.y}};
    for (size_t i = 0; i < 4; ++i)
        fence(corners[i], corners[(i + 1) % 4]);
    Random random(2);
    for (int i = 0; i < 46; ++i)
    {
        const float heading = random.Range(0.0f, 360.0f);
        const Vec3 foot = HeadingVector(heading) * random.Range(19.5f, 27.0f) + Vec3(0, 0, -2);
        Plants::AddPine(scenery, foot, random.Range(0.9f, 1.5f), heading);
    }
    for (int i = 0; i < 70; ++i)
    {
        const Vec3 foot(random.Range(Low.x, High.x), 0, random.Range(Low.y, High.y));
        if (std::abs(foot.x) > Half + 0.5f || foot.z < -Half - 3.5f)
            Plants::AddUndergrowth(scenery, foot, random);
    }
    const Vec3 lamp(2.3f, 0, -9.6f);
    Lamps::AddPost(scenery, lamp, 0.32f);
    Lamps::AddLight(room, "PorchLight", lamp + Up * Lamps::LightHeight, Lamps::Warm, 9, 1.8f);
    Halo::Add(room, std::array{lamp + Up * 3.1f}, 3, Lamps::Warm.WithAlpha(0.4f));
}

}

void HouseScenery::Build(Object& room, const std::vector<FurnitureSpot>& furniture, std::string_view themeName)
{
    const Theme& theme = Palette(themeName);
    Scenery scenery;
    BuildWalls(room, scenery, theme);
    BuildYard(room, scenery);

    scenery.Add(Piece{Cube, Shade(theme.Floor, 0.6f), {0, -0.012f, 0}, {2 * Half, 0.02f, 2 * Half}});
    const uint32_t planks[] = {theme.Floor, Shade(theme.Floor, 0.92f), Shade(theme.Floor, 1.07f), Shade(theme.Floor, 0.97f)};
    Mosaic floor(planks, 0.35f);
    floor.AddRows({0, 0.003f, 0}, Vec2(2 * Half), {0.4f, 2.6f}, 0.02f, 3);
    floor.Finish(room, "Floor");

    int lights = 0;
    std::vector<Vec3> flames;
    for (const FurnitureSpot& spot : furniture)
    {
        scenery.Add(spot.What.Look, spot.Position, spot.Heading);
        if (spot.What.Light == 0)
            continue;
        const Vec3 light = spot.Position + AngleAxis(spot.Heading, Up) * Vec3(0, 1, -0.3f);
        flames.push_back(light);
        if (lights++ < MostLights)
            Lamps::AddLight(room, "Glow", light, Color::Hex(spot.What.Light), 5, 1.4f);
    }
    scenery.FinishCells(room, "Scenery");
    if (!flames.empty())
        Halo::Add(room, flames, 2.2f, Lamps::Warm.WithAlpha(0.25f));
    Lamps::AddLight(room, "CeilingLight", {0, 2.9f, 0}, {1, 0.88f, 0.7f}, 2 * Half, 2.2f);
    Lamps::AddLight(room, "StringLight", {0, 2.5f, 5.2f}, Lamps::Warm, 11, 1.5f);

    Environment::Ambient = AmbientSettings(Color::Hex(0x6E5C70));
    Environment::Fog = {.Enabled = true, .Mode = FogMode::Exponential, .Tint = Color::Hex(0x1E2448), .Density = 0.03f};
    room.AddChild("Sky").Add<DaySky>();
}

}
