#pragma once

#include "base/Random.h"
#include "games/survival/bot/BotErrand.h"
#include "games/survival/bot/BotSight.h"
#include "games/survival/logic/items/Peddler.h"

namespace Zuvo::Games::Survival
{

/// What has come of a bot's errands. Doing them writes it, choosing the next one reads it.
struct BotMemory
{
    std::map<int, double> HuntBan;    ///< Until when an animal is left alone.
    std::map<int, int> PickTries;     ///< By the item on the ground.
    double TradeAt = 0, UpgradeAt = 0, CraftAt = 0;    ///< The earliest next time, by the world's clock.
    double GuardAngle = 0;            ///< The bot's own side of the camp, in radians.
};

/// Chooses what a bot does next: the first thing that is needed, from saving a friend down to standing guard. It does nothing itself.
///
/// BotLadder.cpp has the steps, BotPickers.cpp picks the tree, the animal or the offer.
class BotLadder
{
public:
    BotLadder(const BotSight& sight, BotMemory& memory, Random& random) : _sight(sight), _session(sight.Session), _memory(memory), _random(random) {}

    /// A bot stays with what it is about now unless something else is a good deal better.
    BotErrand Next(const BotMoment& m, const BotErrand& now);
    /// On the bot's own side of the camp, `radius` metres from its middle.
    BotErrand Guard(float radius) const;

private:
    /// Nothing for a step that isn't needed now.
    using Step = std::optional<BotErrand>;

    static constexpr int WoodReserve = 14;    ///< Logs that the store keeps for the fire.

    // Errands at the camp's things
    BotErrand Feed() const;
    BotErrand Burn(ItemId item) const;
    BotErrand Store() const;
    BotErrand Grind() const;
    BotErrand Craft(RecipeId recipe) const;
    BotErrand Barricade(int socket) const;
    // Errands in the forest
    BotErrand Harvest(int node) const;
    BotErrand PickUp(const GroundNetState& lying) const;
    BotErrand Revive(const SurvivorAgent& fallen) const;
    static BotErrand Hunt(const AnimalNetState& animal);
    static BotErrand Wait(const BotMoment& m) { return {.Place = m.Here}; }

    Step KeepCompany(const BotMoment& m) const;
    bool IsWantedBy(const SurvivorAgent& person, const BotMoment& m) const;
    bool IsEvening(const BotMoment& m) const;
    Step KeepFire(const BotMoment& m) const;
    BotErrand SpendEvening(const BotMoment& m);
    BotErrand NightOut(const BotMoment& m);
    BotErrand WorkByDay(const BotMoment& m);
    Step FetchRadioPart(const BotMoment& m) const;
    Step EmptyBag(const BotMoment& m) const;
    BotErrand Gather(const BotMoment& m) const;
    Step LiveInForest(const BotMoment& m);
    Step BuildBed(const BotMoment& m, int scouts) const;
    Step CraftTools(const BotMoment& m) const;
    BotErrand FollowTutorial(const BotMoment& m) const;
    BotErrand FetchLog(const BotMoment& m) const;

    BotChoice PickNode(const BotMoment& m) const;
    /// None for what the bot has no use for.
    std::optional<float> WeightOf(const BotMoment& m, const NodeNetState& node) const;
    std::optional<float> WeightOf(const BotMoment& m, ItemId lying) const;
    BotChoice PickHunt(const BotMoment& m) const;
    Step Trade(const BotMoment& m) const;
    bool IsWanted(const BotMoment& m, const TradeOffer& offer) const;
    Step Farm(const BotMoment& m) const;
    Step Fish(const BotMoment& m);
    Step SaveScout(const BotMoment& m) const;
    Step HuntGuard(const BotMoment& m, const Vec3& door) const;
    Step OpenShrine() const;

    bool IsGivenUp(int lying) const;
    Step HarvestNearest(const BotMoment& m, NodeKind kind) const;
    Step PickUpNearest(const Vec3& from, float within, bool (*is)(ItemId)) const;

    const BotSight& _sight;
    const SurvivalRunner& _session;
    BotMemory& _memory;
    Random& _random;

    BotErrand _now;
    double _nightOutTurnAt = 0, _fishUntil = 0;
};

}
