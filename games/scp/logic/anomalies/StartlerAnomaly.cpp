/*
 * Jumps from place to place while nobody looks, either to right behind a player or, at times, into
 * plain view. Each step lets nerves recover, then settles what the players see, and only an unseen
 * step may lead to a move. Nerve counts fright, so higher is worse, and a startle that brings it
 * to 100 takes the player. _target is set while the state is Behind, and Seen and Release rely on
 * that.
 */
#include "games/scp/logic/anomalies/StartlerAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void StartlerAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
    {
        State = Contained;
        return;
    }
    if (State == Contained)
        State = Reaching;
    Calm(m, dt);
    if (Seen(m))
    {
        _unseenFor = 0.0f;
        return;
    }
    _unseenFor += dt;
    const float stayed = m.Elapsed - _movedAt;
    // Behind a player only the time spent there counts; elsewhere it must be both unseen and
    // settled long enough. At T = 0.5 that is 10 s behind a player, else 0.6 s unseen and 4.5 s
    // since the last move.
    if (State == Behind ? stayed >= LingerSeconds(m.Spec) : _unseenFor >= MoveAfter(m.Spec) && stayed >= MoveEvery(m.Spec))
        Move(m);
}

void StartlerAnomaly::Calm(SiteMatch& m, float dt)
{
    for (SitePlayer& p : m.Players)
    {
        if (!p.Alive() || p.Nerve <= 0.0f)
            continue;
        const bool company = std::ranges::any_of(m.Players, [&](const SitePlayer& other) {
            return &other != &p && other.Alive() && DistanceXZ(other.Position, p.Position) <= CompanyReach &&
                   m.ClearLine(p.Eye(), other.Eye());
        });
        p.Nerve = std::max(0.0f, p.Nerve - (company ? CompanyRecovery : Recovery) * dt);
    }
}

bool StartlerAnomaly::Seen(SiteMatch& m)
{
    bool seen = false, byTarget = false;
    const SitePlayer* warner = nullptr;
    for (SitePlayer& p : m.Players)
    {
        if (!m.Sees(p, Above(SeenHeight)))
            continue;
        seen = true;
        if (&p == _target)
            byTarget = true;
        else if (warner == nullptr)
            warner = &p;
        // Each player is frightened once per lounge, however long they look; Move clears the
        // marks.
        if (State == Lounging && _loungeSeen[p] == 0)
        {
            _loungeSeen[p] = 1;
            p.Nerve = std::min(100.0f, p.Nerve + LoungeFright);
        }
    }
    if (State != Behind)
        return seen;

    if (!_target->Alive())
    {
        Release();
        return seen;
    }
    // Handled before the startle below, so a warner who sees it in the same step as the target
    // still spares the target.
    if (warner != nullptr && !_target->Warned)
    {
        _target->Warned = true;
        Tell(m, Event::Warned, *_target, warner->Number);
    }
    // BehindGap is 1.2 m, so a target that turns on the spot is well within this range. A look
    // from farther off leaves it standing there.
    if (byTarget && DistanceXZ(_target->Position, Position) <= StartleRange)
    {
        if (!_target->Warned)
            Startle(m, *_target);
        Release();
    }
    return seen;
}

void StartlerAnomaly::Release()
{
    _target->Warned = false;
    _target = nullptr;
    State = Reaching;
    Param = 0;
}

void StartlerAnomaly::Move(SiteMatch& m)
{
    SitePlayer* p = Pick(m);
    if (p == nullptr)
        return;
    // The old target loses its warning here, before Lounge or the lines below replace _target.
    if (_target != nullptr)
        _target->Warned = false;
    // Reset before a spot is found, so a failed try waits the full time again instead of searching
    // every step.
    _unseenFor = 0.0f;
    _movedAt = m.Elapsed;
    _loungeSeen.Forget();
    if (m.Rng().Chance(LoungeChance(m.Spec)) && Lounge(m, *p))
        return;
    const std::optional<Vec3> spot = BehindOf(m, *p);
    if (!spot)
        return;
    Position = *spot;
    Face(p->Position, Around);
    _target = p;
    p->Warned = false;
    State = Behind;
    Param = 0;
}

/// Rather somebody whom nobody watches, and not the same one again.
SitePlayer* StartlerAnomaly::Pick(SiteMatch& m)
{
    SitePlayer* pick = nullptr;
    float highest = std::numeric_limits<float>::lowest();
    for (SitePlayer& p : m.Players)
    {
        if (!m.CanTake(p) || InSpawnRoom(m.Map, p.Position))
            continue;
        const bool watched = std::ranges::any_of(
            m.Players, [&](const SitePlayer& other) { return &other != &p && m.Sees(other, p.Position + Up); });
        // Unwatched players score 10 to 16 and watched ones 0 to 6. The last target loses 4, so
        // unwatched it still has at least 6, and a lone player can be picked again.
        const float score = (watched ? 0.0f : 10.0f) + 6.0f * m.Rng().NextFloat() - (&p == _target ? 4.0f : 0.0f);
        if (score > highest)
        {
            pick = &p;
            highest = score;
        }
    }
    return pick;
}

std::optional<Vec3> StartlerAnomaly::BehindOf(const SiteMatch& m, const SitePlayer& p)
{
    // Straight behind is tried first, then 25 and 50 degrees to either side, for a player with
    // their back to a wall.
    for (float turn : BehindTurns)
    {
        const Vec3 spot = p.Position + HeadingVector(p.Yaw + turn) * BehindGap;
        if (m.Map.OnFloor(spot) && !InSpawnRoom(m.Map, spot) && m.Map.ClearLine(p.Position, spot, m.OpenDoors(), true))
            return spot;
    }
    return std::nullopt;
}

/// In plain view of the player.
bool StartlerAnomaly::Lounge(SiteMatch& m, const SitePlayer& p)
{
    // Eight random spots within 35 degrees of the player's view; if none fits, Move goes on to
    // look for a spot behind.
    for (int i = 0; i < 8; ++i)
    {
        const Vec3 way = HeadingVector(p.Yaw + m.Rng().Range(-35.0f, 35.0f));
        const Vec3 spot = p.Position + way * m.Rng().Range(4.0f, 6.5f);
        if (!m.Map.OnFloor(spot) || InSpawnRoom(m.Map, spot) || !m.ClearLine(p.Eye(), spot))
            continue;
        Position = spot;
        Face(p.Position, Around);
        _target = nullptr;
        State = Lounging;
        Param = static_cast<uint8_t>(m.Rng().Range(0, int{Poses}));
        return true;
    }
    return false;
}

void StartlerAnomaly::Startle(SiteMatch& m, SitePlayer& p)
{
    const SiteCell* cell = m.Map.CellAt(p.Position);
    const bool lit = cell != nullptr && !cell->Dark && cell->Index != m.DarkCell && m.Clock.Light >= SiteMatch::SeeLight;
    // At T = 1 a fright adds 50 in the light and 70 in the dark. From 45 in the dark that makes
    // 115, cut to 100, which takes the player below.
    p.Nerve = std::min(100.0f, p.Nerve + (lit ? 1.0f : DarkFactor) * StartleFright(m.Spec));
    p.FrozenUntil = m.Elapsed + FrozenSeconds;
    m.Fumble(p);
    Tell(m, Event::Spooked, p, RoundToInt(p.Nerve));
    if (p.Nerve >= 100.0f)
        m.Take(p, this);
}

}
