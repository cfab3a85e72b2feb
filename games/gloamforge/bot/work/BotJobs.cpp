/*
 * Chooses one job at a time for the bot and carries it out frame by frame. Choose sends it home
 * first if need be, then drops a job that has ended, and looks for another when the current one
 * allows it; Work hands the frame to whichever part of the bot does that job. Choices go from
 * urgent work through stations and material to crystals, with rest as the last resort. What each
 * job aims at lives in the shared task, and Begin resets the other parts so that nothing of the
 * old job carries over.
 */
#include "games/gloamforge/bot/work/BotJobs.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"

namespace Zuvo::Games::Gloamforge
{

// Choosing

void BotJobs::Choose(const Moment& m)
{
    const CraftStateNet& state = _bot.Runner.State;
    // Held at zero, so that more deliveries than needed don't count as a negative number missing.
    _missing = _bot.Helping.MayBring(m, std::max(0, state.Needed - state.Delivered));
    // Going home comes before all other choices and skips the checks below. The beacon job lasts
    // as long as this holds, and isn't begun anew while it does.
    if (GoesHome(m))
    {
        if (!_bot.Task.Is(Job::Beacon))
            Begin(m, {Job::Beacon});
        return;
    }
    if (!_bot.Task.Is(Job::None) && HasEnded(m))
        _bot.Drop();
    if (!_bot.Task.Is(Job::None) && Reconsider(m))
        return;
    const Choice best = Best(m);
    // A lower rank is more urgent. The comparison is strict, so a job of the same rank doesn't
    // replace the current one, and resting isn't restarted every second.
    if (BotTask::Rank(best.What) < BotTask::Rank(_bot.Task.What()) && !LetsBe(m, best))
        Begin(m, best);
}

/// To hand over crystals, to heal in its light, or to eat what is only safe to eat there.
bool BotJobs::GoesHome(const Moment& m) const
{
    constexpr int Hurt = 40, Healing = 13, Hungry = 8;
    constexpr float NightEnds = 20.0f;
    const int crystals = m.Has(Item::Crystal);
    // At night a single crystal is kept in the pack while more are missing, until the last 20
    // seconds. With three missing, one crystal at 60 seconds left means staying out, but two mean
    // going home; if one is missing, one is enough to go.
    if (crystals > 0 && _missing > 0 &&
        (crystals > 1 || crystals >= _missing || m.Clock.Part != DayPart::Night || m.Clock.Remaining() < NightEnds))
        return true;
    if (m.Spec.Realm == Realm::FarIsles && m.Me.Food <= Hungry && BotCrafting::FirstMeal(m.Pack) == Item::None && m.Has(Item::EchoFruit) > 0)
        return true;
    const bool creaturesWalk = m.Clock.IsDark() || m.Clock.Part == DayPart::Dusk || _bot.Senses.StormDay() || _bot.Senses.DayWalkers();
    // Being hurt sends it home only while creatures are about, and only if it can heal: with food
    // at 13 or more, or something to eat in the pack.
    return creaturesWalk && m.Me.Health < Hurt && (m.Me.Food >= Healing || BotCrafting::HasFood(m.Pack));
}

bool BotJobs::LetsBe(const Moment& m, const Choice& choice)
{
    return choice.Target && (_bot.Listener.LetsBe(m, choice.What, *choice.Target) || _bot.Rooms.LetsBe(m, choice.What, *choice.Target) ||
                             _bot.Stalkers.LetsBe(m, choice.What, *choice.Target));
}

bool BotJobs::HasEnded(const Moment& m)
{
    const BotTask& task = _bot.Task;
    // A dig under way isn't broken off because the target is gone; that is looked at again once
    // the digging is over.
    if (!_bot.Digging.IsDigging() && task.TargetGone(m.World))
        return true;
    if (LetsBe(m, {task.What(), task.Target()}))
        return true;
    switch (task.What())
    {
    // Choose returns early while there is a reason to go home, so getting here means that the
    // reason has passed.
    case Job::Beacon: return true;
    case Job::Smelt:
        if (!m.Me.Smelt->Busy())
            return true;
        break;
    case Job::Hunt:
        // Hunting ends with the day, with a meal in the pack, or when the animal can't be found
        // any more.
        if (!_bot.Plan.Day() || _bot.Senses.Withered() || BotCrafting::FirstMeal(m.Pack) != Item::None || !_bot.FindMob(task.Prey()))
            return true;
        break;
    case Job::Bloom:
        if (!_bot.Plan.Day() || BotCrafting::HasFood(m.Pack))
            return true;
        break;
    case Job::Fight:
        if (_bot.Senses.Withered() || !_bot.Hunting.FightGoesOn(m))
            return true;
        break;
    case Job::Spawner:
        if (_bot.Treasures.CageDone(m.World, *task.Target()))
            return true;
        break;
    case Job::Chest:
        if (_bot.Treasures.ChestDone(m.World, *task.Target()))
            return true;
        break;
    default: break;
    }
    return TookTooLong(m);
}

// The target is put aside before the job is dropped, since the caller's Drop comes afterwards and
// the task is still read here. A chest is also put aside with the treasures, which make their own
// choice of chests.
bool BotJobs::TookTooLong(const Moment& m)
{
    if (!_bot.Task.TookTooLong(m.Now))
        return false;
    _bot.Task.LetBe(m.World);
    if (_bot.Task.Is(Job::Chest))
        _bot.Treasures.LetChestBe(m.World.Index(*_bot.Task.Target()));
    _bot.Say("{} took too long", _bot.Task.What());
    return true;
}

/// Once a second. True when there is nothing more to choose: the job goes on, or a more urgent one has begun.
bool BotJobs::Reconsider(const Moment& m)
{
    // HasEnded has already run this frame, so this pause delays only the search for something
    // better, not the end of a job.
    if (MoveToAwakeCrystal(m) || m.Now < _nextChoose)
        return true;
    _nextChoose = m.Now + 1.0;
    const BotTask& task = _bot.Task;
    // Smelting gives way to urgent work of any other kind, whatever its rank; other jobs give way
    // only to a lower rank.
    if (const Choice urgent = Urgent(m); urgent && urgent.What != task.What() &&
                                         (task.Is(Job::Smelt) || BotTask::Rank(urgent.What) < BotTask::Rank(task.What())))
    {
        // An urgent job that is better let be isn't begun, but it also ends the search for this
        // time: the present job goes on.
        if (!LetsBe(m, urgent))
            Begin(m, urgent);
        return true;
    }
    // Resting, and a crystal job by day, go on to the full choice in Best. All other jobs are
    // interrupted by urgent work alone.
    return !task.Is(Job::Rest) && !(task.Is(Job::Crystal) && _bot.Plan.Day());
}

/// Beside a sleeping crystal at night: another may have woken meanwhile. True when that was looked at.
bool BotJobs::MoveToAwakeCrystal(const Moment& m)
{
    // The kind of job is asked first: a crystal job has a target, which the last condition reads.
    if (!_bot.Task.Is(Job::Crystal) || m.Clock.Part != DayPart::Night || m.Now < _nextRethink ||
        Waking::CrystalAwake(m.Spec, m.Clock, *_bot.Task.Target()))
        return false;
    // The search is repeated every three seconds at most. In the frames between, this returns
    // false and the ordinary reconsidering has its turn.
    _nextRethink = m.Now + 3.0;
    const Choice other = On(Job::Crystal, _bot.Targets.NearestCrystal(m));
    // The nearest crystal may be the one it already stands by, and beginning that again would
    // throw away the way and the digging.
    if (other && other.Target != _bot.Task.Target() && !LetsBe(m, other))
        Begin(m, other);
    return true;
}

// The task comes first and the other parts are reset after it, the old dig stopped before a new
// one may be tried from here. The next choice is a second away, so two jobs don't alternate every
// frame.
void BotJobs::Begin(const Moment& m, const Choice& choice)
{
    _bot.Task.Begin(choice.What, choice.Target, choice.Prey, m.World, m.Now);
    _nextChoose = m.Now + 1.0;
    _bot.Digging.Stop();
    _bot.Digging.TryFromHere();
    _bot.Legs.StartOver();
    _bot.Footing.NewJob();
    _bot.Building.NewJob();
    _bot.Treasures.NewJob();
    _bot.Hunting.NewJob(m.Now);
    if (choice.Target)
        _bot.Say("job {} at {}", choice.What, *choice.Target);
    else if (_bot.Task.ChasesMob())
        _bot.Say("job {} (creature {})", choice.What, choice.Prey);
    else
        _bot.Say("job {}", choice.What);
}

/// What can interrupt other work, the most pressing first.
BotJobs::Choice BotJobs::Urgent(const Moment& m)
{
    constexpr float HuntWithin = 24.0f;
    constexpr int HuntBelow = 13, HuntHealth = 50, Starving = 11, PickBelow = 15;
    const int food = m.Me.Food;
    // Each search below may find nothing, and then the next one is asked. So an archer goes before
    // a heart, and a chest is taken only when nothing else here is pressing.
    if (!_bot.Senses.Withered())
        if (const Choice fight = After(Job::Fight, _bot.Hunting.ArcherToFight(m)))
            return fight;
    if (const Choice heart = On(Job::Heart, _bot.Treasures.HeartToBreak(m)))
        return heart;
    if (const Choice climb = On(Job::Climb, _bot.Treasures.FinaleHeart(m)))
        return climb;
    if (const Choice cage = On(Job::Spawner, _bot.Treasures.CageNear(m)))
        return cage;
    if (const Choice furnace = FeedFurnace(m))
        return furnace;
    if (const Choice table = On(Job::Pickup, _bot.Stations.PickupTable(m)))
        return table;
    // In this realm it hunts only in fair health, unless food is down to 11: at health 40 and food
    // 13 it doesn't hunt, at food 11 it does.
    const bool isFit = m.Spec.Realm != Realm::EmberDeep || m.Me.Health >= HuntHealth || food <= Starving;
    if (_bot.Plan.Day() && !_bot.Senses.Withered() && isFit && food <= HuntBelow && BotCrafting::FirstMeal(m.Pack) == Item::None)
        if (const Choice hunt = After(Job::Hunt, _bot.Hunting.NearestAnimal(m, HuntWithin)))
            return hunt;
    // Fruit is sought from food 15 down, earlier than animals at 13, but only if there is nothing
    // at all to eat in the pack.
    if (_bot.Plan.Day() && food <= PickBelow && !BotCrafting::HasFood(m.Pack))
        if (const Choice fruit = On(Job::Bloom, _bot.Targets.NearestBloom(m)))
            return fruit;
    return On(Job::Chest, _bot.Treasures.ChestNear(m));
}

/// A furnace works only beside its owner, and on fuel.
BotJobs::Choice BotJobs::FeedFurnace(const Moment& m)
{
    constexpr float CoalWithin = 24.0f, NoFuel = 0.5f;
    const SmeltNet& smelt = m.Me.Smelt;
    if (!smelt.Busy() || !_bot.Crafting.SmeltWanted(m))
        return {};
    // Fuel is fetched only if the pack holds less than half a unit and the furnace has run out or
    // is too far off. Otherwise the bot goes to the furnace itself.
    if (BotCrafting::FuelUnits(m.Pack) < NoFuel && (smelt.Status == SmeltStatus::NoFuel || smelt.Status == SmeltStatus::Away))
    {
        if (const Choice log = On(Job::Log, _bot.Targets.NearestLog(m)))
            return log;
        // Logs are tried first as they need no tool; coal is left out as long as there is only the
        // hand.
        return _bot.Plan.Tier() > ToolTier::Hand ? On(Job::Coal, _bot.Targets.Ore(m, _bot.Index.Coal, CoalWithin)) : Choice();
    }
    // With a full output there is nothing to wait for beside the furnace.
    return smelt.Status != SmeltStatus::Full ? On(Job::Smelt, _bot.Stations.SmeltSpot(m)) : Choice();
}

BotJobs::Choice BotJobs::Best(const Moment& m)
{
    if (const Choice urgent = Urgent(m))
        return urgent;
    if (const Choice station = On(Job::Station, _bot.Stations.Wanted(m)))
        return station;
    if (const Choice material = Gather(m))
        return material;
    if (_bot.Plan.CanMineCrystals() && _missing > 0)
        if (const Choice crystal = FetchCrystal(m))
            return crystal;
    return {Job::Rest};
}

/// What tools, torches and building up still take.
BotJobs::Choice BotJobs::Gather(const Moment& m)
{
    constexpr float IronWithin = 64.0f, CoalWithin = 16.0f;
    const BotPlan& plan = _bot.Plan;
    const bool hasPickaxe = plan.Tier() > ToolTier::Hand;
    // What is short but can't be found doesn't block the rest: without a log in range, the search
    // goes on with stone.
    if (plan.WoodShort() > 0)
        if (const Choice log = On(Job::Log, _bot.Targets.NearestLog(m)))
            return log;
    if (hasPickaxe && plan.StoneForTools() > 0)
        if (const Choice stone = On(Job::Stone, _bot.Targets.FindStone(m)))
            return stone;
    if (plan.Tier() >= ToolTier::Stone && plan.IronShort() > 0)
        if (const Choice iron = On(Job::Iron, _bot.Targets.Ore(m, _bot.Index.Iron, IronWithin)))
            return iron;
    // This amount includes the stone for tools, and it is asked only after iron. So stone for a
    // furnace is gathered once enough iron is in the pack, or none was found.
    if (hasPickaxe && plan.StoneForFurnace() > 0)
        if (const Choice stone = On(Job::Stone, _bot.Targets.FindStone(m)))
            return stone;
    // Coal already in the pack counts as torches to come. Without it, fewer than four torches by
    // day, or two otherwise, make it look for more.
    if (hasPickaxe && m.Has(Item::Coal) == 0 && m.Has(Item::Torch) < (plan.Day() ? 4 : 2))
        if (const Choice coal = On(Job::Coal, _bot.Targets.Ore(m, _bot.Index.Coal, CoalWithin)))
            return coal;
    // Blocks are gathered by day; at other times only in the finale, when this bot has no crystals
    // left to bring.
    if (plan.BlocksShort() > 0 && (plan.Day() || (m.Spec.Kind == StageKind::Finale && _missing == 0)))
        return On(Job::Stone, _bot.Building.FindBuildBlock(m));
    return {};
}

BotJobs::Choice BotJobs::FetchCrystal(const Moment& m)
{
    // With the option set, the pillar goes before an ordinary crystal until it has been done once.
    // Otherwise it is tried only when no crystal is found below.
    const bool farIsles = m.Spec.Realm == Realm::FarIsles, pillarFirst = farIsles && _bot.Options.Pillar && !_bot.Building.PillarDone();
    if (pillarFirst)
        if (const Choice pillar = On(Job::Pillar, _bot.Building.PillarCrystal(m)))
            return pillar;
    if (const Choice crystal = On(Job::Crystal, _bot.Targets.NearestCrystal(m)))
    {
        if (m.Spec.Kind != StageKind::Finale && !pillarFirst)
            _bot.Building.NeedNothing();
        return crystal;
    }
    if (!farIsles)
        return {};
    if (const Choice pillar = On(Job::Pillar, _bot.Building.PillarCrystal(m)))
        return pillar;
    // No crystal and no pillar to climb yet: the missing blocks may be the reason, so they are
    // gathered next.
    return _bot.Plan.BlocksShort() > 0 ? On(Job::Stone, _bot.Building.FindBuildBlock(m)) : Choice();
}

// Working

void BotJobs::Work(const Moment& m)
{
    // A dig that has begun takes the whole frame, before a hold and before the job itself.
    if (_bot.Digging.IsDigging())
        return _bot.Digging.Dig(m);
    const Job job = _bot.Task.What();
    // While held, the bot stands and looks around, except on its way to the beacon: handing over
    // and healing don't wait.
    if (_bot.IsHeld(m.Now) && job != Job::None && job != Job::Beacon)
        return m.LookAround();
    switch (job)
    {
    case Job::None: return;
    case Job::Beacon: return Deliver(m);
    case Job::Fight: return _bot.Hunting.Close(m);
    case Job::Hunt: return _bot.Hunting.Hunt(m);
    case Job::Climb:
    case Job::Pillar: return _bot.Building.Climb(m);
    case Job::Smelt:
    case Job::Station: return GoToStation(m);
    case Job::Rest: return Rest(m);
    // Only jobs made by On get here, and On gives no job without a target, so it can be read
    // unasked.
    default: return WorkAt(m, *_bot.Task.Target());
    }
}

// The height is checked apart from the flat distance, so standing on a roof above the beacon
// doesn't count as being there.
bool BotJobs::NearBeacon(const Vec3& feet, float reach) const
{
    constexpr float Rise = 2.4f;
    const Cell beacon = _bot.Beacon();
    return std::abs(feet.y - static_cast<float>(beacon.Y)) <= Rise && Flat::DistanceXZ(feet, beacon.Center()) <= reach;
}

void BotJobs::Deliver(const Moment& m)
{
    // It walks up to 2.2 but is content with 3.0, so a small push doesn't send it walking again.
    if (!NearBeacon(m.Feet, 3.0f))
    {
        _bot.Legs.Walk(m, _bot.Beacon(), 2.2f, BotLegs::Errand::Job);
        return;
    }
    // The budget comes last, so it is untouched while the bot waits for its turn or for the 1.2
    // seconds between two deposits.
    if (m.Has(Item::Crystal) == 0 || m.Now < _nextDeposit || !_bot.Helping.IsMyTurn() || !_bot.Budget(m.Now))
        return;
    _nextDeposit = m.Now + 1.2;
    m.Me.DepositRpc();
}

void BotJobs::GoToStation(const Moment& m)
{
    constexpr float StationRoute = 3.0f;
    const Cell station = *_bot.Task.Target();
    if (glm::distance(m.Feet, station.Center()) <= BotStations::StationStop)
    {
        // Smelting means staying here, so the job remains. A trip to craft is over on arrival; the
        // wish for a station is cleared with it, or the same trip could be chosen again.
        if (_bot.Task.Is(Job::Smelt))
            return m.LookAround();
        _bot.Task.End();
        _bot.Stations.WantNothing();
        _bot.Stations.LookNow();
        return;
    }
    // The route ends within 3.0 of the station; from there it steps straight at it, and walks
    // again if that step isn't possible.
    if (!_bot.Legs.HasArrived() || !_bot.Legs.StepToward(m, station))
        _bot.Legs.Walk(m, station, StationRoute, BotLegs::Errand::Job);
}

void BotJobs::Rest(const Moment& m)
{
    constexpr float HuntingAtHome = 12.0f, ListenerAtHome = 9.0f;
    if (_bot.Senses.StormNight() && _bot.Refuges.Shelter(m))
        return;
    const std::optional<Vec3> listener = _bot.Listener.At();
    // Home counts as taken when the listener is within 9 of the beacon, or 12 while it hunts. Then
    // the bot neither joins people nor walks to the beacon, but stays where it is.
    const bool isTaken = listener && Flat::DistanceXZ(_bot.Beacon().Center(), *listener) < (_bot.Listener.Hunts() ? HuntingAtHome : ListenerAtHome);
    if (!isTaken && _bot.Helping.KeepCompany(m))
        return;
    if (isTaken || NearBeacon(m.Feet, 2.5f))
        return m.LookAround();
    _bot.Legs.Walk(m, _bot.Beacon(), 2.2f, BotLegs::Errand::Job);
}

void BotJobs::WorkAt(const Moment& m, const Cell& target)
{
    constexpr float Reach = 3.8f, DimFrom = 0.3f, Beside = 1.2f, Nearby = 2.2f;
    constexpr double TorchEvery = 20.0;
    const Job job = _bot.Task.What();
    // What comes into reach at the top of a jump is out of it again on the ground.
    const bool jumps = _bot.Legs.HasPath() && !m.Me.Motor()->IsGrounded();
    const bool isBarred = _bot.Digging.IsBarred();
    if (jumps || isBarred || glm::distance(m.Eye(), target.Center()) > Reach)
    {
        // A heart and a bloom are reached from the ground, so the way leads to a cell there
        // instead of to the block itself.
        const Cell goal = job == Job::Heart   ? BotTreasures::TrunkFoot(m.World, target)
                          : job == Job::Bloom ? BotTargets::BloomGround(m.World, target)
                                              : target;
        // Chests and barred digs need a closer stand than the usual 2.2. Whether it can dig from
        // here is tried again whenever the walk reports success.
        if (_bot.Legs.Walk(m, goal, isBarred || job == Job::Chest ? Beside : Nearby, BotLegs::Errand::Job))
            _bot.Digging.TryFromHere();
        return;
    }
    if (_bot.Footing.ShiftSpot(m))
        return;
    const bool isDim = m.Clock.Darkness > DimFrom || _bot.Senses.StormDay() || _bot.Senses.DayWalkers();
    // The last torch is kept. Placing is the final condition, and the 20 seconds start only if it
    // worked, so a failed try doesn't use up the wait.
    if (isDim && m.Has(Item::Torch) > 1 && m.Now >= _nextWorkTorch && !_bot.Listener.Hushed() && !m.World.InLight(m.Feet + Up, 0.0f) &&
        _bot.Stations.PlaceTorchAtFeet(m))
        _nextWorkTorch = m.Now + TorchEvery;

    if (job == Job::Spawner)
        return _bot.Treasures.SeeToCage(m);
    if (job == Job::Chest)
        return _bot.Treasures.OpenChest(m);
    // A sleeping crystal in plain view is waited for. If something hides it, the code goes on to
    // StartDig even while it sleeps.
    if (_bot.Task.TargetBlock() == Block::CrystalOre && !Waking::CrystalAwake(m.Spec, m.Clock, target) &&
        CraftReach::VisibleFrom(m.World, m.Eye(), target))
    {
        _bot.Task.Wait(m.Now);
        return m.LookAround();
    }
    _bot.Digging.StartDig(m, target);
}

}
