#include <bit>

#include "games/survival/bot/SurvivalBotPilot.h"
#include "games/survival/logic/camp/Campfire.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/ItemRules.h"

// What to do next: the first thing that is needed, from saving a friend down to standing guard.
namespace Zuvo::Games::Survival
{

using namespace Platform::Logic::Flat;

namespace
{

constexpr float ReviveWithin = SurvivalLayout::S(35);
constexpr float GuardRing = 6;
constexpr Vec3 ScoutsGoal = SurvivalLayout::CampCenter + Vec3(0, 0, -3);

// What a hand reaches, beyond the usual or short of it
constexpr float AtFire = 0.3f, AtThing = -0.4f, AtFriend = -0.9f, AtBed = -1.2f, AtRadio = 2.4f;

constexpr float FireInDanger = 0.35f, FireLowAtNight = 0.6f, FireWellFed = 0.85f, FireFull = 0.95f, FireWhileSaving = 0.5f;
constexpr int TopFire = Campfire::MaxLevel;

int WoodIn(const ItemCost& cost)
{
    const auto wood = std::ranges::find(cost, ItemId::Wood, &ItemStack::Item);
    return wood == cost.end() ? 0 : wood->Count;
}

bool IsForStore(ItemId item)
{
    return ItemRules::IsCampMaterial(item) || ItemRules::StoreFood(item) > 0;
}

bool NeedsCooking(ItemId item)
{
    return ItemRules::CookedOf(item) != ItemId::None;
}

}

// Errands

void SurvivalBotPilot::Guard(float radius)
{
    Set(Job::Guard, {}, SurvivalLayout::CampCenter + Polar::OnCircle(_guardAngle, radius), 1.2f);
}

void SurvivalBotPilot::Feed()
{
    Set(Job::Feed, {InteractKind::Fire}, SurvivalLayout::Fire, Reach() + AtFire);
}

void SurvivalBotPilot::Burn(ItemId item)
{
    Set(Job::BurnStore, {InteractKind::Fire, item == ItemId::Coal}, SurvivalLayout::Fire, Reach() + AtFire);
}

void SurvivalBotPilot::Store()
{
    Set(Job::Deposit, {InteractKind::Stash}, SurvivalLayout::Stash, Reach() + AtThing);
}

void SurvivalBotPilot::Grind()
{
    Set(Job::Grind, {InteractKind::Grinder}, SurvivalLayout::Grinder, Reach() + AtThing);
}

void SurvivalBotPilot::Craft(RecipeId recipe)
{
    Set(Job::Craft, {InteractKind::Workbench, static_cast<int>(recipe)}, SurvivalLayout::Workbench, Reach() + AtThing);
}

void SurvivalBotPilot::Hunt(const Moment& m, int animal, const Vec3& place)
{
    const InteractTarget target{InteractKind::None, animal};
    if (_job != Job::Hunt || _target != target)
        _huntSince = m.Now;
    Set(Job::Hunt, target, place, 1.3f);
}

// How things stand

/// Seconds into the firelight.
float SurvivalBotPilot::WalkHome(const Vec3& from) const
{
    const SurvivalConfig& rules = _session.Config();
    return SurvivalLayout::SecondsToLight(from, rules.CampLightRadius, rules.WalkSpeed);
}

bool SurvivalBotPilot::Late(const Moment& m) const
{
    return m.Clock.PhaseRemaining < std::max(45.0f, WalkHome(m.Here) + 25);
}

/// Within the wall of fog.
bool SurvivalBotPilot::Reachable(const Vec3& place) const
{
    return DistanceXZ(place, SurvivalLayout::CampCenter) <= SurvivalLayout::FogWall(_session.FireLevel) - 1.5f;
}

bool SurvivalBotPilot::InRangeNow(const Moment& m, const Vec3& place) const
{
    return Reachable(place) && (!Late(m) || DistanceXZ(place, SurvivalLayout::CampCenter) <= 30);
}

/// Only wood is missing for the next workbench.
bool SurvivalBotPilot::SavingForBench(const Moment& m) const
{
    const int bench = m.Camp.BenchLevel;
    if (!_session.IsCamp() || bench < 1 || bench >= Crafting::MaxBench || _session.FireLevel < bench + 2)
        return false;
    return std::ranges::all_of(*Crafting::UpgradeCost(bench + 1), [&](const ItemStack& stack)
    { return stack.Item == ItemId::Wood || m.Camp.StockOf(stack.Item) >= stack.Count; });
}

bool SurvivalBotPilot::NearNextLevel(const Moment& m) const
{
    return _session.FireLevel < TopFire && m.Camp.FireFill >= 0.7f;
}

/// The nearest place for a barricade, or -1.
int SurvivalBotPilot::FreeSocket(const Vec3& from) const
{
    const auto places = SurvivalLayout::BarricadeSockets();
    Choice best;
    for (const BarricadeNetState& socket : _session.Barricades)
        if (!socket.Built)
            best.Offer(socket.SocketId, DistanceXZ(places.at(socket.SocketId - 1u), from));
    return best.Id;
}

// The ladder

void SurvivalBotPilot::Plan(const Moment& m)
{
    if (const SurvivorAgent* fallen = Nearest(m, LifeState::Downed, ReviveWithin))
        return Set(Job::Revive, {InteractKind::Survivor, fallen->SurvivorId}, fallen->Position(), Reach() + AtFriend);
    if (_session.IsTutorial())
        return PlanTutorial(m);
    if (m.CountOf(NeedsCooking) > 0 && _job != Job::Fish && m.Camp.FireFill > 0 && DistanceXZ(m.Here, SurvivalLayout::Fire) < 25)
        return Feed();
    if (m.Body.Hunger < 40 && m.Carries(ItemId::Food) + m.Carries(ItemId::CookedMeat) == 0 && m.Camp.Food >= 1)
        return Store();
    if (KeepFire(m))
        return;
    const bool isEvening = m.Clock.Phase == DayPhase::Day && m.Clock.PhaseRemaining < std::max(25.0f, WalkHome(m.Here) + 8);
    m.IsDark() || isEvening ? SpendEvening(m) : WorkByDay(m);
}

/// Nothing matters more once it burns low. By day one that lasts until morning can wait for a full bag: a large fire is low for
/// days, and nobody walks home with every single log.
bool SurvivalBotPilot::KeepFire(const Moment& m)
{
    const bool isLow = m.Camp.FireFill < FireInDanger, isShort = m.Camp.FireShort;
    if (m.Clock.Phase == DayPhase::Day ? !isLow || !isShort : !isLow && !isShort)
        return false;
    if (m.CountOf(ItemRules::IsFuel) > 0)
        Feed();
    else if (m.Camp.Coal + m.Camp.FuelCans > 0)
        Burn(ItemId::Coal);
    else if (m.Camp.Wood > 0)
        Burn(ItemId::Wood);
    else
        return false;
    return true;
}

void SurvivalBotPilot::SpendEvening(const Moment& m)
{
    constexpr float near = 14;
    if (m.Camp.FireFill < FireLowAtNight && m.CountOf(ItemRules::IsFuel) > 0)
        return Feed();
    if (m.CountOf(ItemRules::IsCampMaterial) > 0 && DistanceXZ(m.Here, SurvivalLayout::Stash) < near)
        return Store();
    if (m.CountOf(ItemRules::IsJunk) > 0 && DistanceXZ(m.Here, SurvivalLayout::Grinder) < near)
        return Grind();
    m.Clock.Phase == DayPhase::Night && _options.NightOut && m.Clock.Cycle > 1 ? NightOut(m) : Guard(GuardRing);
}

void SurvivalBotPilot::NightOut(const Moment& m)
{
    if (m.Now > _nightOutTurnAt)
    {
        _nightOutTurnAt = m.Now + 25;
        _guardAngle += (_random.NextDouble() - 0.5) * 1.2;
        Debug("a night out past the light");
    }
    const int fire = _session.FireLevel;
    const float radius = std::min(Campfire::Spec(fire).LightRadius + 10, SurvivalLayout::FogWall(fire) - 4);
    Set(Job::Guard, {}, SurvivalLayout::CampCenter + Polar::OnCircle(_guardAngle, radius), 1.5f);
}

void SurvivalBotPilot::WorkByDay(const Moment& m)
{
    const auto fits = [&](ItemId part) { return m.Carries(part) > 0 && !(m.Camp.RadioMask >> (static_cast<int>(part) - static_cast<int>(ItemId::RadioPartAntenna)) & 1); };
    const bool isRepaired = m.Camp.RadioMask == 7;
    if (std::ranges::any_of(ItemRules::RadioParts, fits))
        return Set(Job::Install, {InteractKind::Radio}, SurvivalLayout::RadioTower, Reach() + AtRadio);
    if (isRepaired && !m.Camp.Transmitted && m.Clock.Cycle >= _session.Config().TransmitFromCycle)
        return Set(Job::Transmit, {InteractKind::Radio}, SurvivalLayout::RadioTower, Reach() + AtRadio);
    const bool isLoaded = m.Bag.SackFree() <= 0 || m.CountOf(ItemRules::IsCampMaterial) > 5 || m.CountOf(ItemRules::IsJunk) > 3;
    if (isLoaded && EmptyBag(m))
        return;
    if (FetchRadioPart(m) || PlanForest(m))
        return;

    const int wood = WoodIn(Crafting::CostFor(*Crafting::Get(RecipeId::Barricade), m.Body.Kit()));
    const int socket = FreeSocket(m.Here);
    if (m.Camp.Wood >= wood + 2 && std::ranges::count(_session.Barricades, true, &BarricadeNetState::Built) <= 5 && socket >= 0)
        return Set(Job::Barricade, {InteractKind::Barricade, socket}, SurvivalLayout::BarricadeSockets().at(socket - 1u), Reach() + AtThing);

    if (_session.FireLevel < TopFire && DistanceXZ(m.Here, SurvivalLayout::Fire) < 30)
    {
        if (m.Camp.Wood > 18 && !SavingForBench(m))
            return Burn(ItemId::Wood);
        if (m.Camp.Coal > 0)
            return Burn(ItemId::Coal);
    }
    Gather(m);
}

/// Once help can be called, whoever is nearest goes for what the radio still lacks. Wood alone rescues nobody.
bool SurvivalBotPilot::FetchRadioPart(const Moment& m)
{
    if (m.Clock.Cycle < _session.Config().TransmitFromCycle)
        return false;
    Choice best;
    for (const NodeNetState& node : _session.Nodes)
        if (const Vec3* place = ItemRules::IsRadioPart(node.Loot) ? PlaceOf(node) : nullptr; place && WeightOf(m, node) && InRangeNow(m, *place))
        {
            const auto isNearer = [&](const SurvivorAgent* other)
            { return other != &m.Me && other->Vitals->Life == LifeState::Alive && DistanceXZ(other->Position(), *place) < DistanceXZ(m.Here, *place); };
            if (std::ranges::none_of(_session.Agents(), isNearer))
                best.Offer(node.NodeId, DistanceXZ(m.Here, *place));
        }
    if (best.Id >= 0)
        Set(Job::Harvest, {InteractKind::Node, best.Id}, _nodes.at(best.Id), Reach() + AtThing);
    return best.Id >= 0;
}

/// False when it is full of what nobody takes.
bool SurvivalBotPilot::EmptyBag(const Moment& m)
{
    const bool wantsFuel = SavingForBench(m) ? m.Camp.FireFill < FireWhileSaving : m.Camp.FireFill < FireWellFed || NearNextLevel(m);
    if (wantsFuel && m.CountOf(ItemRules::IsFuel) > 0)
        Feed();
    else if (m.CountOf(ItemRules::IsJunk) > 0)
        Grind();
    else if (m.CountOf(IsForStore) > 0 || m.Carries(ItemId::Carrot) > 1)
        Store();
    else
        return false;
    return true;
}

void SurvivalBotPilot::Gather(const Moment& m)
{
    const Choice thing = PickNode(m), prey = PickHunt(m);
    if (const AnimalNetState* animal = AnimalAt(prey.Id); animal && prey.Score < thing.Score)
        return Hunt(m, prey.Id, {animal->X, 0, animal->Z});
    if (thing.OnGround)
    {
        PickUp(&*std::ranges::find(_session.Ground, thing.Id, &GroundNetState::Id));
        return;
    }
    if (thing.Id >= 0)
        return Set(Job::Harvest, {InteractKind::Node, thing.Id}, _nodes.at(thing.Id), Reach() + AtThing);
    if (m.CountOf(ItemRules::IsFuel) > 0 && m.Camp.FireFill < (SavingForBench(m) ? FireWhileSaving : FireFull))
        return Feed();
    if (m.CountOf(ItemRules::IsJunk) > 0)
        return Grind();
    m.CountOf(ItemRules::IsCampMaterial) > 0 ? Store() : Guard(GuardRing);
}

/// All that a camp wants beyond wood and fire.
bool SurvivalBotPilot::PlanForest(const Moment& m)
{
    int scouts = 0;
    for (const ScoutNetState& scout : _session.ScoutStates)
    {
        if (scout.State == ScoutState::Following && scout.Leader == m.Me.SurvivorId)
        {
            Set(Job::Escort, {}, ScoutsGoal, 2.5f);
            return true;
        }
        scouts += scout.State != ScoutState::Lost;
    }
    if (PlanBed(m, scouts) || PlanCraft(m))
        return true;
    if (const int offer = PickTrade(m); offer >= 1)
    {
        Set(Job::Trade, {InteractKind::Peddler, offer}, Peddler::Spot, Reach());
        return true;
    }
    return PlanFarm(m) || PlanFish(m) || (_options.Scouts && PlanScout(m)) || (_options.Shrine && PlanShrine());
}

/// One for each scout at hand, and one for the next.
bool SurvivalBotPilot::PlanBed(const Moment& m, int scouts)
{
    if (!_session.IsCamp() || m.Camp.BenchLevel < 2 || _session.ScoutStates.Count() == 0)
        return false;
    const int needed = scouts + (scouts < std::popcount(m.Camp.Clues));
    if (std::popcount(m.Camp.BedMask) >= needed || !StoreHas(m.Camp, Crafting::CostFor(*Crafting::Get(RecipeId::Bed), m.Body.Kit()), 4))
        return false;
    const int bed = std::countr_one(m.Camp.BedMask);
    if (bed >= static_cast<int>(ScoutPlan::BedSpots.size()))
        return false;
    Set(Job::Bed, {InteractKind::Bed, bed}, ScoutPlan::BedSpots.at(static_cast<size_t>(bed)), Reach() + AtBed);
    return true;
}

bool SurvivalBotPilot::PlanCraft(const Moment& m)
{
    const auto affords = [&](RecipeId recipe, int woodSpare) { return StoreHas(m.Camp, Crafting::Get(recipe)->Cost, woodSpare); };
    const bool isArmed = m.Me.BeltWeapon() != ItemId::None, isCrowded = _options.Standby && _session.PeopleHere > 0;
    const int bench = m.Camp.BenchLevel, scrap = ScrapWanted(m.Camp) / 2;
    const bool mayCraft = m.Now > _craftAt;
    if (mayCraft && _session.Config().Raids && m.Carries(ItemId::Lantern) == 0 && affords(RecipeId::Lantern, 0) && m.Camp.Scrap >= scrap + 2)
        Craft(RecipeId::Lantern);
    else if (mayCraft && isArmed && m.Me.BeltArrows() <= 7 && m.SpaceFor(ItemId::Arrows) > 5 && affords(RecipeId::Arrows, WoodReserve) &&
             m.Camp.Scrap > scrap)
        Craft(RecipeId::Arrows);
    else if (mayCraft && !isArmed && !isCrowded && bench >= 2 && m.SpaceFor(ItemId::Bow) >= 1 && affords(RecipeId::Bow, 24) && m.Camp.Cloth >= 6)
        Craft(RecipeId::Bow);
    else if (bench >= 1 && bench < Crafting::MaxBench && m.Now > _upgradeAt && StoreHas(m.Camp, *Crafting::UpgradeCost(bench + 1), WoodReserve))
        Set(Job::Upgrade, {InteractKind::Workbench}, SurvivalLayout::Workbench, Reach() + AtThing);
    else
        return false;
    return true;
}

// The tutorial

void SurvivalBotPilot::PlanTutorial(const Moment& m)
{
    switch (static_cast<Logic::TutorialStep>(static_cast<uint8_t>(_session.TutorialStep)))
    {
    case TutorialStep::ChopWood:
        if (!HarvestNearest(m, NodeKind::Tree))
            Set(Job::None, {}, m.Here, 0);
        return;
    case TutorialStep::PickUpWood: return FetchLog(m);
    case TutorialStep::FeedFire: return m.Carries(ItemId::Wood) > 0 ? Feed() : FetchLog(m);
    case TutorialStep::OpenChest:
        if (!HarvestNearest(m, NodeKind::Chest))
            FetchLog(m);
        return;
    case TutorialStep::StoreIt:
        if (m.CountOf(ItemRules::IsCampMaterial) > 0)
            return Store();
        if (!PickUp(NearestGround(m.Here, 80, ItemRules::IsCampMaterial)))
            FetchLog(m);
        return;
    case TutorialStep::Barricade:
        if (const int socket = FreeSocket(m.Here); socket >= 0)
            Set(Job::Barricade, {InteractKind::Barricade, socket}, SurvivalLayout::BarricadeSockets().at(socket - 1u), Reach() + AtThing);
        return;
    default: return Guard(5);
    }
}

void SurvivalBotPilot::FetchLog(const Moment& m)
{
    const auto isWood = [](ItemId item) { return item == ItemId::Wood; };
    if (!PickUp(NearestGround(m.Here, 80, isWood)) && !HarvestNearest(m, NodeKind::Tree))
        Set(Job::None, {}, m.Here, 0);
}

}
