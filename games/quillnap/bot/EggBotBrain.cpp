/*
 * Decides what a bot does and passes the game's answers to the part that asked. On each tick the
 * view is refreshed, a new plan is made if one is due, then a chore or purchase gets its chance
 * and the current job takes a step. Plan asks the parts in order of importance, and the first that
 * says yes settles the job. The Jobs table links each job to its action, its patience and, for
 * errands, the test that keeps it going. Events and results come in separately through Hear and
 * OnResult and influence the next plan or the part concerned.
 */
#include "games/quillnap/bot/EggBotBrain.h"

#include <array>

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>

namespace Zuvo::Games::Quillnap
{

// OnResult turns requests into text through this list. A request that is missing here is logged as
// "?".
BOOST_DESCRIBE_ENUM(EggRequest, Grab, Snatch, Hatch, TakeEgg, Lock, Trap, Buy, EquipBest, Equip, Sell, Fuse, Rebirth, Debug, FeedFrog, OpenChest,
                    Fire, Offer, BossShop, UseLuminous, UseCharm, FuseShrine, LabOffer, ExperimentShop, UseBooster, OpenVault, Catch, ShrineTrade,
                    UseEssence, UseStar, Mount, StartRace, JoinRace, PlayLute, BuyTicket, Board, PumpkinBuy, Boost)

namespace
{

using Brain = EggBotBrain;

/// When a bot hesitates as people do.
enum class Haste : uint8_t
{
    // May pause at any point: after each step, Act gives such a job the chance to hesitate.
    None,
    OnTheWay,    ///< Only before it sets out.
    Always,      ///< Never.
};

struct JobRow
{
    // Not needed for the lookup, which goes by position; it lets InOrder check that the row is in
    // the right place.
    Job What;
    Haste Hurries;
    void (*Act)(Brain&);
    // An errand goes on while it has a point, for this many seconds at most. Other jobs are chosen anew each time
    double AtMost = 0.0;
    // Null marks a job that isn't an errand; GoesOn tests for that before it calls.
    bool (*Still)(Brain&) = nullptr;
};

/// In the order of `Job`.
constexpr std::array<JobRow, JobCount> Jobs{{
    {Job::Wait, Haste::None, [](Brain& b) { if (b.Self.Walk(b.Self.View.Home().Local(13.5f, 0.0f), 1.2f)) b.Self.Glance(); }},
    {Job::Train, Haste::OnTheWay, [](Brain& b) { b.Training.TrainAct(); }},
    {Job::Raid, Haste::None, [](Brain& b) { b.Raiding.RaidAct(); }},
    {Job::Home, Haste::None, [](Brain& b) { b.Raiding.HomeAct(); }},
    {Job::Lock, Haste::None, [](Brain& b) { b.Guarding.PostAct(EggRequest::Lock); }, 15, [](Brain& b) { return b.Guarding.LockStill(); }},
    {Job::Rebirth, Haste::None, [](Brain& b) { b.Guarding.PostAct(EggRequest::Rebirth); }, 150, [](Brain& b) { return b.Shopping.RebirthStill(); }},
    {Job::Fuse, Haste::None, [](Brain& b) { b.Shopping.FuseAct(); }, 120, [](Brain& b) { return b.Shopping.FuseStill(); }},
    {Job::Defend, Haste::Always, [](Brain& b) { b.Guarding.ChaseAct(); }},
    {Job::Snatch, Haste::Always, [](Brain& b) { b.Guarding.ChaseAct(); }, 12, [](Brain& b) { return b.Guarding.SnatchStill(); }},
    {Job::Theft, Haste::None, [](Brain& b) { b.Guarding.TheftAct(); }, 60, [](Brain& b) { return b.Guarding.TheftStill(); }},
    {Job::Scout, Haste::None, [](Brain& b) { b.Training.ScoutAct(); }, 150, [](Brain& b) { return b.Training.ScoutStill(); }},
    {Job::Crystal, Haste::None, [](Brain& b) { b.LyingAbout.CrystalAct(); }},
    {Job::Frog, Haste::None, [](Brain& b) { b.Stalls.FrogAct(); }, 90, [](Brain& b) { return b.Stalls.FrogStill(); }},
    {Job::Rift, Haste::OnTheWay, [](Brain& b) { b.BossFight.RiftAct(); }},
    {Job::Altar, Haste::None, [](Brain& b) { b.Stalls.AltarAct(); }, 90, [](Brain& b) { return b.Stalls.AltarStill(); }},
    {Job::BossShop, Haste::None, [](Brain& b) { b.Stalls.BossShopAct(); }, 90, [](Brain& b) { return b.Stalls.BossShopStill(); }},
    {Job::Shrine, Haste::None, [](Brain& b) { b.Secrets.ShrineAct(); }, 240, [](Brain& b) { return b.Secrets.ShrineStill(); }},
    {Job::Drones, Haste::OnTheWay, [](Brain& b) { b.Hunting.DronesAct(); }},
    {Job::ExperimentShop, Haste::None, [](Brain& b) { b.Stalls.ExperimentShopAct(); }, 90, [](Brain& b) { return b.Stalls.ExperimentShopStill(); }},
    {Job::Lab, Haste::None, [](Brain& b) { b.Stalls.LabAct(); }, 90, [](Brain& b) { return b.Stalls.LabStill(); }},
    {Job::Vault, Haste::None, [](Brain& b) { b.Secrets.VaultAct(); }, 300, [](Brain& b) { return b.Secrets.VaultStill(); }},
    {Job::LostPart, Haste::None, [](Brain& b) { b.LyingAbout.LostPartAct(); }, 90, [](Brain& b) { return b.LyingAbout.LostPartStill(); }},
    {Job::Crate, Haste::OnTheWay, [](Brain& b) { b.Hunting.CrateAct(); }, 120, [](Brain& b) { return b.Hunting.CrateStill(); }},
    {Job::Wisp, Haste::None, [](Brain& b) { b.ForestErrands.WispAct(); }, 240, [](Brain& b) { return b.ForestErrands.WispStill(); }},
    {Job::Tree, Haste::None, [](Brain& b) { b.ForestErrands.TreeAct(); }, 120, [](Brain& b) { return b.ForestErrands.TreeStill(); }},
    {Job::Butterfly, Haste::None, [](Brain& b) { b.LyingAbout.ButterflyAct(); }},
    {Job::EnchantShrine, Haste::None, [](Brain& b) { b.Secrets.EnchantShrineAct(); }, 120, [](Brain& b) { return b.Secrets.EnchantShrineStill(); }},
    {Job::Star, Haste::OnTheWay, [](Brain& b) { b.LyingAbout.StarAct(); }},
    {Job::Race, Haste::Always, [](Brain& b) { b.Racing.RaceAct(); }},
    {Job::Lute, Haste::None, [](Brain& b) { b.ForestErrands.LuteAct(); }, 120, [](Brain& b) { return b.ForestErrands.LuteStill(); }},
    {Job::Mushroom, Haste::Always, [](Brain& b) { b.ForestErrands.MushroomAct(); }, 150, [](Brain& b) { return b.ForestErrands.MushroomStill(); }},
    {Job::Heads, Haste::Always, [](Brain& b) { b.Hunting.HeadsAct(); }},
    {Job::Pumpkin, Haste::OnTheWay, [](Brain& b) { b.LyingAbout.PumpkinAct(); }},
    {Job::Express, Haste::Always, [](Brain& b) { b.Express.ExpressAct(); }, 400, [](Brain& b) { return b.Express.ExpressStill(); }},
    {Job::Memory, Haste::None, [](Brain& b) { b.LyingAbout.MemoryAct(); }, 120, [](Brain& b) { return b.LyingAbout.MemoryStill(); }},
}};

// RowOf uses the job's value as an index, so a row in the wrong place would run another job's
// action. The static_assert turns that into a compile error. A forgotten last row is caught too:
// the array would fill it with job value 0, which doesn't match its index.
constexpr bool InOrder()
{
    for (int i = 0; i < JobCount; ++i)
        if (Jobs[i].What != static_cast<Job>(i))
            return false;
    return true;
}
static_assert(InOrder());

const JobRow& RowOf(Job job)
{
    return Jobs[static_cast<size_t>(job)];
}

constexpr double PlanEvery = 0.5, PlanSpread = 0.1;    ///< Seconds: bots of a room don't all think in the same frame.
constexpr double ChoresAtMost = 6.0;                   ///< Seconds that they keep it at home.

}

// Begin comes first because everything after it reads the view and clock it is given. WatchBoost
// runs before the check for stunning and so isn't interrupted by it. A stunned bot makes no plan,
// and as NextPlan stays where it was, an overdue plan is made on the first tick after the stun.
void EggBotBrain::Tick(const EggAgent& me, double clock, float dt)
{
    Self.Begin(me, clock, dt);
    if (Self.View.Plot < 0)
        return;
    Riding.WatchBoost();
    if (Self.View.Stunned())
        return Self.Stand();
    if (clock >= Self.NextPlan)
        Plan();
    DoChores();
    Act();
}

// What to do next: the first thing that says yes

void EggBotBrain::Plan()
{
    // Set before any of the early returns, so that every outcome waits at least half a second for
    // the next regular plan.
    Self.NextPlan = Self.Clock + PlanEvery + PlanSpread * Self.Random.NextFloat();
    const EggBotView& view = Self.View;
    if (!view.FarmReady())
        return Self.Set(Job::Wait, "the farm is loading");
    _wishes.Note();
    if (Express.OnItsWay())
        return Express.GoOn();
    if (view.Carrying())
        return PlanWithEgg();

    // Asked once, before the checks below. Those can switch the job, and GoesOn would then answer
    // for the new one.
    const bool goesOn = GoesOn();
    // Defending and the express may break into a running errand; locking has to wait until it is
    // over.
    if (Guarding.DefendNow() || Express.ExpressNow() || (!goesOn && Guarding.LockNow()))
        return;
    // Two jobs can shut out events: the mushroom while the bot is busy with it, and the express
    // for as long as its errand goes on.
    const bool staysAtIt = Self.Is(Job::Mushroom) ? Self.Busy : Self.Is(Job::Express) && goesOn;
    // An event takes the bot away even from a running errand. Say a frog errand is 20 of its 90
    // seconds old and FrogStill agrees: it continues only if no event says yes, and rebirth isn't
    // considered until it ends.
    if ((!staysAtIt && EventNow()) || goesOn || Shopping.RebirthNow())
        return;
    // At a nest these are all skipped, so the bot gets on with its raid instead of wandering off
    // beside the eggs.
    if (!Raiding.AtNest() && (ErrandNow() || MischiefNow() || PlazaNow() || Training.TrainNow()))
        return;
    // Each condition is a reason to leave the job as it is or has just been set. Training or
    // waiting is what remains when none applies.
    if (!Training.HasJustBegun() && !StayForChores() && !Raiding.RaidNow())
        Training.TrainOrWait("nothing worth a raid");
}

void EggBotBrain::PlanWithEgg()
{
    // A lab errand may be carried on with an egg in hand; otherwise the branches below would send
    // the bot home halfway.
    if (Self.Is(Job::Lab) && GoesOn())
        return;
    // Without a free incubator the egg can't be put down to hatch, so going home again would
    // achieve nothing. With a free one, or away from home with no business at the lab, the job is
    // Home. LabNow isn't asked at home.
    if (Self.View.AtHome() && HomeChores.FreeSlots() == 0)
        Training.TrainOrWait("home with an egg and no free incubator");
    else if (Self.View.AtHome() || !Stalls.LabNow())
        Self.Set(Job::Home, "an egg to bring home");
}

bool EggBotBrain::EventNow()
{
    // During a race no other event is considered, whatever RaceNow answers.
    if (Self.View.Racing())
        return Racing.RaceNow();
    // The Dimension option switches off this whole group, but pumpkins and heads are still asked
    // about below.
    if (!(Self.Options.Qa & EggBotQa::Dimension) && (BossFight.RiftNow() || Racing.RaceNow() || Hunting.DronesNow() || LyingAbout.StarNow() ||
                                                     LyingAbout.CrystalNow() || LyingAbout.ButterflyNow()))
        return true;
    return LyingAbout.PumpkinNow() || Hunting.HeadsNow();
}

bool EggBotBrain::ErrandNow()
{
    // The order is the ranking: `||` stops at the first yes, so later checks don't run and can't
    // replace the job that was chosen.
    return LyingAbout.MemoryNow() || LyingAbout.LostPartNow() || Hunting.CrateNow() || ForestErrands.WispNow() || ForestErrands.TreeNow() ||
           ForestErrands.LuteNow() || ForestErrands.MushroomNow() || Secrets.EnchantShrineNow();
}

/// Eggs that wait at home come before other people's.
bool EggBotBrain::MischiefNow()
{
    // A raid that has begun isn't broken off for eggs that are ready at home.
    if (!Self.View.AtHome() && HomeChores.ReadyEggs() > 0 && !Self.Is(Job::Raid))
    {
        Self.Set(Job::Home, "eggs to hatch");
        return true;
    }
    return Guarding.SnatchNow() || Guarding.TheftNow();
}

bool EggBotBrain::PlazaNow()
{
    return Secrets.VaultNow() || Stalls.LabNow() || Stalls.ExperimentShopNow() || Stalls.FrogNow() || Secrets.ShrineNow() || Stalls.AltarNow() ||
           Stalls.BossShopNow() || Shopping.FuseNow() || Training.ScoutNow();
}

// Keeps the bot at home while chores are due, but for six seconds at most. If the wait began at
// 100.0, a plan at 105.9 still stays and one at 106.0 doesn't. The start time is kept after that,
// so the bot isn't held again until it has left home or the chores are done; either one resets it.
bool EggBotBrain::StayForChores()
{
    if (!Self.View.AtHome() || !HomeChores.Due())
    {
        _choresSince.reset();
        return false;
    }
    if (!_choresSince)
        _choresSince = Self.Clock;
    if (Self.Clock - *_choresSince >= ChoresAtMost)
        return false;
    Self.Set(Job::Wait, "chores at home");
    return true;
}

bool EggBotBrain::GoesOn()
{
    const JobRow& job = RowOf(Self.Current());
    // Both limits count: a lock errand ends after 15 seconds even if LockStill would go on, and
    // ends sooner if it wouldn't.
    return job.Still && Self.Age() < job.AtMost && job.Still(*this);
}

// What it does

void EggBotBrain::DoChores()
{
    if (!Self.View.FarmReady() || Self.Clock < _choresFrom)
        return;
    const bool isAtHome = Self.HomeSettled();
    // One thing at a time: shopping gets its turn only if the bot isn't settled at home or no
    // chore was done.
    if (!isAtHome || !HomeChores.DoOne())
        Shopping.Step(isAtHome);
}

void EggBotBrain::Act()
{
    const EggBotView& view = Self.View;
    // StepAside isn't even asked while the bot is held, as it couldn't move anyway.
    const bool stepsAside = !view.Held() && Hunting.StepAside();
    // With an egg in hand, in a job that always hurries or in and around the arena, a pause that
    // has already begun is ignored.
    const bool isUrgent = view.Carrying() || RowOf(Self.Current()).Hurries == Haste::Always || BossFight.InArena(3.0f);
    if (view.Held() || (!stepsAside && Self.Hesitates() && !isUrgent))
    {
        Self.Stand();
        return Self.Glance();
    }
    // Stepping aside replaces the job's own step for this tick, so the two don't steer the bot in
    // different directions. The job itself stays set.
    if (!stepsAside)
        RowOf(Self.Current()).Act(*this);
    // Runs while stepping aside as well, so a carried egg is looked after on every tick that gets
    // this far.
    if (view.Carrying())
        Raiding.CarryCheck();
    if (stepsAside)
        return;
    Riding.RideCheck();
    Riding.BoostCheck();
    // The row is looked up afresh because the step above may have changed the job.
    if (RowOf(Self.Current()).Hurries == Haste::None)
        Self.MaybeHesitate();
}

// What it hears

void EggBotBrain::Hear(const EggEvent& e)
{
    // Shots are neither tallied nor a reason to think again. Other events ask for a new plan, so
    // the bot needn't sit out the rest of its interval.
    if (e.Kind == EggEventKind::SlingShot)
        return;
    Self.Tally.Hear(e);
    if (e.Kind == EggEventKind::Caught)
        Raiding.OnCaught();
    Self.PlanNow();
}

void EggBotBrain::OnResult(EggRequest request, ActionResult result)
{
    using enum EggRequest;
    Self.Say("{}", JobFamily::Refusal(boost::describe::enum_to_string(request, "?"), result));
    Self.ErrandAnswered(request);
    // A farm that is still loading says nothing about the request itself, so the usual handlers
    // aren't told. Chores and shopping pause for a second; only a grab is reported, because
    // Raiding has to know that it failed.
    if (result == ActionResult::FarmLoading)
    {
        _choresFrom = Self.Clock + 1.0;
        if (request == Grab)
            Raiding.OnGrab(ActionResult::FarmLoading);
        return;
    }
    // There is no default on purpose of coverage: compilers can then warn when a new request has
    // no case.
    switch (request)
    {
    case Grab: return Raiding.OnGrab(result);
    case Snatch: return Guarding.OnSnatch(result);
    case Hatch: return HomeChores.OnHatch(result);
    case TakeEgg: return Guarding.OnTakeEgg(result);
    case Lock: case Rebirth: return Guarding.OnPost(request, result);
    case Trap: return Raiding.OnTrap(result);
    case Buy: return Shopping.OnBuy(result);
    case Sell: return Shopping.OnSell(result);
    case Fuse: return Shopping.OnFuse(result);
    case FeedFrog: return Stalls.OnFrog(result);
    case OpenChest: return HomeChores.OnChest(result);
    case Fire: return Slingshot.OnFire(result);
    case Offer: return Stalls.OnOffer(result);
    case BossShop: return Stalls.OnBossShop(result);
    case UseLuminous: case UseCharm: case UseBooster: case UseEssence: case UseStar: return HomeChores.OnItem(request, result);
    case FuseShrine: return Secrets.OnShrine(result);
    case LabOffer: return Stalls.OnLabOffer(result);
    case ExperimentShop: return Stalls.OnExperimentShop(result);
    case OpenVault: return Secrets.OnVault(result);
    case Catch: return LyingAbout.OnCatch(result);
    case ShrineTrade: return Secrets.OnEnchantShrine(result);
    case Mount: return Riding.OnMount(result);
    case StartRace: case JoinRace: return Racing.OnJoin(result);
    case PlayLute: return Raiding.OnLute(result);
    case BuyTicket: return Express.OnTicket(result);
    case Board: return Express.OnBoard(result);
    case PumpkinBuy: return Express.OnPumpkinEgg(result);
    case Boost: return Riding.OnBoost(result);
    // Nothing depends on these answers beyond the log line and ErrandAnswered above.
    case EquipBest: case Equip: case Debug: return;
    }
}

}
