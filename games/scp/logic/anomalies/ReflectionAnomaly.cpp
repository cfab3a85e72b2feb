/*
 * Moves a dot within its mirror and from one mirror to another. Each step settles first whether
 * the dot is gone, in the dark or fleeing, then tries the urgent jumps, and otherwise pursues the
 * nearest suitable player or drifts back to its resting place. Jumps go through JumpTo, which
 * starts the wait that the next step's jumps respect, while a scream overrides that wait. Ref,
 * _offset and Position describe one place together, and Ref also indexes the map's mirrors, so a
 * mirror's Id has to equal its index.
 */
#include "games/scp/logic/anomalies/ReflectionAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/AllOf.h"
#include "games/scp/logic/anomalies/Senses.h"

// How a dot moves. What it does to eyes is in ReflectionGaze.cpp.
namespace Zuvo::Games::Scp::Logic
{

namespace
{

/// A point just before the glass.
Vec3 Before(const SiteMirror& mirror, const Vec3& at) { return at + mirror.Normal * 0.08f; }

}

ReflectionAnomaly::ReflectionAnomaly(const SiteMirror& mirror, float offset, bool keeper)
    : Anomaly(AnomalyKind::Reflection), _keeper(keeper)
{
    Put(mirror, offset);
}

// Sets mirror, offset, position and heading together, so that they can't disagree. An offset
// beyond the glass ends at its rim. State is left to the caller.
void ReflectionAnomaly::Put(const SiteMirror& mirror, float offset)
{
    _offset = std::clamp(offset, -mirror.HalfWidth, mirror.HalfWidth);
    Position = mirror.At(_offset);
    Yaw = HeadingOf(mirror.Normal);
    Ref = static_cast<uint16_t>(mirror.Id);
}

void ReflectionAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    // The first step after the breach only sets the moment, so dots don't wander at once.
    if (_wanderAt <= 0.0f)
        _wanderAt = m.Elapsed + WanderEvery(m.Spec);
    // Runs before the test for Gone, since a keeper that is gone still has to mind the eyes. It
    // may also put this very dot into an eye, and the test then ends its step.
    if (_keeper)
        Eyes(m, dt);
    if (State == Gone)
        return;
    if (!m.MirrorLit(Ref, Position))
    {
        State = Dark;
        return;
    }
    if (m.Elapsed < _fleeUntil)
    {
        State = Fleeing;
        return;
    }
    // Ends Jumped after one step, and Dark or Fleeing once their cause is over. Resting is kept
    // until Pursue or Rest decides anew.
    if (State != Resting)
        State = Creeping;
    if (m.Elapsed >= _jumpReadyAt && (FleesThreat(m) || JumpsIntoSight(m)))
        return;
    if (const SitePlayer* p = Seek(m))
        Pursue(m, *p, dt);
    else
        Rest(m, dt);
}

/// The first player who is about to smash its mirror drives it away, unless that player looks at it.
bool ReflectionAnomaly::FleesThreat(SiteMatch& m)
{
    // The reach grows by the mirror's full width, as the player may stand at one end and the dot
    // be at the other. A half width of 0.6 m gives 3.7 m. This cheap test spares the costlier ones
    // after it.
    const float close = ThreatReach + 2.0f * m.Map.Mirrors[Ref].HalfWidth;
    const auto threat = std::ranges::find_if(m.Players, [&](const SitePlayer& p) {
        return p.InSite() && DistanceXZ(p.Position, Position) <= close && m.MirrorInReach(p, ThreatReach) == Ref &&
               Gazed(m, p) != this;
    });
    if (threat == m.Players.end())
        return false;
    const SiteMirror* away = FarthestFrom(m, threat->Eye());
    if (away != nullptr)
        JumpTo(m, *away, RestAt(*away));
    return away != nullptr;
}

const SiteMirror* ReflectionAnomaly::FarthestFrom(const SiteMatch& m, const Vec3& from) const
{
    const SiteMirror* farthest = nullptr;
    // Starts with the present distance, so a jump has to gain some, and null means that staying is
    // best.
    float best = glm::distance(Position, from);
    for (const SiteMirror& mirror : m.Map.Mirrors)
    {
        const Vec3 landing = mirror.At(RestAt(mirror));
        const float away = glm::distance(landing, from);
        if (away <= best || !CanReach(m, mirror, landing) || Taken(m, mirror.Id))
            continue;
        farthest = &mirror;
        best = away;
    }
    return farthest;
}

/// To where somebody looks into another mirror.
bool ReflectionAnomaly::JumpsIntoSight(SiteMatch& m)
{
    const SiteMirror* to = nullptr;
    float offset = 0.0f, best = std::numeric_limits<float>::max();
    const float farthest = JumpRange(m.Spec) + GazeReach(m.Spec) + 2.0f;    // of players who look into a mirror within reach
    for (const SitePlayer& p : m.Players)
    {
        if (DistanceXZ(p.Position, Position) > farthest || !m.CanTake(p) || p.Dots > 0.0f || !p.EyesOpen())
            continue;
        for (const SiteMirror& mirror : m.Map.Mirrors)
        {
            // The landing is the very point that the player looks at. Among all players and
            // mirrors the one closest to the player's eyes wins.
            const std::optional<float> gaze = GazeOn(mirror, p, GazeReach(m.Spec));
            if (!gaze || !mirror.Faces(p.Position, 0.25f))
                continue;
            const Vec3 landing = mirror.At(*gaze);
            const float away = glm::distance(landing, p.Eye());
            if (away >= best || Taken(m, mirror.Id) || !CanReach(m, mirror, landing) ||
                !m.ClearLine(p.Eye(), Before(mirror, landing)))
                continue;
            to = &mirror;
            offset = *gaze;
            best = away;
        }
    }
    if (to != nullptr)
        JumpTo(m, *to, offset);
    return to != nullptr;
}

const SitePlayer* ReflectionAnomaly::Seek(const SiteMatch& m) const
{
    const SiteMirror& mirror = m.Map.Mirrors[Ref];
    const Vec3 from = Before(mirror, Position);
    const SitePlayer* nearest = nullptr;
    float best = SeekRange(m.Spec);
    for (const SitePlayer& p : m.Players)
    {
        const float away = glm::distance(from, p.Eye());
        if (away >= best || p.Dots > 0.0f || !m.CanTake(p) || !mirror.Faces(p.Position, 0.15f) || !m.ClearLine(from, p.Eye()))
            continue;
        nearest = &p;
        best = away;
    }
    return nearest;
}

void ReflectionAnomaly::Pursue(SiteMatch& m, const SitePlayer& p, float dt)
{
    State = Creeping;
    const SiteMirror& mirror = m.Map.Mirrors[Ref];
    // Looks 2 m beyond the reach of a gaze, so the dot is already creeping to the right spot when
    // the player comes closer. Without a gaze it tries a nearer mirror, or else creeps to the
    // point across from the player.
    const std::optional<float> gaze = GazeOn(mirror, p, GazeReach(m.Spec) + 2.0f);
    if (!gaze && m.Elapsed >= _jumpReadyAt && JumpsToward(m, p))
        return;
    Creep(mirror, gaze.value_or(mirror.Across(p.Position)), CreepSpeed(m.Spec) * dt);
}

/// Into a mirror that is at least a metre closer to the player.
bool ReflectionAnomaly::JumpsToward(SiteMatch& m, const SitePlayer& p)
{
    const SiteMirror* to = nullptr;
    // From 6 m away, only a landing closer than 5 m will do. Without this margin it could hop
    // between mirrors for next to nothing.
    float best = glm::distance(Position, p.Eye()) - 1.0f;
    for (const SiteMirror& mirror : m.Map.Mirrors)
    {
        const Vec3 landing = mirror.At(mirror.Across(p.Position));
        const float away = glm::distance(landing, p.Eye());
        if (away >= best || !mirror.Faces(p.Position, 0.15f) || Taken(m, mirror.Id) || !CanReach(m, mirror, landing) ||
            !m.ClearLine(Before(mirror, landing), p.Eye()))
            continue;
        to = &mirror;
        best = away;
    }
    if (to != nullptr)
        JumpTo(m, *to, to->Across(p.Position));
    return to != nullptr;
}

void ReflectionAnomaly::Rest(SiteMatch& m, float dt)
{
    const SiteMirror& mirror = m.Map.Mirrors[Ref];
    Creep(mirror, RestAt(mirror), 0.5f * CreepSpeed(m.Spec) * dt);
    State = std::abs(_offset - RestAt(mirror)) < 0.02f ? Resting : Creeping;
    if (m.Elapsed < std::max(_wanderAt, _jumpReadyAt))
        return;
    // Set before the attempt, so a dot that finds no mirror also waits for the next one: 7 to 13 s
    // at T 0.
    _wanderAt = m.Elapsed + m.Rng().Range(0.7f, 1.3f) * WanderEvery(m.Spec);
    Wander(m);
}

void ReflectionAnomaly::Wander(SiteMatch& m)
{
    const int count = static_cast<int>(m.Map.Mirrors.size());
    // A random start and one round through the list: with 5 mirrors and a start at 3 it asks 3, 4,
    // 0, 1, 2 and takes the first that fits.
    const int first = m.Rng().Range(0, count);
    for (int i = 0; i < count; ++i)
    {
        const SiteMirror& mirror = m.Map.Mirrors[(first + i) % count];
        if (!CanReach(m, mirror, mirror.At(RestAt(mirror))) || Taken(m, mirror.Id))
            continue;
        JumpTo(m, mirror, RestAt(mirror));
        return;
    }
}

bool ReflectionAnomaly::CanReach(const SiteMatch& m, const SiteMirror& to, const Vec3& landing) const
{
    const Vec3 from = Before(m.Map.Mirrors[Ref], Position), end = Before(to, landing);
    const float away = glm::distance(from, end);
    // At T 0 a jump of 2.2 m may go round a corner, one of 4 m needs a clear line, and one of 6 m
    // is too far. The light is asked at the landing, not for the mirror as a whole.
    return to.Id != Ref && away <= JumpRange(m.Spec) && (away <= CornerRange || m.ClearLine(from, end)) &&
           m.MirrorLit(to.Id, landing);
}

bool ReflectionAnomaly::Taken(const SiteMatch& m, int mirror) const
{
    // Dots in the dark or in flight still hold their mirror; only Gone frees it.
    return std::ranges::any_of(AllOf<ReflectionAnomaly>(m, AnomalyKind::Reflection), [&](const ReflectionAnomaly& dot) {
        return &dot != this && dot.State != Gone && dot.Ref == mirror;
    });
}

void ReflectionAnomaly::JumpTo(SiteMatch& m, const SiteMirror& to, float offset)
{
    Put(to, offset);
    State = Jumped;
    _jumpReadyAt = m.Elapsed + JumpEvery(m.Spec);
    Tell(m, Event::DotJumped, to.Id);
}

void ReflectionAnomaly::Creep(const SiteMirror& mirror, float offset, float meters)
{
    _offset = MoveTowards(_offset, offset, meters);
    Position = mirror.At(_offset);
}

void ReflectionAnomaly::Screamed(SiteMatch& m, SitePlayer& p)
{
    if (State == Gone || !m.Clock.Breached)
        return;
    const bool clear = m.ClearLine(Before(m.Map.Mirrors[Ref], Position), p.Eye());
    if (glm::distance(Position, p.Eye()) > (clear ? ScreamReach : ScreamReach / 2.0f))
        return;
    // Noted for a dot in the dark too: if its light returns before this moment, it spends the rest
    // of the time fleeing.
    _fleeUntil = m.Elapsed + FleeSeconds(m.Spec);
    if (State == Dark)
        return;
    if (const SiteMirror* away = FarthestFrom(m, p.Eye()))
        JumpTo(m, *away, RestAt(*away));
    // Set after JumpTo, which leaves Jumped behind. Ref in the event is by now the mirror it fled
    // to, or the old one if none was farther away.
    State = Fleeing;
    Tell(m, Event::DotFled, p, Ref);
}

bool ReflectionAnomaly::MirrorShattered(SiteMatch&, SitePlayer*, int mirror)
{
    if (State == Gone || Ref != mirror)
        return false;
    // The dot only changes its State and isn't removed here, so a keeper goes on with its part.
    State = Gone;
    return true;
}

}
