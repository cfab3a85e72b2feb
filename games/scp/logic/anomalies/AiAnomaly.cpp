/*
 * Plays an opponent that sees only through cameras, one step per `Tick`: first the terminal, then
 * power, cameras and at last a trick. `Follow` and `Sweep` stamp `_seenAt`, and `SeenLately` reads
 * it to choose both the state and the victims of `Trick`. Power grows over time, each trick that
 * succeeds takes its cost, and a reboot drops it to zero. Before the breach none of this runs, and
 * during a blackout or a reboot no camera watches and no trick is tried.
 */
#include "games/scp/logic/anomalies/AiAnomaly.h"

#include <algorithm>
#include <cmath>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DirectionXZ;

void AiAnomaly::Tick(SiteMatch& m, float dt)
{
    // Maps 0 to 100 power onto one byte: the starting 35 gives 89. Taken at the top, so it shows
    // the power that the step before left.
    Param = static_cast<uint8_t>(std::clamp(RoundToInt(Power * 2.55f), 0, 255));
    if (!m.Clock.Breached)
    {
        State = Dormant;
        return;
    }
    _cameras.resize(m.Map.Cameras.size());
    _doorReady.resize(m.Map.Doors.size());

    if (State == Booting)
    {
        if (m.Elapsed >= _rebootUntil)
        {
            State = Watching;
            _rebootReady = m.Elapsed + RebootCooldown;
            Say(m, LineBack, true);
        }
    }
    else
    {
        if (State == Dormant)
        {
            State = Watching;
            Power = StartPower;
        }
        Reboots(m, dt);
    }

    if (m.Clock.Blackout && !_wasBlackout && State != Booting)
        Say(m, LinePower, true);
    _wasBlackout = m.Clock.Blackout;
    if (m.Clock.Blackout || State == Booting)
    {
        // Dead cameras stay dead. The others wait as `Off`, which tells `Cameras` to set a fresh
        // sweep base once they may run again.
        std::ranges::replace_if(
            m.Cameras, [](CameraState state) { return state != CameraState::Dead; }, CameraState::Off);
        return;
    }

    Power = std::min(MaxPower, Power + PowerRate(m.Spec) * dt);
    Cameras(m, dt);
    State = std::ranges::any_of(m.Players, [&](const SitePlayer& p) { return SeenLately(m, p); }) ? Acting : Watching;
    if (_nextDecision > m.Elapsed)
        return;
    _nextDecision = m.Elapsed + 0.5f;
    Trick(m);
}

void AiAnomaly::Reboots(SiteMatch& m, float dt)
{
    const SitePlayer* by = nullptr;
    for (const SitePlayer& p : m.Players)
    {
        const bool works = p.InSite() && DistanceXZ(p.Position, Position) <= RebootReach;
        float& held = _atTerminal[p];
        // Each player has a count of their own, which drops to zero on the first step out of
        // reach, so two who take turns don't add up. Time held during the cooldown counts: whoever
        // has stood there for 4 seconds by then reboots it as soon as `_rebootReady` comes.
        held = works ? held + dt : 0.0f;
        if (held >= RebootHold && m.Elapsed >= _rebootReady)
            by = &p;
    }
    if (by == nullptr)
        return;
    State = Booting;
    // It comes back with nothing, because `Tick` grants `StartPower` only on leaving `Dormant`,
    // not after `Booting`.
    Power = 0.0f;
    _rebootUntil = m.Elapsed + RebootSeconds(m.Spec);
    _atTerminal.Forget();
    _seenAt.Forget();
    for (Camera& camera : _cameras)
        camera.Follows = nullptr;
    m.Emit(
        {.Kind = Event::Rebooted, .Player = by->Id, .Value = static_cast<int>(std::ceil(RebootSeconds(m.Spec))), .At = Position});
}

void AiAnomaly::Cameras(SiteMatch& m, float dt)
{
    for (const SiteCamera& camera : m.Map.Cameras)
        switch (m.Cameras[camera.Id])
        {
        case CameraState::Dead: break;
        case CameraState::Watching: Follow(m, camera, dt); break;
        // Falls through, so that the camera sweeps in this same step from the base that `Idle` has
        // just set.
        case CameraState::Off: Idle(m, camera); [[fallthrough]];
        default: Sweep(m, camera);
        }
}

/// Goes on sweeping from where the camera looks now.
void AiAnomaly::Idle(SiteMatch& m, const SiteCamera& camera)
{
    m.Cameras[camera.Id] = CameraState::Idle;
    m.CameraBase[camera.Id] = SiteMatch::SweepYaw(camera, m.CameraYaw[camera.Id], -m.Elapsed);
}

void AiAnomaly::Follow(SiteMatch& m, const SiteCamera& camera, float dt)
{
    Camera& watch = _cameras[camera.Id];
    float& yaw = m.CameraYaw[camera.Id];
    if (SitePlayer* p = watch.Follows)
    {
        // Right below the camera a heading means nothing, so the yaw holds still there. Elsewhere
        // it turns by 140 degrees a second at most, which is 7 in a step of 0.05 s.
        if (p->InSite() && DistanceXZ(p->Position, camera.Position) > 0.01f)
            yaw += std::clamp(DeltaAngle(yaw, HeadingOf(p->Position - camera.Position)), -TrackSpeed * dt, TrackSpeed * dt);
        if (m.CameraSees(camera, yaw, *p))
        {
            watch.LostAt = -1.0f;
            _seenAt[*p] = m.Elapsed;
            return;
        }
    }
    // Notes the moment of loss once. Until 1.5 s have passed the camera goes on turning towards
    // the hidden player, and one glimpse clears the moment again.
    if (watch.LostAt < 0.0f)
        watch.LostAt = m.Elapsed;
    if (m.Elapsed - watch.LostAt < LoseAfter)
        return;
    watch.Follows = nullptr;
    Idle(m, camera);
}

void AiAnomaly::Sweep(SiteMatch& m, const SiteCamera& camera)
{
    float& yaw = m.CameraYaw[camera.Id];
    yaw = SiteMatch::SweepYaw(camera, m.CameraBase[camera.Id], m.Elapsed);
    SitePlayer* p =
        Nearest(m, camera.Position, [&](const SitePlayer& player, float) { return m.CameraSees(camera, yaw, player); });
    if (p == nullptr)
        return;
    m.Cameras[camera.Id] = CameraState::Watching;
    _cameras[camera.Id] = {.Follows = p};
    _seenAt[*p] = m.Elapsed;
    m.Emit({.Kind = Event::CameraSpotted, .Player = p->Id, .Value = camera.Id, .At = camera.Position});
    Say(m, LineSpotted);
}

bool AiAnomaly::SeenLately(const SiteMatch& m, const SitePlayer& p) { return m.Elapsed - _seenAt[p] <= Fresh; }

/// The first trick that works on the first player whom it sees.
void AiAnomaly::Trick(SiteMatch& m)
{
    // `||` stops at the first success, so a decision plays one trick at most, and tesla comes
    // before gas and the cheaper lock. With 40 power gas is out of reach, and a tesla that fails
    // leaves the lock.
    for (const SitePlayer& p : m.Players)
        if (p.InSite() && SeenLately(m, p) && (Tesla(m, p) || Gas(m, p) || Lock(m, p)))
            return;
}

bool AiAnomaly::Tesla(SiteMatch& m, const SitePlayer& p)
{
    if (Power < TeslaCost)
        return false;
    for (const TeslaGate& gate : m.Map.Teslas)
    {
        const bool ahead = glm::dot(HeadingVector(p.Yaw), DirectionXZ(p.Position, gate.Center)) > 0.3f;
        // `ChargeTesla` comes last because it acts: only a gate in reach, ahead of the player or
        // around them, is asked, and a refusal costs no power.
        if (DistanceXZ(gate.Center, p.Position) > TeslaReach || !(ahead || gate.Contains(p.Position)) ||
            !m.ChargeTesla(gate.Id, TeslaCharge(m.Spec), TeslaCooldown(m.Spec)))
            continue;
        Power -= TeslaCost;
        Say(m, LineTesla);
        return true;
    }
    return false;
}

/// Never into a room with a locked door.
bool AiAnomaly::Gas(SiteMatch& m, const SitePlayer& p)
{
    if (Power < GasCost)
        return false;
    for (const AcidRoom& room : m.Map.AcidRooms)
    {
        const auto locked = [&](const SiteDoor& door) {
            return (door.CellA == room.Cell || door.CellB == room.Cell) && m.LockedUntil[door.Id] > 0.0f;
        };
        if (!room.Contains(p.Position) || std::ranges::any_of(m.Map.Doors, locked) || !m.Decontaminate(room.Id, GasAlarm(m.Spec)))
            continue;
        Power -= GasCost;
        Say(m, LineGas);
        return true;
    }
    return false;
}

/// The nearest door ahead of the player, but none of a room that is being gassed.
bool AiAnomaly::Lock(SiteMatch& m, const SitePlayer& p)
{
    if (Power < LockCost)
        return false;
    const SiteDoor* nearest = nullptr;
    float best = LockReach;
    for (const SiteDoor& door : m.Map.Doors)
    {
        const float away = DistanceXZ(door.Center, p.Position);
        if (away < 1.6f || away > best || door.Gate || m.Doors[door.Id] == DoorState::Broken ||
            m.Doors[door.Id] == DoorState::Locked || _doorReady[door.Id] > m.Elapsed ||
            glm::dot(HeadingVector(p.Yaw), DirectionXZ(p.Position, door.Center)) < 0.5f)
            continue;
        // The counterpart of the check in `Gas`: whichever of the two tricks comes first rules out
        // the other for that room.
        if (std::ranges::any_of(m.Map.AcidRooms, [&](const AcidRoom& room) {
                return (room.Cell == door.CellA || room.Cell == door.CellB) && m.AcidFloodAt[room.Id] >= 0.0f;
            }))
            continue;
        nearest = &door;
        best = away;
    }
    if (nearest == nullptr || !m.LockDoor(nearest->Id, LockSeconds(m.Spec)))
        return false;
    // At `T` 0.5 a lock lasts 9.5 s and the door is spared for 17.5 s, so 8 s lie between the end
    // of one lock and the next.
    _doorReady[nearest->Id] = m.Elapsed + LockSeconds(m.Spec) + 8.0f;
    Power -= LockCost;
    Say(m, LineLock);
    return true;
}

void AiAnomaly::Say(SiteMatch& m, Line line, bool always)
{
    if (!always && m.Elapsed < _nextLine)
        return;
    _nextLine = m.Elapsed + 6.0f;
    // Every line owns three values in a row: `LineTesla` is 2, so it sends 6, 7 or 8. Reordering
    // `Line` therefore changes what the event means.
    Tell(m, Event::AiSpoke, line * 3 + m.Rng().Range(0, 3));
}

void AiAnomaly::Smashed(SiteMatch& m, SitePlayer&, int camera)
{
    if (camera >= 0 && camera < static_cast<int>(_cameras.size()))
        _cameras[camera].Follows = nullptr;
    Say(m, LineSmashed);
}

}
