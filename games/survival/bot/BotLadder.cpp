/*
 * Picks a bot's next errand by trying its needs in a fixed order and taking the first that
 * applies. Next is the way in: the fallen come first, then the tutorial or else company, cooking,
 * food and the fire, and last the evening's or the day's work. A rung that returns a Step may come
 * back empty, which passes the turn to the one below; Gather and SpendEvening always end in some
 * errand. Small builders join a job to its target, place and reach, and the ladder only chooses:
 * carrying out the errand is left to the caller.
 */
#include "games/survival/bot/BotLadder.h"

#include <bit>

#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/camp/Campfire.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/mission/SurvivalTutorial.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

constexpr float ReviveWithin = SurvivalLayout::S(35);
constexpr float GuardRing = 6;
constexpr int Companions = 2;                        ///< Bots that keep one person company.
constexpr float FightAround = 12, AtSide = 2.5f;     // metres
constexpr Vec3 ScoutsGoal = SurvivalLayout::CampCenter + Vec3(0, 0, -3);

// What a hand reaches, beyond the usual or short of it
constexpr float AtFire = 0.3f, AtThing = -0.4f, AtLog = -0.6f, AtFriend = -0.9f, AtBed = -1.2f, AtRadio = 2.4f;

/// More than that they don't build.
constexpr int Barricades = 6, BarricadesBesidePeople = 3;

// Compared with Camp.FireFill. Below FireInDanger, KeepFire calls the fire low; FireLowAtNight
// serves SpendEvening, FireWellFed a loaded bag in EmptyBag, and FireFull the leftovers in Gather.
// FireWhileSaving replaces the last two while wood is saved for the bench.
constexpr float FireInDanger = 0.35f, FireLowAtNight = 0.6f, FireWellFed = 0.85f, FireFull = 0.95f, FireWhileSaving = 0.5f;

bool NeedsCooking(ItemId item)
{
    return ItemRules::CookedOf(item) != ItemId::None;
}

}

// Errands

BotErrand BotLadder::Guard(float radius) const
{
    // The angle belongs to the bot's memory, so its posts at different radii lie in the same
    // direction from the camp's centre.
    return {BotJob::Guard, {}, SurvivalLayout::CampCenter + Polar::OnCircle(_memory.GuardAngle, radius), 1.2f};
}

BotErrand BotLadder::Feed() const
{
    return {BotJob::Feed, {InteractKind::Fire}, SurvivalLayout::Fire, _sight.Reach() + AtFire};
}

BotErrand BotLadder::Burn(ItemId item) const
{
    // The target's id tells the fuel apart: 1 for coal, 0 for wood. Place and reach are the same
    // as in Feed, where the job is what differs.
    return {BotJob::BurnStore, {InteractKind::Fire, item == ItemId::Coal}, SurvivalLayout::Fire, _sight.Reach() + AtFire};
}

BotErrand BotLadder::Store() const
{
    return {BotJob::Deposit, {InteractKind::Stash}, SurvivalLayout::Stash, _sight.Reach() + AtThing};
}

BotErrand BotLadder::Grind() const
{
    return {BotJob::Grind, {InteractKind::Grinder}, SurvivalLayout::Grinder, _sight.Reach() + AtThing};
}

BotErrand BotLadder::Craft(RecipeId recipe) const
{
    return {BotJob::Craft, {InteractKind::Workbench, static_cast<int>(recipe)}, SurvivalLayout::Workbench, _sight.Reach() + AtThing};
}

BotErrand BotLadder::Barricade(int socket) const
{
    // Sockets count from 1 and the list from 0: socket 3 is element 2.
    return {BotJob::Barricade, {InteractKind::Barricade, socket}, SurvivalLayout::BarricadeSockets().at(socket - 1u), _sight.Reach() + AtThing};
}

BotErrand BotLadder::Harvest(int node) const
{
    return {BotJob::Harvest, {InteractKind::Node, node}, _sight.NodePlace(node), _sight.Reach() + AtThing};
}

BotErrand BotLadder::PickUp(const GroundNetState& lying) const
{
    return {BotJob::PickUp, {InteractKind::Ground, lying.Id}, {lying.X, 0, lying.Z}, _sight.Reach() + AtLog};
}

BotErrand BotLadder::Revive(const SurvivorAgent& fallen) const
{
    return {BotJob::Revive, {InteractKind::Survivor, fallen.SurvivorId}, fallen.Position(), _sight.Reach() + AtFriend};
}

BotErrand BotLadder::Hunt(const AnimalNetState& animal)
{
    // No interaction belongs to an animal, so the kind is None and the id alone marks the prey,
    // which is how EachFoe recognises it. The place is where the animal stands now. The range of
    // 1.3 lies just inside the 1.4 at which Defend stops walking and starts turning.
    return {BotJob::Hunt, {InteractKind::None, animal.Id}, {animal.X, 0, animal.Z}, 1.3f};
}

// The ladder

BotErrand BotLadder::Next(const BotMoment& m, const BotErrand& now)
{
    // Kept before any rung runs, because FollowTutorial falls back on it when no socket is free.
    _now = now;
    if (const SurvivorAgent* fallen = _sight.Nearest(m, LifeState::Downed, ReviveWithin))
        return Revive(*fallen);
    if (_session.IsTutorial())
        return FollowTutorial(m);
    if (const Step company = KeepCompany(m))
        return *company;
    // Raw food goes to the fire only if that burns and is within 25 m, and never in the middle of
    // fishing. A bot that leaves the fire to people stores its fuel first; with none left in the
    // bag, the next choice is Feed.
    if (m.CountOf(NeedsCooking) > 0 && now.Job != BotJob::Fish && m.Camp.FireFill > 0 && DistanceXZ(m.Here, SurvivalLayout::Fire) < 25)
        return _sight.LeavesFireToPeople(m) && m.CountOf(ItemRules::IsFuel) > 0 ? Store() : Feed();    // Whoever cooks burns all they carry.
    // Hungry with nothing to eat in the bag: worth a trip only if the camp holds at least one
    // food.
    if (m.Body.Hunger < 40 && m.Carries(ItemId::Food) + m.Carries(ItemId::CookedMeat) == 0 && m.Camp.Food >= 1)
        return Store();
    if (const Step fire = KeepFire(m))
        return *fire;
    return m.IsDark() || IsEvening(m) ? SpendEvening(m) : WorkByDay(m);
}

bool BotLadder::IsEvening(const BotMoment& m) const
{
    // The day ends early for those far out. A walk of 40 s makes it evening with 48 s left; a walk
    // of 10 s gives 18, so the minimum of 25 applies.
    return m.Clock.Phase == DayPhase::Day && m.Clock.PhaseRemaining < std::max(25.0f, _sight.WalkHome(m.Here) + 8);
}

/// By day nobody fights alone, nor walks alone to a den with wild animals: the two nearest go along, unless the fire is nearly out.
BotLadder::Step BotLadder::KeepCompany(const BotMoment& m) const
{
    if (!_sight.LeavesFireToPeople(m) || m.Clock.Phase != DayPhase::Day)
        return {};
    const SurvivorAgent* nearest = nullptr;
    for (const SurvivorAgent* person : _session.Agents())
        if (IsWantedBy(*person, m) && (!nearest || DistanceXZ(person->Position(), m.Here) < DistanceXZ(nearest->Position(), m.Here)))
            nearest = person;
    if (!nearest)
        return {};
    // ReviveWithin doesn't apply here: a fallen person is helped from any distance.
    if (nearest->Vitals->Life == LifeState::Downed)
        return Revive(*nearest);
    if (const AnimalNetState* foe = _sight.HunterNear(nearest->Position(), FightAround))
        return Hunt(*foe);
    return BotErrand{BotJob::Guard, {InteractKind::Survivor, nearest->SurvivorId}, nearest->Position(), AtSide};
}

// Decides for this bot alone, yet all bots reach a matching answer, because each counts the living
// bots nearer to the person than itself. With three at 5, 9 and 20 m, the last counts two and
// stays away.
bool BotLadder::IsWantedBy(const SurvivorAgent& person, const BotMoment& m) const
{
    const Vec3 place = person.Position();
    if (!BotSight::IsPerson(person) || person.Vitals->Life == LifeState::Out)
        return false;
    // Someone downed or hunted gets help even in the evening; mere company is only for daytime and
    // for those whom GoesToGuards picks.
    const bool isInNeed = person.Vitals->Life == LifeState::Downed || _sight.HunterNear(place, FightAround);
    if (!isInNeed && (IsEvening(m) || !_sight.GoesToGuards(person)))
        return false;
    const auto isNearer = [&](const SurvivorAgent* other)
    {
        return other != &m.Me && !BotSight::IsPerson(*other) && other->Vitals->Life == LifeState::Alive &&
               DistanceXZ(other->Position(), place) < DistanceXZ(m.Here, place);
    };
    return std::ranges::count_if(_session.Agents(), isNearer) < Companions;
}

/// Nothing matters more once it burns low. By day one that lasts until morning can wait for a full bag: a large fire is low for
/// days, and nobody walks home with every single log.
BotLadder::Step BotLadder::KeepFire(const BotMoment& m) const
{
    const bool isLow = m.Camp.FireFill < FireInDanger, isShort = m.Camp.FireShort;
    if (_sight.LeavesFireToPeople(m))
        return {};
    // By day the fire must be both low and short to matter, otherwise either is enough. A fill of
    // 0.3 that isn't short is ignored by day and fed at night.
    if (m.Clock.Phase == DayPhase::Day ? !isLow || !isShort : !isLow && !isShort)
        return {};
    // The bag is used first, then coal or fuel cans from the store, and wood last, as building
    // needs it too. With no fuel anywhere the step is empty, and the bot goes on to other work.
    if (m.CountOf(ItemRules::IsFuel) > 0)
        return Feed();
    if (m.Camp.Coal + m.Camp.FuelCans > 0)
        return Burn(ItemId::Coal);
    return m.Camp.Wood > 0 ? Step(Burn(ItemId::Wood)) : Step();
}

// Errands now stay close to home: the stash and the grinder are visited only from within 14 m. The
// first night is always spent on guard in the camp, even with NightOut set.
BotErrand BotLadder::SpendEvening(const BotMoment& m)
{
    constexpr float Near = 14;
    if (m.Camp.FireFill < FireLowAtNight && !_sight.LeavesFireToPeople(m) && m.CountOf(ItemRules::IsFuel) > 0)
        return Feed();
    if (m.CountOf(ItemRules::IsCampMaterial) > 0 && DistanceXZ(m.Here, SurvivalLayout::Stash) < Near)
        return Store();
    if (m.CountOf(ItemRules::IsJunk) > 0 && DistanceXZ(m.Here, SurvivalLayout::Grinder) < Near)
        return Grind();
    return m.Clock.Phase == DayPhase::Night && _sight.Options.NightOut && m.Clock.Cycle > 1 ? NightOut(m) : Guard(GuardRing);
}

BotErrand BotLadder::NightOut(const BotMoment& m)
{
    if (m.Now > _nightOutTurnAt)
    {
        _nightOutTurnAt = m.Now + 25;
        // Every 25 s the post moves along its circle, by at most 0.6 either way for a draw between
        // 0 and 1. Guard and the warm spot at the fire use the same angle, so they move with it.
        _memory.GuardAngle += (_random.NextDouble() - 0.5) * 1.2;
        _sight.Options.Tell("a night out past the light");
    }
    const int fire = _session.FireLevel;
    // Goes 10 m past the light but stays 4 m short of the fog wall. A light radius of 20 and a
    // wall at 28 give the smaller of 30 and 24, so 24.
    BotErrand guard = Guard(std::min(Campfire::Spec(fire).LightRadius + 10, SurvivalLayout::FogWall(fire) - 4));
    guard.Range = 1.5f;
    return guard;
}

BotErrand BotLadder::WorkByDay(const BotMoment& m)
{
    const auto atRadio = [&](BotJob job) { return BotErrand{job, {InteractKind::Radio}, SurvivalLayout::RadioTower, _sight.Reach() + AtRadio}; };
    const auto fits = [&](ItemId part)
    { return m.Carries(part) > 0 && !(m.Camp.RadioMask >> (static_cast<int>(part) - static_cast<int>(ItemId::RadioPartAntenna)) & 1); };
    // All three low bits set: every part is in.
    const bool isRepaired = m.Camp.RadioMask == 7;
    if (std::ranges::any_of(ItemRules::RadioParts, fits))
        return atRadio(BotJob::Install);
    if (isRepaired && !m.Camp.Transmitted && m.Clock.Cycle >= _session.Config().TransmitFromCycle)
        return atRadio(BotJob::Transmit);
    // Loaded means a full sack, more than 5 materials or more than 3 pieces of junk. EmptyBag can
    // still come back empty, and then the day's work goes on with the bag as it is.
    const bool isLoaded = m.Bag.SackFree() <= 0 || m.CountOf(ItemRules::IsCampMaterial) > 5 || m.CountOf(ItemRules::IsJunk) > 3;
    if (const Step step = isLoaded ? EmptyBag(m) : Step())
        return *step;
    if (const Step step = FetchRadioPart(m))
        return *step;
    if (const Step step = LiveInForest(m))
        return *step;

    const int wood = CountIn(Crafting::CostFor(*Crafting::Get(RecipeId::Barricade), m.Body.Kit()), ItemId::Wood);
    const int socket = _sight.FreeSocket(m.Here), most = _sight.LeavesItToPeople() ? BarricadesBesidePeople : Barricades;
    // Two wood must be left over: a barricade that costs 4 waits for 6 in the store. The cost
    // depends on the bot's kit.
    if (m.Camp.Wood >= wood + 2 && std::ranges::count(_session.Barricades, true, &BarricadeNetState::Built) < most && socket >= 0)
        return Barricade(socket);

    // Burning stored fuel to grow the fire is left to people where there are any, and isn't worth
    // a walk of 30 m or more. Wood goes only from a stock above 18 and not while the bench needs
    // it.
    if (_session.FireLevel < Campfire::MaxLevel && DistanceXZ(m.Here, SurvivalLayout::Fire) < 30 && !_sight.LeavesItToPeople())
    {
        if (m.Camp.Wood > 18 && !_sight.IsSavingForBench(m))
            return Burn(ItemId::Wood);
        if (m.Camp.Coal > 0)
            return Burn(ItemId::Coal);
    }
    return Gather(m);
}

/// Once help can be called, whoever is nearest goes for what the radio still lacks. Wood alone rescues nobody.
BotLadder::Step BotLadder::FetchRadioPart(const BotMoment& m) const
{
    if (m.Clock.Cycle < _session.Config().TransmitFromCycle)
        return {};
    BotChoice best;
    for (const NodeNetState& node : _session.Nodes)
        if (const Vec3* place = ItemRules::IsRadioPart(node.Loot) ? _sight.PlaceOf(node) : nullptr;
            place && WeightOf(m, node) && _sight.IsInRangeNow(m, *place))
        {
            // People count here as well as bots, unlike in IsWantedBy: a bot leaves the part to
            // any living survivor who is nearer.
            const auto isNearer = [&](const SurvivorAgent* other)
            { return other != &m.Me && other->Vitals->Life == LifeState::Alive && DistanceXZ(other->Position(), *place) < DistanceXZ(m.Here, *place); };
            if (std::ranges::none_of(_session.Agents(), isNearer))
                best.Offer(node.NodeId, DistanceXZ(m.Here, *place));
        }
    return best.Id >= 0 ? Step(Harvest(best.Id)) : Step();
}

/// Nothing when it is full of what nobody takes. Growing the fire is left to people: for them, bots fill the store.
BotLadder::Step BotLadder::EmptyBag(const BotMoment& m) const
{
    // Near the next fire level fuel is wanted whatever the fill, but not while saving for the
    // bench.
    const bool wantsFuel = _sight.IsSavingForBench(m) ? m.Camp.FireFill < FireWhileSaving : m.Camp.FireFill < FireWellFed || _sight.IsNearNextFire(m);
    if (wantsFuel && !_sight.LeavesItToPeople() && m.CountOf(ItemRules::IsFuel) > 0)
        return Feed();
    if (m.CountOf(ItemRules::IsJunk) > 0)
        return Grind();
    // A single carrot is no reason to walk to the stash.
    return m.CountOf(ItemRules::IsForStore) > 0 || m.Carries(ItemId::Carrot) > 1 ? Step(Store()) : Step();
}

BotErrand BotLadder::Gather(const BotMoment& m) const
{
    const BotChoice thing = PickNode(m), prey = PickHunt(m);
    // Scores are costs: the prey wins only with the lower one, and on a tie the thing is taken.
    if (const AnimalNetState* animal = _sight.AnimalAt(prey.Id); animal && prey.Score < thing.Score)
        return Hunt(*animal);
    // Ids on the ground and ids of nodes are separate, so OnGround decides where to look. The
    // result of find is used at once, so the id has to be in _session.Ground.
    if (thing.OnGround)
        return PickUp(*std::ranges::find(_session.Ground, thing.Id, &GroundNetState::Id));
    if (thing.Id >= 0)
        return Harvest(thing.Id);
    if (m.CountOf(ItemRules::IsFuel) > 0 && !_sight.LeavesFireToPeople(m) &&
        m.Camp.FireFill < (_sight.IsSavingForBench(m) ? FireWhileSaving : FireFull))
        return Feed();
    if (m.CountOf(ItemRules::IsJunk) > 0)
        return Grind();
    return m.CountOf(ItemRules::IsCampMaterial) > 0 ? Store() : Guard(GuardRing);
}

/// All that a camp wants beyond wood and fire.
BotLadder::Step BotLadder::LiveInForest(const BotMoment& m)
{
    int scouts = 0;
    for (const ScoutNetState& scout : _session.ScoutStates)
    {
        // A scout who follows this bot comes before all other wishes, since the bot has to lead
        // the way to the camp.
        if (scout.State == ScoutState::Following && scout.Leader == m.Me.SurvivorId)
            return BotErrand{BotJob::Escort, {}, ScoutsGoal, 2.5f};
        scouts += scout.State != ScoutState::Lost;
    }
    // From here each wish is asked only if those before it came back empty, so their order is
    // their priority.
    Step step = BuildBed(m, scouts);
    if (!step)
        step = CraftTools(m);
    if (!step)
        step = Trade(m);
    if (!step)
        step = Farm(m);
    if (!step)
        step = Fish(m);
    if (!step && _sight.Options.Scouts)
        step = SaveScout(m);
    if (!step && _sight.Options.Shrine)
        step = OpenShrine();
    return step;
}

/// One for each scout at hand, and one for the next.
BotLadder::Step BotLadder::BuildBed(const BotMoment& m, int scouts) const
{
    if (!_session.IsCamp() || m.Camp.BenchLevel < 2 || _session.ScoutStates.Count() == 0)
        return {};
    // With one scout and two clues two beds are needed; with two scouts and two clues still two,
    // as no further scout is known of.
    const int needed = scouts + (scouts < std::popcount(m.Camp.Clues));
    if (std::popcount(m.Camp.BedMask) >= needed || !m.StoreHas(Crafting::CostFor(*Crafting::Get(RecipeId::Bed), m.Body.Kit()), 4))
        return {};
    // Counts the set bits from the lowest up, which gives the first free bed: a mask of binary 101
    // gives bed 1. A full mask gives a number past the last spot, hence the check.
    const int bed = std::countr_one(m.Camp.BedMask);
    if (bed >= static_cast<int>(ScoutPlan::BedSpots.size()))
        return {};
    return BotErrand{BotJob::Bed, {InteractKind::Bed, bed}, ScoutPlan::BedSpots.at(static_cast<size_t>(bed)), _sight.Reach() + AtBed};
}

BotLadder::Step BotLadder::CraftTools(const BotMoment& m) const
{
    // Affordable means that the store covers the recipe and still keeps woodSpare wood afterwards.
    const auto affords = [&](RecipeId recipe, int woodSpare) { return m.StoreHas(Crafting::Get(recipe)->Cost, woodSpare); };
    const bool isArmed = m.Me.BeltWeapon() != ItemId::None;
    // Half of the wanted scrap is held back from crafting. If 10 are wanted, a lantern needs 7 in
    // the store and arrows need 6.
    const int bench = m.Camp.BenchLevel, scrap = m.ScrapWanted() / 2;
    if (m.Now > _memory.CraftAt)
    {
        if (_session.Config().Raids && m.Carries(ItemId::Lantern) == 0 && affords(RecipeId::Lantern, 0) && m.Camp.Scrap >= scrap + 2)
            return Craft(RecipeId::Lantern);
        if (isArmed && m.Me.BeltArrows() <= 7 && m.SpaceFor(ItemId::Arrows) > 5 && affords(RecipeId::Arrows, WoodReserve) && m.Camp.Scrap > scrap)
            return Craft(RecipeId::Arrows);
        if (!isArmed && !_sight.LeavesItToPeople() && bench >= 2 && m.SpaceFor(ItemId::Bow) >= 1 && affords(RecipeId::Bow, 24) && m.Camp.Cloth >= 6)
            return Craft(RecipeId::Bow);
    }
    // The test against MaxBench must come before UpgradeCost, whose result for the next level is
    // used unchecked. CraftAt doesn't hold up an upgrade, which has its own waiting time.
    if (bench < 1 || bench >= Crafting::MaxBench || m.Now <= _memory.UpgradeAt || !m.StoreHas(*Crafting::UpgradeCost(bench + 1), WoodReserve))
        return {};
    return BotErrand{BotJob::Upgrade, {InteractKind::Workbench}, SurvivalLayout::Workbench, _sight.Reach() + AtThing};
}

// The tutorial

BotErrand BotLadder::FollowTutorial(const BotMoment& m) const
{
    switch (static_cast<Logic::TutorialStep>(static_cast<uint8_t>(_session.TutorialStep)))
    {
    // Fallbacks given to value_or are worked out even when they aren't used, so Wait and FetchLog
    // must not change anything.
    case TutorialStep::ChopWood: return HarvestNearest(m, NodeKind::Tree).value_or(Wait(m));
    case TutorialStep::PickUpWood: return FetchLog(m);
    case TutorialStep::FeedFire: return m.Carries(ItemId::Wood) > 0 ? Feed() : FetchLog(m);
    case TutorialStep::OpenChest: return HarvestNearest(m, NodeKind::Chest).value_or(FetchLog(m));
    case TutorialStep::StoreIt:
        if (m.CountOf(ItemRules::IsCampMaterial) > 0)
            return Store();
        return PickUpNearest(m.Here, 80, ItemRules::IsCampMaterial).value_or(FetchLog(m));
    case TutorialStep::Barricade:
    {
        const int socket = _sight.FreeSocket(m.Here);
        // With no socket free the bot keeps the errand it came with.
        return socket >= 0 ? Barricade(socket) : _now;
    }
    default: return Guard(5);
    }
}

// Prefers a log lying within 80 m, then the nearest tree, and waits if there is neither.
BotErrand BotLadder::FetchLog(const BotMoment& m) const
{
    const auto isWood = [](ItemId item) { return item == ItemId::Wood; };
    if (const Step log = PickUpNearest(m.Here, 80, isWood))
        return *log;
    return HarvestNearest(m, NodeKind::Tree).value_or(Wait(m));
}

}
