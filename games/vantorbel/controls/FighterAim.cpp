/*
 * Finds what the middle of the screen points at and sorts it for the crosshair. One physics ray
 * finds the nearest piece of the world, then rival fighters are tested by capsule against the same
 * ray, and the nearer of the two wins. Without a camera there is no result.
 */
#include "games/vantorbel/controls/FighterAim.h"

#include <algorithm>

#include "engine/graphics/Camera.h"
#include "engine/physics/CapsuleMove.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Solid.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;

namespace
{

constexpr float AimRay = 60.0f, AimAir = 40.0f;    ///< Metres: how far the crosshair finds something, and where it points if not.
constexpr double JustFell = 1.0;                   ///< Seconds.

std::optional<ArenaPiece> PieceOf(const ClashRunner& session, const Collider& target)
{
    // Empty as well while the session has no arena world.
    return session.ArenaWorld() ? session.ArenaWorld()->PartOf(&target) : std::nullopt;
}

/// Where the ray enters the fighter, as a share of the way. Only the server has colliders for everybody.
std::optional<float> FindBody(const ClashAgent& fighter, const Vec3& from, const Vec3& way)
{
    constexpr CharacterBody Body;
    const Vec3 feet = fighter.Owner().Position();
    // The capsule's ends are the centres of its round caps, so each is moved in by one radius from
    // the feet and the top.
    return FindRayHit(from, way, SolidCapsule{feet + Up * Body.Radius, feet + Up * (Body.Height - Body.Radius), Body.Radius});
}

bool IsRivalCore(const ClashRunner& session, const ClashAgent& me, const std::optional<ArenaPiece>& piece)
{
    // A core that has already fallen is no longer a rival.
    return piece && piece->Part == ArenaPart::Core && piece->Team != me.Team && session.CoreFraction(piece->Team) > 0.0f;
}

}

std::optional<FighterAim> FighterAim::Now(const ClashRunner& session, const ClashAgent& me, const Camera* camera)
{
    if (!camera)
        return std::nullopt;
    // The ray begins near the fighter: what stands between them and the camera is no target.
    const Ray ray = camera->ViewportToRay({0.5f, 0.5f});
    // With the head 5 metres along the ray, it begins at 4.5. If the head is behind the camera,
    // the zero keeps the start at the camera.
    const Vec3 from = ray.Origin + ray.Direction * (0.9f * std::max(0.0f, glm::dot(me.Head() - ray.Origin, ray.Direction)));
    const Vec3 way = ray.Direction * AimRay;
    const std::optional<RayHit> hit = Physics::In(me.InWorld()).Ray(from, way, AimRay, Layers::Only(ZuvoLayers::World()));
    // A share of the 60 metre ray, to compare with `FindBody`: a wall at 15 metres gives 0.25, and
    // a rival at 0.3 is hidden behind it.
    float nearest = hit ? hit->Distance / AimRay : 1.0f;
    const ClashAgent* rival = nullptr;
    for (const ClashAgent* fighter : session.Fighters())
    {
        // Bolts pass through team mates.
        const std::optional<float> at = fighter->Team != me.Team ? FindBody(*fighter, from, way) : std::nullopt;
        if (!at || *at >= nearest)
            continue;
        nearest = *at;
        rival = fighter;
    }
    if (!hit && !rival)
        return FighterAim{.Point = from + ray.Direction * AimAir};
    const Vec3 point = from + way * nearest;
    // Without a rival there must be a hit, because the return above took the case of neither.
    const std::optional<ArenaPiece> piece = rival ? std::nullopt : PieceOf(session, *hit->Target);
    // `RespawnAt` less `RespawnSeconds` is the moment of the fall, so `IsFallen` becomes true one
    // second after it. Reach is measured from the head, not from where the ray starts.
    return FighterAim{.Point = point,
                      .IsInReach = glm::distance(me.Head(), point) <= ClashRules::Range,
                      .IsRival = rival ? !rival->Down : IsRivalCore(session, me, piece),
                      .IsFallen = rival && rival->Down && session.ServerTime() > rival->RespawnAt - ClashRules::RespawnSeconds + JustFell,
                      .IsBarrier = piece && piece->Part == ArenaPart::Barrier && piece->Team != me.Team,
                      .IsOwn = piece && piece->Team == me.Team};
}

}
