#include <algorithm>
#include <cmath>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/match/SiteMatch.h"
#include "platform/logic/Flat.h"

// Players' tools. Every refusal leaves the match as it was.
namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

/// The last of the nearest within reach, or null.
template <class T, class Where>
const T* NearestWithin(const std::vector<T>& list, const Vec3& at, float reach, const Where& where)
{
    const T* nearest = nullptr;
    for (const T& item : list)
        if (const std::optional<Vec3> place = where(item); place && DistanceXZ(*place, at) <= reach)
        {
            nearest = &item;
            reach = DistanceXZ(*place, at);
        }
    return nearest;
}

}

SitePlayer* SiteMatch::Actor(std::string_view id, ScpTools tool)
{
    SitePlayer* p = Player(id);
    const bool offered = tool == ScpTools::None || Spec.Game->Offers(tool);
    return offered && p != nullptr && p->Alive() ? p : nullptr;
}

SiteResult SiteMatch::Flashlight(std::string_view id, bool on)
{
    SitePlayer* p = Actor(id, ScpTools::None);
    if (p == nullptr)
        return SiteResult::NotNow;
    if (on && p->Battery <= 0.0f)
        return SiteResult::NoBattery;
    const bool flashed = on && !p->Flashlight && Running();
    p->Flashlight = on;
    if (flashed)
        for (const auto& a : Anomalies)
            a->Flashed(*this, *p);
    MakeNoise(p->Position, 3.0f, p->Id);
    return SiteResult::Ok;
}

SiteResult SiteMatch::NightVision(std::string_view id, bool on)
{
    SitePlayer* p = Actor(id, ScpTools::NightVision | ScpTools::Specs);
    if (p == nullptr)
        return SiteResult::NotNow;
    if (on && p->Battery <= 0.0f && Spec.Game->Offers(ScpTools::NightVision))
        return SiteResult::NoBattery;
    p->Nvg = on;
    return SiteResult::Ok;
}

SiteResult SiteMatch::Blink(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Blink);
    if (p == nullptr)
        return SiteResult::NotNow;
    if (!p->EyesOpen())
        return SiteResult::TooSoon;
    p->BlinkMeter = 1.0f;
    p->EyesClosedFor = BlinkClosed;
    return SiteResult::Ok;
}

SiteResult SiteMatch::Spray(std::string_view id, bool on)
{
    SitePlayer* p = Actor(id, ScpTools::Extinguisher);
    if (p == nullptr)
        return SiteResult::NotNow;
    if (on && p->Charge <= 0.0f)
        return SiteResult::NoBattery;
    p->Spraying = on;
    return SiteResult::Ok;
}

void SiteMatch::Spraying(SitePlayer& p, float dt)
{
    if (!p.Spraying)
        return;
    if (p.Charge <= 0.0f)
    {
        p.Spraying = false;
        return;
    }
    p.Charge = std::max(0.0f, p.Charge - 100.0f / SpraySeconds * dt);
    MakeNoise(p.Position, 6.0f, p.Id);
    for (const auto& a : Anomalies)
        a->Sprayed(*this, p, dt);
    std::erase_if(Fires, [&](const auto& fire) { return InSpray(p, Map.CenterOf(fire.first) + Vec3(0.0f, 0.5f, 0.0f)); });
}

SiteResult SiteMatch::Scream(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Scream);
    if (p == nullptr || p->InPocket)
        return SiteResult::NotNow;
    if (Elapsed - p->ScreamAt < ScreamEvery)
        return SiteResult::TooSoon;
    p->ScreamAt = Elapsed;
    MakeNoise(p->Position, ScreamNoise, p->Id);
    Emit({.Kind = SiteEventKind::Screamed, .Player = p->Id, .At = p->Position});
    if (Running())
        for (const auto& a : Anomalies)
            a->Screamed(*this, *p);
    return SiteResult::Ok;
}

const AcidRoom* SiteMatch::AcidPanelNear(const Vec3& at) const
{
    return NearestWithin(Map.AcidRooms, at, AcidReach, [](const AcidRoom& room) { return std::optional(room.Panel); });
}

SiteResult SiteMatch::Acid(std::string_view id)
{
    const SitePlayer* p = Actor(id, ScpTools::Acid);
    if (p == nullptr || p->InPocket || !Running())
        return SiteResult::NotNow;
    const AcidRoom* room = AcidPanelNear(p->Position);
    if (room == nullptr)
        return SiteResult::NotNow;
    if (Elapsed < AcidReadyAt[room->Id])
        return SiteResult::TooSoon;
    SoundAcidAlarm(*room, AcidAlarmSeconds, p->Id);
    return SiteResult::Ok;
}

SiteResult SiteMatch::Seal(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Case);
    if (p == nullptr || p->InPocket || !Running())
        return SiteResult::NotNow;
    if (p->Cases < 1)
        return SiteResult::NoBattery;
    if (std::ranges::none_of(Anomalies, [&](const auto& a) { return a->Seal(*this, *p); }))
        return SiteResult::NotNow;
    --p->Cases;
    return SiteResult::Ok;
}

const HideSpot* SiteMatch::HideSpotNear(const Vec3& at) const
{
    return NearestWithin(Map.HideSpots, at, HideReach, [&](const HideSpot& spot) {
        const bool taken = std::ranges::any_of(Players, [&](const SitePlayer& p) { return p.Hidden && p.HideSpot == spot.Id; });
        return taken ? std::nullopt : std::optional(spot.Position);
    });
}

SiteResult SiteMatch::Hide(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Hide);
    if (p == nullptr || p->InPocket || !Running())
        return SiteResult::NotNow;
    if (p->Hidden)
    {
        Unhide(*p, false);
        return SiteResult::Ok;
    }
    const HideSpot* spot = HideSpotNear(p->Position);
    if (spot == nullptr)
        return SiteResult::NotNow;
    p->Flashlight = false;
    p->Hidden = true;
    p->HiddenAt = Elapsed;
    p->HideSpot = spot->Id;
    const auto watcher = std::ranges::find_if(Anomalies, [&](const auto& a) { return a->SawHiding(*this, *p); });
    p->HideSeenBy = watcher == Anomalies.end() ? 0 : (*watcher)->Id;
    MakeNoise(spot->Position, 2.5f, p->Id);
    Emit({.Kind = SiteEventKind::Hid, .Player = p->Id, .Value = spot->Id, .Anomaly = p->HideSeenBy, .At = spot->Position});
    return SiteResult::Ok;
}

SiteResult SiteMatch::Smash(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Smash);
    if (p == nullptr || p->InPocket || !Running())
        return SiteResult::NotNow;
    if (std::ranges::any_of(Anomalies, [&](const auto& a) { return a->Crush(*this, *p); }))
        return SiteResult::Ok;
    if (!Map.Mirrors.empty())
        return BreakMirror(MirrorInReach(*p, SmashReach), p) ? SiteResult::Ok : SiteResult::NotNow;

    const SiteCamera* camera = NearestWithin(Map.Cameras, p->Position, SmashReach, [&](const SiteCamera& c) {
        return Cameras[c.Id] == CameraState::Dead ? std::nullopt : std::optional(c.Position);
    });
    if (camera == nullptr)
        return SiteResult::NotNow;
    Cameras[camera->Id] = CameraState::Dead;
    MakeNoise(camera->Position, 10.0f, p->Id);
    Emit({.Kind = SiteEventKind::CameraSmashed, .Player = p->Id, .Value = camera->Id, .At = camera->Position});
    for (const auto& a : Anomalies)
        a->Smashed(*this, *p, camera->Id);
    return SiteResult::Ok;
}

/// An arrow back along the way the player came, or away from where the player looks.
SiteResult SiteMatch::Chalk(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Chalk);
    if (p == nullptr || !Running())
        return SiteResult::NotNow;
    if (p->Chalk < 1)
        return SiteResult::NoBattery;
    const int tile = Map.TileIndexAt(p->Position);
    if (tile < 0 || Map.Tiles[tile] != Tile::Floor)
        return SiteResult::NotNow;
    const Vec3 center = Map.CenterOf(tile);
    if (std::ranges::any_of(Marks,
                            [&](const ChalkMark& mark) { return DistanceXZ(Map.CenterOf(mark.Tile), center) < ChalkSpacing; }))
        return SiteResult::TooSoon;
    const Vec3 back = p->TrailSet ? p->TrailBehind - p->Position : HeadingVector(p->Yaw + 180.0f);
    const uint8_t direction = AxisDir(back.x, back.z);
    Marks.push_back({tile, direction, p->Number});
    --p->Chalk;
    Emit({.Kind = SiteEventKind::ChalkDrawn, .Player = p->Id, .Value = direction, .At = center});
    return SiteResult::Ok;
}

SiteResult SiteMatch::Flare(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Flare);
    if (p == nullptr || p->InPocket || !Running())
        return SiteResult::NotNow;
    if (p->Flares < 1)
        return SiteResult::NoBattery;
    const BurningFlare flare{{p->Position.x, 0.0f, p->Position.z}, Elapsed + FlareSeconds(Spec), p->Number};
    Flares.push_back(flare);
    --p->Flares;
    MakeNoise(p->Position, 6.0f, p->Id);
    Emit({.Kind = SiteEventKind::FlareLit, .Player = p->Id, .Value = p->Flares, .At = flare.At});
    for (const auto& a : Anomalies)
        a->Flared(*this, flare, *p);
    return SiteResult::Ok;
}

SiteResult SiteMatch::PlaceLed(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Leds);
    if (p == nullptr || p->Leds < 1 || !Map.Stairwell())
        return SiteResult::NotNow;
    const int landing = Map.Stairs->LandingAt(Map, p->Position);
    if (landing <= 0 || LandingLit(landing))
        return SiteResult::NotNow;
    LitLandings[landing] = Elapsed + LedSeconds(Spec);
    --p->Leds;
    Emit({.Kind = SiteEventKind::LedPlaced, .Player = p->Id, .Value = landing, .At = Map.Stairs->Landings[landing].Center});
    return SiteResult::Ok;
}

SiteResult SiteMatch::Phone(std::string_view id, bool on)
{
    SitePlayer* p = Actor(id, ScpTools::Phone);
    if (p == nullptr)
        return SiteResult::NotNow;
    p->PhoneOff = !on;
    return SiteResult::Ok;
}

SiteResult SiteMatch::Answer(std::string_view id)
{
    SitePlayer* p = Actor(id, ScpTools::Answer);
    const bool heard =
        p != nullptr && !p->InPocket && std::ranges::any_of(Anomalies, [&](const auto& a) { return a->Answer(*this, *p); });
    return heard ? SiteResult::Ok : SiteResult::NotNow;
}

}
