#include "games/scp/logic/anomalies/DoctorAnomaly.h"

#include "games/scp/logic/anomalies/PatientAnomaly.h"
#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void DoctorAnomaly::Tick(SiteMatch& m, float dt)
{
    RaisePatients(m);
    if (!m.Clock.Breached)
        return;
    if (State == Curing)
    {
        if (m.Time < _until)
            return;
        State = Wandering;
        _wander.reset();
    }
    if (_opening >= 0)
    {
        if (m.Time < _openAt)
            return;
        m.OpenDoor(_opening);
        _opening = -1;
    }

    const Vec3 eye = Above(1.7f);
    SitePlayer* seen = Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away < SenseRange && m.CanTake(p) && m.ClearLine(eye, p.Eye());
    });
    if (seen != nullptr)
    {
        _prey = seen;
        _lastSeen = seen->Position;
        _lastSeenAt = m.Time;
        State = Pursuing;
    }
    if (State == Pursuing)
        Pursue(m, dt);
    else
        Wander(m, dt);
}

void DoctorAnomaly::RaisePatients(SiteMatch& m)
{
    for (size_t i = _patients.size(); i-- > 0;)
    {
        if (m.Time < _patients[i].RisesAt)
            continue;
        auto patient = std::make_unique<PatientAnomaly>();
        patient->Position = _patients[i].At;
        patient->Yaw = m.Rng().Range(0.0f, 360.0f);
        m.Spawn(std::move(patient));
        _patients.erase(_patients.begin() + static_cast<std::ptrdiff_t>(i));
        ++_risen;
    }
}

void DoctorAnomaly::Pursue(SiteMatch& m, float dt)
{
    const bool free = m.CanTake(_prey);
    if (free && DistanceXZ(_prey->Position, Position) <= TakeReach)
        Cure(m);
    else if (free && m.Time - _lastSeenAt <= LoseAfter)
    {
        if (!OpensAhead(m, _lastSeen))
            Walk(m, _lastSeen, PursueSpeed(m.Spec) * dt, UnlockedDoors{m}, TakeReach / 2.0f);
    }
    else
    {
        State = Wandering;
        _wander.reset();
        _prey = nullptr;
    }
}

void DoctorAnomaly::Cure(SiteMatch& m)
{
    Seize(m, *_prey);
    if (_prey->Down && _risen + static_cast<int>(_patients.size()) < MaxPatients(m.Spec))
        _patients.push_back({m.Map.NearestFloor(_prey->Position), m.Time + RiseAfter});
    _prey = nullptr;
    State = Curing;
    _until = m.Time + 2.5f;
}

void DoctorAnomaly::Wander(SiteMatch& m, float dt)
{
    if (!_wander)
    {
        const SiteCell& cell = m.Map.Cells[m.Rng().Range(0, static_cast<int>(m.Map.Cells.size()))];
        if (cell.Kind != RoomKind::Exit)
            _wander = cell.Center();
    }
    else if (!OpensAhead(m, *_wander))
        Stroll(m, _wander, WanderSpeed * dt, UnlockedDoors{m}, 0.5f);
}

bool DoctorAnomaly::OpensAhead(const SiteMatch& m, const Vec3& goal)
{
    const SiteDoor* door = DoorAhead(m, Position, NextPoint(goal), 1.8f);
    if (door == nullptr)
        return false;
    _opening = door->Id;
    _openAt = m.Time + 0.7f;
    return true;
}

}
