#pragma once

#include <limits>
#include <map>

#include "games/survival/bot/BotLegs.h"
#include "games/survival/bot/BotOptions.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"

namespace Zuvo::Games::Survival
{

/// Survives like a person who knows the game: gathers by day, keeps the fire, guards the camp at night, and helps whoever is down.
/// It reads what every client is told, and asks for things as a player's controls do. The same user always plays alike.
///
/// The file of that name is a frame of it. BotLadder.cpp decides what to do next, BotPickers.cpp with which of all the trees and
/// animals, BotDangers.cpp is about cold, lightning, and foes.
class SurvivalBotPilot final : public IBotPilot
{
public:
    explicit SurvivalBotPilot(SurvivalRunner& session) : _session(session) {}

    void Tick(BotHands& hands, float dt) override;
    std::string Outcome() const override { return _outcome; }

    enum class Job : uint8_t
    {
        None, Harvest, Deposit, Barricade, Feed, Install, Transmit, Revive, Guard, PickUp, BurnStore, Grind, Hunt, Trade, Upgrade, Bed, Scout,
        Escort, Craft, Fish, Plot,
    };
    Job CurrentJob() const { return _job; }

private:
    static constexpr float Far = std::numeric_limits<float>::max();
    static constexpr float Keep = 0.7f;       ///< Factor on the distance of the present job, which so seems nearer.
    static constexpr int WoodReserve = 14;    ///< That the store keeps for the fire.
    static constexpr float Hurt = 50;         ///< Health below this needs care.

    /// One frame as the bot sees it.
    struct Moment
    {
        BotHands& Hands;
        SurvivorAgent& Me;
        const SurvivorNetState& Body;
        const MissionNetState& Camp;
        const Logic::Inventory Bag;
        Vec3 Here;
        double Now;
        ClockReading Clock;

        int Carries(ItemId item) const { return Bag.Count(item); }
        /// How many items it has for which that is true.
        int CountOf(bool (*is)(ItemId)) const;
        int SpaceFor(ItemId item) const;
        bool IsDark() const { return Clock.Phase == DayPhase::Dusk || Clock.Phase == DayPhase::Night; }
    };
    struct Choice
    {
        int Id = -1;
        float Score = Far;    ///< The lowest wins.
        bool OnGround = false;

        void Offer(int id, float score, bool onGround = false);
    };

    // A frame
    SurvivorAgent* Me() const;
    Moment Look(SurvivorAgent& me, BotHands& hands) const;
    void Settle(const SurvivorAgent& me);
    bool IsOver(const Moment& m);
    void Finish(const std::string& line, const MissionNetState& camp);
    void Play(const Moment& m);
    void FollowPrey(const Moment& m);
    void Heal(const Moment& m);
    void Eat(const Moment& m);
    bool IsBusy(const Moment& m);
    void Do(const Moment& m);
    void TapFishing(const Moment& m);
    void Walk(const Moment& m, const Vec3& goal, bool sprint);

    void Set(Job job, const InteractTarget& target, const Vec3& place, float range);
    void Debug(const std::string& line) const;
    float Lean(int id, int kind) const;
    float Reach() const { return _session.Config().InteractRange; }

    // What to do next
    void Plan(const Moment& m);
    bool KeepFire(const Moment& m);
    void SpendEvening(const Moment& m);
    void NightOut(const Moment& m);
    void WorkByDay(const Moment& m);
    bool FetchRadioPart(const Moment& m);
    bool EmptyBag(const Moment& m);
    void Gather(const Moment& m);
    bool PlanForest(const Moment& m);
    bool PlanBed(const Moment& m, int scouts);
    bool PlanCraft(const Moment& m);
    void PlanTutorial(const Moment& m);
    void FetchLog(const Moment& m);
    void Guard(float radius);
    void Feed();
    void Burn(ItemId item);
    void Store();
    void Grind();
    void Hunt(const Moment& m, int animal, const Vec3& place);
    void Craft(RecipeId recipe);

    float WalkHome(const Vec3& from) const;
    bool Late(const Moment& m) const;
    bool Reachable(const Vec3& place) const;
    bool InRangeNow(const Moment& m, const Vec3& place) const;
    bool SavingForBench(const Moment& m) const;
    bool NearNextLevel(const Moment& m) const;
    int FreeSocket(const Vec3& from) const;

    // Which one
    Choice PickNode(const Moment& m) const;
    static float WoodWeight(const MissionNetState& camp);
    std::optional<float> WeightOf(const Moment& m, const NodeNetState& node) const;
    std::optional<float> WeightOf(const Moment& m, ItemId lying) const;
    Choice PickHunt(const Moment& m) const;
    int PickTrade(const Moment& m) const;
    bool IsWanted(const Moment& m, const TradeOffer& offer) const;
    bool PlanFarm(const Moment& m);
    bool PlanFish(const Moment& m);
    bool PlanScout(const Moment& m);
    bool HuntGuard(const Moment& m, const Vec3& door);
    bool PlanShrine();

    const AnimalNetState* AnimalAt(int id) const;
    int HostilesNear(const Vec3& place, float within) const;
    float Crowd(const Moment& m, const Vec3& place) const;
    bool IsGivenUp(int lying) const;
    const ScoutNetState* LostScout(const ScoutDen& den) const;
    const Vec3* PlaceOf(const NodeNetState& node) const;
    int NearestNode(const Vec3& from, NodeKind kind) const;
    const GroundNetState* NearestGround(const Vec3& from, float within, bool (*is)(ItemId)) const;
    bool HarvestNearest(const Moment& m, NodeKind kind);
    bool PickUp(const GroundNetState* lying);
    static bool StoreHas(const MissionNetState& camp, const ItemCost& cost, int woodSpare = 0);
    bool HasPlot() const { return std::ranges::count(_session.Plots, true, &PlotNetState::Built) > 0; }
    static int ScrapWanted(const MissionNetState& camp);

    // Dangers
    /// The nearest other survivor in that state, or none.
    const SurvivorAgent* Nearest(const Moment& m, LifeState state, float within) const;
    bool DodgeLightning(const Moment& m) const;
    bool HuntedByWalker(const Moment& m);
    bool WarmUp(const Moment& m);
    void PickWarmSpot(const Moment& m);
    float ColdDrain(const Moment& m) const;
    bool Face(const Moment& m, const Vec3& way, float within) const;
    bool Defend(const Moment& m);
    bool DriveOut(const Moment& m);
    void ShootAt(const Moment& m, const Vec3& foe, float distance);
    /// Calls it for every foe that stands: (place, whether it is after somebody).
    template <typename Visit>
    void EachFoe(const Visit& visit) const;

    SurvivalRunner& _session;
    const BotOptions _options = BotOptions::FromLaunch();
    std::string _outcome;

    // Its character
    std::optional<uint32_t> _lean;    ///< None until its survivor is there.
    Random _random;
    double _guardAngle = 0;           ///< Its own side of the camp, in radians.
    BotLegs _legs{_random};

    // What it knows of the forest
    uint64_t _seed = 0;
    std::map<int, Vec3> _nodes;
    std::vector<PondSpec> _ponds;

    // What it is about
    Job _job = Job::None;
    InteractTarget _target;
    Vec3 _targetPlace = Zero;
    float _targetRange = 0;
    bool _holding = false;
    std::map<int, double> _huntBan;    ///< Until when an animal is left alone.
    std::map<int, int> _pickTries;     ///< By the item on the ground.

    // Where it warms up
    struct WarmSpot
    {
        Vec3 Place = Zero;
        float Stop = 0;
        float Seconds = 0;    ///< To walk there.
        float Enough = 0;
    } _warmth;
    bool _warming = false;

    // The earliest next time, by the world's clock
    double _nextPlan = 0, _strikeAt = 0, _shootAt = 0, _eatAt = 0, _healAt = 0, _burnAt = 0, _tradeAt = 0, _upgradeAt = 0, _craftAt = 0,
           _lanternAt = 0, _nightOutTurnAt = 0, _fishTapAt = 0;
    // Since or until when
    double _holdSince = 0, _huntSince = 0, _fishUntil = 0;
    std::optional<double> _biteAt, _endSeenAt;
};

}
