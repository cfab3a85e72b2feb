// The Listener of the deep dark. It is blind: sounds under a roof reach ears, ears wake screamers, and the third shriek calls
// it. It walks to what it hears, strikes whom it smells, and booms through rock at whom it can't reach. Silence sends it away.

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
    case CraftEventKind::ZombieCrumbles: return e.Value != static_cast<int>(MobKind::Listener);
    case CraftEventKind::ArrowStruck: return e.Value != 2;  // lost
    default: return false;
    }
}

}

// Ears and screamers

void CraftStage::TickDark(float dt)
{
    Mob* l = Listener();
    // There is an Id but its mob can't be found any more: wipe what belonged to it, the shriek
    // count too.
    if (!l && _listener.Id != 0)
        ListenerLeft(nullptr);
    // With no ears, no Listener and no call, a sound has nobody to reach. Inside, an event is
    // copied before it goes to Vibration, which emits events of its own and so may move the list.
    if (!Gen.Ears.empty() || l || _call)
    {
        // Only what was told before this: its own events are no sounds.
        for (const size_t last = Events.size(); _eventsFelt < last; ++_eventsFelt)
            if (const CraftEvent e = Events[_eventsFelt]; Felt(e))
                Vibration(e.At == Zero ? e.Cell.Center() : e.At, e.Player);
        // Running makes a sound every tick; the rest times of ears and screamers keep that from
        // becoming a stream of shrieks.
        for (const CraftPlayer& p : Players)
            if (p.Alive() && p.Sprinting)
                Vibration(p.Position, &p);
        if (_call && !l)
            l = ListenerDue();
        if (l)
            ThinkListener(*l, dt);
    }
    // Moves on even when nothing listened, so old events aren't heard late by a Listener that
    // comes afterwards.
    _eventsFelt = Events.size();
}

void CraftStage::Heard(const Vec3& at, std::string_view who)
{
    if (Running() && (!Gen.Ears.empty() || Listener()))
        Vibration(at, Find(who));
}

void CraftStage::Vibration(const Vec3& at, const CraftPlayer* who)
{
    constexpr float SoundMaker = 3.5f, EarReach = 8.0f, EarRest = 1.5f;
    if (Bodies::OpenSky(World(), at))
        return;
    // Whoever is more than 3.5 m from the sound isn't linked to it: an arrow landing 10 m from its
    // shooter draws the Listener to the spot, not to the shooter.
    if (who && glm::distance(who->Position, at) > SoundMaker)
        who = nullptr;
    // Runs parallel to Gen.Ears by index; new entries start at zero and are ready to hear.
    _earRest.resize(Gen.Ears.size());
    for (size_t i = 0; i < Gen.Ears.size(); ++i)
    {
        const Cell& ear = Gen.Ears[i];
        // An ear counts while its block is still there, and hears again 1.5 s after it last did.
        if (glm::distance(ear.Center(), at) > EarReach || Time < _earRest[i] || World().Get(ear) != Block::Ear)
            continue;
        _earRest[i] = Time + EarRest;
        EmitCell(CraftEventKind::EarHeard, ear, who);
        ScreamerShrieks(ear, at, who);
    }
    // Its own hearing needs no ear: 24 m are enough. One that is sinking no longer turns back.
    if (Mob* l = Listener(); l && !l->Is(MobState::Sink) && glm::distance(l->Position, at) <= ListenerHearing)
    {
        ListenerGoesTo(at, who);
        _listener.Quiet = 0.0f;
    }
}

void CraftStage::ScreamerShrieks(const Cell& ear, const Vec3& at, const CraftPlayer* who)
{
    constexpr float ScreamerReach = 16.0f, ShriekRest = 6.0f;
    constexpr int ShrieksToWake = 3;
    _screamerRest.resize(Gen.Screamers.size());
    size_t nearest = Gen.Screamers.size();
    // best starts at the reach, so one comparison both finds the nearest and drops those beyond 16
    // m.
    float best = ScreamerReach;
    for (size_t i = 0; i < Gen.Screamers.size(); ++i)
        if (const float distance = glm::distance(Gen.Screamers[i].Center(), ear.Center());
            distance <= best && World().Get(Gen.Screamers[i]) == Block::Screamer)
        {
            best = distance;
            nearest = i;
        }
    if (nearest == Gen.Screamers.size() || Time < _screamerRest[nearest])
        return;
    ++ShriekCount;
    _screamerRest[nearest] = Time + ShriekRest;
    EmitCell(CraftEventKind::Shriek, Gen.Screamers[nearest], who, ShriekCount);
    // One screamer alone can shriek at 0, 6 and 12 s, so it needs 12 s to wake the Listener. While
    // a call waits or the Listener is out, further shrieks are counted but call nobody.
    if (ShriekCount >= ShrieksToWake && !Listener() && !_call)
        _call = ListenerCall{Gen.Screamers[nearest], at, who};
}

// Coming and going

Mob* CraftStage::Listener()
{
    return _listener.Id == 0 ? nullptr : FindMob(_listener.Id);
}

Mob* CraftStage::ListenerDue()
{
    constexpr float ListenerSpotRetry = 1.0f;
    // The search may look at thousands of cells, 2601 in the first pass alone, so after a failed
    // one it waits a second.
    if (Time < _call->RetryAt)
        return nullptr;
    const std::optional<Vec3> feet = ListenerSpot(_call->Screamer);
    if (!feet)
    {
        _call->RetryAt = Time + ListenerSpotRetry;
        return nullptr;
    }
    // Copied, as ListenerComesUp clears _call.
    const ListenerCall call = *_call;
    Mob& l = ListenerComesUp(*feet);
    Face(l, call.At);
    // Must follow ListenerComesUp, which overwrites _listener and would lose the goal.
    ListenerGoesTo(call.At, call.Who);
    return &l;
}

Mob& CraftStage::CallListener(const Vec3& feet)
{
    Mob* out = Listener();
    return out ? *out : ListenerComesUp(feet);
}

Mob& CraftStage::ListenerComesUp(const Vec3& feet)
{
    _call.reset();
    Mob& l = NewMob(MobKind::Listener, feet);
    l.State = MobState::Emerge;
    l.AttackIn = 0.6f;
    l.Yaw = _darkRng.Range(0.0f, 360.0f);
    // Stood and HealthThen start at the present values, so the first ThinkListener has a place and
    // a health to compare with.
    _listener = {.Id = l.Id, .StateFor = ListenerEmergeSeconds, .Stood = feet, .HealthThen = l.Health};
    EmitMob(CraftEventKind::ListenerEmerges, l);
    return l;
}

/// Near the screamer, at best in its sight, and not on anybody's toes.
std::optional<Vec3> CraftStage::ListenerSpot(const Cell& screamer)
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
    for (const auto& [reach, clear] : Passes)
    {
        for (int dy = -4; dy <= 4; ++dy)
            for (int dz = -reach; dz <= reach; ++dz)
                for (int dx = -reach; dx <= reach; ++dx)
                {
                    const int square = dx * dx + dz * dz;
                    const Cell c = screamer.Offset(dx, dy, dz);
                    // The lower limit leaves out the screamer's column and the four columns next
                    // to it; the upper one turns the square into a disc.
                    if (square <= 1 || square > reach * reach || !World().CanStand(c, ListenerCells) || ListenerAvoids(c) ||
                        SomeoneWithin(c.Feet(), clear))
                        continue;
                    // Lower is better: a cell 3 by 4 m off and 2 m up scores 5 + 1.4 and up to 0.5
                    // of chance.
                    float score = 0.7f * static_cast<float>(std::abs(dy)) + std::sqrt(static_cast<float>(square)) +
                                  0.5f * _darkRng.NextFloat();
                    // The line of sight is tested just for a cell that could still win. Being
                    // hidden costs as much as 6 m, so a hidden cell is taken when the visible ones
                    // are much farther or missing.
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

// Null means that the mob is gone or falls by itself, and just the memory is wiped. Otherwise the
// event goes out while the mob still exists, then it is erased from Mobs; the caller's reference
// must not be used afterwards.
void CraftStage::ListenerLeft(Mob* sank)
{
    if (sank)
    {
        EmitMob(CraftEventKind::ListenerGone, *sank);
        std::erase_if(Mobs, [&](const Mob& m) { return &m == sank; });
    }
    _listener = {};
    _call.reset();
    ShriekCount = 0;
}

void CraftStage::EndListener()
{
    if (Mob* l = Listener(); l && !l->Is(MobState::Crumble))
        ListenerLeft(l);
}

// What it does

void CraftStage::ThinkListener(Mob& l, float dt)
{
    if (l.Is(MobState::Crumble))
        return ListenerLeft(nullptr);
    // Blows don't push it.
    const float pushed = Flat::DistanceXZ(l.Position, _listener.Stood);
    // Hurt since the last tick and moved by up to 1 m reads as a push and is undone. A longer
    // shift stays, and so does one whose old place can't hold it any more.
    if (l.Health < _listener.HealthThen && pushed > 0.0f && pushed <= 1.0f &&
        World().CanStand(Bodies::StandCellOf(_listener.Stood), ListenerCells))
        l.Position = _listener.Stood;
    l.Stun = 0.0f;
    Settle(l, dt);
    if (!ListenerAct(l, dt))
        return ListenerLeft(&l);
    // Taken after its own move, so that what differs in the next tick came from elsewhere.
    _listener.Stood = l.Position;
    _listener.HealthThen = l.Health;
}

// False means that it has finished sinking and is to be removed; the other paths return true.
bool CraftStage::ListenerAct(Mob& l, float dt)
{
    constexpr float ListenerQuiet = 60.0f;
    const bool timed = l.Is(MobState::Sink) || l.Is(MobState::Charge) || l.Is(MobState::Emerge);
    if (timed)
    {
        l.DropPath();
        _listener.StateFor -= dt;
        if (l.Is(MobState::Charge))
            Face(l, _listener.BoomTo);
        if (_listener.StateFor > 0.0f)
            return true;
        if (l.Is(MobState::Sink))
            return false;
        if (l.Is(MobState::Charge))
        {
            SonicBoom(l);
            return true;
        }
        // It knows already where it was called to.
        l.State = MobState::Sniff;
        _listener.StateFor = ListenerSniffSeconds;
    }
    _listener.Quiet += dt;
    if (_listener.Quiet < ListenerQuiet)
    {
        ListenerHunts(l, dt);
        return true;
    }
    l.State = MobState::Sink;
    l.Target = nullptr;
    l.DropPath();
    _listener.StateFor = ListenerSinkSeconds;
    return true;
}

/// Nothing here any more: it smells about.
void CraftStage::Sniffs(Mob& l)
{
    l.State = MobState::Sniff;
    l.DropPath();
    _listener.StateFor = ListenerSniffSeconds;
    _listener.Heard.reset();
    _listener.Progress = {};
}

void CraftStage::ListenerGoesTo(const Vec3& at, const CraftPlayer* who)
{
    constexpr float ListenerNewGoal = 3.0f;
    // A goal that shifts by 3 m or less keeps the stuck time, or a prey that keeps making noise
    // behind a wall would put off the roar.
    if (!_listener.Heard || glm::distance(_listener.Heard->At, at) > ListenerNewGoal)
        _listener.Progress = {};
    _listener.Heard = HeardSound{at, who};
}

void CraftStage::ListenerHunts(Mob& l, float dt)
{
    constexpr float ListenerRoarRange = 15.0f, ListenerRoarAfter = 3.0f, Closer = 0.25f;
    CraftPlayer* smelled = Nearest([&](const CraftPlayer& p) { return glm::distance(p.Position, l.Position); }, ListenerSmell);
    if (smelled)
        ListenerGoesTo(smelled->Position, smelled);
    const CraftPlayer* heard = _listener.Heard ? _listener.Heard->Who : nullptr;
    // Who is const, so the writable player is fetched by Number, which must be its index in
    // Players. A dead one gives no target, yet the place stays the goal.
    l.Target = smelled || !heard || !heard->Alive() ? smelled : &Players[heard->Number];
    if (!_listener.Heard)
    {
        _listener.Progress = {};
        return ListenerIdles(l, dt);
    }
    const Vec3 goal = _listener.Heard->At;
    if (smelled && InReachOf(l, *smelled, ListenerBlow))
    {
        _listener.Progress = {};
        return ListenerStrikes(l, *smelled, dt);
    }
    // Out of reach, the next blow stays at least 0.5 s away, so it doesn't strike in the moment it
    // closes in.
    l.AttackIn = std::max(l.AttackIn, 0.5f);
    if (!smelled && Flat::DistanceXZ(l.Position, goal) <= 1.2f && std::abs(l.Position.y - goal.y) <= 1.6f)
        return Sniffs(l);

    l.State = MobState::Chase;
    l.Speed = smelled ? ListenerHunt : ListenerWalk;
    const bool moved = ChaseAfter(l, goal, dt, _listenerRoute);
    const float distance = glm::distance(l.Position, goal);
    // It counts as stuck when it made no move and isn't 0.25 m nearer than its best so far. Either
    // one starts the count anew.
    if (moved || distance < _listener.Progress.Best - Closer)
    {
        _listener.Progress = {.Best = std::min(_listener.Progress.Best, distance)};
        return;
    }
    _listener.Progress.StuckFor += dt;
    if (_listener.Progress.StuckFor < ListenerRoarAfter)
        return;
    _listener.Progress = {};
    // A living target whose goal is within 15 m gets the roar; a bare sound or a far one is given
    // up.
    if (l.Target && glm::distance(l.Position, goal) <= ListenerRoarRange)
        ListenerRoars(l, *l.Target, goal);
    else
        Sniffs(l);
}

void CraftStage::ListenerIdles(Mob& l, float dt)
{
    if (l.Is(MobState::Sniff) && _listener.StateFor > 0.0f)
    {
        _listener.StateFor -= dt;
        return l.DropPath();
    }
    l.State = MobState::Wander;
    l.Speed = ListenerWalk;
    WanderAbout(l, dt, _listenerStroll, StrollSpeed, _darkRng);
}

void CraftStage::ListenerStrikes(Mob& l, CraftPlayer& p, float dt)
{
    l.DropPath();
    l.State = MobState::Attack;
    Face(l, p.Position);
    l.AttackIn -= dt;
    if (l.AttackIn > 0.0f)
        return;
    l.AttackIn = ListenerBlow.Seconds;
    Strike(l, p);
    // Under a roof the blow is itself a sound: it resets Quiet, renews the goal and may set off
    // ears nearby.
    Vibration(p.Position, &p);
}

void CraftStage::ListenerRoars(Mob& l, const CraftPlayer& p, const Vec3& at)
{
    constexpr float ListenerRoarCharge = 2.0f, BoomFrom = 1.7f, BoomAt = 1.1f;
    l.DropPath();
    l.State = MobState::Charge;
    Face(l, at);
    _listener.StateFor = ListenerRoarCharge;
    // The line is fixed now, 2 s before the boom, so the prey can still step off it.
    _listener.BoomFrom = l.Position + Up * BoomFrom;
    _listener.BoomTo = at + Up * BoomAt;
    _listener.BoomFor = &p;
    Emit(CraftEventKind::ListenerRoar, {.Player = &p, .Cell = Cell::Of(at), .Mob = l.Id, .At = at});
}

/// It goes through everything and strikes all on its line.
void CraftStage::SonicBoom(Mob& l)
{
    constexpr float SonicBoomDamage = 20.0f;
    const CraftPlayer* named = nullptr;
    // The event names the prey roared at if it is on the line, else the first player found there.
    for (const CraftPlayer& p : Players)
        if (p.Alive() && OnBoomLine(p) && (!named || &p == _listener.BoomFor))
            named = &p;
    Emit(CraftEventKind::SonicBoom, {.Player = named, .Cell = Cell::Of(_listener.BoomTo), .Mob = l.Id, .At = _listener.BoomTo});
    l.State = MobState::Chase;
    _listener.Progress = {};
    if (!named)
        _listener.Heard.reset();
    for (CraftPlayer& p : Players)
        if (p.Alive() && OnBoomLine(p))
        {
            Hurt(p, SonicBoomDamage, l.Id);
            Vibration(p.Position, &p);
        }
}

bool CraftStage::OnBoomLine(const CraftPlayer& p) const
{
    constexpr float SonicBoomWidth = 1.0f;
    // Three heights stand for the body; one of them within 1 m of the line is enough.
    for (float mark : {0.3f, 1.0f, 1.5f})
        if (Bodies::DistanceToSegment(p.Position + Up * mark, _listener.BoomFrom, _listener.BoomTo) <= SonicBoomWidth)
            return true;
    return false;
}

bool CraftStage::ListenerAvoids(const Cell& c) const
{
    return Bodies::LavaIn(Gen.World, c, ListenerCells);
}

}
