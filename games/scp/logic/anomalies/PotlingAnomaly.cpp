#include "games/scp/logic/anomalies/PotlingAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"

// A potling's life. What it does on players is in PotlingClinging.cpp.
namespace Zuvo::Games::Scp::Logic
{

void PotlingAnomaly::Climb(const SiteMatch& m, const Vec3& vase)
{
    State = Emerging;
    BornAt = m.Elapsed;
    _until = m.Time + EmergeSeconds;
    Face(2.0f * Position - vase, Around);
}

void PotlingAnomaly::Tick(SiteMatch& m, float dt)
{
    if (State == Crumbled)
        return;
    if (m.Elapsed - BornAt >= LifeSeconds(m.Spec))
    {
        Crumble(m);
        Tell(m, Event::Crumbled);
        return;
    }

    switch (State)
    {
    case Emerging:
        Param = static_cast<uint8_t>(std::clamp((1.0f - (_until - m.Time) / EmergeSeconds) * 255.0f, 0.0f, 255.0f));
        if (m.Time < _until)
            return;
        State = Roaming;
        break;
    case Prying:
        if (m.Doors[_door] == DoorState::Closed)
        {
            if (m.Time < _until)
                return;
            m.OpenDoor(_door);
        }
        State = _afterPrying;
        break;
    case Clinging: Hold(m); return;
    case Scattering:
        Param = Aged(m);
        if (m.Time < _until)
            Stroll(m, _goal, Speed(m.Spec) * dt, m.OpenDoors(), 0.5f);
        if (m.Time < _until && _goal)
            return;
        State = Roaming;
        _goal.reset();
        return;
    default: break;
    }

    Param = Aged(m);
    if (TryLatch(m))
        return;
    if (const std::optional<Vec3> prey = Sense(m))
    {
        _goal = prey;
        State = Hunting;
    }
    if (State == Hunting)
        Hunt(m, dt);
    else if (m.Time >= _restUntil)
        Roam(m, dt);
}

uint8_t PotlingAnomaly::Aged(const SiteMatch& m) const
{
    return static_cast<uint8_t>(std::clamp((m.Elapsed - BornAt) * 255.0f / LifeSeconds(m.Spec), 0.0f, 255.0f));
}

/// Back to roaming, after a pause.
void PotlingAnomaly::Rest(const SiteMatch& m, float seconds)
{
    State = Roaming;
    _goal.reset();
    _restUntil = m.Time + seconds;
}

std::optional<Vec3> PotlingAnomaly::Sense(SiteMatch& m)
{
    const Vec3 eye = Above(Height);
    const bool inside = InSpawnRoom(m.Map, Position);    // to the others that room is closed
    const auto open = [&](const Vec3& at) { return inside || !InSpawnRoom(m.Map, at); };
    const SitePlayer* seen = Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away <= SightRange && m.CanTake(p) && open(p.Position) && MadeOut(m, p, away, DarkSight) &&
               m.ClearLine(eye, p.Eye());
    });
    _sighted = seen != nullptr;
    if (_sighted)
        return seen->Position;
    const Noise* heard =
        Hear(m, eye, {.Open = 0.9f, .Muffled = 0.45f}, m.OpenDoors(), [&](const Noise& noise) { return open(noise.At); });
    return heard != nullptr ? std::optional(heard->At) : std::nullopt;
}

void PotlingAnomaly::Roam(SiteMatch& m, float dt)
{
    if (!_goal)
    {
        _goal = PickGoal(m);
        return;
    }
    if (PryAhead(m))
        return;
    Stroll(m, _goal, RoamSpeed * dt, OutsideDoors(m, Position), 0.5f);
    if (!_goal)
        Rest(m, 0.5f + 2.0f * m.Rng().NextFloat());
}

/// Near some player, or somewhere in the site.
std::optional<Vec3> PotlingAnomaly::PickGoal(SiteMatch& m) const
{
    if (m.Rng().NextFloat() < SeekShare)
        if (const SitePlayer* p = SomePlayer(
                m, [&](const SitePlayer& player) { return m.CanTake(player) && !InSpawnRoom(m.Map, player.Position); }))
        {
            const float x = m.Rng().Range(-4.0f, 4.0f), z = m.Rng().Range(-4.0f, 4.0f);
            const Vec3 spot = m.Map.NearestFloor(p->Position + Vec3(x, 0.0f, z));
            return InSpawnRoom(m.Map, spot) ? std::nullopt : std::optional(spot);
        }
    const SiteCell& cell = m.Map.Cells[m.Rng().Range(0, static_cast<int>(m.Map.Cells.size()))];
    const int x = cell.X * SiteSpec::CellSize + m.Rng().Range(2, 7);
    const int z = cell.Z * SiteSpec::CellSize + m.Rng().Range(2, 7);
    if (cell.Kind == RoomKind::Spawn || cell.Kind == RoomKind::Exit)
        return std::nullopt;
    return m.Map.NearestFloor(SiteMap::Center(x, z));
}

void PotlingAnomaly::Hunt(SiteMatch& m, float dt)
{
    if (PryAhead(m))
        return;
    if (_sighted && m.Time >= _pounceReadyAt && DistanceXZ(*_goal, Position) <= PounceRange)
    {
        _pounceUntil = m.Time + PounceSeconds;
        _pounceReadyAt = _pounceUntil + PounceCooldown;
    }
    const float speed = m.Time < _pounceUntil ? PounceSpeed : Speed(m.Spec);
    Stroll(m, _goal, speed * dt, OutsideDoors(m, Position), 0.4f);
    if (!_goal)
        Rest(m, 1.0f + m.Rng().NextFloat());
    TryLatch(m);
}

/// Whether it starts on a shut door between it and its goal.
bool PotlingAnomaly::PryAhead(SiteMatch& m)
{
    const Vec3 way = NextPoint(*_goal) - Position;
    if (LengthXZ(way) < 0.5f)
        return false;
    const OutsideDoors passes(m, Position);
    const auto shut = std::ranges::find_if(m.Map.Doors, [&](const SiteDoor& door) {
        const Vec3 to = door.Center - Position;
        if (std::abs(to.x) > 1.4f)
            return false;
        const float away = LengthXZ(to);
        return away <= 1.4f && away >= 0.001f && m.Doors[door.Id] == DoorState::Closed && passes(door.Id) &&
               to.x * way.x + to.z * way.z >= 0.5f * away * LengthXZ(way) && !m.DoorHeld(door.Id);
    });
    if (shut == m.Map.Doors.end())
        return false;
    _door = shut->Id;
    _afterPrying = State;
    State = Prying;
    _until = m.Time + PrySeconds(m.Spec);
    Face(shut->Center, Around);
    TellAt(m, shut->Center, Event::AnomalyMoved, _door);
    return true;
}

}
