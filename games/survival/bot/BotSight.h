#pragma once

#include <limits>
#include <map>

#include "games/survival/bot/BotOptions.h"
#include "games/survival/logic/items/Inventory.h"
#include "games/survival/logic/sky/DayPhase.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"

namespace Zuvo::Games::Survival
{

/// One frame as a bot sees it.
struct BotMoment
{
    Platform::BotHands& Hands;
    SurvivorAgent& Me;
    const SurvivorNetState& Body;
    const MissionNetState& Camp;
    const Logic::Inventory Bag;
    Vec3 Here;
    double Now;
    ClockReading Clock;

    int Carries(ItemId item) const { return Bag.Count(item); }
    /// How many items it has for which `is` is true.
    int CountOf(bool (*is)(ItemId)) const;
    int SpaceFor(ItemId item) const;
    bool IsDark() const { return Clock.Phase == DayPhase::Dusk || Clock.Phase == DayPhase::Night; }

    /// `woodSpare` logs would be left besides.
    bool StoreHas(const ItemCost& cost, int woodSpare = 0) const;
    /// The cost of the next workbench, if there is one.
    const ItemCost* NextBench() const;
    int ScrapWanted() const;
};

int CountIn(const ItemCost& cost, ItemId item);

/// The best of several: the lowest score wins.
struct BotChoice
{
    static constexpr float Far = std::numeric_limits<float>::max();

    int Id = -1;
    float Score = Far;
    bool OnGround = false;

    void Offer(int id, float score, bool onGround = false);
};

/// What a bot knows of camp and forest: all of it from what every client is told.
class BotSight
{
public:
    explicit BotSight(SurvivalRunner& session) : Session(session) {}

    /// Gives the bot likings of its own, so that not all run to the same tree.
    void SetCharacter(uint32_t seed) { _character = seed; }
    /// Looks at the forest, once for each seed.
    void Learn();

    SurvivorAgent* Me() const;
    BotMoment Look(SurvivorAgent& me, Platform::BotHands& hands) const;

    /// A liking from 0 to 1 for one thing of a kind.
    float Lean(int id, int kind) const;
    float Reach() const { return Session.Config().InteractRange; }

    // Ways
    /// Seconds into the firelight.
    float WalkHome(const Vec3& from) const;
    /// It is time to think of the way home.
    bool IsLate(const BotMoment& m) const;
    /// Within the wall of fog.
    bool IsReachable(const Vec3& place) const;
    bool IsInRangeNow(const BotMoment& m, const Vec3& place) const;
    /// What a place costs because others are there already.
    float Crowd(const BotMoment& m, const Vec3& place) const;

    // The camp
    /// Only wood is missing for the next workbench.
    bool IsSavingForBench(const BotMoment& m) const;
    bool IsNearNextFire(const BotMoment& m) const;
    bool HasPlot() const { return std::ranges::count(Session.Plots, true, &PlotNetState::Built) > 0; }
    /// People come first: a bot that only keeps them company leaves them the good things.
    bool LeavesItToPeople() const { return Options.Standby && Session.PeopleHere > 0; }
    /// The fire is people's to feed, until it is nearly out.
    bool LeavesFireToPeople(const BotMoment& m) const { return LeavesItToPeople() && m.Camp.FireFill > FireNearlyOut; }
    /// The nearest place for a barricade, or -1.
    int FreeSocket(const Vec3& from) const;

    // Who and what is where. None where there is nothing
    /// The nearest other survivor in that state.
    const SurvivorAgent* Nearest(const BotMoment& m, LifeState state, float within) const;
    /// None when it is gone or dead.
    const AnimalNetState* AnimalAt(int id) const;
    int HostilesNear(const Vec3& place, float within) const;
    /// The nearest animal there that is after somebody.
    const AnimalNetState* HunterNear(const Vec3& place, float within) const;
    /// Played by a person, not by a bot.
    static bool IsPerson(const SurvivorAgent& survivor);
    /// On the way from the camp to a den that wild animals still guard.
    bool GoesToGuards(const SurvivorAgent& survivor) const;
    /// Whoever is still lost in a den that can be reached.
    const ScoutNetState* LostScout(const ScoutDen& den) const;
    /// The place of a node with something left that can be reached.
    const Vec3* PlaceOf(const NodeNetState& node) const;
    /// -1 where there is none.
    int NearestNode(const Vec3& from, NodeKind kind) const;
    const Vec3& NodePlace(int node) const { return _nodes.at(node); }
    const std::vector<PondSpec>& Ponds() const { return _ponds; }

    static constexpr float DenGuard = 14;    ///< Metres around a den's door where its guards roam.

    SurvivalRunner& Session;
    const BotOptions Options = BotOptions::FromLaunch();

private:
    /// People have been warned at a quarter; what is left lasts a bot for the way to the store and back.
    static constexpr float FireNearlyOut = 0.12f;

    uint32_t _character = 0;
    uint64_t _seed = 0;
    std::map<int, Vec3> _nodes;
    std::vector<PondSpec> _ponds;
};

}
