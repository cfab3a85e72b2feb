/*
 * Turns what the bot sees into a concrete target, in two ways. Gathering, hunting and fishing
 * score their candidates in metres, where a weight below 1 makes a thing seem nearer, and
 * BotChoice keeps the lowest. Trading, farming and saving scouts go through a fixed order and take
 * the first step that fits. A step comes back empty when nothing fits, which leaves the ladder
 * free to try something else. The bans, tries and earliest times in the shared memory are just
 * read here, and the errand in _now favours what was begun.
 */
#include "games/survival/bot/BotLadder.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/ItemRules.h"

// Which tree, item, animal or offer: the nearest, weighed by how much the camp needs it. A bot leans a little
// toward some of them, keeps out of others' way, and stays with what it has begun.
namespace Zuvo::Games::Survival
{

using namespace Platform::Logic::Flat;

namespace
{

// Metres
constexpr float FishWithin = SurvivalLayout::S(55), KeyWithin = SurvivalLayout::S(120), KeepsakeWithin = SurvivalLayout::S(150);
constexpr float BunnyReach = 35, WolfReach = 22, PackWithin = 9, FriendWithin = 10;

constexpr float Keep = 0.7f;    ///< Factor on the distance to what the bot is after already, so that it seems nearer.
constexpr int MostTries = 3;
constexpr double FishSession = 120;    // seconds

/// What is worth pelts, the best first.
constexpr int Offers[] = {1, 2, 3, 6, 7, 10, 14};

bool IsSeed(ItemId item)
{
    return item == ItemId::CarrotSeeds || item == ItemId::PumpkinSeeds;
}

// The fuller the store, the farther a tree seems: one 20 m away counts as 16 with 11 logs, as 40
// with 12 and as 120 with 40.
float WoodWeight(const MissionNetState& camp)
{
    return camp.Wood < 12 ? 0.8f : camp.Wood < 40 ? 2.0f : 6.0f;
}

/// Paying would take pelts that the next workbench needs.
bool TakesBenchPelts(const BotMoment& m, const ItemCost& cost)
{
    // With 5 pelts in store, a price of 2 and a bench that needs 4, only 3 would be left, so the
    // offer is refused. Pelts the bench doesn't ask for count as 0 needed and can be spent.
    const ItemCost* bench = m.NextBench();
    return bench && std::ranges::any_of(cost, [&](const ItemStack& stack)
    { return ItemRules::IsPelt(stack.Item) && m.Camp.StockOf(stack.Item) - stack.Count < CountIn(*bench, stack.Item); });
}

}

BotLadder::Step BotLadder::HarvestNearest(const BotMoment& m, NodeKind kind) const
{
    const int node = _sight.NearestNode(m.Here, kind);
    return node >= 0 ? Step(Harvest(node)) : Step();
}

// To gather

/// None for what the bot has no use for.
std::optional<float> BotLadder::WeightOf(const BotMoment& m, const NodeNetState& node) const
{
    const MissionNetState& camp = m.Camp;
    if (node.Kind == NodeKind::Chest)
    {
        // Wooden chests stay open to a bot that leaves the good things to people.
        const bool isForPeople = _sight.LeavesItToPeople() && node.Tier != ChestTier::Wooden;
        return isForPeople ? std::nullopt : std::optional(0.35f);
    }
    const ItemId item = node.Loot;
    const int carried = m.Carries(item);
    // A node without loot skips this check, as there is nothing to find room for, and ends at the
    // default weight.
    if (item != ItemId::None && m.SpaceFor(item) == 0)
        return std::nullopt;
    if (ItemRules::IsRadioPart(item))
    {
        // The part's distance from RadioPartAntenna in the enum is its bit in the mask, so both
        // must keep the same order. A part that the bot carries or the camp already has is of no
        // use.
        const int part = static_cast<int>(item) - static_cast<int>(ItemId::RadioPartAntenna);
        return carried > 0 || (camp.RadioMask >> part & 1) ? std::nullopt : std::optional(0.15f);
    }
    switch (item)
    {
    case ItemId::Wood: return WoodWeight(camp);
    case ItemId::Scrap: return camp.Scrap < m.ScrapWanted() ? 0.9f : 3.0f;
    // Cloth has three steps: urgent below 2, still of some use from 2 to 5 once a camp has its
    // second workbench, and otherwise hardly worth the walk.
    case ItemId::Cloth: return camp.Cloth < 2 ? 1.4f : camp.Cloth > 5 || camp.BenchLevel < 2 || !_session.IsCamp() ? 3.5f : 1.6f;
    // Food and fuel in the bag count as if stored, or the bot would go on hurrying for what it
    // already brings home.
    case ItemId::Food: return camp.Food + carried < 3 ? 0.8f : 3.0f;
    case ItemId::FuelCan: return camp.FuelCans + carried < 3 ? 0.7f : 2.5f;
    case ItemId::Coal: return camp.Coal < 6 ? 0.8f : 2.5f;
    default: return 3.0f;
    }
}

std::optional<float> BotLadder::WeightOf(const BotMoment& m, ItemId lying) const
{
    // A second tool of a kind that doesn't stack would just take up room.
    const bool isSpare = ItemRules::IsTool(lying) && ItemRules::MaxStack(lying) == 1 && m.Carries(lying) > 0;
    const bool isIdle = IsSeed(lying) && !_sight.HasPlot();    // it would fill the sack for days
    const bool isForOthers = lying == ItemId::OldKey && !_sight.Options.Scouts;    // there is only one to each den
    // For a sack, SpaceFor says whether it is bigger than the bot's own, so smaller and equal ones
    // drop out here.
    if (isSpare || isIdle || isForOthers || m.SpaceFor(lying) < 1)
        return std::nullopt;
    if (lying == ItemId::Wood)
        return WoodWeight(m.Camp) * 0.5f;
    if (ItemRules::IsSack(lying))
        return 0.2f;
    // Junk is wanted for 8 scrap longer than the bench asks: with 10 wanted, it keeps its weight
    // of 1 until the store holds 18.
    if (ItemRules::IsJunk(lying))
        return m.Camp.Scrap < m.ScrapWanted() + 8 ? 1.0f : 3.0f;
    return 0.5f;
}

BotChoice BotLadder::PickNode(const BotMoment& m) const
{
    BotChoice best;
    // Scores nodes and lying items on one scale, so that a tree and a log on the ground compete
    // directly. The last argument of Offer tells the caller which of the two lists the id belongs
    // to.
    const auto offer = [&](BotJob job, int id, const Vec3& place, std::optional<float> weight, float lean)
    {
        if (!weight || !_sight.IsInRangeNow(m, place))
            return;
        const float keep = _now.IsAbout(job, id) ? Keep : 1.0f;
        // A tree of weight 2 at 10 m with a lean of 3 scores 23, or 16.1 if the bot is at it
        // already. Each other survivor beside it adds 20, outside the factor, so that having begun
        // doesn't make a crowd cheaper.
        best.Offer(id, (*weight * DistanceXZ(place, m.Here) + lean) * keep + _sight.Crowd(m, place), job == BotJob::PickUp);
    };
    for (const NodeNetState& node : _session.Nodes)
        if (const Vec3* place = _sight.PlaceOf(node))
            offer(BotJob::Harvest, node.NodeId, *place, WeightOf(m, node), _sight.Lean(node.NodeId, 1) * 6);
    for (const GroundNetState& item : _session.Ground)
        if (!IsGivenUp(item.Id))
            offer(BotJob::PickUp, item.Id, {item.X, 0, item.Z}, WeightOf(m, item.Item), _sight.Lean(item.Id, 2) * 3);
    return best;
}

bool BotLadder::IsGivenUp(int lying) const
{
    const auto tries = _memory.PickTries.find(lying);
    // An item is still tried after three tries and given up after the fourth. One without an entry
    // hasn't been tried yet.
    return tries != _memory.PickTries.end() && tries->second > MostTries;
}

// Measures from `from`, which needn't be where the bot stands. The limit shrinks to each hit, so
// the last one kept is the nearest.
BotLadder::Step BotLadder::PickUpNearest(const Vec3& from, float within, bool (*is)(ItemId)) const
{
    const GroundNetState* nearest = nullptr;
    for (const GroundNetState& item : _session.Ground)
    {
        const Vec3 place(item.X, 0, item.Z);
        const float distance = DistanceXZ(place, from);
        if (distance > within || !is(item.Item) || !_sight.IsReachable(place) || IsGivenUp(item.Id))
            continue;
        within = distance;
        nearest = &item;
    }
    return nearest ? Step(PickUp(*nearest)) : Step();
}

// To hunt

BotChoice BotLadder::PickHunt(const BotMoment& m) const
{
    BotChoice best;
    // Without room for a bunny pelt the bot hunts nothing, wolves included.
    if (m.SpaceFor(ItemId::BunnyPelt) < 1)
        return best;
    // Pelts in the bag count with those in store, so hunting stops as soon as enough are on the
    // way home.
    const bool wantsBunnies = m.Camp.BunnyPelts + m.Carries(ItemId::BunnyPelt) <= 5;
    const bool wantsWolves = m.Camp.WolfPelts + m.Carries(ItemId::WolfPelt) < 4 && m.Body.Health > 70;
    for (const AnimalNetState& animal : _session.Animals)
    {
        const bool isBunny = animal.Kind == AnimalKind::Bunny, isWolf = animal.Kind == AnimalKind::Wolf;
        const Vec3 place(animal.X, 0, animal.Z);
        const float distance = DistanceXZ(place, m.Here);
        const auto ban = _memory.HuntBan.find(animal.Id);
        if (!_sight.AnimalAt(animal.Id) || (ban != _memory.HuntBan.end() && ban->second > m.Now) || !_sight.IsInRangeNow(m, place) ||
            !((isBunny && wantsBunnies && distance <= BunnyReach) || (isWolf && wantsWolves && distance <= WolfReach)))
            continue;
        // The wolf itself is among the hostiles counted, so more than 1 means it has company. The
        // bot then goes for it only with another living survivor within 10 m.
        if (isWolf && _sight.HostilesNear(place, PackWithin) > 1 && !_sight.Nearest(m, LifeState::Alive, FriendWithin))
            continue;
        const float keep = _now.IsAbout(BotJob::Hunt, animal.Id) ? Keep : 1.0f;
        // A wolf must be clearly nearer to win: before the lean, a bunny at 20 m scores 22 and a
        // wolf at 14 m scores 22.4.
        best.Offer(animal.Id, ((isBunny ? 1.1f : 1.6f) * distance + _sight.Lean(animal.Id, 3) * 4) * keep);
    }
    return best;
}

// To trade

BotLadder::Step BotLadder::Trade(const BotMoment& m) const
{
    if (!m.Camp.PeddlerHere || _sight.LeavesItToPeople() || m.Now < _memory.TradeAt)
        return {};
    // The order of Offers decides, not the price: the first one that is wanted and can be paid
    // ends the search.
    for (const int id : Offers)
        if (const TradeOffer* offer = Peddler::Get(id); offer && IsWanted(m, *offer))
            return BotErrand{BotJob::Trade, {InteractKind::Peddler, id}, Peddler::Spot, _sight.Reach()};
    return {};
}

bool BotLadder::IsWanted(const BotMoment& m, const TradeOffer& offer) const
{
    // The price comes out of the camp's store, so what the bot carries doesn't help to pay it.
    if (!m.StoreHas(offer.Cost) || TakesBenchPelts(m, offer.Cost))
        return false;
    const auto isLockedAhead = [&](const ScoutDen& den)
    {
        const ScoutNetState* scout = _sight.LostScout(den);
        return scout && !scout->Unlocked;
    };
    switch (offer.Output)
    {
    case ItemId::GoodSack:
    case ItemId::BigSack: return m.SpaceFor(offer.Output) > 0;
    case ItemId::GoodAxe: return m.Bag.AxeGrade() == 0;
    case ItemId::Medkit: return m.Carries(ItemId::Medkit) == 0;
    case ItemId::OldKey:
        // A key is worth its price only while some den in reach holds a lost scout behind a lock,
        // and one key at a time is enough.
        return _sight.Options.Scouts && m.Carries(ItemId::OldKey) == 0 && std::ranges::any_of(_session.Forest()->Dens(), isLockedAhead);
    case ItemId::Coal: return m.Camp.Coal <= 9 && m.Camp.WolfPelts >= 3;
    case ItemId::CarrotSeeds: return _sight.HasPlot() && m.CountOf(IsSeed) == 0;
    default: return true;
    }
}

// To grow and to fish

BotLadder::Step BotLadder::Farm(const BotMoment& m) const
{
    // Stops 1.2 m short of the full reach, so that the plot is well within it. A plot's id is also
    // its index in PlotSpots.
    const auto tend = [&](int plot) { return BotErrand{BotJob::Plot, {InteractKind::Plot, plot}, Farming::PlotSpots[plot], _sight.Reach() - 1.2f}; };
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
        // The first plot with something to do wins. A ripe one needs room for its produce, a
        // growing one needs water and a can in the bag, and an empty one needs a seed.
        if (plot.Ripe() ? m.SpaceFor(Farming::ProduceOf(plot.Crop)) > 0
                        : isPlanted ? !plot.Watered && m.Carries(ItemId::WateringCan) > 0 : m.CountOf(IsSeed) > 0)
            return tend(plot.Id);
    }
    // Comes after the tending, so a bot that holds back for people still looks after plots but
    // builds and crafts nothing for them.
    if (_sight.LeavesItToPeople())
        return {};

    const Recipe &plot = *Crafting::Get(RecipeId::FarmPlot), &can = *Crafting::Get(RecipeId::WateringCan);
    // Bots build up to two plots, and only if 22 logs stay in store besides the cost.
    if (built <= 1 && unbuilt >= 0 && m.Camp.BenchLevel >= plot.MinBench && m.StoreHas(plot.Cost, 22))
        return tend(unbuilt);
    // A can is made once something grows. The first entry of its cost is taken as the scrap, and
    // half of what the bench wants must remain: with 10 wanted, 5 have to be left over.
    if (planted == 0 || m.Carries(ItemId::WateringCan) > 0 || m.Camp.BenchLevel < can.MinBench || m.Now <= _memory.CraftAt || !m.StoreHas(can.Cost) ||
        m.Camp.Scrap < can.Cost.begin()->Count + m.ScrapWanted() / 2 || m.SpaceFor(ItemId::WateringCan) < 1)
        return {};
    return Craft(RecipeId::WateringCan);
}

BotLadder::Step BotLadder::Fish(const BotMoment& m)
{
    const int food =
        m.Camp.Food + m.Carries(ItemId::Food) + m.Carries(ItemId::CookedMeat) + m.Carries(ItemId::CookedFish) + m.Carries(ItemId::CookedBigFish);
    const bool isFishing = _now.Job == BotJob::Fish;
    // Over 5 meals end the fishing, but a session once begun runs on for its 120 seconds. Begun at
    // 100 with 5 meals, it goes on until 220 even if a sixth comes in, unless the bot holds 3 raw
    // fish or has no room.
    if ((food > 5 && !(isFishing && m.Now < _fishUntil)) || m.CountOf(ItemRules::IsRawFish) >= 3 || m.SpaceFor(ItemId::RawFish) < 1)
        return {};
    if (m.Carries(ItemId::OldRod) + m.Carries(ItemId::GoodRod) == 0)
    {
        if (m.Now <= _memory.CraftAt || !m.StoreHas(Crafting::Get(RecipeId::OldRod)->Cost, WoodReserve) || m.SpaceFor(ItemId::OldRod) < 1)
            return {};
        return Craft(RecipeId::OldRod);
    }

    BotChoice best;
    const auto spotAt = [&](const PondSpec& pond)
    {
        const Vec3 edge = pond.EdgeToward(m.Here);
        // Goes 1.2 m on from the edge, away from the pond's middle, so that the bot stands on the
        // bank.
        return edge + DirectionXZ(pond.Center, edge) * 1.2f;
    };
    for (const PondSpec& pond : _sight.Ponds())
        if (const Vec3 spot = spotAt(pond); _sight.IsReachable(spot) && DistanceXZ(spot, m.Here) < FishWithin)
            best.Offer(pond.Id, DistanceXZ(spot, m.Here));
    if (best.Id < 0)
        return {};
    // Set only on beginning; renewed on each call, the session would have no end.
    if (!isFishing)
        _fishUntil = m.Now + FishSession;
    return BotErrand{BotJob::Fish, {InteractKind::Pond, best.Id}, spotAt(*std::ranges::find(_sight.Ponds(), best.Id, &PondSpec::Id)), 0.8f};
}

// Lost scouts, and the shrine

BotLadder::Step BotLadder::SaveScout(const BotMoment& m) const
{
    if (m.Body.Health < 55)
        return {};
    const bool hasKey = m.Carries(ItemId::OldKey) > 0;
    BotChoice best;
    const ScoutDen* blocked = nullptr;
    // Finds the nearest scout that can be freed at once, and remembers the first den that is
    // locked without a key or guarded.
    for (const ScoutDen& den : _session.Forest()->Dens())
        if (const ScoutNetState* scout = _sight.LostScout(den))
        {
            if ((scout->Unlocked || hasKey) && _sight.HostilesNear(den.Door, BotSight::DenGuard) == 0)
                best.Offer(scout->Index, DistanceXZ({scout->X, 0, scout->Z}, m.Here));
            else if (!blocked)
                blocked = &den;
        }
    if (best.Id >= 0)
    {
        const ScoutNetState& scout = *std::ranges::find(_session.ScoutStates, best.Id, &ScoutNetState::Index);
        return BotErrand{BotJob::Scout, {InteractKind::Scout, best.Id}, {scout.X, 0, scout.Z}, _sight.Reach() + 0.2f};
    }
    // Nobody can be freed right now, so a key comes first, then the guards of the blocked den, and
    // last a keepsake.
    Step step = hasKey ? Step() : PickUpNearest(m.Here, KeyWithin, [](ItemId item) { return item == ItemId::OldKey; });
    if (!step && blocked)
        step = HuntGuard(m, blocked->Door);
    return step ? step : PickUpNearest(m.Here, KeepsakeWithin, ItemRules::IsKeepsake);
}

BotLadder::Step BotLadder::HuntGuard(const BotMoment& m, const Vec3& door) const
{
    BotChoice best;
    for (const AnimalNetState& animal : _session.Animals)
        if (const Vec3 place(animal.X, 0, animal.Z);
            _sight.AnimalAt(animal.Id) && animal.Kind != AnimalKind::Bunny && DistanceXZ(place, door) <= BotSight::DenGuard &&
            _sight.IsReachable(place))
            best.Offer(animal.Id, DistanceXZ(place, m.Here));
    // With no guard found the id is still -1, which matches no animal as long as none has that id.
    const AnimalNetState* guard = _sight.AnimalAt(best.Id);
    return guard ? Step(Hunt(*guard)) : Step();
}

BotLadder::Step BotLadder::OpenShrine() const
{
    const auto isFull = [](const NodeNetState& node) { return node.Tier == ChestTier::Shrine && node.Remaining > 0; };
    const auto chest = std::ranges::find_if(_session.Nodes, isFull);
    if (chest == _session.Nodes.end() || !_sight.PlaceOf(*chest))
        return {};
    // Logs when the errand begins, not on each frame that chooses it again.
    if (!_now.IsAbout(BotJob::Harvest, chest->NodeId))
        _sight.Options.Tell("to the Mist Shrine's chest");
    return Harvest(chest->NodeId);
}

}
