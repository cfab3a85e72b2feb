#include "games/scp/logic/anomalies/MaloAnomaly.h"

#include <algorithm>

namespace Zuvo::Games::Scp::Logic
{

void MaloAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    Follow(m, dt);
    for (SitePlayer& p : m.Players)
    {
        if (p.InSite())
            Expose(m, p, dt);
        _tracks[p].Was = p.Exposure;
    }
}

void MaloAnomaly::Follow(SiteMatch& m, float dt)
{
    _target = nullptr;
    for (SitePlayer& p : m.Players)
        if (p.InSite() && p.Exposure >= LiveFrom && (_target == nullptr || p.Exposure >= _target->Exposure))
            _target = &p;
    if (_target == nullptr)
    {
        State = Away;
        return;
    }
    // It stands still while its target has visions and looks at it.
    if (State == Away || _target->Exposure < Visions || !InSight(m, *_target))
    {
        const Vec3 way = Behind(m, *_target) - Position;
        const float away = LengthXZ(way);
        if (State == Away || away > 7.0f)
            Position += way;
        else if (away > 0.001f)
            Position += way * std::min(1.0f, FollowSpeed * dt / away);
        State = Following;
    }
    Face(_target->Position, Around);
}

bool MaloAnomaly::InSight(const SiteMatch& m, const SitePlayer& p) const
{
    const Vec3 head = Above(Height - 0.3f);
    return State == Following && p.Alive() && DistanceXZ(p.Position, Position) > 0.5f &&
           SiteMatch::InCone(p.Eye(), p.Yaw, head, SightRange, SiteMatch::ViewHalfAngle) && m.ClearLine(p.Eye(), head);
}

void MaloAnomaly::Expose(SiteMatch& m, SitePlayer& p, float dt)
{
    Track& track = _tracks[p];
    const float every = PhotoEvery(m.Spec);
    Where(m, p, track, dt);
    if (p.Exposure >= Visions && InSight(m, p))
        p.Exposure += SightGain * dt;
    if (track.NextPhoto < 0.0f)
        track.NextPhoto = m.Elapsed + every * (0.5f + 0.5f * m.Rng().NextFloat());
    if (p.PhoneOff)
    {
        track.NextPhoto += dt;
        if (p.Exposure < Visions)
            p.Exposure = std::max(0.0f, p.Exposure - Recovery(m.Spec) * dt);
    }
    else if (m.Elapsed >= track.NextPhoto)
    {
        Snap(m, p);
        track.NextPhoto = m.Elapsed + every * (0.8f + 0.4f * m.Rng().NextFloat());
    }
    p.Exposure = std::min(100.0f, p.Exposure);
    if (track.Was < Visions && p.Exposure >= Visions)
        TellAt(m, p.Position, Event::Visions, p);
    if (p.Exposure >= 100.0f)
        m.Take(p, this);
}

void MaloAnomaly::Snap(SiteMatch& m, SitePlayer& p)
{
    if (p.Exposure >= LiveFrom)
    {
        TellAt(m, &p == _target ? Position : Behind(m, p), Event::Photo, p, LivePhoto);
        p.Exposure += LiveGain;
        return;
    }
    const bool recent = p.Exposure >= RecentFrom;
    const int cell = recent ? RecentCell(m, _tracks[p]) : OftenCell(_tracks[p]);
    const SiteCell& shown = m.Map.Cells[cell >= 0 ? cell : m.Map.SpawnCell];
    const int x = shown.X * SiteSpec::CellSize + m.Rng().Range(2, 7);
    const int z = shown.Z * SiteSpec::CellSize + m.Rng().Range(2, 7);
    TellAt(m, m.Map.NearestFloor(SiteMap::Center(x, z)), Event::Photo, p, recent ? RecentPhoto : OftenPhoto);
    p.Exposure += recent ? RecentGain : OftenGain;
}

/// Where there is room behind the player; else where the player stands.
Vec3 MaloAnomaly::Behind(const SiteMatch& m, const SitePlayer& p)
{
    for (float gap : BehindGaps)
        for (float turn : BehindTurns)
        {
            const Vec3 spot = p.Position + HeadingVector(p.Yaw + turn) * gap;
            if (m.Map.OnFloor(spot) && m.Map.ClearLine(p.Position, spot, m.OpenDoors(), true))
                return spot;
        }
    return p.Position;
}

void MaloAnomaly::Where(const SiteMatch& m, const SitePlayer& p, Track& track, float dt)
{
    const SiteCell* cell = m.Map.CellAt(p.Position);
    const int now = cell != nullptr ? cell->Index : -1;
    if (now != track.Cell && track.Cell >= 0)
    {
        std::shift_right(track.Left.begin(), track.Left.end(), 1);
        track.Left.front() = {track.Cell, m.Elapsed};
    }
    track.Cell = now;
    track.Seconds.resize(m.Map.Cells.size());
    if (now >= 0)
        track.Seconds[now] += dt;
}

/// Never the one where the player is.
int MaloAnomaly::OftenCell(const Track& track)
{
    int often = -1;
    for (int cell = 0; cell < static_cast<int>(track.Seconds.size()); ++cell)
        if (cell != track.Cell && track.Seconds[cell] > (often < 0 ? 0.0f : track.Seconds[often]))
            often = cell;
    return often;
}

int MaloAnomaly::RecentCell(const SiteMatch& m, const Track& track)
{
    for (const Visit& visit : track.Left)
        if (visit.Cell < 0 || m.Elapsed - visit.LeftAt > RecentSeconds)
            break;
        else if (visit.Cell != track.Cell)
            return visit.Cell;
    return OftenCell(track);
}

}
