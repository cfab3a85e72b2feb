#include "games/scp/controls/ScpTaps.h"

#include "engine/graphics/Camera.h"
#include "engine/physics/Physics.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/match/ScpTapRules.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr float WardrobeDistance = 40.0f;
constexpr float PanelHeight = 1.3f, PanelFront = 0.17f;

TapScreen::Candidate Round(ScpTap::Kind kind, int id, const Vec3& middle, float size) { return {kind, id, 0, middle, 0.0f, size / 2}; }

void OfferMirrors(TapScreen::Tap& tap, const Ray& look, const ScpRunner& session)
{
    int nearest = -1;
    float length = 0.0f;
    for (const SiteMirror& mirror : session.Map()->Mirrors)
    {
        if (mirror.Specimen || session.MirrorBroken(mirror.Id))
            continue;
        const float along = ScpTapRules::RayToPane(mirror, look.Origin, look.Direction, ScpTapRules::PaneSlack);
        if (along >= 0.0f && (nearest < 0 || along < length))
        {
            nearest = mirror.Id;
            length = along;
        }
    }
    if (nearest >= 0)
        tap.Offer(Round(ScpTap::OnMirror, nearest, look.Origin + look.Direction * length, 0.0f));
}

void OfferBreakables(TapScreen::Tap& tap, const Ray& look, const ScpRunner& session, const ScpReach& reach)
{
    for (const SiteCamera& camera : session.Map()->Cameras)
        if (camera.Id < session.Cameras.Count() && session.Cameras[camera.Id].State != CameraState::Dead)
            tap.Offer(Round(ScpTap::OnCamera, camera.Id, {camera.Position.x, SiteCamera::Height, camera.Position.z}, 0.35f));
    OfferMirrors(tap, look, session);
    for (int i = 0; i < session.Anomalies.Count(); ++i)
    {
        const AnomalyNet& a = session.Anomalies[i];
        if (a.Kind == AnomalyKind::Egg && a.State == EggTraits::Frozen)
            tap.Offer(Round(ScpTap::OnEgg, i, a.Position() + Up * EggTraits::Height, 0.6f));
        if (a.Kind != AnomalyKind::Potling || session.Game().Kind != AnomalyKind::Vase)
            continue;
        if (const ScpAgent* rider = reach.RiddenBy(a))
            tap.Offer({ScpTap::OnBrood, i, 0, rider->Feet() + Up * 0.4f, 1.1f, 0.25f}, rider->Feet() + Up);
        else
            tap.Offer(Round(ScpTap::OnBrood, i, a.Position() + Up * (PotlingTraits::Height / 2), 0.5f));
    }
}

/// Wardrobes are solid: the one that the finger touches counts.
void OfferWardrobes(TapScreen::Tap& tap, const Ray& look, const ScpRunner& session)
{
    const auto hit = Physics::In(session.InWorld()).Ray(look.Origin, look.Direction, WardrobeDistance, ZuvoLayers::SolidMask());
    if (!hit)
        return;
    const int tile = session.Map()->TileIndexAt(hit->Point + look.Direction * 0.05f);
    for (const HideSpot& spot : session.Map()->HideSpots)
        if (spot.Tile == tile)
            tap.Touch(ScpTap::OnWardrobe, spot.Id);
}

void OfferAnomalies(TapScreen::Tap& tap, const ScpRunner& session, ScpTap::Kind meant, AnomalyKind kind, uint8_t state, float height, float size)
{
    for (int i = 0; i < session.Anomalies.Count(); ++i)
        if (const AnomalyNet& a = session.Anomalies[i]; a.Kind == kind && a.State == state)
            tap.Offer(Round(meant, i, a.Position() + Up * height, size));
}

}

std::optional<ScpTap> ScpTap::At(const ScpRunner& session, const ScpReach& reach, const Camera& camera, const Vec2& screen)
{
    TapScreen::Tap tap(camera, screen);
    const Ray look = TapScreen::RayThrough(camera, screen);
    if (reach.Offers(ScpTools::Smash))
        OfferBreakables(tap, look, session, reach);
    if (reach.Offers(ScpTools::Hide))
        OfferWardrobes(tap, look, session);
    if (reach.Offers(ScpTools::Case))
        OfferAnomalies(tap, session, OnMask, AnomalyKind::Mask, MaskTraits::Lying, 0.08f, 0.45f);
    if (reach.Offers(ScpTools::Acid))
        for (const AcidRoom& room : session.Map()->AcidRooms)
            tap.Offer(Round(OnPanel, room.Id, Vec3(room.Panel.x, PanelHeight, room.Panel.z) + HeadingVector(room.PanelYaw) * PanelFront, 0.6f));
    if (reach.Offers(ScpTools::Answer))
        OfferAnomalies(tap, session, OnYarn, AnomalyKind::Yarn, YarnTraits::Asking, YarnTraits::Radius, 0.7f);
    return tap.Best.Found() ? std::optional(ScpTap{Kind(tap.Best.Kind()), tap.Best.Id()}) : std::nullopt;
}

}
