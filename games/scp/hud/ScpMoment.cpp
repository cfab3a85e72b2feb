#include "games/scp/hud/ScpMoment.h"

#include <algorithm>

#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "platform/core/Arrows.h"
#include "platform/logic/Flat.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/net/player/PredictedMotor.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;
using Platform::Logic::Flat::DistanceXZ;
using Platform::Logic::Flat::OnGround;

namespace
{

constexpr float CameraRange = 11.0f, CameraHalfAngle = 44.0f, HeldDoorRange = 5.0f, Company = 7.0f;

int Ceil(double seconds) { return std::max(0, static_cast<int>(std::ceil(seconds))); }

}

ScpMoment::ScpMoment(const ScpWords& say, const ScpRunner& session, const ScpAgent* me, const ScpMemory& memory, float view)
    : Say(say), Session(session), Me(me), Memory(memory), View(view), Now(Clock::Real()), Map(*session.Map()), Spec(Map.Spec),
      Kind(session.Game().Kind), State(session.State), Lights(session.Clock()), Elapsed(session.Elapsed()),
      Body(me ? me->Status.Value() : ScpPlayerNet()), Feet(me ? me->Feet() : Map.EscapeCenter()), Floor(OnGround(Feet)),
      Reach(me ? std::optional<ScpReach>(std::in_place, *me, view) : std::nullopt)
{
}

bool ScpMoment::IsSprinting() const { return Me && Me->Motor() && Me->Motor()->IsSprinting(); }

// Time

int ScpMoment::SecondsTo(double moment) const { return Ceil(moment - Now); }

int ScpMoment::ChargeLeft() const { return Ceil(State.GateChargeAt + Spec.GateSeconds - Elapsed); }

// Places

float ScpMoment::GroundTo(const Vec3& place) const { return Me ? DistanceXZ(Feet, place) : Nowhere; }

std::string_view ScpMoment::ArrowTo(const Vec3& place) const
{
    return Arrows[GroundTo(place) < 0.1f ? 0 : ArrowSector(HeadingOf(place - Feet) - View)];
}

WayFinder::Way ScpMoment::WayTo(const Vec3& place) const
{
    return Memory.WayTo ? Memory.WayTo(place) : WayFinder::Way{place, GroundTo(place)};
}

std::string ScpMoment::Towards(const std::optional<Vec3>& place) const
{
    if (!place)
        return {};
    const auto way = WayTo(*place);
    return Say.T("scp.towards", {Say.N(RoundToInt(way.Metres)), ArrowTo(way.Next)});
}

int ScpMoment::DarkenedCell() const
{
    const auto darkens = [](const AnomalyNet& a) { return a.Kind == AnomalyKind::Yarn && a.State == YarnTraits::Dark; };
    const auto yarn = std::ranges::find_if(Session.Anomalies, darkens);
    return yarn == Session.Anomalies.end() || yarn->Ref == NoRef ? -1 : yarn->Ref;
}

bool ScpMoment::InDarkCell() const
{
    const SiteCell* cell = Me ? Map.CellAt(Floor) : nullptr;
    return cell && (cell->Dark || cell->Index == DarkenedCell());
}

bool ScpMoment::InCorrosion() const
{
    return std::ranges::any_of(Session.Fires, [&](uint16_t tile) { return GroundTo(Map.CenterOf(tile)) < 1.0f; });
}

bool ScpMoment::IsWarm() const
{
    return std::ranges::any_of(Session.Flares, [&](const FlareNet& flare)
    { return Elapsed < flare.Until && GroundTo(flare.Position()) <= SiteRules::FlareWarm; });
}

bool ScpMoment::ChalkNear(float within) const
{
    return std::ranges::any_of(Session.Chalk, [&](uint32_t mark) { return GroundTo(Map.CenterOf(ChalkNet::Tile(mark))) < within; });
}

std::optional<Vec3> ScpMoment::ItemOnFoot(ItemKind kind, bool spotted) const
{
    std::optional<Vec3> nearest;
    float least = std::numeric_limits<float>::infinity();
    for (const ItemNet& item : Session.Items)
    {
        if (item.Kind != kind || (spotted && !item.Seen) || GroundTo(item.Position()) >= least)
            continue;
        if (const float metres = WayTo(item.Position()).Metres; metres < least)
        {
            nearest = item.Position();
            least = metres;
        }
    }
    return nearest;
}

std::optional<Vec3> ScpMoment::NearestAcid() const
{
    return Nearest(Map.AcidRooms, [this](const AcidRoom& room)
    {
        const std::optional<AcidNet> acid = AcidOf(room.Id);
        return acid && acid->Ready(Elapsed) ? std::optional(room.Panel) : std::nullopt;
    });
}

std::optional<Vec3> ScpMoment::LostFuse() const
{
    constexpr float scattered = 4.0f;
    if (Memory.CarriedAt && Body.Fuses == 0)
        for (const ItemNet& item : Session.Items)
            if (item.Kind == ItemKind::Fuse && DistanceXZ(item.Position(), *Memory.CarriedAt) < scattered)
                return item.Position();
    return {};
}

bool ScpMoment::FriendsHaveTheRest() const
{
    int fuses = State.Delivered;
    for (const ScpAgent* other : Session.Players())
        fuses += IsOther(other) ? other->Status->Fuses : 0;
    return State.Needed > 0 && fuses >= State.Needed;
}

std::optional<AcidNet> ScpMoment::AcidOf(int room) const
{
    return room >= 0 && room < Session.Acid.Count() ? std::optional(Session.Acid[room]) : std::nullopt;
}

// Anomalies

int ScpMoment::Count(AnomalyKind kind) const
{
    return static_cast<int>(std::ranges::count(Session.Anomalies, kind, &AnomalyNet::Kind));
}

bool ScpMoment::NearAnomaly(float within) const
{
    return std::ranges::any_of(Session.Anomalies, [&](const AnomalyNet& a) { return DistanceTo(a.Position()) < within; });
}

bool ScpMoment::FacesMe(const AnomalyNet& by, float halfAngle) const
{
    const Vec3 way = OnGround(Feet - by.Position());
    return glm::length(way) < 0.01f || std::abs(DeltaAngle(by.YawDegrees(), HeadingOf(way))) <= halfAngle;
}

float ScpMoment::VaseStir() const
{
    const auto vase = std::ranges::find(Session.Anomalies, AnomalyKind::Vase, &AnomalyNet::Kind);
    return vase == Session.Anomalies.end() ? 0.0f : static_cast<float>(vase->Param) / 255.0f;
}

const AnomalyNet* ScpMoment::PlayingYarn() const
{
    const auto plays = [](const AnomalyNet& a) { return a.Kind == AnomalyKind::Yarn && a.State == YarnTraits::Playing; };
    const auto yarn = std::ranges::find_if(Session.Anomalies, plays);
    return yarn == Session.Anomalies.end() ? nullptr : &*yarn;
}

int ScpMoment::YarnNotes() const
{
    const AnomalyNet* yarn = PlayingYarn();
    return yarn ? yarn->Param & ~YarnTraits::BirthdayBit : 0;
}

bool ScpMoment::BirthdayTune() const
{
    const AnomalyNet* yarn = PlayingYarn();
    return yarn && (yarn->Param & YarnTraits::BirthdayBit) != 0;
}

bool ScpMoment::VolgaSilent() const { return VolgaTraits::SilentInDark(Spec) && Lights.Blackout; }

bool ScpMoment::MaloInView() const
{
    return Me && std::ranges::any_of(Session.Anomalies, [&](const AnomalyNet& a)
    {
        const Vec3 head = a.Position() + Up * 1.9f;
        return a.Kind == AnomalyKind::Malo && SiteRules::InCone(Eyes(), View, head, 14.0f, 42.0f) &&
               Map.ClearLine(Eyes(), head, [this](int door) { return IsDoorOpen(door); });
    });
}

std::optional<Vec3> ScpMoment::HeldDoorAhead() const
{
    return Nearest(Session.Anomalies, [&](const AnomalyNet& a) -> std::optional<Vec3>
    {
        if (a.Kind != AnomalyKind::Doorman || a.Ref >= Map.Doors.size() || DistanceTo(Map.Doors[a.Ref].Center) > HeldDoorRange)
            return {};
        const SiteDoor& door = Map.Doors[a.Ref];
        const Vec3 through = door.AcrossX ? Forward : Right;
        const auto isAhead = [&](const Vec3& p) { return glm::dot(p - door.Center, through) >= 0.0f; };
        return isAhead(Feet) != isAhead(a.Position()) ? std::optional(door.Center) : std::nullopt;
    });
}

bool ScpMoment::WatchedByCamera() const
{
    const Vec3 chest{Feet.x, 1.0f, Feet.z};
    return std::ranges::any_of(Map.Cameras, [&](const SiteCamera& camera)
    {
        if (camera.Id >= Session.Cameras.Count() || Session.Cameras[camera.Id].State != CameraState::Watching)
            return false;
        const float away = GroundTo(camera.Position);
        const float aside = std::abs(DeltaAngle(Session.Cameras[camera.Id].YawDegrees(), HeadingOf(Feet - camera.Position)));
        return away <= CameraRange && (away <= 1.0f || aside <= CameraHalfAngle) &&
               Map.ClearLine(camera.Position, chest, [this](int door) { return IsDoorOpen(door); });
    });
}

// Others

bool ScpMoment::AloneHere() const
{
    return std::ranges::none_of(Session.Players(), [&](const ScpAgent* other)
    { return IsOther(other) && !other->Status->Down() && !other->Status->Escaped() && DistanceTo(other->Feet()) <= Company; });
}

bool ScpMoment::AloneOnRoad() const
{
    if (!Me || !Map.Village || Body.Down() || Body.Escaped() || Body.Out() || !OnRoad() || Map.Village->CellAt(Floor) == Map.Village->Start)
        return false;
    const auto company = std::ranges::count_if(Session.Players(), [&](const ScpAgent* other)
    {
        const ScpPlayerNet& body = other->Status;
        return IsOther(other) && !body.Down() && !body.Escaped() && !body.Out() && GroundTo(other->Feet()) <= VolgaTraits::LoneRadius(Spec);
    });
    return company == 0 || (company == 1 && VolgaTraits::HuntsPairs(Spec));
}

std::vector<ShadowLight> ScpMoment::LitFlashlights() const
{
    std::vector<ShadowLight> lights;
    for (const ScpAgent* player : Session.Players())
        if (const ScpPlayerNet& body = player->Status; body.Light() && !body.Down() && !body.Escaped())
            lights.push_back({player->UserId(), player->Feet() + Up * SiteRules::EyeHeight, player == Me ? View : body.LookDegrees()});
    return lights;
}

std::optional<CastShadow> ScpMoment::ShadowByMe(const ScpAgent& of) const
{
    if (!Me || &of == Me || !Body.Light())
        return std::nullopt;
    return Shadows::FromBeam(Map, [this](int door) { return IsDoorOpen(door); }, Eyes(), View, of.Feet());
}

bool ScpMoment::IsWithin(const Vec3& point, float left, float right, float bottom, float top)
{
    const Camera* camera = Camera::Main();
    if (!camera)
        return false;
    const Vec3 at = camera->WorldToViewport(point);
    return at.z > 0.0f && at.x > left && at.x < right && at.y > bottom && at.y < top;
}

}
