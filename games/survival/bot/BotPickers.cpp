#include "games/survival/bot/SurvivalBotPilot.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/ItemRules.h"

// Which of all the trees, items, animals and offers: the nearest, weighed by how much the camp needs it. A bot leans a little
// toward some of them, keeps out of others' way, and stays with what it has begun.
namespace Zuvo::Games::Survival
{

using namespace Platform::Logic::Flat;

namespace
{

// Metres
constexpr float CrowdWithin = 4, CrowdCost = 20;
constexpr float FishWithin = SurvivalLayout::S(55), KeyWithin = SurvivalLayout::S(120), KeepsakeWithin = SurvivalLayout::S(150);
constexpr float BunnyReach = 35, WolfReach = 22, PackWithin = 9, FriendWithin = 10, DenGuard = 14;

constexpr int MostTries = 3;
constexpr double FishSession = 120;    // seconds

/// What is worth pelts, the best first.
constexpr int Offers[] = {1, 2, 3, 6, 7, 10, 14};

bool IsSeed(ItemId item)
{
    return item == ItemId::CarrotSeeds || item == ItemId::PumpkinSeeds;
}

/// The cost of the next workbench, if there is one.
const ItemCost* NextBench(const MissionNetState& camp)
{
    return camp.BenchLevel < 1 ? nullptr : Crafting::UpgradeCost(camp.BenchLevel + 1);
}

int CountIn(const ItemCost& cost, ItemId item)
{
    const auto found = std::ranges::find(cost, item, &ItemStack::Item);
    return found == cost.end() ? 0 : found->Count;
}

/// Paying would take pelts that the next workbench needs.
bool TakesBenchPelts(const MissionNetState& camp, const ItemCost& cost)
{
    const ItemCost* bench = NextBench(camp);
    return bench && std::ranges::any_of(cost, [&](const ItemStack& stack)
    { return ItemRules::IsPelt(stack.Item) && camp.StockOf(stack.Item) - stack.Count < CountIn(*bench, stack.Item); });
}

}

void SurvivalBotPilot::Choice::Offer(int id, float score, bool onGround)
{
    if (score < Score)
        *this = {id, score, onGround};
}

// Small questions

bool SurvivalBotPilot::StoreHas(const MissionNetState& camp, const ItemCost& cost, int woodSpare)
{
    return std::ranges::all_of(cost, [&](const ItemStack& stack)
    { return camp.StockOf(stack.Item) >= stack.Count + (stack.Item == ItemId::Wood ? woodSpare : 0); });
}

int SurvivalBotPilot::ScrapWanted(const MissionNetState& camp)
{
    const ItemCost* bench = NextBench(camp);
    return std::max(4, bench ? CountIn(*bench, ItemId::Scrap) : 0);
}

/// None when it is gone or dead.
const AnimalNetState* SurvivalBotPilot::AnimalAt(int id) const
{
    const auto found = std::ranges::find(_session.Animals, id, &AnimalNetState::Id);
    return found == _session.Animals.end() || found->Gone || found->State == AnimalState::Dead ? nullptr : &*found;
}

int SurvivalBotPilot::HostilesNear(const Vec3& place, float within) const
{
    return static_cast<int>(std::ranges::count_if(_session.Animals, [&](const AnimalNetState& animal)
    {
        return !animal.Gone && animal.State != AnimalState::Dead && animal.Kind != AnimalKind::Bunny &&
               DistanceXZ({animal.X, 0, animal.Z}, place) <= within;
    }));
}

float SurvivalBotPilot::Crowd(const Moment& m, const Vec3& place) const
{
    const auto isThere = [&](const SurvivorAgent* other) { return other != &m.Me && DistanceXZ(other->Position(), place) < CrowdWithin; };
    return CrowdCost * static_cast<float>(std::ranges::count_if(_session.Agents(), isThere));
}

/// The place of a node with something left; none when it can't be reached.
const Vec3* SurvivalBotPilot::PlaceOf(const NodeNetState& node) const
{
    const auto place = _nodes.find(node.NodeId);
    return node.Remaining > 0 && place != _nodes.end() && Reachable(place->second) ? &place->second : nullptr;
}

int SurvivalBotPilot::NearestNode(const Vec3& from, NodeKind kind) const
{
    Choice best;
    for (const NodeNetState& node : _session.Nodes)
        if (const Vec3* place = node.Kind == kind ? PlaceOf(node) : nullptr)
            best.Offer(node.NodeId, DistanceXZ(*place, from));
    return best.Id;
}

bool SurvivalBotPilot::HarvestNearest(const Moment& m, NodeKind kind)
{
    const int node = NearestNode(m.Here, kind);
    if (node >= 0)
        Set(Job::Harvest, {InteractKind::Node, node}, _nodes.at(node), Reach() - 0.4f);
    return node >= 0;
}

bool SurvivalBotPilot::PickUp(const GroundNetState* lying)
{
    if (lying)
        Set(Job::PickUp, {InteractKind::Ground, lying->Id}, {lying->X, 0, lying->Z}, Reach() - 0.6f);
    return lying;
}

// To gather

/// None for what the bot has no use for.
std::optional<float> SurvivalBotPilot::WeightOf(const Moment& m, const NodeNetState& node) const
{
    const MissionNetState& camp = m.Camp;
    if (node.Kind == NodeKind::Chest)
    {
        const bool isForPeople = _options.Standby && _session.PeopleHere > 0 && node.Tier != ChestTier::Wooden;
        return isForPeople ? std::nullopt : std::optional(0.35f);
    }
    const ItemId item = node.Loot;
    const int carried = m.Carries(item);
    if (item != ItemId::None && m.SpaceFor(item) == 0)
        return std::nullopt;
    if (ItemRules::IsRadioPart(item))
    {
        const int part = static_cast<int>(item) - static_cast<int>(ItemId::RadioPartAntenna);
        return carried > 0 || (camp.RadioMask >> part & 1) ? std::nullopt : std::optional(0.15f);
    }
    switch (item)
    {
    case ItemId::Wood: return WoodWeight(camp);
    case ItemId::Scrap: return camp.Scrap < ScrapWanted(camp) ? 0.9f : 3.0f;
    case ItemId::Cloth: return camp.Cloth < 2 ? 1.4f : camp.Cloth > 5 || camp.BenchLevel < 2 || !_session.IsCamp() ? 3.5f : 1.6f;
    case ItemId::Food: return camp.Food + carried < 3 ? 0.8f : 3.0f;
    case ItemId::FuelCan: return camp.FuelCans + carried < 3 ? 0.7f : 2.5f;
    case ItemId::Coal: return camp.Coal < 6 ? 0.8f : 2.5f;
    default: return 3.0f;
    }
}

float SurvivalBotPilot::WoodWeight(const MissionNetState& camp)
{
    return camp.Wood < 12 ? 0.8f : camp.Wood < 40 ? 2.0f : 6.0f;
}

std::optional<float> SurvivalBotPilot::WeightOf(const Moment& m, ItemId lying) const
{
    const bool isSpare = ItemRules::IsTool(lying) && ItemRules::MaxStack(lying) == 1 && m.Carries(lying) > 0;
    const bool isIdle = IsSeed(lying) && !HasPlot();    // it would fill the sack for days
    if (isSpare || isIdle || m.SpaceFor(lying) < 1)
        return std::nullopt;
    if (lying == ItemId::Wood)
        return WoodWeight(m.Camp) * 0.5f;
    if (ItemRules::IsSack(lying))
        return 0.2f;
    if (ItemRules::IsJunk(lying))
        return m.Camp.Scrap < ScrapWanted(m.Camp) + 8 ? 1.0f : 3.0f;
    return 0.5f;
}

SurvivalBotPilot::Choice SurvivalBotPilot::PickNode(const Moment& m) const
{
    Choice best;
    const auto offer = [&](Job job, int id, const Vec3& place, std::optional<float> weight, float lean)
    {
        if (!weight || !InRangeNow(m, place))
            return;
        const float keep = _job == job && _target.Id == id ? Keep : 1.0f;
        best.Offer(id, (*weight * DistanceXZ(place, m.Here) + lean) * keep + Crowd(m, place), job == Job::PickUp);
    };
    for (const NodeNetState& node : _session.Nodes)
        if (const Vec3* place = PlaceOf(node))
            offer(Job::Harvest, node.NodeId, *place, WeightOf(m, node), Lean(node.NodeId, 1) * 6);
    for (const GroundNetState& item : _session.Ground)
        if (!IsGivenUp(item.Id))
            offer(Job::PickUp, item.Id, {item.X, 0, item.Z}, WeightOf(m, item.Item), Lean(item.Id, 2) * 3);
    return best;
}

bool SurvivalBotPilot::IsGivenUp(int lying) const
{
    const auto tries = _pickTries.find(lying);
    return tries != _pickTries.end() && tries->second > MostTries;
}

const GroundNetState* SurvivalBotPilot::NearestGround(const Vec3& from, float within, bool (*is)(ItemId)) const
{
    const GroundNetState* nearest = nullptr;
    for (const GroundNetState& item : _session.Ground)
    {
        const Vec3 place(item.X, 0, item.Z);
        const float distance = DistanceXZ(place, from);
        if (distance > within || !is(item.Item) || !Reachable(place) || IsGivenUp(item.Id))
            continue;
        within = distance;
        nearest = &item;
    }
    return nearest;
}

// To hunt

SurvivalBotPilot::Choice SurvivalBotPilot::PickHunt(const Moment& m) const
{
    Choice best;
    if (m.SpaceFor(ItemId::BunnyPelt) < 1)
        return best;
    const bool wantsBunnies = m.Camp.BunnyPelts + m.Carries(ItemId::BunnyPelt) <= 5;
    const bool wantsWolves = m.Camp.WolfPelts + m.Carries(ItemId::WolfPelt) < 4 && m.Body.Health > 70;
    for (const AnimalNetState& animal : _session.Animals)
    {
        const bool isBunny = animal.Kind == AnimalKind::Bunny, isWolf = animal.Kind == AnimalKind::Wolf;
        const Vec3 place(animal.X, 0, animal.Z);
        const float distance = DistanceXZ(place, m.Here);
        const auto ban = _huntBan.find(animal.Id);
        if (!AnimalAt(animal.Id) || (ban != _huntBan.end() && ban->second > m.Now) || !InRangeNow(m, place) ||
            !((isBunny && wantsBunnies && distance <= BunnyReach) || (isWolf && wantsWolves && distance <= WolfReach)))
            continue;
        if (isWolf && HostilesNear(place, PackWithin) > 1 && !Nearest(m, LifeState::Alive, FriendWithin))
            continue;
        const float keep = _job == Job::Hunt && _target.Id == animal.Id ? Keep : 1.0f;
        best.Offer(animal.Id, ((isBunny ? 1.1f : 1.6f) * distance + Lean(animal.Id, 3) * 4) * keep);
    }
    return best;
}

// To trade

/// An offer of the peddler, or -1.
int SurvivalBotPilot::PickTrade(const Moment& m) const
{
    if (!m.Camp.PeddlerHere || (_options.Standby && _session.PeopleHere > 0) || m.Now < _tradeAt)
        return -1;
    for (const int id : Offers)
        if (const TradeOffer* offer = Peddler::Get(id); offer && IsWanted(m, *offer))
            return id;
    return -1;
}

bool SurvivalBotPilot::IsWanted(const Moment& m, const TradeOffer& offer) const
{
    if (!StoreHas(m.Camp, offer.Cost) || TakesBenchPelts(m.Camp, offer.Cost))
        return false;
    const auto isLockedAhead = [&](const ScoutDen& den)
    {
        const ScoutNetState* scout = LostScout(den);
        return scout && !scout->Unlocked;
    };
    switch (offer.Output)
    {
    case ItemId::GoodSack:
    case ItemId::BigSack: return m.SpaceFor(offer.Output) > 0;
    case ItemId::GoodAxe: return m.Bag.AxeGrade() == 0;
    case ItemId::Medkit: return m.Carries(ItemId::Medkit) == 0;
    case ItemId::OldKey: return _options.Scouts && m.Carries(ItemId::OldKey) == 0 && std::ranges::any_of(_session.Forest()->Dens(), isLockedAhead);
    case ItemId::Coal: return m.Camp.Coal <= 9 && m.Camp.WolfPelts >= 3;
    case ItemId::CarrotSeeds: return HasPlot() && m.CountOf(IsSeed) == 0;
    default: return true;
    }
}

// To grow and to fish

bool SurvivalBotPilot::PlanFarm(const Moment& m)
{
    const auto tend = [&](int plot)
    {
        Set(Job::Plot, {InteractKind::Plot, plot}, Farming::PlotSpots[plot], Reach() - 1.2f);
        return true;
    };
    int built = 0, planted = 0, unbuilt = -1;
    for (const PlotNetState& plot : _session.Plots)
    {
        if (!plot.Built)
        {
            unbuilt = unbuilt < 0 ? plot.Id : unbuilt;
            continue;
        }
        const bool isPlanted = plot.Crop != CropKind::None;
        ++built;
        planted += isPlanted;
        if (plot.Ripe() ? m.SpaceFor(Farming::ProduceOf(plot.Crop)) > 0
                        : isPlanted ? !plot.Watered && m.Carries(ItemId::WateringCan) > 0 : m.CountOf(IsSeed) > 0)
            return tend(plot.Id);
    }
    if (_options.Standby && _session.PeopleHere > 0)
        return false;

    const Recipe &plot = *Crafting::Get(RecipeId::FarmPlot), &can = *Crafting::Get(RecipeId::WateringCan);
    if (built <= 1 && unbuilt >= 0 && m.Camp.BenchLevel >= plot.MinBench && StoreHas(m.Camp, plot.Cost, 22))
        return tend(unbuilt);
    if (planted == 0 || m.Carries(ItemId::WateringCan) > 0 || m.Camp.BenchLevel < can.MinBench || m.Now <= _craftAt || !StoreHas(m.Camp, can.Cost) ||
        m.Camp.Scrap < can.Cost.begin()->Count + ScrapWanted(m.Camp) / 2 || m.SpaceFor(ItemId::WateringCan) < 1)
        return false;
    Craft(RecipeId::WateringCan);
    return true;
}

bool SurvivalBotPilot::PlanFish(const Moment& m)
{
    const int food = m.Camp.Food + m.Carries(ItemId::Food) + m.Carries(ItemId::CookedMeat) + m.Carries(ItemId::CookedFish) + m.Carries(ItemId::CookedBigFish);
    const bool isFishing = _job == Job::Fish;
    if ((food > 5 && !(isFishing && m.Now < _fishUntil)) || m.CountOf(ItemRules::IsRawFish) >= 3 || m.SpaceFor(ItemId::RawFish) < 1)
        return false;
    if (m.Carries(ItemId::OldRod) + m.Carries(ItemId::GoodRod) == 0)
    {
        if (m.Now <= _craftAt || !StoreHas(m.Camp, Crafting::Get(RecipeId::OldRod)->Cost, WoodReserve) || m.SpaceFor(ItemId::OldRod) < 1)
            return false;
        Craft(RecipeId::OldRod);
        return true;
    }

    Choice best;
    const auto spotAt = [&](const PondSpec& pond)
    {
        const Vec3 edge = pond.EdgeToward(m.Here);
        return edge + DirectionXZ(pond.Center, edge) * 1.2f;
    };
    for (const PondSpec& pond : _ponds)
        if (const Vec3 spot = spotAt(pond); Reachable(spot) && DistanceXZ(spot, m.Here) < FishWithin)
            best.Offer(pond.Id, DistanceXZ(spot, m.Here));
    if (best.Id < 0)
        return false;
    if (!isFishing)
        _fishUntil = m.Now + FishSession;
    Set(Job::Fish, {InteractKind::Pond, best.Id}, spotAt(*std::ranges::find(_ponds, best.Id, &PondSpec::Id)), 0.8f);
    return true;
}

// Lost scouts, and the shrine

/// Whoever is still lost in a den that can be reached.
const ScoutNetState* SurvivalBotPilot::LostScout(const ScoutDen& den) const
{
    const auto scout = std::ranges::find(_session.ScoutStates, den.Scout, &ScoutNetState::Index);
    return scout != _session.ScoutStates.end() && scout->State == ScoutState::Lost && Reachable(den.Center) ? &*scout : nullptr;
}

bool SurvivalBotPilot::PlanScout(const Moment& m)
{
    if (m.Body.Health < 55)
        return false;
    const bool hasKey = m.Carries(ItemId::OldKey) > 0;
    Choice best;
    const ScoutDen* blocked = nullptr;
    for (const ScoutDen& den : _session.Forest()->Dens())
        if (const ScoutNetState* scout = LostScout(den))
        {
            if ((scout->Unlocked || hasKey) && HostilesNear(den.Door, DenGuard) == 0)
                best.Offer(scout->Index, DistanceXZ({scout->X, 0, scout->Z}, m.Here));
            else if (!blocked)
                blocked = &den;
        }
    if (best.Id >= 0)
    {
        const ScoutNetState& scout = *std::ranges::find(_session.ScoutStates, best.Id, &ScoutNetState::Index);
        Set(Job::Scout, {InteractKind::Scout, best.Id}, {scout.X, 0, scout.Z}, Reach() + 0.2f);
        return true;
    }
    if (!hasKey && PickUp(NearestGround(m.Here, KeyWithin, [](ItemId item) { return item == ItemId::OldKey; })))
        return true;
    if (blocked && HuntGuard(m, blocked->Door))
        return true;
    return PickUp(NearestGround(m.Here, KeepsakeWithin, ItemRules::IsKeepsake));
}

bool SurvivalBotPilot::HuntGuard(const Moment& m, const Vec3& door)
{
    Choice best;
    for (const AnimalNetState& animal : _session.Animals)
        if (const Vec3 place(animal.X, 0, animal.Z);
            AnimalAt(animal.Id) && animal.Kind != AnimalKind::Bunny && DistanceXZ(place, door) <= DenGuard && Reachable(place))
            best.Offer(animal.Id, DistanceXZ(place, m.Here));
    if (const AnimalNetState* guard = AnimalAt(best.Id))
        Hunt(m, best.Id, {guard->X, 0, guard->Z});
    return best.Id >= 0;
}

bool SurvivalBotPilot::PlanShrine()
{
    const auto isFull = [](const NodeNetState& node) { return node.Tier == ChestTier::Shrine && node.Remaining > 0; };
    const auto chest = std::ranges::find_if(_session.Nodes, isFull);
    const Vec3* place = chest == _session.Nodes.end() ? nullptr : PlaceOf(*chest);
    if (!place)
        return false;
    const InteractTarget target{InteractKind::Node, chest->NodeId};
    if (_job != Job::Harvest || _target != target)
        Debug("to the Mist Shrine's chest");
    Set(Job::Harvest, target, *place, Reach() - 0.4f);
    return true;
}

}
