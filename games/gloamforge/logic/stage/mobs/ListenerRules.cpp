/*
 * Runs a blind hunter that is woken and led by sound. Tick turns fresh events and running players
 * into Vibrations, which reach ears, then screamers, and after enough shrieks leave a _call;
 * ComeWhenCalled answers it once Spot finds a place. When it is out, Think undoes pushes and Goes
 * works through the timed states before it lets it Hunt. _mind holds its goal, timers and last
 * place; Left wipes that together with the call and the shriek count, so the next visit starts
 * from nothing.
 */
#include "games/gloamforge/logic/stage/mobs/ListenerRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

// Metres and seconds
constexpr float ListenerWalk = 2.6f, ListenerHunt = 3.6f;
constexpr float ListenerHearing = 24.0f, ListenerSmell = 3.0f;
constexpr float ListenerEmergeSeconds = 3.0f, ListenerSinkSeconds = 3.0f, ListenerSniffSeconds = 2.5f;
constexpr Blow ListenerBlow{.Reach = 1.8f, .Rise = 2.0f, .Seconds = 1.4f};

/// What is loud enough to be felt. A dead Listener falls silently.
bool Felt(const CraftEvent& e)
{
    // The first three kinds need a player behind them; blows, meals, animal deaths and blasts
    // count without one.
    switch (e.Kind)
    {
    case CraftEventKind::Broken:
    case CraftEventKind::Placed:
    case CraftEventKind::ArrowShot: return e.Player != nullptr;
    case CraftEventKind::ZombieHit:
    case CraftEventKind::PlayerHurt:
    case CraftEventKind::Ate:
    case CraftEventKind::AnimalHurt:
    case CraftEventKind::AnimalDies:
    case CraftEventKind::Exploded: return true;
    case CraftEventKind::ZombieCrumbles: return e.Detail().Creature() != MobKind::Listener;
    case CraftEventKind::ArrowStruck: return e.Detail().Struck() != ArrowEnd::Nothing;
    default: return false;
    }
}

}

// Ears and screamers

void ListenerRules::Tick(float dt)
{
    Mob* l = Out();
    if (!l && _mind.Id != 0)
        Left(nullptr);
    if (!Gen.Ears.empty() || l || _call)
    {
        // Only what was told before this: its own events aren't sounds.
        for (const size_t last = Stage.Events.size(); _eventsFelt < last; ++_eventsFelt)
            if (const CraftEvent e = Stage.Events[_eventsFelt]; Felt(e))
                Vibration(e.At == Zero ? e.Cell.Center() : e.At, e.Player);
        for (const CraftPlayer& p : Stage.Players)
            if (p.Alive() && p.Sprinting)
                Vibration(p.Position, &p);
        if (_call && !l)
            l = ComeWhenCalled();
        // One that came up just now gets its first turn in the same tick.
        if (l)
            Think(*l, dt);
    }
    // The mark jumps past what this tick emitted, and past everything told while nobody listened.
    _eventsFelt = Stage.Events.size();
}

void ListenerRules::Heard(const Vec3& at, std::string_view who)
{
    // A way in for sounds beside the event list. The player is looked up by name, and Vibration
    // may still drop him if he is too far from the sound.
    if (Stage.Running() && (!Gen.Ears.empty() || Out()))
        Vibration(at, Stage.Find(who));
}

void ListenerRules::Vibration(const Vec3& at, const CraftPlayer* who)
{
    constexpr float SoundMaker = 3.5f, EarReach = 8.0f, EarRest = 1.5f;
    // Under the open sky a sound is lost before it reaches ears or Listener.
    if (Bodies::OpenSky(World(), at))
        return;
    if (who && glm::distance(who->Position, at) > SoundMaker)
        who = nullptr;
    _earRest.resize(Gen.Ears.size());
    for (size_t i = 0; i < Gen.Ears.size(); ++i)
    {
        const Cell& ear = Gen.Ears[i];
        if (glm::distance(ear.Center(), at) > EarReach || Stage.Time < _earRest[i] || World().Get(ear) != Block::Ear)
            continue;
        // Set before the shriek: a player running past for 3 s sets the same ear off about every
        // 1.5 s, not in every tick.
        _earRest[i] = Stage.Time + EarRest;
        Stage.EmitCell(CraftEventKind::EarHeard, ear, who);
        ScreamerShrieks(ear, at, who);
    }
    if (Mob* l = Out(); l && !l->Is(MobState::Sink) && glm::distance(l->Position, at) <= ListenerHearing)
    {
        GoTo(at, who);
        // Whatever it hears for itself starts its quiet minute again.
        _mind.Quiet = 0.0f;
    }
}

void ListenerRules::ScreamerShrieks(const Cell& ear, const Vec3& at, const CraftPlayer* who)
{
    constexpr float ScreamerReach = 16.0f, ShriekRest = 6.0f;
    constexpr int ShrieksToWake = 3;
    _screamerRest.resize(Gen.Screamers.size());
    size_t nearest = Gen.Screamers.size();
    float best = ScreamerReach;
    for (size_t i = 0; i < Gen.Screamers.size(); ++i)
        if (const float distance = glm::distance(Gen.Screamers[i].Center(), ear.Center());
            distance <= best && World().Get(Gen.Screamers[i]) == Block::Screamer)
        {
            best = distance;
            nearest = i;
        }
    // When the nearest screamer is at rest, this ear wakes none; the next nearest doesn't step in.
    if (nearest == Gen.Screamers.size() || Stage.Time < _screamerRest[nearest])
        return;
    ++_shrieks;
    _screamerRest[nearest] = Stage.Time + ShriekRest;
    Stage.EmitCell(CraftEventKind::Shriek, Gen.Screamers[nearest], who, _shrieks);
    // Screamer tells where to come up, at where to go then. Both are kept, since finding a spot
    // may take several tries.
    if (_shrieks >= ShrieksToWake && !Out() && !_call)
        _call = ListenerCall{Gen.Screamers[nearest], at, who};
}

// Coming and going

Mob* ListenerRules::Out()
{
    return _mind.Id == 0 ? nullptr : Stage.FindMob(_mind.Id);
}

Mob* ListenerRules::ComeWhenCalled()
{
    constexpr float ListenerSpotRetry = 1.0f;
    if (Stage.Time < _call->RetryAt)
        return nullptr;
    const std::optional<Vec3> feet = Spot(_call->Screamer);
    if (!feet)
    {
        _call->RetryAt = Stage.Time + ListenerSpotRetry;
        return nullptr;
    }
    const ListenerCall call = *_call;
    // ComeUp clears _call and fills _mind anew, hence the copy before it and GoTo after it.
    Mob& l = ComeUp(*feet);
    Stage.Walking.Face(l, call.At);
    GoTo(call.At, call.Who);
    return &l;
}

Mob& ListenerRules::Call(const Vec3& feet)
{
    // One at a time: if it is out already, feet is ignored and it stays where it is.
    Mob* out = Out();
    return out ? *out : ComeUp(feet);
}

Mob& ListenerRules::ComeUp(const Vec3& feet)
{
    _call.reset();
    Mob& l = Stage.Creatures.New(MobKind::Listener, feet);
    l.State = MobState::Emerge;
    l.AttackIn = 0.6f;
    l.Yaw = _rng.Range(0.0f, 360.0f);
    _mind = {.Id = l.Id, .StateFor = ListenerEmergeSeconds, .Stood = feet, .HealthThen = l.Health};
    Stage.EmitMob(CraftEventKind::ListenerEmerges, l);
    return l;
}

/// Near the screamer, at best in its sight, and not on anybody's toes.
std::optional<Vec3> ListenerRules::Spot(const Cell& screamer)
{
    constexpr struct
    {
        int Reach;
        float Clear;
    } Passes[]{{8, 2.0f}, {12, 0.9f}};
    constexpr float OutOfSight = 6.0f;
    const Vec3 from = screamer.Center() + Up * 0.6f;
    std::optional<Vec3> best;
    float bestScore = Unlimited;
    // First near the screamer with 2 m free of others; the pass to 12 m with 0.9 m of room runs
    // when the first found nothing.
    for (const auto& [reach, clear] : Passes)
    {
        for (int dy = -4; dy <= 4; ++dy)
            for (int dz = -reach; dz <= reach; ++dz)
                for (int dx = -reach; dx <= reach; ++dx)
                {
                    const int square = dx * dx + dz * dz;
                    const Cell c = screamer.Offset(dx, dy, dz);
                    if (square <= 1 || square > reach * reach || !World().CanStand(c, ListenerCells) || Avoids(c) ||
                        Stage.SomeoneWithin(c.Feet(), clear))
                        continue;
                    // The sum is a cost in metres: one cell up weighs 0.7, and up to half a metre
                    // of chance varies the choice among near equals.
                    float score = 0.7f * static_cast<float>(std::abs(dy)) + std::sqrt(static_cast<float>(square)) +
                                  0.5f * _rng.NextFloat();
                    // Cells that have lost already skip the costly sight test. A hidden cell 3 m
                    // away costs 9 and loses to a visible one 8 m away on the same level.
                    if (score < bestScore && !World().LineOfSight(from, c.Feet() + Up * 1.3f))
                        score += OutOfSight;
                    if (score >= bestScore)
                        continue;
                    bestScore = score;
                    best = c.Feet();
                }
        if (best)
            break;
    }
    return best;
}

void ListenerRules::Left(Mob* sank)
{
    if (sank)
    {
        // Told first, as the erasing below ends the mob that sank points to.
        Stage.EmitMob(CraftEventKind::ListenerGone, *sank);
        std::erase_if(Stage.Mobs, [&](const Mob& m) { return &m == sank; });
    }
    _mind = {};
    _call.reset();
    _shrieks = 0;
}

void ListenerRules::End()
{
    // One that is crumbling is left to finish its fall; Think forgets it.
    if (Mob* l = Out(); l && !l->Is(MobState::Crumble))
        Left(l);
}

// What it does

void ListenerRules::Think(Mob& l, float dt)
{
    // A dead one is forgotten as soon as it crumbles, while its mob stays in the list.
    if (l.Is(MobState::Crumble))
        return Left(nullptr);
    // Blows don't push it.
    const float pushed = Flat::DistanceXZ(l.Position, _mind.Stood);
    // A loss of health together with a small shift gives a blow away. Without the loss, or beyond
    // 1 m, the new place is accepted.
    if (l.Health < _mind.HealthThen && pushed > 0.0f && pushed <= 1.0f && World().CanStand(Bodies::StandCellOf(_mind.Stood), StoopedCells))
        l.Position = _mind.Stood;
    l.Stun = 0.0f;
    Stage.Walking.Settle(l, dt);
    // False comes when the sinking is over; the mob is erased then, so l isn't touched after Left.
    if (!Goes(l, dt))
        return Left(&l);
    _mind.Stood = l.Position;
    _mind.HealthThen = l.Health;
}

bool ListenerRules::Goes(Mob& l, float dt)
{
    constexpr float ListenerQuiet = 60.0f;
    const bool timed = l.Is(MobState::Sink) || l.Is(MobState::Charge) || l.Is(MobState::Emerge);
    if (timed)
    {
        l.DropPath();
        _mind.StateFor -= dt;
        if (l.Is(MobState::Charge))
            Stage.Walking.Face(l, _mind.BoomTo);
        if (_mind.StateFor > 0.0f)
            return true;
        if (l.Is(MobState::Sink))
            return false;
        if (l.Is(MobState::Charge))
        {
            Boom(l);
            return true;
        }
        // It knows already where it was called to.
        l.State = MobState::Sniff;
        // With a goal in mind Hunt overrides this at once. One that came through Call and has
        // heard nothing yet sniffs for 2.5 s.
        _mind.StateFor = ListenerSniffSeconds;
    }
    // Stands still during the timed states, which return above.
    _mind.Quiet += dt;
    if (_mind.Quiet < ListenerQuiet)
        Hunt(l, dt);
    else
        SinkAway(l);
    return true;
}

// Just starts the sinking: Goes counts the 3 s down and then has Think remove the mob. Vibration
// passes a sinking one over, so no sound calls it back.
void ListenerRules::SinkAway(Mob& l)
{
    l.State = MobState::Sink;
    l.Target = nullptr;
    l.DropPath();
    _mind.StateFor = ListenerSinkSeconds;
}

/// Nothing here any more: it smells about.
void ListenerRules::SniffAbout(Mob& l)
{
    l.State = MobState::Sniff;
    l.DropPath();
    _mind.StateFor = ListenerSniffSeconds;
    // Without a goal the coming ticks go to Idle, which waits out StateFor, unless it hears or
    // smells somebody before.
    _mind.Heard.reset();
    _mind.Progress = {};
}

void ListenerRules::GoTo(const Vec3& at, const CraftPlayer* who)
{
    constexpr float ListenerNewGoal = 3.0f;
    // The stuck time belongs to a place, not to a sound: a second noise 2 m from the last keeps
    // it, one 5 m away clears it.
    if (!_mind.Heard || glm::distance(_mind.Heard->At, at) > ListenerNewGoal)
        _mind.Progress = {};
    _mind.Heard = HeardSound{at, who};
}

void ListenerRules::Hunt(Mob& l, float dt)
{
    constexpr float ListenerRoarRange = 15.0f, ListenerRoarAfter = 3.0f, Closer = 0.25f;
    CraftPlayer* smelled =
        Stage.Nearest([&](const CraftPlayer& p) { return glm::distance(p.Position, l.Position); }, ListenerSmell);
    if (smelled)
        GoTo(smelled->Position, smelled);
    const CraftPlayer* heard = _mind.Heard ? _mind.Heard->Who : nullptr;
    // Smell goes before hearing. Number serves as the index into Stage.Players to get a player
    // that can be struck.
    l.Target = smelled || !heard || !heard->Alive() ? smelled : &Stage.Players[heard->Number];
    if (!_mind.Heard)
    {
        _mind.Progress = {};
        return Idle(l, dt);
    }
    const Vec3 goal = _mind.Heard->At;
    if (smelled && Stage.Harm.InReachOf(l, *smelled, ListenerBlow))
    {
        _mind.Progress = {};
        return StrikeAt(l, *smelled, dt);
    }
    // Keeps the first blow half a second off until the prey is in reach; from there StrikeAt
    // counts down.
    l.AttackIn = std::max(l.AttackIn, 0.5f);
    if (!smelled && Flat::DistanceXZ(l.Position, goal) <= 1.2f && std::abs(l.Position.y - goal.y) <= 1.6f)
        return SniffAbout(l);

    l.State = MobState::Chase;
    l.Speed = smelled ? ListenerHunt : ListenerWalk;
    const bool moved = Stage.Walking.ChaseAfter(l, goal, dt, _route);
    const float distance = glm::distance(l.Position, goal);
    // Best keeps the nearest approach, so with no move made, 5.0 m after a best of 5.1 m isn't
    // progress, but 4.8 m is.
    if (moved || distance < _mind.Progress.Best - Closer)
    {
        _mind.Progress = {.Best = std::min(_mind.Progress.Best, distance)};
        return;
    }
    _mind.Progress.StuckFor += dt;
    if (_mind.Progress.StuckFor < ListenerRoarAfter)
        return;
    _mind.Progress = {};
    // Stuck for 3 s, it roars if it knows whom it is after and the goal is near enough; otherwise
    // it gives the place up.
    if (l.Target && glm::distance(l.Position, goal) <= ListenerRoarRange)
        Roar(l, *l.Target, goal);
    else
        SniffAbout(l);
}

void ListenerRules::Idle(Mob& l, float dt)
{
    if (l.Is(MobState::Sniff) && _mind.StateFor > 0.0f)
    {
        // Goes doesn't count the sniffing down, so it is done here.
        _mind.StateFor -= dt;
        return l.DropPath();
    }
    l.State = MobState::Wander;
    l.Speed = ListenerWalk;
    Stage.Walking.WanderAbout(l, dt, _stroll, StrollSpeed, _rng);
}

void ListenerRules::StrikeAt(Mob& l, CraftPlayer& p, float dt)
{
    l.DropPath();
    l.State = MobState::Attack;
    Stage.Walking.Face(l, p.Position);
    l.AttackIn -= dt;
    if (l.AttackIn > 0.0f)
        return;
    l.AttackIn = ListenerBlow.Seconds;
    Stage.Harm.Strike(l, p);
    Vibration(p.Position, &p);
    // Comes after the Attack state and the Vibration, so neither undoes the sinking.
    if (!p.Alive())
        SinkAway(l);
}

void ListenerRules::Roar(Mob& l, const CraftPlayer& p, const Vec3& at)
{
    constexpr float ListenerRoarCharge = 2.0f, BoomFrom = 1.7f, BoomAt = 1.1f;
    l.DropPath();
    l.State = MobState::Charge;
    Stage.Walking.Face(l, at);
    _mind.StateFor = ListenerRoarCharge;
    // Both ends are set here and stay as they are through the 2 s of charge; moving off the line
    // in time avoids the boom.
    _mind.BoomFrom = l.Position + Up * BoomFrom;
    _mind.BoomTo = at + Up * BoomAt;
    _mind.BoomFor = &p;
    Stage.Emit(CraftEventKind::ListenerRoar, {.Player = &p, .Cell = Cell::Of(at), .Mob = l.Id, .At = at});
}

/// It goes through everything and strikes all on its line.
void ListenerRules::Boom(Mob& l)
{
    constexpr float SonicBoomDamage = 20.0f;
    const CraftPlayer* named = nullptr;
    // The first on the line is named until the one it roared at turns up, who then replaces him.
    for (const CraftPlayer& p : Stage.Players)
        if (p.Alive() && OnBoomLine(p) && (!named || &p == _mind.BoomFor))
            named = &p;
    Stage.Emit(CraftEventKind::SonicBoom, {.Player = named, .Cell = Cell::Of(_mind.BoomTo), .Mob = l.Id, .At = _mind.BoomTo});
    l.State = MobState::Chase;
    _mind.Progress = {};
    // A miss drops the goal, so it doesn't roar at the same empty place again.
    if (!named)
        _mind.Heard.reset();
    for (CraftPlayer& p : Stage.Players)
        if (p.Alive() && OnBoomLine(p))
        {
            Stage.Harm.Hurt(p, SonicBoomDamage, l.Id);
            Vibration(p.Position, &p);
            // A kill ends the visit. Others on the line are still hurt, but their sounds no longer
            // steer it.
            if (!p.Alive())
                SinkAway(l);
        }
}

bool ListenerRules::OnBoomLine(const CraftPlayer& p) const
{
    constexpr float SonicBoomWidth = 1.0f;
    // Tested near the feet, at the middle and higher up, so a line that passes one part of the
    // body by can still meet another.
    for (float mark : {0.3f, 1.0f, 1.5f})
        if (Bodies::DistanceToSegment(p.Position + Up * mark, _mind.BoomFrom, _mind.BoomTo) <= SonicBoomWidth)
            return true;
    return false;
}

bool ListenerRules::Avoids(const Cell& c) const
{
    return Bodies::LavaIn(Gen.World, c, ListenerCells);
}

}
