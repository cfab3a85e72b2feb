#include "games/vantorbel/controls/FighterAim.h"

#include "engine/graphics/Camera.h"
#include "engine/physics/Physics.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;

namespace
{

constexpr float AimRay = 60.0f, AimAir = 40.0f;    ///< Metres: how far the crosshair finds something, and where it points if not.

std::optional<ArenaPiece> PieceOf(const ClashRunner& session, const Collider& target)
{
    return session.ArenaWorld() ? session.ArenaWorld()->PartOf(&target) : std::nullopt;
}

bool IsRivalOf(const ClashRunner& session, const ClashAgent& me, const Collider& target)
{
    if (const ClashAgent* fighter = target.Owner().Get<ClashAgent>())
        return fighter->Team != me.Team && !fighter->Down;
    const std::optional<ArenaPiece> piece = PieceOf(session, target);
    return piece && piece->Part == ArenaPart::Core && piece->Team != me.Team && session.CoreFraction(piece->Team) > 0.0f;
}

}

std::optional<FighterAim> FighterAim::Now(const ClashRunner& session, const ClashAgent& me, const ThirdPersonCamera* view)
{
    const Camera* const camera = TapScreen::CameraOf(view);
    if (!camera)
        return std::nullopt;
    // The ray begins near the fighter: what stands between them and the camera is no target.
    const Ray ray = camera->ViewportToRay({0.5f, 0.5f});
    const Vec3 from = ray.Origin + ray.Direction * (0.9f * view->Distance);
    const LayerMask mask = Layers::Only(ZuvoLayers::World()) | Layers::Only(ZuvoLayers::Player());
    const std::optional<RayHit> hit = Physics::In(me.InWorld()).Ray(from, ray.Direction, AimRay, mask);
    if (!hit || &hit->Target->Owner() == &me.Owner())
        return FighterAim{.Point = from + ray.Direction * AimAir, .IsInReach = hit.has_value()};
    const std::optional<ArenaPiece> piece = PieceOf(session, *hit->Target);
    return FighterAim{.Point = hit->Point,
                      .IsInReach = glm::distance(me.Head(), hit->Point) <= ClashRules::Range,
                      .IsRival = IsRivalOf(session, me, *hit->Target),
                      .IsOwn = piece && piece->Team == me.Team};
}

}
