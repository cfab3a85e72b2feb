#pragma once

#include <span>
#include <unordered_map>
#include <vector>

#include "games/survival/logic/forest/ForestScatter.h"
#include "games/survival/logic/items/Loot.h"

namespace Zuvo::Games::Survival::Logic
{

/// One node as it stands in a mission.
struct ResourceNode
{
    NodeSpec Spec;
    ItemId Loot = ItemId::None;    ///< of one harvest; none for a chest
    int Remaining = 0;             ///< harvests
    bool Active = false;           ///< can be harvested or opened now
    bool Absent = false;           ///< A chest that isn't there until chests are filled anew.
    ChestTier Tier = ChestTier::Wooden;
    std::vector<ItemStack> Contents;    ///< of a chest
};

/// All nodes of a mission. Chests depend on the seed, their id and the period alone, so that a camp finds them as it left them.
class ResourceField
{
public:
    static constexpr int ChestRefillNights = 5;
    static constexpr float ChestPresence = 0.55f;

    /// With `radioParts` one cache hides each part. All other caches are chests.
    ResourceField(std::span<const NodeSpec> specs, SimRandom& rng, bool radioParts, bool allChests, uint64_t chestSeed,
                  int chestEpoch);

    int ChestEpoch;                      ///< period of the chests: 0 at first
    std::vector<ItemId> MissingParts;    ///< Radio parts that no cache can hold: such a mission can't be won.

    const std::vector<ResourceNode>& Nodes() const { return _nodes; }
    ResourceNode* Get(int id);

    /// The period that a camp's night belongs to.
    static constexpr int EpochAt(int cycle) { return cycle > 1 ? (cycle - 1) / ChestRefillNights : 0; }
    static constexpr bool IsChestMorning(int cycle) { return cycle > 1 && (cycle - 1) % ChestRefillNights == 0; }
    static int YieldPerHarvest(NodeKind kind);

    /// An open chest of a saved camp. One from an earlier period is full again, unless it lies by the camp.
    void MarkLooted(int id, bool sameFill);
    /// A radio part lies where it was found.
    void PutBack(ItemId radioPart);
    /// Bushes bear again; with `renewAll` everything grows back, and with `chests` these are filled anew.
    void OnNewDay(bool renewAll, bool chests);

private:
    void Add(ResourceNode node);
    ResourceNode NewChest(const NodeSpec& spec) const;
    void FillChest(ResourceNode& node) const;

    std::vector<ResourceNode> _nodes;
    std::unordered_map<int, size_t> _byId;
    bool _allChests;
    uint64_t _chestSeed;
};

}
