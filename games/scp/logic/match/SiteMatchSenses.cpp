#include <algorithm>
#include <cmath>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/match/SiteMatch.h"
#include "platform/logic/Flat.h"

// Sight, and what else can be asked of a match.
namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

template <class List>
bool ValidId(int id, const List& list)
{
    return id >= 0 && id < static_cast<int>(list.size());
}

}

bool SiteMatch::ClearLine(const Vec3& a, const Vec3& b) const
{
    return Map.ClearLine(a, b, OpenDoors());
}

bool SiteMatch::Sees(const SitePlayer& p, const Vec3& point) const
{
    return p.Alive() && p.EyesOpen() && InCone(p.Eye(), p.Yaw, point, ViewRange, ViewHalfAngle) && ClearLine(p.Eye(), point) &&
           LightAt(point) >= SeeLight;
}

bool SiteMatch::Watched(const Vec3& point) const
{
    return std::ranges::any_of(Players, [&](const SitePlayer& p) { return Sees(p, point); });
}

bool SiteMatch::SeesFacing(const SitePlayer& p, const Vec3& point, float facing, float halfAngle) const
{
    if (!Sees(p, point))
        return false;
    const float dx = p.Position.x - point.x, dz = p.Position.z - point.z;
    const float distance = std::sqrt(dx * dx + dz * dz);
    return distance < 0.001f || Within(dx, dz, distance, facing, halfAngle);
}

float SiteMatch::LightAt(const Vec3& p) const
{
    float light = 0.0f;
    const SiteCell* cell = Map.CellAt(p);
    if (cell != nullptr && !cell->Dark && cell->Index != DarkCell &&
        !(cell->Flicker && SiteMap::FlickerOff(cell->Index, Elapsed)))
        light = Clock.Light;
    if (light >= 1.0f)
        return light;
    const bool beam = std::ranges::any_of(Players, [&](const SitePlayer& player) { return InBeam(player, p, FlashRange); });
    return beam ? 1.0f : light;
}

bool SiteMatch::InBeam(const SitePlayer& p, const Vec3& point, float range) const
{
    return p.Alive() && p.LightOn() && InCone(p.Eye(), p.Yaw, point, range, FlashHalfAngle) && ClearLine(p.Eye(), point);
}

bool SiteMatch::InSpray(const SitePlayer& p, const Vec3& point) const
{
    return p.Alive() && p.Spraying && p.Charge > 0.0f && InCone(p.Eye(), p.Yaw, point, SprayRange, SprayHalfAngle) &&
           ClearLine(p.Eye(), point);
}

bool SiteMatch::CameraSees(const SiteCamera& camera, float yaw, const SitePlayer& p) const
{
    const Vec3 point = p.Position + Vec3(0.0f, 1.0f, 0.0f);
    return p.Alive() && !p.InPocket && InCone(camera.Position, yaw, point, 11.0f, 38.0f) && ClearLine(camera.Position, point) &&
           (p.LightOn() || LightAt(point) >= SeeLight);
}

bool SiteMatch::CanTake(const SitePlayer* p) const
{
    return p != nullptr && p->Alive() && !p->InPocket && !p->Invulnerable && Elapsed >= p->ImmuneUntil;
}

SitePlayer* SiteMatch::NearestPrey(const Vec3& from, float max)
{
    SitePlayer* nearest = nullptr;
    for (SitePlayer& p : Players)
        if (const float distance = DistanceXZ(p.Position, from); CanTake(p) && distance < max)
        {
            nearest = &p;
            max = distance;
        }
    return nearest;
}

Anomaly* SiteMatch::NearestAnomaly(const Vec3& at, AnomalyKind kind) const
{
    Anomaly* nearest = nullptr;
    for (const auto& a : Anomalies)
        if (a->Kind == kind && (nearest == nullptr || DistanceXZ(a->Position, at) < DistanceXZ(nearest->Position, at)))
            nearest = a.get();
    return nearest;
}

bool SiteMatch::DoorOpen(int door) const
{
    return ValidId(door, Doors) && (Doors[door] == DoorState::Open || Doors[door] == DoorState::Broken);
}

bool SiteMatch::DoorHeld(int door) const
{
    return std::ranges::any_of(Anomalies, [&](const auto& a) { return a->HoldsDoor(door); });
}

float SiteMatch::FogAt(const Vec3& p) const
{
    const SiteCell* cell = Map.CellAt(p);
    return cell == nullptr ? 0.0f : Fog[cell->Index];
}

bool SiteMatch::NearFlare(const Vec3& at, float reach) const
{
    return std::ranges::any_of(Flares, [&](const BurningFlare& flare) { return DistanceXZ(flare.At, at) <= reach; });
}

bool SiteMatch::Fallen(const SitePlayer& p) const
{
    return Map.Stairwell() && p.Position.y < Map.HeightAt(p.Position) - 1.5f;
}

bool SiteMatch::Flooding(int room) const
{
    return ValidId(room, AcidFloodAt) && AcidFloodAt[room] >= 0.0f && AcidFloodAt[room] <= Elapsed;
}

bool SiteMatch::TeslaReady(int gate) const
{
    return ValidId(gate, TeslaFireAt) && TeslaFireAt[gate] < 0.0f && Elapsed >= TeslaReadyAt[gate];
}

bool SiteMatch::MirrorLit(int mirror, const Vec3& at) const
{
    return ValidId(mirror, MirrorBroken) && !MirrorBroken[mirror] && LightAt(at + Map.Mirrors[mirror].Normal * 0.05f) >= SeeLight;
}

int SiteMatch::MirrorInReach(const SitePlayer& p, float reach) const
{
    int nearest = -1;
    float best = reach;
    for (const SiteMirror& mirror : Map.Mirrors)
    {
        if (MirrorBroken[mirror.Id] || mirror.Specimen || !mirror.Faces(p.Position, 0.05f))
            continue;
        const Vec3 point = mirror.Center + mirror.Along * mirror.Across(p.Position);    // straight across from the player
        const float distance = DistanceXZ(point, p.Position);
        if (distance > best || !InCone(p.Eye(), p.Yaw, point, reach + 0.5f, 60.0f))
            continue;
        nearest = mirror.Id;
        best = distance;
    }
    return nearest;
}

int SiteMatch::EntranceCell() const
{
    const SiteCell* cell = Map.Cabinet() && !EntranceShut() ? Map.CellAt(Map.Panel) : nullptr;
    return cell == nullptr ? -1 : cell->Index;
}

}
