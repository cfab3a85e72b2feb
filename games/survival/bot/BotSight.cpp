/*
 * Answers a bot's questions about camp and forest from the session's current state. Learn has to
 * run first, and again when the seed changes, because the places of nodes and the ponds come from
 * the seed and not from the node states. Look then gathers one frame into a BotMoment, which most
 * of the other questions take or are measured from. Nearly every place is tested against the fog
 * through IsReachable, and BotChoice settles which candidate is best.
 */
#include "games/survival/bot/BotSight.h"

#include "engine/world/World.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/camp/Campfire.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/sky/MissionClock.h"
#include "platform/net/BotCompany.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

constexpr float CrowdWithin = 4, CrowdCost = 20;    // metres
constexpr float InCamp = 14, Detour = 10;           // metres, on the way to a den
// Half is the cosine of 60 degrees, to either side of the straight line.
constexpr float Toward = 0.5f;                      // cosine of how far aside one may look there

}

int BotMoment::CountOf(bool (*is)(ItemId)) const
{
    int count = 0;
    for (const ItemStack& stack : Bag.Sack())
        count += is(stack.Item) ? stack.Count : 0;
    return count;
}

int BotMoment::SpaceFor(ItemId item) const
{
    // For a sack the answer is 1 or 0: whether it holds more than the one the bot has. Other items
    // get the bag's own count.
    return ItemRules::IsSack(item) ? Bag.SackCapacity < ItemRules::SackSize(item) : Bag.SpaceFor(item);
}

bool BotMoment::StoreHas(const ItemCost& cost, int woodSpare) const
{
    // The spare applies to wood alone: a cost of 5 logs with 14 to spare needs 19 in store. A cost
    // without wood ignores it.
    return std::ranges::all_of(cost, [&](const ItemStack& stack)
    { return Camp.StockOf(stack.Item) >= stack.Count + (stack.Item == ItemId::Wood ? woodSpare : 0); });
}

const ItemCost* BotMoment::NextBench() const
{
    // A camp without its first workbench has no next one here either, so callers must expect null.
    return Camp.BenchLevel < 1 ? nullptr : Crafting::UpgradeCost(Camp.BenchLevel + 1);
}

int BotMoment::ScrapWanted() const
{
    const ItemCost* bench = NextBench();
    // Never below 4, so that some scrap is gathered even when no bench asks for it.
    return std::max(4, bench ? CountIn(*bench, ItemId::Scrap) : 0);
}

int CountIn(const ItemCost& cost, ItemId item)
{
    const auto found = std::ranges::find(cost, item, &ItemStack::Item);
    return found == cost.end() ? 0 : found->Count;
}

void BotChoice::Offer(int id, float score, bool onGround)
{
    // On equal scores the earlier offer stays, so the order of the calls settles a tie.
    if (score < Score)
        *this = {id, score, onGround};
}

void BotSight::Learn()
{
    // Stores the new seed and compares the old one in a single step, which makes it cheap to call
    // again and again.
    if (std::exchange(_seed, Session.Seed) == Session.Seed)
        return;
    _nodes.clear();
    for (const NodeSpec& node : SurvivalLayout::Nodes(_seed))
        _nodes.emplace(node.Id, node.Position);
    _ponds = PondPlan::For(_seed);
}

SurvivorAgent* BotSight::Me() const
{
    const auto mine = std::ranges::find_if(Session.Agents(), [](const SurvivorAgent* agent) { return agent->IsOwner(); });
    return mine == Session.Agents().end() ? nullptr : *mine;
}

BotMoment BotSight::Look(SurvivorAgent& me, Platform::BotHands& hands) const
{
    std::vector<ItemStack> slots;
    for (const InventorySlotNet& slot : me.Inventory)
        slots.push_back({slot.Item, slot.Count});
    Logic::Inventory bag;
    // Rebuilding the bag from the slots lets a bot count and find room by the same rules as the
    // inventory itself.
    bag.Restore(slots, me.SackSize);
    const MissionNetState& camp = Session.Mission;
    return {hands, me, me.Vitals, camp, std::move(bag), me.Position(), Session.InWorld().Time(), MissionClock::Read(Session.Config(), camp.Elapsed)};
}

float BotSight::Lean(int id, int kind) const
{
    // Mixes kind, id and character into a number that stays the same from frame to frame; a fresh
    // random one would make the bot waver between targets. The kind keeps a tree and an animal
    // with the same id apart.
    uint32_t x = static_cast<uint32_t>(kind) * 0xC2B2AE3Du ^ static_cast<uint32_t>(id) * 0x85EBCA77u ^ _character * 0x9E3779B1u;
    x ^= x >> 15;
    x *= 0x85EBCA77u;
    x ^= x >> 13;
    return static_cast<float>(x & 0xFFFF) / 65535.0f;
}

// Ways

float BotSight::WalkHome(const Vec3& from) const
{
    const SurvivalConfig& rules = Session.Config();
    return SurvivalLayout::SecondsToLight(from, rules.CampLightRadius, rules.WalkSpeed);
}

bool BotSight::IsLate(const BotMoment& m) const
{
    // The longer way home sets the limit: a walk of 40 seconds makes it late with 65 left, while a
    // walk of 10 gives 35 and the floor of 45 holds.
    return m.Clock.PhaseRemaining < std::max(45.0f, WalkHome(m.Here) + 25);
}

bool BotSight::IsReachable(const Vec3& place) const
{
    // Stays 1.5 m inside the fog. The limit moves with the fire's level, so a place can come into
    // reach later.
    return DistanceXZ(place, SurvivalLayout::CampCenter) <= SurvivalLayout::FogWall(Session.FireLevel) - 1.5f;
}

bool BotSight::IsInRangeNow(const BotMoment& m, const Vec3& place) const
{
    // Late in a phase, only places within 30 m of the camp's middle still count.
    return IsReachable(place) && (!IsLate(m) || DistanceXZ(place, SurvivalLayout::CampCenter) <= 30);
}

float BotSight::Crowd(const BotMoment& m, const Vec3& place) const
{
    const auto isThere = [&](const SurvivorAgent* other) { return other != &m.Me && DistanceXZ(other->Position(), place) < CrowdWithin; };
    return CrowdCost * static_cast<float>(std::ranges::count_if(Session.Agents(), isThere));
}

// The camp

bool BotSight::IsSavingForBench(const BotMoment& m) const
{
    const int bench = m.Camp.BenchLevel;
    // The fire must be two levels above the bench, so bench 2 waits for fire 4. The limits on the
    // bench also ensure that there is a next cost to read below.
    if (!Session.IsCamp() || bench < 1 || bench >= Crafting::MaxBench || Session.FireLevel < bench + 2)
        return false;
    return std::ranges::all_of(*Crafting::UpgradeCost(bench + 1), [&](const ItemStack& stack)
    { return stack.Item == ItemId::Wood || m.Camp.StockOf(stack.Item) >= stack.Count; });
}

bool BotSight::IsNearNextFire(const BotMoment& m) const
{
    return Session.FireLevel < Campfire::MaxLevel && m.Camp.FireFill >= 0.7f;
}

int BotSight::FreeSocket(const Vec3& from) const
{
    const auto places = SurvivalLayout::BarricadeSockets();
    BotChoice best;
    for (const BarricadeNetState& socket : Session.Barricades)
        if (!socket.Built)
            best.Offer(socket.SocketId, DistanceXZ(places.at(socket.SocketId - 1u), from));
    return best.Id;
}

// Who and what is where

const SurvivorAgent* BotSight::Nearest(const BotMoment& m, LifeState state, float within) const
{
    const SurvivorAgent* nearest = nullptr;
    for (const SurvivorAgent* other : Session.Agents())
        if (const float distance = DistanceXZ(other->Position(), m.Here); other != &m.Me && other->Vitals->Life == state && distance < within)
        {
            within = distance;
            nearest = other;
        }
    return nearest;
}

const AnimalNetState* BotSight::AnimalAt(int id) const
{
    const auto found = std::ranges::find(Session.Animals, id, &AnimalNetState::Id);
    // Points into the session's own list, so ask again by id on a later frame.
    return found == Session.Animals.end() || found->Gone || found->State == AnimalState::Dead ? nullptr : &*found;
}

int BotSight::HostilesNear(const Vec3& place, float within) const
{
    return static_cast<int>(std::ranges::count_if(Session.Animals, [&](const AnimalNetState& animal)
    {
        return !animal.Gone && animal.State != AnimalState::Dead && animal.Kind != AnimalKind::Bunny &&
               DistanceXZ({animal.X, 0, animal.Z}, place) <= within;
    }));
}

const AnimalNetState* BotSight::HunterNear(const Vec3& place, float within) const
{
    const AnimalNetState* nearest = nullptr;
    for (const AnimalNetState& animal : Session.Animals)
        if (const float distance = DistanceXZ({animal.X, 0, animal.Z}, place);
            distance < within && animal.Kind != AnimalKind::Bunny && !animal.Gone &&
            (animal.State == AnimalState::Chase || animal.State == AnimalState::Attack || animal.State == AnimalState::Stunned))
        {
            within = distance;
            nearest = &animal;
        }
    return nearest;
}

bool BotSight::IsPerson(const SurvivorAgent& survivor)
{
    return Platform::BotCompany::IsPerson(*survivor.Player());
}

bool BotSight::GoesToGuards(const SurvivorAgent& survivor) const
{
    const Vec3 place = survivor.Position();
    const float fromCamp = DistanceXZ(place, SurvivalLayout::CampCenter);
    const auto isNext = [&](const ScoutDen& den)
    {
        // The detour over the straight way must stay under 10 m. For a door 60 m from the camp,
        // somebody 30 m out and 35 m from the door counts with 65, but at 45 m from it the sum is
        // 75 and they are going elsewhere.
        return fromCamp + DistanceXZ(place, den.Door) < DistanceXZ(den.Door, SurvivalLayout::CampCenter) + Detour &&
               glm::dot(survivor.Ahead(), DirectionXZ(place, den.Door)) > Toward && LostScout(den) && HostilesNear(den.Door, DenGuard) > 0;
    };
    return fromCamp > InCamp && std::ranges::any_of(Session.Forest()->Dens(), isNext);
}

const ScoutNetState* BotSight::LostScout(const ScoutDen& den) const
{
    const auto scout = std::ranges::find(Session.ScoutStates, den.Scout, &ScoutNetState::Index);
    // Reach is measured at the den's middle, not at its door.
    return scout != Session.ScoutStates.end() && scout->State == ScoutState::Lost && IsReachable(den.Center) ? &*scout : nullptr;
}

const Vec3* BotSight::PlaceOf(const NodeNetState& node) const
{
    const auto place = _nodes.find(node.NodeId);
    // The pointer leads into the places that Learn filled, and holds until Learn meets another
    // seed.
    return node.Remaining > 0 && place != _nodes.end() && IsReachable(place->second) ? &place->second : nullptr;
}

int BotSight::NearestNode(const Vec3& from, NodeKind kind) const
{
    BotChoice best;
    for (const NodeNetState& node : Session.Nodes)
        if (const Vec3* place = node.Kind == kind ? PlaceOf(node) : nullptr)
            best.Offer(node.NodeId, DistanceXZ(*place, from));
    return best.Id;
}

}
