/*
 * Drives the ball through its states, one step a tick once the site is breached. Rolling leads to
 * Asking when a player is near and visible; an answer or silence leads to Playing, whose last note
 * sets off an effect, and after that it rests and rolls again. A player who answers a second time
 * turns it Hostile instead. `_timer` measures states with a length, while notes are timed by
 * `_noteAt` against the match's `Elapsed`. Rest and GiveUp are the ways back, and Rest also drops
 * what the round left behind.
 */
#include "games/scp/logic/anomalies/YarnAnomaly.h"

#include <algorithm>
#include <cmath>

#include "games/scp/logic/anomalies/BeeAnomaly.h"
#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

namespace
{

// Rounds up and stops at the byte's limit: 2.34 seconds become 24, and 30 seconds become 255.
uint8_t Tenths(float seconds) { return static_cast<uint8_t>(std::clamp(std::ceil(10.0f * seconds), 0.0f, 255.0f)); }

}

void YarnAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    _timer -= dt;
    switch (State)
    {
    case Rolling: Seek(m, dt); return;
    case Asking: Ask(m, dt); return;
    case Playing: Play(m); return;
    case Hostile: Chase(m, dt); return;
    case Resting:
        // Goes to GiveUp and returns, because the shared check below would start the rest anew.
        if (_timer <= 0.0f)
            GiveUp();
        return;
    case Kitten: Purr(m, dt); break;
    case Cupcake:
        // Once the cupcake is no longer among the items, a zero timer lets the check below end the
        // state in this same tick.
        if (std::ranges::find(m.Items, _cupcake, &SiteItem::Id) == m.Items.end())
            _timer = 0.0f;
        break;
    // Song, Dark and Blast do nothing by tick and just wait for their time to run out.
    default: break;
    }
    if (_timer <= 0.0f)
        Rest(m);
}

SitePlayer* YarnAnomaly::NearestOutside(SiteMatch& m, float range) const
{
    return Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away < range && p.InSite() && !InSpawnRoom(m.Map, p.Position);
    });
}

void YarnAnomaly::Seek(SiteMatch& m, float dt)
{
    SitePlayer* p = NearestOutside(m, NoticeRange);
    if (p == nullptr)
    {
        Wander(m, dt);
        return;
    }
    if (DistanceXZ(p->Position, Position) <= AskReach && m.ClearLine(Above(0.4f), p->Eye()))
    {
        Stay(Asking, AskSeconds(m.Spec));
        _asked = p;
        // Read after Stay, which has just set the timer.
        Param = Tenths(_timer);
        Face(p->Position, Around);
        Tell(m, Event::Asked, *p);
    }
    else if (Walk(m, p->Position, RollSpeed(m.Spec) * dt, OutsideDoors(m, Position), 1.8f) < 0.0f)
        Wander(m, dt);
    else
        _wander.reset();
}

void YarnAnomaly::Wander(SiteMatch& m, float dt)
{
    // SomeRoom may come back empty, hence up to 20 tries; if all fail, the old target stays.
    if (!_wander || DistanceXZ(*_wander, Position) < 1.0f)
        for (int i = 0; i < 20; ++i)
            if (const std::optional<Vec3> room = SomeRoom(m))
            {
                _wander = room;
                break;
            }
    if (_wander && Walk(m, *_wander, 0.7f * RollSpeed(m.Spec) * dt, OutsideDoors(m, Position)) < 0.0f)
        _wander.reset();
}

void YarnAnomaly::Ask(SiteMatch& m, float dt)
{
    Param = Tenths(_timer);
    Face(_asked->Position, 240.0f * dt);
    if (_timer > 0.0f)
        return;
    if (NearestOutside(m, PresenceReach) != nullptr)
        StartNotes(m, false);
    else
        GiveUp();
}

bool YarnAnomaly::Answer(SiteMatch& m, SitePlayer& p)
{
    // Anybody alive within reach may answer, not just the player who was asked.
    if (State != Asking || !p.Alive() || DistanceXZ(p.Position, Position) > AnswerReach)
        return false;
    // Told before `Answered` changes, since the 0 for a lie or 1 for a first answer is read from
    // it.
    Tell(m, Event::Answered, p, p.Answered ? 0 : 1);
    if (p.Answered)
    {
        Stay(Hostile, HostileSeconds);
        _liar = &p;
        // Due at once, so the first clash sounds in the next Chase.
        _noteAt = m.Elapsed;
        Param = static_cast<uint8_t>(std::min(255, p.Number + 1));
        ForgetRoute();
        return true;
    }
    // Nothing here clears this, so an answer to a later question by the same player is a lie as
    // well.
    p.Answered = true;
    _asked = &p;
    StartNotes(m, true);
    return true;
}

void YarnAnomaly::StartNotes(const SiteMatch& m, bool birthday)
{
    State = Playing;
    _birthday = birthday;
    _notes = 0;
    Param = birthday ? BirthdayBit : 0;
    // The first note comes after half an interval: at T 0 after 0.5 seconds, the others a second
    // apart.
    _noteAt = m.Elapsed + 0.5f * NoteEvery(m.Spec);
}

void YarnAnomaly::Play(SiteMatch& m)
{
    // A birthday tune plays to its end even with nobody near; the other needs an audience
    // throughout.
    if (!_birthday && NearestOutside(m, PresenceReach) == nullptr)
    {
        GiveUp();
        return;
    }
    if (m.Elapsed < _noteAt)
        return;
    _noteAt = m.Elapsed + NoteEvery(m.Spec);
    Tell(m, Event::Note, _birthday ? BirthdayNote + _notes : m.Rng().Range(0, 7));
    m.MakeNoise(Position, 8.0f);
    ++_notes;
    Param = static_cast<uint8_t>(_notes | (_birthday ? BirthdayBit : 0));
    if (_notes >= Notes)
        Happen(m, _birthday ? CupcakeEffect : PickEffect(m));
}

YarnAnomaly::Effect YarnAnomaly::PickEffect(SiteMatch& m)
{
    constexpr Effect Others[]{SongEffect, KittenEffect, BeeEffect, DarkEffect};
    // The four others share 8 and the blast adds 1 to 4 on top. At T 0 it has 1 chance in 9, at T
    // 1 it has 4 in 12. A draw of 5 gives index 2, the bees.
    const float x = m.Rng().NextFloat() * (BlastWeight(m.Spec) + 8.0f);
    return x < 8.0f ? Others[static_cast<int>(x / 2.0f)] : BlastEffect;
}

void YarnAnomaly::Happen(SiteMatch& m, Effect effect)
{
    Tell(m, Event::Effect, effect);
    Param = 0;
    switch (effect)
    {
    case SongEffect: Stay(Song, SongSeconds); return;
    case KittenEffect: Stay(Kitten, KittenSeconds); return;
    case CupcakeEffect: BakeCupcake(m); return;
    case BeeEffect: ReleaseBees(m); return;
    case DarkEffect: Darken(m); return;
    case BlastEffect: Symphony(m); return;
    }
}

void YarnAnomaly::Stay(uint8_t state, float seconds)
{
    // Sets state and time only; `Param` and `Ref` are the caller's to keep in step.
    State = state;
    _timer = seconds;
}

/// On the side of whoever answered.
void YarnAnomaly::BakeCupcake(SiteMatch& m)
{
    // Relies on `_asked`, which Answer has pointed at the player who answered; only a birthday
    // leads here.
    const Vec3 way = Platform::Logic::Flat::DirectionXZ(Position, _asked->Position);
    _cupcake = m.PlaceItem(ItemKind::Cupcake, m.Map.NearestFloor(Position + way * 0.8f)).Id;
    Stay(Cupcake, CupcakeSeconds(m.Spec));
}

void YarnAnomaly::ReleaseBees(SiteMatch& m)
{
    for (int i = 0; i < BeeCount(m.Spec); ++i)
    {
        // The bees are anomalies of their own, so the ball can rest at once. Stage 25 releases 25
        // / 10 + 1 = 3.
        auto bee = std::make_unique<BeeAnomaly>(m.Elapsed);
        bee->Position = Above(0.6f) + HeadingVector(m.Rng().Range(0.0f, 360.0f)) * 0.3f;
        m.Spawn(std::move(bee));
    }
    Rest(m);
}

void YarnAnomaly::Darken(SiteMatch& m)
{
    const SiteCell* cell = m.Map.CellAt(Position);
    if (cell == nullptr || cell->Kind == RoomKind::Spawn)
    {
        Rest(m);
        return;
    }
    // Kept twice, so that Rest can tell whether the match's dark cell is still this ball's.
    _darkCell = m.DarkCell = cell->Index;
    Ref = static_cast<uint16_t>(cell->Index);
    Stay(Dark, DarkSeconds);
}

/// The blast takes everybody in reach.
void YarnAnomaly::Symphony(SiteMatch& m)
{
    const float reach = BlastReach(m.Spec);
    Stay(Blast, BlastSeconds);
    Tell(m, Event::Blasted, RoundToInt(10.0f * reach));
    m.MakeNoise(Position, 40.0f);
    for (SitePlayer& p : m.Players)
    {
        const float away = DistanceXZ(p.Position, Position);
        // Within half the reach walls don't help; beyond it a clear line is needed. With a reach
        // of 6 m, somebody 3 m away is taken through a wall.
        if (m.CanTake(p) && away <= reach && (away <= reach / 2.0f || m.ClearLine(Above(0.5f), p.Eye())))
            m.Take(p, this);
    }
}

/// A kitten follows the nearest player.
void YarnAnomaly::Purr(SiteMatch& m, float dt)
{
    const SitePlayer* p = NearestOutside(m, 12.0f);
    if (p == nullptr)
        return;
    if (DistanceXZ(p->Position, Position) > 1.4f)
        Walk(m, p->Position, KittenSpeed * dt, OutsideDoors(m, Position), 1.2f);
    else
        Face(p->Position, 200.0f * dt);
}

void YarnAnomaly::Chase(SiteMatch& m, float dt)
{
    if (_timer <= 0.0f || !m.CanTake(_liar) || InSpawnRoom(m.Map, _liar->Position))
    {
        Rest(m);
        return;
    }
    if (m.Elapsed >= _noteAt)
    {
        _noteAt = m.Elapsed + ClashEvery;
        Tell(m, Event::Note, DissonantNote + m.Rng().Range(0, 5));
        m.MakeNoise(Position, 10.0f);
    }
    // Held as a reference because Rest below clears `_liar` before the player is taken.
    SitePlayer& liar = *_liar;
    // With no way to the liar it gives up the chase and takes nobody.
    const bool stuck = Walk(m, liar.Position, HostileSpeed(m.Spec) * dt, OutsideDoors(m, Position), Radius) < 0.0f;
    if (!stuck && DistanceXZ(liar.Position, Position) > HostileReach)
        return;
    Rest(m);
    if (!stuck)
        m.Take(liar, this);
}

void YarnAnomaly::Rest(SiteMatch& m)
{
    // Lights the cell again only if the match still names this one, so a darkness set since then
    // survives.
    if (_darkCell >= 0 && m.DarkCell == _darkCell)
        m.DarkCell = -1;
    _darkCell = -1;
    Stay(Resting, RestSeconds(m.Spec));
    Param = 0;
    Ref = NoRef;
    _asked = _liar = nullptr;
    ForgetRoute();
}

/// Back to rolling about.
void YarnAnomaly::GiveUp()
{
    // The timer may stay as it is, since Rolling never reads it.
    State = Rolling;
    Param = 0;
}

}
