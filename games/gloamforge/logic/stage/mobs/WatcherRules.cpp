/*
 * Runs the watchers' whole stay: ComeByNight and ComeByDay make them within their counts, and
 * Think chooses one behaviour for each tick. Calm ones stroll, blink and move blocks until
 * StaredAt or Provoked leads to Anger, which sets the Target that Hunt then follows while that
 * player lives. Each watcher's timers, stare times and carried block are kept in its w.Watcher,
 * the counts for the night and the day in this class. Made has to set the timers before the first
 * Think, and JoinTheNight turns day watchers into night ones once the day is over.
 */
#include "games/gloamforge/logic/stage/mobs/WatcherRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

// Has to match the body, since NightSpot, DaySpot and BlinkTo all pass it on when they ask for a
// place to stand.
constexpr int WatcherCells = MobKinds::BodyCells(MobKind::Watcher);
constexpr float WatcherBlinkNear = 8.0f, WatcherBlinkFar = 16.0f;    ///< away
// The near end equals the reach of the blow in Hunt, so a blink can end beside the prey or a step
// short of it.
constexpr float BlinkCloseNear = 2.0f, BlinkCloseFar = 3.0f;         ///< to its prey
constexpr float WatcherBlinkEveryMin = 15.0f, WatcherBlinkEveryMax = 30.0f;
constexpr float HuntBlinkEveryMin = 6.0f, HuntBlinkEveryMax = 10.0f;
// ComeByNight does not look at this cap; it is ComeByDay and JoinTheNight that leave room under
// it.
constexpr int WatchersCap = 6;    ///< about at once on the isles

/// A carved pumpkin on the head hides one's eyes.
bool Masked(const CraftPlayer& p)
{
    // Wearing is only a flag on the player, so the item itself is checked as well.
    return p.WearsPumpkin && p.Items.Has(Item::CarvedPumpkin);
}

}

// Sets both calm timers. Left at zero or less, they would make the watcher blink and reach for a
// block on its first calm tick.
void WatcherRules::Made(Mob& w)
{
    w.Watcher.BlinkIn = Stage.Rng.Range(WatcherBlinkEveryMin, WatcherBlinkEveryMax);
    w.Watcher.BlockIn = Stage.Rng.Range(20.0f, 40.0f);
}

void WatcherRules::Think(Mob& w, float dt)
{
    constexpr float WatcherWalk = 1.6f;
    Stage.Walking.Settle(w, dt);
    // Comes before the hunt, so even an angry watcher stops for the Elder or a stun, and its
    // attack and blink timers wait with it.
    if (HeldByElder(w) || Stage.Creatures.StandsStunned(w, dt))
        return;
    if (w.Target && w.Target->Alive())
        return Hunt(w, *w.Target, dt);
    if (w.Target)
    {
        // Cleared here so that StaredAt can choose somebody new in this very tick.
        w.Target = nullptr;
        w.Watcher.BlinkIn = Stage.Rng.Range(WatcherBlinkEveryMin, WatcherBlinkEveryMax);
    }
    if (CraftPlayer* starer = StaredAt(w, dt))
        return Anger(w, *starer, true);
    // Leaves before the stroll, so by day neither the blink timer nor the block timer runs.
    if (w.Watcher.ByDay)
        return StandByDay(w);

    w.Speed = WatcherWalk;
    w.Watcher.BlinkIn -= dt;
    if (w.Watcher.BlinkIn <= 0.0f)
    {
        // Reset first, so a blink that finds no place is not tried again on every tick.
        w.Watcher.BlinkIn = Stage.Rng.Range(WatcherBlinkEveryMin, WatcherBlinkEveryMax);
        BlinkTo(w, w.Position, WatcherBlinkNear, WatcherBlinkFar, true);
    }
    w.Watcher.BlockIn -= dt;
    if (w.Watcher.BlockIn <= 0.0f)
        w.Watcher.BlockIn = MoveABlock(w) ? Stage.Rng.Range(34.0f, 46.0f) : 3.0f;
    // Shown after MoveABlock, so the state fits the block just taken or put down.
    w.Show(w.Watcher.Carrying != Block::Air ? MobState::Carry : MobState::Wander);
    Stage.Walking.WanderAbout(w, dt, _stroll, 1.0f, Stage.Rng);
}

/// Nothing else moves in the moment when the Elder rises.
bool WatcherRules::HeldByElder(Mob& w)
{
    const Mob* elder = Stage.Elder.Out();
    // JustRose is asked only when an Elder is out, as its position is needed for the watcher to
    // face.
    if (!elder || !Stage.Elder.JustRose())
        return false;
    Stage.Walking.Face(w, elder->Position);
    w.Halt();
    return true;
}

CraftPlayer* WatcherRules::StaredAt(Mob& w, float dt)
{
    const float far = Gaze::StareFarFor(&Spec, CraftWeather::FogNow(Spec, Stage.Now), w.Watcher.ByDay);
    // Players who joined since the last tick get a new entry starting at zero; the others keep
    // their times.
    w.Watcher.StaredBy.resize(Stage.Players.size());
    CraftPlayer* starer = nullptr;
    for (CraftPlayer& p : Stage.Players)
    {
        float& stared = w.Watcher.StaredBy[p.Number];
        if (p.Alive() && !Masked(p) && Gaze::LooksAt(World(), p.Looking(), w.Position, far, Gaze::StareUsesPitch(&Spec)))
        {
            stared += dt;
            // With several players over the limit, the first in the list is chosen, not the one
            // who stared longest.
            if (!starer && stared >= Gaze::StareSeconds)
                starer = &p;
        }
        else
            stared = std::max(0.0f, stared - dt);
    }
    return starer;
}

// Turns a calm watcher into a hunter. A stare brings it close at once; Provoked passes false, as
// it decides about a blink of its own.
void WatcherRules::Anger(Mob& w, CraftPlayer& p, bool blinkClose)
{
    w.Target = &p;
    w.Watcher.StaredBy.clear();
    w.AttackIn = 0.6f;
    // Replaces the calm wait of 15 to 30 seconds, which would otherwise carry over into the hunt.
    w.Watcher.BlinkIn = Stage.Rng.Range(HuntBlinkEveryMin, HuntBlinkEveryMax);
    w.Show(MobState::Angry);
    Stage.EmitMob(CraftEventKind::WatcherAngry, w, &p);
    if (blinkClose)
        BlinkTo(w, p.Position, BlinkCloseNear, BlinkCloseFar, false);
}

void WatcherRules::Hunt(Mob& w, CraftPlayer& prey, float dt)
{
    constexpr float WatcherRun = 4.5f;
    constexpr Blow WatcherBlow{.Reach = 2.0f, .Rise = 2.0f, .Seconds = 1.0f};
    w.Speed = WatcherRun;
    w.Show(MobState::Angry);
    if (Stage.Harm.InReachOf(w, prey, WatcherBlow))
    {
        // The way to the prey is dropped while it stands and strikes, so the chase starts afresh
        // once the prey steps out of reach.
        w.DropPath();
        Stage.Walking.Face(w, prey.Position);
        w.AttackIn -= dt;
        if (w.AttackIn > 0.0f)
            return;
        // Set before the blow, which gives one strike a second while the prey stays in reach.
        w.AttackIn = WatcherBlow.Seconds;
        return Stage.Harm.Strike(w, prey);
    }
    // Someone who darts in and out can't be struck the moment they return: a wait that had nearly
    // run out goes back up to 0.4 s.
    w.AttackIn = std::max(w.AttackIn, 0.4f);
    w.Watcher.BlinkIn -= dt;
    if (w.Watcher.BlinkIn <= 0.0f && Flat::DistanceXZ(w.Position, prey.Position) > WatcherBlinkFar)
    {
        w.Watcher.BlinkIn = Stage.Rng.Range(HuntBlinkEveryMin, HuntBlinkEveryMax);
        // If no place near the prey is found it chases on foot in the same tick, and the next
        // blink waits 6 to 10 seconds.
        if (BlinkTo(w, prey.Position, BlinkCloseNear, BlinkCloseFar, false))
            return;
    }
    Stage.Walking.ChaseAfter(w, prey.Position, dt, _hunt);
}

void WatcherRules::Provoked(Mob& w, CraftPlayer* by)
{
    if (by && !w.Target)
        Anger(w, *by, false);
    // Rolled even for a watcher already hunting, so half of all provocations send it off if there
    // is a place to go. It keeps its target and comes back.
    if (Stage.Rng.Chance(0.5f))
        BlinkTo(w, w.Position, WatcherBlinkNear, WatcherBlinkFar, false);
}

bool WatcherRules::BlinkTo(Mob& w, const Vec3& around, float min, float max, bool dark)
{
    constexpr int Tries = 30, DarkTries = 20;
    // The height is taken from the goal and not from the watcher, so a blink to prey on a hill
    // looks for ground up there.
    const int level = Bodies::StandCellOf(around).Y;
    for (int i = 0; i < Tries; ++i)
    {
        const Cell column = Cell::Of(Stage.Walking.Around(around, Stage.Rng, min, max));
        const Cell c{column.X, Stage.Walking.StandingNear(column.X, level, column.Z, WatcherCells, 4), column.Z};
        // Lava is refused in each try, light only in the first 20 and only when dark is asked for.
        if (c.Y < 0 || Stage.Walking.KeepsOutOfLava(c) || (dark && i < DarkTries && Stage.LitAt(c.Feet())))
            continue;
        BlinkOnto(w, c.Feet());
        return true;
    }
    return false;
}

// Both BlinkTo and StandByDay move the watcher through here. The caller has to have checked the
// place, as nothing is tested any more.
void WatcherRules::BlinkOnto(Mob& w, const Vec3& feet)
{
    Stage.EmitMob(CraftEventKind::WatcherBlink, w);
    w.Position = feet;
    w.Halt();
}

// Puts down the carried block or takes one of grass or dirt, whichever the hands allow. True means
// that the world was changed, and Think then sets the long wait.
bool WatcherRules::MoveABlock(Mob& w)
{
    constexpr float WatcherAlone = 4.0f;
    if (Stage.SomeoneWithin(w.Position, WatcherAlone))
        return false;
    const bool carries = w.Watcher.Carrying != Block::Air;
    const Cell base = Bodies::StandCellOf(w.Position);
    // A random first side keeps it from favouring one direction: starting at 3, it tries 3, 0, 1,
    // 2.
    const int first = Stage.Rng.Range(0, 4);
    for (int i = 0; i < (carries ? 4 : 8); ++i)
    {
        const Int2& side = Sides[(first + i) % 4];
        const Cell c = base.Offset(side.x, i < 4 ? 0 : -1, side.y);
        const Block there = World().Get(c);
        if (carries && MayPut(c))
        {
            const Block put = std::exchange(w.Watcher.Carrying, Block::Air);
            World().Set(c, put);
            Stage.EmitCell(CraftEventKind::Placed, c, nullptr, static_cast<int>(put), w.Id);
            return true;
        }
        if (!carries && (there == Block::Grass || there == Block::Dirt) && MayTake(c))
        {
            World().Set(c, Block::Air);
            w.Watcher.Carrying = there;
            Stage.EmitCell(CraftEventKind::Broken, c, nullptr, static_cast<int>(there), w.Id);
            return true;
        }
    }
    return false;
}

// The block must rest on solid ground in an unlit, empty cell, and must not fill a spawn cell, a
// gate arrival or a place where somebody is.
bool WatcherRules::MayPut(const Cell& c)
{
    return World().In(c) && World().Get(c) == Block::Air && World().IsSolid(c.Offset(0, -1, 0)) && !World().LitCell(c) &&
           !Stage.Blasts.InClearing(c) && !Placing::IsSpawnCell(Gen, c) && !Stage.SomeoneIn(c) &&
           !Placing::IsGateArrival(Gen, c);
}

bool WatcherRules::MayTake(const Cell& c)
{
    // A spawn cell itself and the block right below it are both left alone.
    if (Stage.Blasts.InClearing(c) || Placing::IsSpawnCell(Gen, c) || Placing::IsSpawnCell(Gen, c.Offset(0, 1, 0)))
        return false;
    // Applies only to worlds with a void below, where digging at a rim or through a thin column
    // could leave nothing to stand on.
    if (World().VoidBelow &&
        (Stage.Isles.NearTheVoid(c.X, c.Z, 1) || Stage.Isles.SolidInColumn(c.X, c.Z) <= 2 || Stage.Isles.UnderGateway(c)))
        return false;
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

void WatcherRules::ComeByNight()
{
    if (Spec.WatchersPerNight == 0 || (Stage.Now.Part != DayPart::Dusk && Stage.Now.Part != DayPart::Night))
        return;
    // The first call of a new night starts the count again. At most one watcher is made per call,
    // and when no spot is found a later call tries again.
    if (_night != Stage.Now.Night)
    {
        _night = Stage.Now.Night;
        _made = 0;
    }
    if (_made >= Spec.WatchersPerNight)
        return;
    if (const std::optional<Vec3> feet = NightSpot())
    {
        Stage.Creatures.Make(MobKind::Watcher, *feet);
        ++_made;
    }
}

std::optional<Vec3> WatcherRules::NightSpot()
{
    constexpr int Tries = 12;
    constexpr float WatcherAppearNear = 25.0f, WatcherAppearFar = 40.0f, AtLeast = 15.0f;
    const std::vector<CraftPlayer*>& anchors = Stage.Anchors();
    for (int i = 0; i < Tries && !anchors.empty(); ++i)
    {
        const Vec3& anchor = anchors[Stage.Rng.Range(0, static_cast<int>(anchors.size()))]->Position;
        const Cell column = Cell::Of(Stage.Walking.Around(anchor, Stage.Rng, WatcherAppearNear, WatcherAppearFar));
        const Cell c{column.X, Stage.Walking.StandingNear(column.X, column.Y, column.Z, WatcherCells, 8), column.Z};
        if (c.Y >= 0 && !Stage.LitAt(c.Feet(), 1.0f) && !Stage.Walking.KeepsOutOfLava(c) &&
            !Stage.SomeoneWithin(c.Feet(), i < Tries / 2 ? WatcherAppearNear : AtLeast))
            return c.Feet();
    }
    return std::nullopt;
}

void WatcherRules::ComeByDay()
{
    // The flag is set only when a day watcher was made, so other nights skip the work of joining.
    if (Stage.Now.Part != DayPart::Day)
        return _outByDay ? JoinTheNight() : void();
    if (Spec.DayWatchers < 1)
        return;
    // Now.Night serves as the number of the day here, with a count separate from that of the
    // night.
    if (_day != Stage.Now.Night)
    {
        _day = Stage.Now.Night;
        _madeByDay = 0;
    }
    // Watchers left over from the night count towards the cap too, so with six about none is added
    // by day.
    if (_madeByDay >= Spec.DayWatchers || About(true) >= WatchersCap)
        return;
    const std::optional<Vec3> feet = DaySpot(nullptr);
    if (!feet)
        return;
    Mob& w = Stage.Creatures.Make(MobKind::Watcher, *feet);
    // Without this mark Think would let it stroll and carry blocks, and JoinTheNight would not
    // count it as one from the day.
    w.Watcher.ByDay = true;
    if (const CraftPlayer* p = Stage.NearestAlive(w.Position))
        Stage.Walking.Face(w, p->Position);
    _outByDay = true;
    ++_madeByDay;
}

int WatcherRules::About(bool byDayToo) const
{
    return static_cast<int>(std::count_if(Stage.Mobs.begin(), Stage.Mobs.end(), [&](const Mob& m) {
        return m.Kind == MobKind::Watcher && !m.Leaving() && (byDayToo || !m.Watcher.ByDay);
    }));
}

void WatcherRules::StandByDay(Mob& w)
{
    constexpr float DayWatcherNear = 16.0f;
    w.Halt();
    w.Show(MobState::Wander);
    if (Stage.SomeoneWithin(w.Position, DayWatcherNear))
        if (const std::optional<Vec3> feet = DaySpot(&w))
            BlinkOnto(w, *feet);
    // Looked up after the blink, so it faces whoever is nearest to its new place.
    if (const CraftPlayer* p = Stage.NearestAlive(w.Position))
        Stage.Walking.Face(w, p->Position);
}

// Returns a dark spot on the surface, away from everybody, or nothing after 16 tries. A null w
// means a new watcher; for one already standing, the spot must also be at least 1 away from its
// present place.
std::optional<Vec3> WatcherRules::DaySpot(const Mob* w)
{
    constexpr int DayWatcherTries = 16;
    constexpr float DayWatcherAway = 24.0f, DayWatcherFar = 78.0f;
    Bounds players;
    for (const CraftPlayer* p : Stage.Anchors())
        players.Grow(p->Position);
    if (players.IsEmpty())
        return std::nullopt;
    const Cell from = Cell::Of(players.Min - Vec3(DayWatcherFar)), to = Cell::Of(players.Max + Vec3(DayWatcherFar));
    const int x0 = std::max(1, from.X), x1 = std::min(World().SizeX() - 1, to.X + 1);
    const int z0 = std::max(1, from.Z), z1 = std::min(World().SizeZ() - 1, to.Z + 1);
    // If the clipped box is empty, no numbers are drawn and no spot is returned.
    for (int i = 0; i < DayWatcherTries && x0 < x1 && z0 < z1; ++i)
    {
        const int x = Stage.IslesRng.Range(x0, x1), z = Stage.IslesRng.Range(z0, z1);
        const Cell c{x, World().Surface(x, z), z};
        const Vec3 feet = c.Feet();
        if (c.Y > 0 && World().CanStand(c, WatcherCells) && World().Get(c.Offset(0, -1, 0)) != Block::Leaves &&
            !Stage.Walking.KeepsOutOfLava(c) && !Stage.Blasts.InClearing(c) && !Stage.LitAt(feet, 1.0f) &&
            !Stage.SomeoneWithin(feet, DayWatcherAway) && (!w || glm::distance(w->Position, feet) >= 1.0f))
            return feet;
    }
    return std::nullopt;
}

/// At dusk the day's watchers join the night's as far as there is room; the others blink away.
void WatcherRules::JoinTheNight()
{
    _outByDay = false;
    // A count from an earlier night says nothing about this one, so it is taken as zero until
    // ComeByNight has begun the new night.
    const int made = _night == Stage.Now.Night ? _made : 0;
    int room = WatchersCap - About(false) - std::max(0, Spec.WatchersPerNight - made);
    for (auto m = Stage.Mobs.begin(); m != Stage.Mobs.end();)
    {
        // With room at zero or below, each day watcher not yet leaving goes. The event is sent
        // before the erase, while the watcher still exists.
        if (m->Watcher.ByDay && !m->Leaving() && room-- <= 0)
        {
            Stage.EmitMob(CraftEventKind::WatcherBlink, *m);
            m = Stage.Mobs.erase(m);
            continue;
        }
        // Those that stay stroll, blink and carry blocks from now on like any night watcher.
        m->Watcher.ByDay = false;
        ++m;
    }
}

// Marks tonight's number as used up, so ComeByNight makes no more until the next night. Watchers
// already about stay, and JoinTheNight then holds no places back for later arrivals.
void WatcherRules::StayAway()
{
    _night = Stage.Now.Night;
    _made = std::max(_made, Spec.WatchersPerNight);
}

}
