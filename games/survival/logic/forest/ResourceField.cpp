/*
 * Keeps the state of a mission's nodes: what each still holds and whether it can be used. The
 * constructor fills harvestable nodes from a table, rolls chests, and picks one hiding place for
 * each radio part. A chest's fill is computed from its id, the period and the chest seed, so a
 * saved camp can rebuild the field and then call MarkLooted for the chests it had opened. OnNewDay
 * moves the period on and renews what is due.
 */
#include "games/survival/logic/forest/ResourceField.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "games/survival/logic/forest/SnowPlan.h"
#include "games/survival/logic/items/ItemRules.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

struct Harvest
{
    NodeKind Kind;
    ItemId Loot;
    int Times;
    int Yield;
};
// `Times` harvests of `Yield` items each: a tree has 3 of 2 wood, 6 in all.
constexpr Harvest Harvests[] = {
    {NodeKind::Tree, ItemId::Wood, 3, 2},       {NodeKind::ScrapPile, ItemId::Scrap, 2, 2},
    {NodeKind::BerryBush, ItemId::Food, 2, 1},  {NodeKind::FuelBarrel, ItemId::FuelCan, 1, 1},
    {NodeKind::ClothPile, ItemId::Cloth, 1, 2}, {NodeKind::CoalPile, ItemId::Coal, 1, 2},
};

// Null for chests, crates and caches, which have no row: Renew then does nothing, and
// YieldPerHarvest falls back to 1.
const Harvest* HarvestOf(NodeKind kind)
{
    const auto found =
        std::find_if(std::begin(Harvests), std::end(Harvests), [&](const Harvest& it) { return it.Kind == kind; });
    return found == std::end(Harvests) ? nullptr : found;
}

void Renew(ResourceNode& node)
{
    if (const Harvest* harvest = HarvestOf(node.Spec.Kind))
    {
        node.Loot = harvest->Loot;
        node.Remaining = harvest->Times;
        node.Active = true;
    }
}

/// A cache or crate that turned out to be a chest.
NodeSpec AsChest(NodeSpec spec)
{
    spec.Kind = NodeKind::Chest;
    spec.RadioPart = ItemId::None;
    // Spares it the presence roll, so a place that hides no radio part still has a chest.
    spec.Fixed = true;
    spec.Shrine = false;
    return spec;
}

/// Chests get better the farther out they stand: shares of wooden and iron ones by fire ring, the rest is gold.
ChestTier TierFor(int ring, float roll)
{
    static constexpr struct
    {
        float Wooden, Iron;
    } Shares[] = {{0.85f, 0.15f}, {0.7f, 0.25f}, {0.5f, 0.4f}, {0.3f, 0.5f}, {0.1f, 0.5f}, {0, 0.4f}};
    const auto& share = Shares[std::clamp(ring, 1, 6) - 1];
    // In ring 3, with shares 0.5 and 0.4, a roll of 0.45 is wooden, 0.7 iron and 0.95 gold.
    return roll < share.Wooden ? ChestTier::Wooden : roll < share.Wooden + share.Iron ? ChestTier::Iron : ChestTier::Gold;
}

/// Spreads neighbouring numbers over all 64 bits.
constexpr uint64_t Mix(uint64_t z)
{
    z += 0x9E3779B97F4A7C15;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return z ^ (z >> 31);
}

bool ByTheCamp(const ResourceNode& node) { return ForestLayout::RingOf(node.Spec.Position) == 1; }

}

// A chest seed of 0 stands for none: one is then drawn from `rng`, before the caches draw from it.
ResourceField::ResourceField(std::span<const NodeSpec> specs, SimRandom& rng, bool radioParts, bool allChests,
                             uint64_t chestSeed, int chestEpoch)
    : ChestEpoch(std::max(0, chestEpoch)), _allChests(allChests), _chestSeed(chestSeed != 0 ? chestSeed : rng.NextULong())
{
    _nodes.reserve(specs.size());
    // A vector keeps the parts in the order they first appear, so the draws below fall to the same
    // parts each time. The order of a hash map would be up to the library.
    std::vector<std::pair<ItemId, std::vector<NodeSpec>>> caches;
    for (const NodeSpec& spec : specs)
    {
        if (spec.Kind == NodeKind::RadioCache && radioParts)
        {
            if (!ItemRules::IsRadioPart(spec.RadioPart))
                throw std::invalid_argument(fmt::format("Radio cache {} has no part", spec.Id));
            auto part = std::find_if(caches.begin(), caches.end(), [&](const auto& it) { return it.first == spec.RadioPart; });
            if (part == caches.end())
                part = caches.insert(part, {spec.RadioPart, {}});
            part->second.push_back(spec);
        }
        else if (spec.Kind == NodeKind::RadioCache || spec.Kind == NodeKind::Crate)
            Add(NewChest(AsChest(spec)));
        else if (spec.Kind == NodeKind::Chest)
            Add(NewChest(spec));
        else
        {
            ResourceNode node{.Spec = spec};
            Renew(node);
            Add(std::move(node));
        }
    }

    for (const auto& [part, places] : caches)
    {
        // Chosen after the specs are read, since a part's hiding places must be known first. These
        // nodes therefore stand at the end of `_nodes`, whatever their ids.
        const int chosen = rng.Range(0, static_cast<int>(places.size()));
        for (int i = 0; i < static_cast<int>(places.size()); ++i)
            Add(i == chosen ? ResourceNode{.Spec = places[i], .Loot = part, .Remaining = 1, .Active = true}
                            : NewChest(AsChest(places[i])));
    }
    if (radioParts)
        for (ItemId part : ItemRules::RadioParts)
            if (std::none_of(caches.begin(), caches.end(), [&](const auto& it) { return it.first == part; }))
                MissingParts.push_back(part);
}

void ResourceField::Add(ResourceNode node)
{
    // Stores the index that the node is about to get. An index survives the growth of `_nodes`; a
    // pointer might not.
    if (!_byId.emplace(node.Spec.Id, _nodes.size()).second)
        throw std::invalid_argument(fmt::format("Duplicate node id {}", node.Spec.Id));
    _nodes.push_back(std::move(node));
}

ResourceNode* ResourceField::Get(int id)
{
    const auto found = _byId.find(id);
    return found == _byId.end() ? nullptr : &_nodes[found->second];
}

int ResourceField::YieldPerHarvest(NodeKind kind)
{
    const Harvest* harvest = HarvestOf(kind);
    return harvest ? harvest->Yield : 1;
}

ResourceNode ResourceField::NewChest(const NodeSpec& spec) const
{
    ResourceNode node{.Spec = spec};
    FillChest(node);
    return node;
}

void ResourceField::FillChest(ResourceNode& node) const
{
    // The cap keeps the period within the low 8 bits, below the id: id 3 in period 2 gives 770.
    // From period 255 on, a chest rolls the same fill again.
    const auto period = static_cast<uint64_t>(ByTheCamp(node) ? 0 : std::min(255, ChestEpoch));
    SimRandom rng(Mix(Mix(static_cast<uint64_t>(node.Spec.Id) * 256 | period) ^ _chestSeed));
    // Both are drawn even for a shrine or fixed chest that doesn't need them, so the loot draws
    // start at the same point for each chest.
    const float presence = rng.NextFloat();
    const float tier = rng.NextFloat();

    node.Tier = node.Spec.Shrine ? ChestTier::Shrine : TierFor(ForestLayout::RingOf(node.Spec.Position), tier);
    if ((node.Tier == ChestTier::Iron || node.Tier == ChestTier::Gold) && SnowPlan::Contains(node.Spec.Position))
        node.Tier = ChestTier::Frost;
    node.Loot = ItemId::None;
    Loot::Roll(node.Tier, rng, node.Contents);
    node.Absent = !(presence < ChestPresence || _allChests || node.Spec.Fixed);
    node.Active = !node.Absent;
    node.Remaining = node.Active ? 1 : 0;
}

void ResourceField::MarkLooted(int id, bool sameFill)
{
    ResourceNode* node = Get(id);
    // A chest by the camp is marked even when the period has changed, because its fill has not.
    if (!node || node->Spec.Kind != NodeKind::Chest || node->Absent || !(sameFill || ByTheCamp(*node)))
        return;
    node->Remaining = 0;
    node->Active = false;
}

void ResourceField::PutBack(ItemId radioPart)
{
    // Chests have no `Loot`, so a real part matches just the cache that hides it. ItemId::None
    // would match the chests, so don't pass it.
    for (ResourceNode& node : _nodes)
        if (node.Loot == radioPart)
        {
            node.Remaining = 1;
            node.Active = true;
        }
}

void ResourceField::OnNewDay(bool renewAll, bool chests)
{
    // Must come before the loop: FillChest reads the period, and would otherwise roll the old
    // contents again.
    if (renewAll && chests)
        ++ChestEpoch;
    for (ResourceNode& node : _nodes)
    {
        // Chests are handled apart, as they have no row to renew from. A node that holds a radio
        // part is passed over below, so a part once taken doesn't grow back.
        if (node.Spec.Kind == NodeKind::Chest)
        {
            if (renewAll && chests && !ByTheCamp(node))
                FillChest(node);
        }
        else if ((renewAll || node.Spec.Kind == NodeKind::BerryBush) && !ItemRules::IsRadioPart(node.Loot))
            Renew(node);
    }
}

}
