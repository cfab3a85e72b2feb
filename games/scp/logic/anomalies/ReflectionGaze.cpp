/*
 * Works out which players look at dots and what comes of it. The keeper's Eyes goes through the
 * players: a look fills Glance until Infect moves the dot from its mirror into the eye, and from
 * then on DotsGrow raises Dots until the player is taken. Dots above 0 is what separates the two
 * phases. Meanwhile Spread may spawn new dots, up to a cap.
 */
#include <algorithm>

#include "games/scp/logic/anomalies/ReflectionAnomaly.h"
#include "games/scp/logic/anomalies/AllOf.h"
#include "games/scp/logic/anomalies/Senses.h"

// What looking at dots does to players. The keeper's step runs it for everybody.
namespace Zuvo::Games::Scp::Logic
{

std::optional<float> ReflectionAnomaly::GazeOn(const SiteMirror& mirror, const SitePlayer& p, float reach)
{
    constexpr float Slack = 0.4f;    // beside the glass

    const Vec3 eye = p.Eye() - mirror.Center;
    // Distance of the eye from the plane of the glass; zero or less is behind it.
    const float before = glm::dot(eye, mirror.Normal);
    if (before <= 0.0f || before > reach || std::abs(glm::dot(eye, mirror.Along)) > reach + mirror.HalfWidth + Slack)
        return std::nullopt;    // too far off, wherever the player looks
    const Vec3 forward = HeadingVector(p.Yaw);
    // Cosine of the angle between the gaze and the way straight into the glass. Only Yaw counts,
    // not looking up or down. At 1.5 m and 60 degrees aside it is 0.5, so the gaze travels 1.5 /
    // 0.5 = 3 m. The lower limit also keeps the division from zero.
    const float towards = -glm::dot(forward, mirror.Normal);
    if (towards < 0.25f || before / towards > reach)
        return std::nullopt;
    const float offset = glm::dot(eye + forward * (before / towards), mirror.Along);
    if (std::abs(offset) > mirror.HalfWidth + Slack)
        return std::nullopt;
    // A gaze just beside the glass counts as its rim: with a half width of 0.6 m, 0.9 becomes 0.6,
    // while 1.1 was refused above.
    return std::clamp(offset, -mirror.HalfWidth, mirror.HalfWidth);
}

int ReflectionAnomaly::Count(const SiteMatch& m)
{
    return static_cast<int>(std::ranges::count_if(AllOf<ReflectionAnomaly>(m, AnomalyKind::Reflection),
                                                  [](const ReflectionAnomaly& dot) { return dot.State != Gone; }));
}

void ReflectionAnomaly::Eyes(SiteMatch& m, float dt)
{
    for (SitePlayer& p : m.Players)
    {
        if (!p.InSite())
            continue;
        if (p.Dots > 0.0f)
        {
            DotsGrow(m, p, dt);
            continue;
        }
        ReflectionAnomaly* dot = m.CanTake(p) ? Gazed(m, p) : nullptr;
        if (dot == nullptr)
        {
            p.Glance = std::max(0.0f, p.Glance - GlanceFade * dt);
            continue;
        }
        // At T 0 this fills in 1.6 s of looking. Gazed returns one dot, so several in view don't
        // make it faster.
        p.Glance = std::min(100.0f, p.Glance + 100.0f * dt / GlanceSeconds(m.Spec));
        if (p.Glance >= 100.0f)
            Infect(m, p, *dot);
    }
}

void ReflectionAnomaly::DotsGrow(SiteMatch& m, SitePlayer& p, float dt)
{
    p.Glance = 0.0f;
    p.Dots = std::min(100.0f, p.Dots + 100.0f * dt / DotsSeconds(m.Spec));
    Spread(m, p);
    // Dots stays at 100 while the player can't be taken, and the test is repeated each step.
    if (p.Dots < 100.0f || !m.CanTake(p))
        return;
    TellAt(m, p.Position, Event::Blinded, p);
    m.Take(p, this);
}

ReflectionAnomaly* ReflectionAnomaly::Gazed(const SiteMatch& m, const SitePlayer& p)
{
    if (!p.EyesOpen())
        return nullptr;
    const float reach = GazeReach(m.Spec);
    for (ReflectionAnomaly& dot : AllOf<ReflectionAnomaly>(m, AnomalyKind::Reflection))
    {
        const SiteMirror& mirror = m.Map.Mirrors[dot.Ref];
        // Relies on the order of the State values: those after Jumped can't be caught by a gaze.
        // The first dot that fits is returned, not the nearest.
        if (dot.State <= Jumped && glm::distance(p.Eye(), dot.Position) <= reach && mirror.Faces(p.Position, 0.25f) &&
            SiteMatch::InCone(p.Eye(), p.Yaw, dot.Position, reach, GazeHalfAngle) &&
            m.ClearLine(p.Eye(), dot.Position + mirror.Normal * 0.05f))
            return &dot;
    }
    return nullptr;
}

void ReflectionAnomaly::Infect(SiteMatch& m, SitePlayer& p, ReflectionAnomaly& dot)
{
    dot.State = Gone;
    // Anything above 0 hands the player over to DotsGrow from the next step on.
    p.Dots = 1.0f;
    p.Glance = 0.0f;
    p.SpreadReadyAt = m.Elapsed + SpreadEvery(m.Spec);
    dot.Tell(m, Event::DotInEye, p, dot.Ref);
}

/// A player with dots in the eye leaves one in a free mirror that they look into.
void ReflectionAnomaly::Spread(SiteMatch& m, SitePlayer& p)
{
    if (m.Spec.Stage < SpreadFrom || m.Elapsed < p.SpreadReadyAt || !p.EyesOpen() || Count(m) >= DotCap(m.Spec))
        return;
    for (const SiteMirror& mirror : m.Map.Mirrors)
    {
        const float offset = mirror.Across(p.Position);
        const Vec3 point = mirror.At(offset);
        if (glm::distance(point, p.Eye()) > SpreadReach || !mirror.Faces(p.Position, 0.25f) || Taken(m, mirror.Id) ||
            !SiteMatch::InCone(p.Eye(), p.Yaw, point, SpreadReach, 30.0f) || !m.MirrorLit(mirror.Id, point) ||
            !m.ClearLine(p.Eye(), point + mirror.Normal * 0.05f))
            continue;
        auto dot = std::make_unique<ReflectionAnomaly>(mirror, offset, false);
        dot->State = Creeping;
        // Keeps the new dot from jumping off at once.
        dot->_jumpReadyAt = m.Elapsed + JumpEvery(m.Spec);
        const Anomaly& spread = m.Spawn(std::move(dot));
        // The wait starts only after a success; until then the player's mirrors are tried in each
        // step.
        p.SpreadReadyAt = m.Elapsed + SpreadEvery(m.Spec);
        m.Emit({.Kind = Event::Spread, .Player = p.Id, .Value = mirror.Id, .Anomaly = spread.Id, .At = point});
        return;
    }
}

}
