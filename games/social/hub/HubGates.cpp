#include "games/social/hub/HubGates.h"

#include <map>

#include "games/social/SocialSpaceRunner.h"
#include "games/social/scenery/Lamps.h"
#include "platform/core/Build.h"
#include "platform/core/Halo.h"
#include "platform/core/ZuvoMaterials.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Social
{

namespace
{

using enum Shape;

constexpr uint32_t Stone = 0x2B2733, Trim = 0x544C68, Flame = 0xFFC857;

// Emblems, about 1 m high on their foot
constexpr Piece Campfire[] = {{Cylinder, 0x6B4A33, {0, 0.12f, 0}, {0.16f, 0.5f, 0.16f}, {0, 25, 90}},
                              {Cylinder, 0x6B4A33, {0, 0.12f, 0}, {0.16f, 0.5f, 0.16f}, {0, -25, 90}},
                              {Cone, 0xFF8A3D, {0, 0.15f, 0}, {0.6f, 0.95f, 0.6f}, Vec3(0.0f), Glows},
                              {Cone, Flame, {0, 0.15f, 0.12f}, {0.34f, 0.6f, 0.34f}, Vec3(0.0f), Glows}};
constexpr Piece CloudSteps[] = {{Ball, 0xD9D2F5, {-0.6f, 0.2f, 0}, {0.8f, 0.34f, 0.6f}},
                                {Ball, 0xD9D2F5, {0, 0.55f, 0}, {0.8f, 0.34f, 0.6f}},
                                {Ball, 0xD9D2F5, {0.6f, 0.9f, 0}, {0.8f, 0.34f, 0.6f}},
                                {Cylinder, 0x3A3540, {0.6f, 1.25f, 0}, {0.05f, 0.3f, 0.05f}},
                                {Cube, Flame, {0.8f, 1.42f, 0}, {0.36f, 0.24f, 0.04f}, Vec3(0.0f), Glows}};
constexpr Piece MagnifyingGlass[] = {{Cylinder, 0x8FD3E0, {0.1f, 0.75f, 0}, {0.8f, 0.05f, 0.8f}, {90, 0, 0}, Glows},
                                     {Cylinder, 0x2A3E52, {0.1f, 0.75f, -0.02f}, {0.98f, 0.05f, 0.98f}, {90, 0, 0}},
                                     {Cylinder, 0x6B4A33, {-0.42f, 0.25f, 0}, {0.14f, 0.32f, 0.14f}, {0, 0, -45}}};
constexpr Piece Bricks[] = {{Cube, 0x5FBF7F, {-0.35f, 0.3f, 0}, {0.6f, 0.6f, 0.6f}},
                            {Cube, 0xE8A33D, {0.35f, 0.3f, 0}, {0.6f, 0.6f, 0.6f}, {0, 6, 0}},
                            {Cube, 0xE57F9A, {0.02f, 0.9f, 0}, {0.6f, 0.6f, 0.6f}, {0, -14, 0}}};
constexpr Piece Cottage[] = {{Cube, 0xF2D8C0, {0, 0.32f, 0}, {0.9f, 0.64f, 0.7f}},
                             {Roof, 0xC9566B, {0, 0.62f, 0}, {1.2f, 0.5f, 0.95f}},
                             {Cube, Flame, {0.22f, 0.36f, 0.35f}, {0.2f, 0.22f, 0.03f}, Vec3(0.0f), Glows},
                             {Cube, 0x6B4A33, {-0.18f, 0.22f, 0.35f}, {0.22f, 0.44f, 0.03f}}};
constexpr Piece Crystal[] = {{Cone, 0xFF8A7A, {0, 0.55f, 0}, {0.56f, 0.75f, 0.56f}, Vec3(0.0f), Glows},
                             {Cone, 0xE2574C, {0, 0.55f, 0}, {0.56f, 0.5f, 0.56f}, {180, 0, 0}, Glows},
                             {Cone, 0xFFB0A0, {0.42f, 0.2f, 0}, {0.22f, 0.4f, 0.22f}, {0, 0, -18}, Glows}};

std::span<const Piece> Emblem(std::string_view gameId)
{
    using namespace Logic;
    static const std::map<std::string_view, std::span<const Piece>> emblems = {
        {GameIds::Survival, Campfire}, {GameIds::Parkour, CloudSteps}, {GameIds::Mystery, MagnifyingGlass},
        {GameIds::Creative, Bricks},   {GameIds::TownLife, Cottage},   {GameIds::Vantorbel, Crystal}};
    const auto found = emblems.find(gameId);
    return found == emblems.end() ? std::span<const Piece>() : found->second;
}

}

void AddGate(Scenery& scenery, Object& place, const Portal& portal)
{
    const float heading = HeadingOf(-portal.Position);    // towards the middle of the plaza
    const Quat turn = AngleAxis(heading, Up);
    constexpr Piece frame[] = {{Cube, Stone, {-1.6f, 1.6f, 0}, {0.45f, 3.2f, 0.45f}},
                               {Cube, Stone, {1.6f, 1.6f, 0}, {0.45f, 3.2f, 0.45f}},
                               {Cube, Stone, {0, 3.35f, 0}, {3.9f, 0.4f, 0.5f}},
                               {Cube, Trim, {0, 3.6f, 0}, {4.2f, 0.12f, 0.7f}},
                               {Cube, Trim, {-1.6f, 0.18f, 0}, {0.66f, 0.36f, 0.66f}},
                               {Cube, Trim, {1.6f, 0.18f, 0}, {0.66f, 0.36f, 0.66f}},
                               {Cube, Flame, {-1.6f, 2.3f, 0.34f}, {0.2f, 0.3f, 0.2f}, Vec3(0.0f), Glows},
                               {Cube, Flame, {1.6f, 2.3f, 0.34f}, {0.2f, 0.3f, 0.2f}, Vec3(0.0f), Glows},
                               {Cone, Stone, {-1.6f, 2.45f, 0.34f}, {0.34f, 0.16f, 0.34f}},
                               {Cone, Stone, {1.6f, 2.45f, 0.34f}, {0.34f, 0.16f, 0.34f}}};
    scenery.Add(frame, portal.Position, heading);
    scenery.Add(Emblem(portal.GameId), portal.Position + Up * 3.66f, heading, 1.15f);

    const auto add = [&](Shape shape, const Color& tint, const Vec3& position, const Vec3& scale)
    { scenery.Add(MeshOf(shape), ZuvoMaterials::Glow(tint), portal.Position + turn * position, scale, turn); };
    add(Cube, portal.Tint, {0, 3.35f, 0.27f}, {2.4f, 0.22f, 0.04f});
    add(Cube, portal.Tint * 0.55f, {0, 1.55f, 0}, {2.75f, 3.1f, 0.05f});
    add(Cylinder, portal.Tint * 0.8f, {0, 0.03f, 1.2f}, {2.6f, 0.02f, 2.6f});

    // What shimmers in the veil, and its light on the ground
    const auto shimmer = ZuvoMaterials::NewFade(Halo::Picture(), Lerp(portal.Tint, White, 0.5f).WithAlpha(0.75f));
    Build::Part(place, "Veil", PrimitiveType::Quad, shimmer, portal.Position + turn * Vec3(0, 1.6f, 0.06f), {2.7f, 3.6f, 1},
                turn * AngleAxis(180, Up));
    Lamps::AddLight(place, "GateLight", portal.Position + turn * Vec3(0, 1.6f, 1.4f), portal.Tint, 9, 2);
}

}
