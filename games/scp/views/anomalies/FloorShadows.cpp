/*
 * Lays flat dark quads on the floor where lamps and flashlights throw the shadows of players. Draw
 * first gathers the beams of all who shine, then asks Shadows::Of for the shadows of each player
 * who can be seen. FreeReach finds where a wall or a closed door cuts a shadow off, Add splits it
 * into parts, and Patch appends these to the mesh. The beams have to be complete before the second
 * loop, since one player's light falls on another.
 */
#include "games/scp/views/anomalies/FloorShadows.h"

#include "engine/graphics/Camera.h"
#include "games/scp/logic/match/SiteRules.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

/// How far the floor is free along a shadow.
float FreeReach(const SiteMap& map, DoorTest doorOpen, const CastShadow& shadow)
{
    // Tries ever longer lines from the foot of the shadow, so the result is a multiple of 0.25: a
    // length of 0.9 gives 0.75 at best. The small tolerance keeps rounding from losing the last
    // step.
    constexpr float Step = 0.25f;
    const Vec3 low = Up * 0.3f;
    float reach = 0.0f;
    while (reach + Step <= shadow.Length + 0.001f &&
           map.ClearLine(shadow.From + low, shadow.From + shadow.Dir * (reach + Step) + low, doorOpen))
        reach += Step;
    return reach;
}

}

FloorShadows::FloorShadows(Object& owner) : _mesh(MakeMesh("FloorShadows"))
{
    auto& renderer =
        *Build::Part(owner, "FloorShadows", _mesh, ZuvoMaterials::Glow(Color::Hex(0x040406)), Zero).Get<MeshRenderer>();
    renderer.Casting = ShadowCasting::Off;
    renderer.ReceivesShadows = false;
}

void FloorShadows::Draw(const ScpRunner& session)
{
    // Cleared before the early return, or the last shadows would stay on the floor after a round.
    _mesh->Edit().Clear();
    if (!session.Map() || !session.State->Started)
        return;
    const auto open = [&](int door) { return session.DoorOpen(door); };
    _beams.clear();
    for (const ScpAgent* player : session.Players())
        if (const ScpPlayerNet& status = player->Status; status.Light() && !status.Down() && !status.Escaped())
        {
            // The owner's beam follows the camera, if there is one; the others go by the look
            // angle in their status.
            const Camera* const camera = player->IsOwner() ? Camera::Main() : nullptr;
            _beams.push_back({player->UserId(), player->Feet() + Up * SiteRules::EyeHeight,
                              camera ? EulerAngles(camera->Owner().Rotation()).y : status.LookDegrees()});
        }
    const float light = session.Clock().Light;
    int drawn = 0;
    for (const ScpAgent* player : session.Players())
    {
        const ScpPlayerNet& status = player->Status;
        if (status.Down() || status.Escaped() || status.Hidden())
            continue;
        _cast.clear();
        Shadows::Of(*session.Map(), open, light, player->UserId(), player->Feet(), _beams, _cast);
        for (const CastShadow& shadow : _cast)    // each a hair above the last, so that they don't flicker
            Add(shadow, FreeReach(*session.Map(), open, shadow), 0.012f + 0.0015f * static_cast<float>(drawn++ % 8));
    }
}

void FloorShadows::Add(const CastShadow& shadow, float reach, float height)
{
    // Too short for a figure, so it becomes one blot, which keeps up to 0.3 of its length even if
    // the reach is zero.
    if (shadow.Length < 0.6f)
        return Patch(shadow, height, 0, std::min(shadow.Length, std::max(reach, 0.3f)), 0.42f);
    // From and to are shares of the full length, and the reach cuts the end. With length 2 and
    // reach 1 the body runs from 0.92 to 1, and the head, from 1.72 to 1, is dropped by Patch.
    const auto part = [&](float from, float to, float width)
    { Patch(shadow, height, shadow.Length * from, std::min(shadow.Length * to, reach), width); };
    part(0.04f, 0.48f, 0.32f);    // legs
    part(0.46f, 0.84f, 0.5f);     // body
    part(0.86f, 1.0f, 0.28f);     // head
}

void FloorShadows::Patch(const CastShadow& shadow, float height, float from, float to, float width)
{
    if (to - from < 0.05f)
        return;
    MeshData& data = _mesh->Edit();
    const Vec3 start(shadow.From.x, height, shadow.From.z), way(shadow.Dir.x, 0, shadow.Dir.z),
        side = Vec3(way.z, 0, -way.x) * (width * 0.5f);
    // Taken before the corners are added, so that the triangles point at the new ones.
    const auto first = static_cast<uint32_t>(data.Positions.size());
    for (const Vec3& corner : {way * from - side, way * to - side, way * to + side, way * from + side})
    {
        data.Positions.push_back(start + corner);
        data.Normals.push_back(Up);
    }
    data.Triangles[0].insert(data.Triangles[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

}
