/*
 * Runs a brute that acid drives off for a time instead of killing it. Acid starts Dissolving, Tick
 * then lets it sink and later emerge, and between these it leaves the movement to the inherited
 * Prowl. Doses links the two, as each dose shortens the next absence.
 */
#include "games/scp/logic/anomalies/ReptileAnomaly.h"

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void ReptileAnomaly::Tick(SiteMatch& m, float dt)
{
    // Param has only 8 bits, so the count stops at 255 there while Doses goes on.
    Param = static_cast<uint8_t>(std::min(255, Doses));
    if (!m.Clock.Breached)
        return;
    if (State == Dissolving || State == Submerged)
    {
        if (m.Time < _until)
            return;
        if (State == Dissolving)
        {
            Sink(m);
            return;
        }
        CalmDown();
        Tell(m, Event::Emerged);
        return;
    }
    Prowl(m, dt,
          {.TakeReach = TakeReach,
           .EatSeconds = EatSeconds,
           .Eating = Eating,
           .BashReach = 2.0f,
           .BashSeconds = BashSeconds(m.Spec),
           .RoamSpeed = RoamSpeed,
           .HuntSpeed = HuntSpeed(m.Spec),
           .StopShort = 0.85f});
}

void ReptileAnomaly::Sink(SiteMatch& m)
{
    const float seconds = DownSeconds(m.Spec, Doses);
    State = Submerged;
    // Moved while it is absent, so it emerges at its start and not in the acid room.
    Position = m.Map.AnomalyStart;
    ForgetRoute();
    _until = m.Time + seconds;
    Tell(m, Event::Submerged, static_cast<int>(std::ceil(seconds)));
}

/// It knows nothing of the room where players start.
std::optional<Vec3> ReptileAnomaly::Sense(SiteMatch& m)
{
    // Sight goes before hearing. Smell still needs a clear line, and prey or noises in the
    // players' first room are passed over.
    const Vec3 eye = Above(1.2f);
    const SitePlayer* prey = Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away <= SightRange && m.CanTake(p) && !InSpawnRoom(m.Map, p.Position) && m.ClearLine(eye, p.Eye()) &&
               MadeOut(m, p, away, SmellRange);
    });
    if (prey != nullptr)
        return prey->Position;
    const Noise* heard = Hear(m, eye, {.Open = 0.8f, .Muffled = 0.4f, .PlayersOnly = false}, m.OpenDoors(),
                              [&](const Noise& noise) { return !InSpawnRoom(m.Map, noise.At); });
    return heard != nullptr ? std::optional(heard->At) : std::nullopt;
}

void ReptileAnomaly::Acid(SiteMatch& m, const AcidRoom& room)
{
    // A dose counts once, however often acid is reported while it dissolves.
    if (State == Dissolving || State == Submerged || !room.Contains(Position))
        return;
    ++Doses;
    CalmDown();
    // Set after CalmDown, so that Dissolving is what remains.
    State = Dissolving;
    _until = m.Time + DissolveSeconds;
    Tell(m, Event::Repelled, Doses);
}

}
