// The watcher is calm until somebody stares at it. Then it hunts them, blinking close. Calm ones stroll, blink now and then,
// and carry earth about. On the far isles some stand there by day and blink away from whoever comes near.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

// Body size handed to the standing-place searches below, so that they look for room for all of it.
constexpr int WatcherCells = MobKinds::BodyCells(MobKind::Watcher);
constexpr float WatcherBlinkNear = 8.0f, WatcherBlinkFar = 16.0f;         ///< away
constexpr float BlinkCloseNear = 2.0f, BlinkCloseFar = 3.0f;              ///< to its prey
constexpr float WatcherBlinkEveryMin = 15.0f, WatcherBlinkEveryMax = 30.0f;
constexpr float HuntBlinkEveryMin = 6.0f, HuntBlinkEveryMax = 10.0f;
// Limits the arrivals by day and how many day watchers stay on at dusk. SpawnWatchers goes by
// Spec.WatchersPerNight alone.
constexpr int WatchersCap = 6;  ///< about at once on the isles

/// A carved pumpkin on the head hides one's eyes.
bool Masked(const CraftPlayer& p)
{
    // Both are needed: the flag hides nothing once the pumpkin is no longer among the player's
    // items.
    return p.WearsPumpkin && p.Items.Has(Item::CarvedPumpkin);
}

}

void CraftStage::WatcherMade(Mob& w)
{
    // Random first waits keep watchers made together from blinking and digging in step.
    w.BlinkIn = _rng.Range(WatcherBlinkEveryMin, WatcherBlinkEveryMax);
    w.StepIn = _rng.Range(20.0f, 40.0f);
}

// The order of the checks ranks the behaviours: held or stunned, hunting, stared at, standing by
// day, and last the calm round. Each return skips what follows, so StepIn runs down on calm ticks
// only.
void CraftStage::ThinkWatcher(Mob& w, float dt)
{
    constexpr float WatcherWalk = 1.6f;
    Settle(w, dt);
    if (HeldByElder(w) || StandsStunned(w, dt))
        return;
    if (w.Target && w.Target->Alive())
        return Hunt(w, *w.Target, dt);
    if (w.Target)
    {
        // The prey is no longer alive, but BlinkIn may still hold a hunting wait. A calm one is
        // drawn instead, and the same tick goes on below as for a calm watcher.
        w.Target = nullptr;
        w.BlinkIn = _rng.Range(WatcherBlinkEveryMin, WatcherBlinkEveryMax);
    }
    // Asked before the day check, so that one standing by day can be angered too.
    if (CraftPlayer* starer = StaredAt(w, dt))
        return Anger(w, *starer, true);
    if (w.DayWatcher)
        return DayWatcherStands(w);

    w.Speed = WatcherWalk;
    w.BlinkIn -= dt;
    if (w.BlinkIn <= 0.0f)
    {
        // Drawn whatever the blink brings: if no place is found, the next attempt still waits a
        // full interval.
        w.BlinkIn = _rng.Range(WatcherBlinkEveryMin, WatcherBlinkEveryMax);
        BlinkTo(w, w.Position, WatcherBlinkNear, WatcherBlinkFar, true);
    }
    w.StepIn -= dt;
    // After a block was taken or put it rests for 34 to 46 seconds; after a failure it looks again
    // in 3.
    if (w.StepIn <= 0.0f)
        w.StepIn = MoveABlock(w) ? _rng.Range(34.0f, 46.0f) : 3.0f;
    w.Show(w.Carrying != Block::Air ? MobState::Carry : MobState::Wander);
    WanderAbout(w, dt, _watcherStroll, 1.0f, _rng);
}

/// Nothing else moves in the moment when the Elder rises.
bool CraftStage::HeldByElder(Mob& w)
{
    constexpr float ElderAwe = 3.0f;
    const Mob* elder = Elder();
    // An Elder that rose at 100 holds the watchers until just before 103.
    if (!elder || Time - _elderRoseAt >= ElderAwe)
        return false;
    Face(w, elder->Position);
    w.Halt();
    return true;
}

CraftPlayer* CraftStage::StaredAt(Mob& w, float dt)
{
    constexpr float StareSeconds = 0.6f;
    const float far = Gaze::StareFarFor(&Spec, CraftWeather::FogNow(Spec, Now), w.DayWatcher);
    w.StaredBy.resize(Players.size());
    CraftPlayer* starer = nullptr;
    for (CraftPlayer& p : Players)
    {
        // Indexed by the player's number, which must stay below Players.size().
        float& stared = w.StaredBy[p.Number];
        if (p.Alive() && !Masked(p) && Gaze::LooksAt(World(), p.Looking(), w.Position, far, Gaze::StareUsesPitch(&Spec)))
        {
            stared += dt;
            // The loop goes on after a starer is found, so that the other players' times are kept
            // up as well.
            if (!starer && stared >= StareSeconds)
                starer = &p;
        }
        else
            stared = std::max(0.0f, stared - dt);
    }
    return starer;
}

void CraftStage::Anger(Mob& w, CraftPlayer& p, bool blinkClose)
{
    w.Target = &p;
    // Old stares are forgotten; the next StaredAt fills the list with zeros again, so a new anger
    // needs a whole new stare.
    w.StaredBy.clear();
    w.AttackIn = 0.6f;
    w.BlinkIn = _rng.Range(HuntBlinkEveryMin, HuntBlinkEveryMax);
    w.Show(MobState::Angry);
    EmitMob(CraftEventKind::WatcherAngry, w, &p);
    if (blinkClose)
        BlinkTo(w, p.Position, BlinkCloseNear, BlinkCloseFar, false);
}

// Strikes when the prey is in reach, otherwise blinks after it or walks. It has no limit of
// distance or time: ThinkWatcher ends the hunt when the prey is no longer alive.
void CraftStage::Hunt(Mob& w, CraftPlayer& prey, float dt)
{
    constexpr float WatcherRun = 4.5f;
    constexpr Blow WatcherBlow{.Reach = 2.0f, .Rise = 2.0f, .Seconds = 1.0f};
    w.Speed = WatcherRun;
    w.Show(MobState::Angry);
    if (InReachOf(w, prey, WatcherBlow))
    {
        w.DropPath();
        Face(w, prey.Position);
        // Runs down only in reach, so after Anger set it to 0.6 the first blow needs that long
        // beside the prey.
        w.AttackIn -= dt;
        if (w.AttackIn > 0.0f)
            return;
        w.AttackIn = WatcherBlow.Seconds;
        return Strike(w, prey);
    }
    // Stepping out of reach buys the prey at least 0.4 s on return: a wait of 0.1 is raised to
    // 0.4, one of 0.8 stays.
    w.AttackIn = std::max(w.AttackIn, 0.4f);
    w.BlinkIn -= dt;
    // The timer may run below zero while the prey is within 16; the blink then comes as soon as it
    // gets farther away.
    if (w.BlinkIn <= 0.0f && Flat::DistanceXZ(w.Position, prey.Position) > WatcherBlinkFar)
    {
        w.BlinkIn = _rng.Range(HuntBlinkEveryMin, HuntBlinkEveryMax);
        if (BlinkTo(w, prey.Position, BlinkCloseNear, BlinkCloseFar, false))
            return;
    }
    ChaseAfter(w, prey.Position, dt, _watcherPath);
}

// A watcher that already has a target keeps it, whoever provokes it now. With no known culprit it
// takes no target, but may still blink away.
void CraftStage::Provoked(Mob& w, CraftPlayer* by)
{
    if (by && !w.Target)
        Anger(w, *by, false);
    if (_rng.Chance(0.5f))
        BlinkTo(w, w.Position, WatcherBlinkNear, WatcherBlinkFar, false);
}

// Draws places between min and max from a point and takes the first that will do. On false the
// watcher has not moved and no event was sent.
bool CraftStage::BlinkTo(Mob& w, const Vec3& around, float min, float max, bool dark)
{
    constexpr int Tries = 30, DarkTries = 20;
    const int level = Bodies::StandCellOf(around).Y;
    for (int i = 0; i < Tries; ++i)
    {
        const Cell column = Cell::Of(Around(around, _rng, min, max));
        const Cell c{column.X, StandingNear(column.X, level, column.Z, WatcherCells, 4), column.Z};
        // A negative Y means that no standing place was found in that column. With dark set, the
        // first 20 tries refuse lit places and the last 10 take them, so light alone does not stop
        // the blink.
        if (c.Y < 0 || KeepsOutOfLava(c) || (dark && i < DarkTries && LitAt(c.Feet())))
            continue;
        BlinkOnto(w, c.Feet());
        return true;
    }
    return false;
}

void CraftStage::BlinkOnto(Mob& w, const Vec3& feet)
{
    // Sent before the move, while the watcher still has its old position.
    EmitMob(CraftEventKind::WatcherBlink, w);
    w.Position = feet;
    w.Halt();
}

bool CraftStage::MoveABlock(Mob& w)
{
    constexpr float WatcherAlone = 4.0f;
    if (SomeoneWithin(w.Position, WatcherAlone))
        return false;
    const bool carries = w.Carrying != Block::Air;
    const Cell base = Bodies::StandCellOf(w.Position);
    const int first = _rng.Range(0, 4);
    // With a block in hand it tries the four sides at foot level. With empty hands it then also
    // tries the four cells one lower, which is how it can take the ground beside it.
    for (int i = 0; i < (carries ? 4 : 8); ++i)
    {
        const Int2& side = Sides[(first + i) % 4];
        const Cell c = base.Offset(side.x, i < 4 ? 0 : -1, side.y);
        const Block there = World().Get(c);
        if (carries && MayPut(c))
        {
            // The hands are emptied as the block goes into the world, so the same block can't be
            // put twice.
            const Block put = std::exchange(w.Carrying, Block::Air);
            World().Set(c, put);
            EmitCell(CraftEventKind::Placed, c, nullptr, static_cast<int>(put), w.Id);
            return true;
        }
        if (!carries && (there == Block::Grass || there == Block::Dirt) && MayTake(c))
        {
            World().Set(c, Block::Air);
            w.Carrying = there;
            EmitCell(CraftEventKind::Broken, c, nullptr, static_cast<int>(there), w.Id);
            return true;
        }
    }
    return false;
}

bool CraftStage::MayPut(const Cell& c)
{
    return World().In(c) && World().Get(c) == Block::Air && World().IsSolid(c.Offset(0, -1, 0)) && !World().LitCell(c) &&
           !InClearing(c) && !IsSpawnCell(c) && !SomeoneIn(c) && !IsGateArrival(c);
}

bool CraftStage::MayTake(const Cell& c)
{
    // The cell above is asked about too, so that the ground under a spawn cell stays.
    if (InClearing(c) || IsSpawnCell(c) || IsSpawnCell(c.Offset(0, 1, 0)))
        return false;
    // Over the void a taken block could open a hole, so edges, ground under a gateway and thin
    // columns are spared: one with two solid blocks stays whole, one with three may lose one.
    if (World().VoidBelow && (NearTheVoid(c.X, c.Z, 1) || SolidInColumn(c.X, c.Z) <= 2 || UnderGateway(c)))
        return false;
    // One of these in a neighbouring cell is enough to leave the block where it is.
    return std::none_of(Neighbors.begin(), Neighbors.end(), [&](const Cell& off) {
        switch (World().Get(c.Offset(off.X, off.Y, off.Z)))
        {
        case Block::Torch:
        case Block::Bed:
        case Block::Icicle:
        case Block::GlowLichen:
        case Block::Eyeblossom:
        case Block::LightRod:
        case Block::Gateway: return true;
        default: return false;
        }
    });
}

void CraftStage::SpawnWatchers()
{
    if (Spec.WatchersPerNight == 0 || (Now.Part != DayPart::Dusk && Now.Part != DayPart::Night))
        return;
    if (_watcherNight != Now.Night)
    {
        _watcherNight = Now.Night;
        _watchersMade = 0;
    }
    // Counts those made, not those still about: one that is gone is not replaced in the same
    // night.
    if (_watchersMade >= Spec.WatchersPerNight)
        return;
    if (const std::optional<Vec3> feet = WatcherSpot())
    {
        MakeCreature(MobKind::Watcher, *feet);
        ++_watchersMade;
    }
}

std::optional<Vec3> CraftStage::WatcherSpot()
{
    constexpr int Tries = 12;
    constexpr float WatcherAppearNear = 25.0f, WatcherAppearFar = 40.0f, AtLeast = 15.0f;
    const std::vector<CraftPlayer*>& anchors = Anchors();
    // Without anchors the loop never starts, which also keeps the random pick from an empty list.
    for (int i = 0; i < Tries && !anchors.empty(); ++i)
    {
        const Vec3& anchor = anchors[_rng.Range(0, static_cast<int>(anchors.size()))]->Position;
        const Cell column = Cell::Of(Around(anchor, _rng, WatcherAppearNear, WatcherAppearFar));
        const Cell c{column.X, StandingNear(column.X, column.Y, column.Z, WatcherCells, 8), column.Z};
        // The first six tries want 25 clear of everybody, the rest 15. A place 30 from one player
        // and 18 from another is refused at first and accepted later.
        if (c.Y >= 0 && !LitAt(c.Feet(), 1.0f) && !KeepsOutOfLava(c) &&
            !SomeoneWithin(c.Feet(), i < Tries / 2 ? WatcherAppearNear : AtLeast))
            return c.Feet();
    }
    return std::nullopt;
}

void CraftStage::SpawnDayWatchers()
{
    // JoinTheNight clears the flag, so this happens once after a day on which some came.
    if (Now.Part != DayPart::Day)
        return _dayWatchersOut ? JoinTheNight() : void();
    if (Spec.DayWatchers < 1)
        return;
    if (_dayWatcherDay != Now.Night)
    {
        _dayWatcherDay = Now.Night;
        _dayWatchersMade = 0;
    }
    if (_dayWatchersMade >= Spec.DayWatchers || WatchersAbout(true) >= WatchersCap)
        return;
    const std::optional<Vec3> feet = DayWatcherSpot(nullptr);
    if (!feet)
        return;
    Mob& w = MakeCreature(MobKind::Watcher, *feet);
    w.DayWatcher = true;
    if (const CraftPlayer* p = NearestAlive(w.Position))
        Face(w, p->Position);
    _dayWatchersOut = true;
    ++_dayWatchersMade;
}

int CraftStage::WatchersAbout(bool byDayToo) const
{
    return static_cast<int>(std::count_if(Mobs.begin(), Mobs.end(), [&](const Mob& m) {
        return m.Kind == MobKind::Watcher && !m.Leaving() && (byDayToo || !m.DayWatcher);
    }));
}

void CraftStage::DayWatcherStands(Mob& w)
{
    constexpr float DayWatcherNear = 16.0f;
    w.Halt();
    w.Show(MobState::Wander);
    // A new spot is at least 24 from everybody, well beyond the 16 that sends it off, so it
    // doesn't blink again at once. If none is found it stays and tries on its next tick.
    if (SomeoneWithin(w.Position, DayWatcherNear))
        if (const std::optional<Vec3> feet = DayWatcherSpot(&w))
            BlinkOnto(w, *feet);
    if (const CraftPlayer* p = NearestAlive(w.Position))
        Face(w, p->Position);
}

std::optional<Vec3> CraftStage::DayWatcherSpot(const Mob* w)
{
    constexpr int DayWatcherTries = 16;
    constexpr float DayWatcherAway = 24.0f, DayWatcherFar = 78.0f;
    Bounds players;
    for (const CraftPlayer* p : Anchors())
        players.Grow(p->Position);
    if (players.IsEmpty())
        return std::nullopt;
    // One box around all anchors, widened by 78 each way: players at x 100 and 140 give 22 to 218.
    // It is then clipped to leave out the world's outermost cells.
    const Cell from = Cell::Of(players.Min - Vec3(DayWatcherFar)), to = Cell::Of(players.Max + Vec3(DayWatcherFar));
    const int x0 = std::max(1, from.X), x1 = std::min(World().SizeX() - 1, to.X + 1);
    const int z0 = std::max(1, from.Z), z1 = std::min(World().SizeZ() - 1, to.Z + 1);
    for (int i = 0; i < DayWatcherTries && x0 < x1 && z0 < z1; ++i)
    {
        // Draws from _islesRng, so this search does not shift the sequence of _rng.
        const int x = _islesRng.Range(x0, x1), z = _islesRng.Range(z0, z1);
        const Cell c{x, World().Surface(x, z), z};
        const Vec3 feet = c.Feet();
        if (c.Y > 0 && World().CanStand(c, WatcherCells) && World().Get(c.Offset(0, -1, 0)) != Block::Leaves &&
            !KeepsOutOfLava(c) && !InClearing(c) && !LitAt(feet, 1.0f) && !SomeoneWithin(feet, DayWatcherAway) &&
            (!w || glm::distance(w->Position, feet) >= 1.0f))
            return feet;
    }
    return std::nullopt;
}

/// At dusk the day's watchers join the night's as far as there is room; the others blink away.
void CraftStage::JoinTheNight()
{
    _dayWatchersOut = false;
    const int made = _watcherNight == Now.Night ? _watchersMade : 0;
    // Places are held back for night watchers still to come. With 2 about, 3 due tonight and 1 of
    // them made, 6 - 2 - 2 leaves room for 2 from the day.
    int room = WatchersCap - WatchersAbout(false) - std::max(0, Spec.WatchersPerNight - made);
    for (auto m = Mobs.begin(); m != Mobs.end();)
    {
        // The order matters: room is used up only by day watchers that are not leaving already.
        if (m->DayWatcher && !m->Leaving() && room-- <= 0)
        {
            EmitMob(CraftEventKind::WatcherBlink, *m);
            m = Mobs.erase(m);
            continue;
        }
        m->DayWatcher = false;
        ++m;
    }
}

}
