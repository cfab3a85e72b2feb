#include "games/social/hub/HubGates.h"

#include "games/social/session/SocialSpaceRunner.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"
#include "platform/scenery/ZuvoMaterials.h"
#include "platform/ui/GameFacts.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

using enum Shape;

constexpr uint32_t Stone = 0x2B2733, Trim = 0x544C68, Flame = 0xFFC857;

}

void AddGate(Scenery& scenery, Object& place, const Portal& portal)
{
    const float heading = HeadingOf(-portal.Position);    // towards the middle of the plaza
    const Quat turn = AngleAxis(heading, Up);
    constexpr Piece Frame[] = {{Cube, Stone, {-1.6f, 1.6f, 0}, {0.45f, 3.2f, 0.45f}},
                               {Cube, Stone, {1.6f, 1.6f, 0}, {0.45f, 3.2f, 0.45f}},
                               {Cube, Stone, {0, 3.35f, 0}, {3.9f, 0.4f, 0.5f}},
                               {Cube, Trim, {0, 3.6f, 0}, {4.2f, 0.12f, 0.7f}},
                               {Cube, Trim, {-1.6f, 0.18f, 0}, {0.66f, 0.36f, 0.66f}},
                               {Cube, Trim, {1.6f, 0.18f, 0}, {0.66f, 0.36f, 0.66f}},
                               {Cube, Flame, {-1.6f, 2.3f, 0.34f}, {0.2f, 0.3f, 0.2f}, Vec3(0.0f), Glows},
                               {Cube, Flame, {1.6f, 2.3f, 0.34f}, {0.2f, 0.3f, 0.2f}, Vec3(0.0f), Glows},
                               {Cone, Stone, {-1.6f, 2.45f, 0.34f}, {0.34f, 0.16f, 0.34f}},
                               {Cone, Stone, {1.6f, 2.45f, 0.34f}, {0.34f, 0.16f, 0.34f}}};
    scenery.Add(Frame, portal.Position, heading);
    if (const GameFacts* game = GameFacts::Of(portal.GameId); game && game->Gate)
        scenery.Add(game->Gate->Emblem, portal.Position + Up * 3.66f, heading, 1.15f);

    const auto add = [&](Shape shape, const Color& tint, const Vec3& position, const Vec3& scale)
    { scenery.Add(MeshOf(shape), ZuvoMaterials::Glow(tint), portal.Position + turn * position, scale, turn); };
    add(Cube, portal.Tint, {0, 3.35f, 0.27f}, {2.4f, 0.22f, 0.04f});
    add(Cylinder, portal.Tint * 0.8f, {0, 0.03f, 1.2f}, {2.6f, 0.02f, 2.6f});

    // The veil, through which one sees who walks in, what shimmers in it, and its light on the ground
    const auto veil = ZuvoMaterials::NewFade(nullptr, portal.Tint.WithAlpha(0.45f));
    Build::Part(place, "Veil", PrimitiveType::Cube, veil, portal.Position + turn * Vec3(0, 1.55f, 0), {2.75f, 3.1f, 0.05f}, turn);
    const auto shimmer = ZuvoMaterials::NewFade(Halo::Picture(), Lerp(portal.Tint, White, 0.5f).WithAlpha(0.75f));
    Build::Part(place, "Shimmer", PrimitiveType::Quad, shimmer, portal.Position + turn * Vec3(0, 1.6f, 0.06f), {2.7f, 3.6f, 1},
                turn * AngleAxis(180, Up));
    Lamps::AddLight(place, "GateLight", portal.Position + turn * Vec3(0, 1.6f, 1.4f), portal.Tint, 9, 2);
}

}
