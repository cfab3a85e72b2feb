#include "games/scp/controls/ScpTaps.h"

#include "engine/graphics/Camera.h"
#include "engine/physics/Physics.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/match/ScpTapRules.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/TapPick.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr float FingerMm = 6.0f;
constexpr float Slack = 0.25f;               ///< Metres before a thing in which nothing hides it: its own collider may be there.
constexpr float WardrobeDistance = 40.0f;
constexpr float PanelHeight = 1.3f, PanelFront = 0.17f;

/// Gathers what lies near the tapped place. Of equals the first one offered wins.
class Tapped
{
public:
    Tapped(const Camera& camera, const Vec2& screen) : _camera(camera), _screen(screen) {}

    /// A round thing of that size.
    void Offer(ScpTap::Kind kind, int id, const Vec3& at, float size)
    {
        Take(kind, id, TapScreen::Pixels(_camera, at, _screen), at, size / 2);
    }
    void OfferBody(ScpTap::Kind kind, int id, const Vec3& feet)
    {
        Take(kind, id, TapScreen::PixelsToUpright(_camera, feet + Up * 0.4f, 1.1f, _screen), feet + Up, 0.25f);
    }
    /// Right under the finger.
    void Touch(ScpTap::Kind kind, int id) { _pick.Offer(kind, id, 0.0f, _finger, 0); }

    Ray Look() const { return TapScreen::RayThrough(_camera, _screen); }
    bool Hides(const Vec3& at) const { return TapScreen::Blocked(_camera, at, ZuvoLayers::SolidMask(), Slack); }
    std::optional<ScpTap> Best() const
    {
        return _pick.Found() ? std::optional(ScpTap{ScpTap::Kind(_pick.Kind()), _pick.Id()}) : std::nullopt;
    }

private:
    void Take(ScpTap::Kind kind, int id, float pixels, const Vec3& middle, float halfSize)
    {
        const float radius = OnScreen(middle, halfSize) + _finger;
        if (pixels <= radius && !Hides(middle))
            _pick.Offer(kind, id, pixels, radius, 0);
    }
    float OnScreen(const Vec3& at, float metres) const
    {
        constexpr float behind = 0.05f;
        const Vec3 a = _camera.WorldToScreen(at), b = _camera.WorldToScreen(at + _camera.Owner().Rotation() * Right * metres);
        return a.z < behind || b.z < behind ? 0.0f : glm::distance(Vec2(a), Vec2(b));
    }

    const Camera& _camera;
    Vec2 _screen;
    float _finger = TapScreen::Finger(FingerMm);
    Platform::Logic::TapPick _pick;
};

void OfferMirrors(Tapped& tapped, const ScpRunner& session)
{
    const Ray look = tapped.Look();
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
    if (nearest >= 0 && !tapped.Hides(look.Origin + look.Direction * length))
        tapped.Touch(ScpTap::OnMirror, nearest);
}

void OfferBreakables(Tapped& tapped, const ScpRunner& session, const ScpReach& reach)
{
    for (const SiteCamera& camera : session.Map()->Cameras)
        if (camera.Id < session.Cameras.Count() && session.Cameras[camera.Id].State != CameraState::Dead)
            tapped.Offer(ScpTap::OnCamera, camera.Id, {camera.Position.x, SiteCamera::Height, camera.Position.z}, 0.35f);
    OfferMirrors(tapped, session);
    for (int i = 0; i < session.Anomalies.Count(); ++i)
    {
        const AnomalyNet& a = session.Anomalies[i];
        if (a.Kind == AnomalyKind::Egg && a.State == EggTraits::Frozen)
            tapped.Offer(ScpTap::OnEgg, i, a.Position() + Up * EggTraits::Height, 0.6f);
        if (a.Kind != AnomalyKind::Potling || session.Game().Kind != AnomalyKind::Vase)
            continue;
        if (const ScpAgent* rider = reach.RiddenBy(a))
            tapped.OfferBody(ScpTap::OnBrood, i, rider->Feet());
        else
            tapped.Offer(ScpTap::OnBrood, i, a.Position() + Up * (PotlingTraits::Height / 2), 0.5f);
    }
}

/// Wardrobes are solid: the one that the finger touches counts.
void OfferWardrobes(Tapped& tapped, const ScpRunner& session)
{
    const Ray look = tapped.Look();
    const auto hit = Physics::In(session.InWorld()).Ray(look.Origin, look.Direction, WardrobeDistance, ZuvoLayers::SolidMask());
    if (!hit)
        return;
    const int tile = session.Map()->TileIndexAt(hit->Point + look.Direction * 0.05f);
    for (const HideSpot& spot : session.Map()->HideSpots)
        if (spot.Tile == tile)
            tapped.Touch(ScpTap::OnWardrobe, spot.Id);
}

void OfferAnomalies(Tapped& tapped, const ScpRunner& session, ScpTap::Kind tap, AnomalyKind kind, uint8_t state, float height, float size)
{
    for (int i = 0; i < session.Anomalies.Count(); ++i)
        if (const AnomalyNet& a = session.Anomalies[i]; a.Kind == kind && a.State == state)
            tapped.Offer(tap, i, a.Position() + Up * height, size);
}

}

std::optional<ScpTap> ScpTap::At(const ScpRunner& session, const ScpReach& reach, const Camera& camera, const Vec2& screen)
{
    Tapped tapped(camera, screen);
    if (reach.Offers(ScpTools::Smash))
        OfferBreakables(tapped, session, reach);
    if (reach.Offers(ScpTools::Hide))
        OfferWardrobes(tapped, session);
    if (reach.Offers(ScpTools::Case))
        OfferAnomalies(tapped, session, OnMask, AnomalyKind::Mask, MaskTraits::Lying, 0.08f, 0.45f);
    if (reach.Offers(ScpTools::Acid))
        for (const AcidRoom& room : session.Map()->AcidRooms)
            tapped.Offer(OnPanel, room.Id, Vec3(room.Panel.x, PanelHeight, room.Panel.z) + HeadingVector(room.PanelYaw) * PanelFront, 0.6f);
    if (reach.Offers(ScpTools::Answer))
        OfferAnomalies(tapped, session, OnYarn, AnomalyKind::Yarn, YarnTraits::Asking, YarnTraits::Radius, 0.7f);
    return tapped.Best();
}

}
