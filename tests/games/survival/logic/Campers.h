#pragma once

#include <functional>
#include <optional>

#include "games/survival/logic/HeadlessForest.h"
#include "games/survival/logic/items/ItemRules.h"

namespace Zuvo::Games::Survival::Logic
{

/// Four people who know what to do: they gather by day, sit by the fire at night, build, fish, farm, repair the radio and call.
/// Every job is a place and something to do there, found anew each time one is done.
class Campers
{
public:
    explicit Campers(HeadlessForest& forest) : _f(forest), _m(forest.Mission)
    {
        for (ClassId id : {ClassId::Farmer, ClassId::Fisher, ClassId::Scavenger, ClassId::Lumberjack})
            _f.Join("camper" + std::to_string(_f.Players.size()), ClassKit(id, 3));
        _busy.resize(_f.Players.size());
    }

    bool Fished = false;    ///< Whoever has caught enough gathers like the others.

    void Step()
    {
        for (size_t i = 0; i < _f.Players.size(); ++i)
            Act(i);
        _f.Step();
    }

private:
    using Player = HeadlessForest::Player;
    struct Job
    {
        Vec3 Place;
        std::function<void()> Do;
        float Reach = 2.0f;
    };

    void Act(size_t index)
    {
        Player& p = _f.Players[index];
        _m.MarkActive(p.Body, HeadlessForest::StepSeconds);
        _busy[index] -= HeadlessForest::StepSeconds;
        if (!p.Body.Vitals.CanAct() || Strike(p, index) || Lift(p) || Charge(p))
            return;
        if (p.Body.Vitals.Health < 50)
            _m.UseBandage(p.Body);
        if (_busy[index] > 0)
            return;
        const Job job = Next(p, index);
        if (DistanceXZ(p.Position, job.Place) > job.Reach)
        {
            p.Position = MoveTowards(p.Position, job.Place, p.Body.Vitals.MoveSpeed(false) * HeadlessForest::StepSeconds);
            return;
        }
        job.Do();
        _busy[index] = 0.8f;
    }

    /// At whatever is within reach.
    bool Strike(Player& p, size_t index)
    {
        const SurvivalConfig& c = _m.Config;
        const auto strike = [&](auto& creatures, auto&& damage) {
            for (auto& creature : creatures)
                if (DistanceXZ(creature.Position, p.Position) <= c.StrikeRange)
                {
                    if (_busy[index] <= 0)
                    {
                        damage(creature.Brain);
                        _busy[index] = c.StrikeCooldown;
                    }
                    return true;
                }
            return false;
        };
        const auto byHand = [&](auto& brain) { brain.TakeDamage(c.StrikeDamage, c.StrikeStunSeconds, p.Body.Id, p.Position); };
        return strike(_f.Zombies, [&](ZombieBrain& brain) { brain.TakeDamage(c.StrikeDamage, c.StrikeStunSeconds); }) ||
               strike(_f.Cultists, byHand) || strike(_f.Animals, byHand);
    }

    /// At raiders who shoot from afar.
    bool Charge(Player& p)
    {
        for (const auto& cultist : _f.Cultists)
            if (p.Body.Vitals.Health > 40 && DistanceXZ(cultist.Position, p.Position) < 15)
            {
                p.Position = MoveTowards(p.Position, cultist.Position, _m.Config.SprintSpeed * HeadlessForest::StepSeconds);
                return true;
            }
        return false;
    }

    bool Lift(Player& p)
    {
        for (Player& other : _f.Players)
            if (other.Body.Vitals.State == LifeState::Downed && DistanceXZ(other.Position, p.Position) < 25)
            {
                if (DistanceXZ(other.Position, p.Position) > _m.Config.ReviveRange)
                    p.Position = MoveTowards(p.Position, other.Position, _m.Config.SprintSpeed * HeadlessForest::StepSeconds);
                else
                    _m.Revive(p.Body, other.Body, HeadlessForest::StepSeconds);
                return true;
            }
        return false;
    }

    Job Next(Player& p, size_t index)
    {
        const ClockReading& now = _m.Now();
        const float home = ForestLayout::SecondsToLight(p.Position, _m.Fire.LightRadius(), _m.Config.WalkSpeed);
        if (now.Phase != DayPhase::Day || now.PhaseRemaining < home + 8)
            return AtCamp(p);
        if (const auto job = AtRadio(p))
            return *job;
        if (index == 0)
            if (const auto job = InGarden(p))
                return *job;
        if (index == 1 && !Fished)
            if (const auto job = AtPond(p))
                return *job;
        if (p.Body.Inventory.SackFree() < 2)
            return AtCamp(p);
        return Gather(p);
    }

    Job AtCamp(Player& p)
    {
        return {ForestLayout::Fire + Vec3(1.5f, 0, static_cast<float>(p.Body.Id)),
                [this, &p] {
                    Survivor& s = p.Body;
                    _m.Grind(s);
                    if (_m.Fire.Level < 3 || _m.Fire.Fill() < 0.5f ||
                        s.Inventory.Count(ItemId::RawFish) + s.Inventory.Count(ItemId::RawMeat) > 0)
                        _m.FeedFire(s);
                    _m.Deposit(s);
                    if (_m.Fire.Fill() < 0.3f)
                        _m.BurnFromStock(s, ItemId::Wood, 4);
                    _m.UpgradeBench(s);
                    if (_m.BenchLevel < 2)
                        return;
                    _m.BuildPlot(s, 0);
                    if (_m.Stock.Get(ItemId::Wood) > 12)
                        for (const BarricadeSocket& socket : _m.Sockets)
                            if (_m.BuildBarricade(s, socket.Id) == CraftResult::Ok)
                                break;
                    if (s.Inventory.Count(ItemId::Bandage) == 0)
                        _m.Craft(s, RecipeId::Bandage);
                },
                3.0f};
    }

    std::optional<Job> AtRadio(Player& p)
    {
        const auto holds = [&](const Player& who) {
            for (ItemId part : ItemRules::RadioParts)
                if (who.Body.Inventory.Count(part) > 0)
                    return true;
            return false;
        };
        const bool calls =
            _m.Radio.Repaired() && !_m.Radio.Transmitted && _m.Now().Cycle >= _m.Config.TransmitFromCycle && p.Body.Id == 3;
        if (_m.BeyondWall(ForestLayout::RadioTower) || !(holds(p) || calls))
            return {};
        return Job{ForestLayout::RadioTower, [this, &p, calls] {
                       // A hold of a second
                       calls ? _m.Transmit(p.Body, 1) : _m.InstallRadioPart(p.Body, 1);
                   }};
    }

    std::optional<Job> InGarden(Player& p)
    {
        const FarmPlot& plot = _m.Plots[0];
        const bool plant = plot.Crop == CropKind::None && Farming::SeedIn(p.Body.Inventory) != CropKind::None;
        if (!plot.Built || !(plant || plot.Ripe() || plot.CanBeWatered()))
            return {};
        return Job{Farming::PlotSpots[0], [this, &p] {
                       ItemStack harvest;
                       _m.Tend(p.Body, 0, p.Position, harvest);
                   }};
    }

    std::optional<Job> AtPond(Player& p)
    {
        const PondSpec* pond = _m.PondById(1);
        if (!pond || p.Body.Inventory.SackFree() < 2)
            return {};
        return Job{pond->EdgeToward(Zero),
                   [this, &p, pond] {
                       ItemStack caught;
                       if (!p.Body.Line || p.Body.Line->Biting)
                           _m.Fish(p.Body, pond->Id, pond->EdgeDistance(p.Position), 0, p.Position, caught);
                       Fished = _m.FishCaught >= 2;
                   },
                   1.0f};
    }

    /// The nearest thing worth having, inside the fog wall; radio parts before all else.
    Job Gather(Player& p)
    {
        Job best = AtCamp(p);
        float nearest = std::numeric_limits<float>::max();
        const auto offer = [&](const Vec3& place, float lead, std::function<void()> act) {
            const float distance = DistanceXZ(p.Position, place) - lead;
            if (distance >= nearest || _m.BeyondWall(place))
                return;
            nearest = distance;
            best = {place, std::move(act)};
        };
        for (const GroundItem& item : _m.Ground.All())
            if (!ItemRules::IsKeepsake(item.Item) && (p.Body.Inventory.SpaceFor(item.Item) > 0))
                offer(item.Position, ItemRules::IsJunk(item.Item) ? 40.0f : 4.0f,
                      [this, &p, id = item.Id] { _m.PickUp(p.Body, id); });
        for (const ResourceNode& node : _m.Resources.Nodes())
            if (node.Active && node.Remaining > 0)
                offer(node.Spec.Position,
                      ItemRules::IsRadioPart(node.Loot)   ? 200.0f
                      : node.Spec.Kind == NodeKind::Chest ? 50.0f
                                                          : 0.0f,
                      [this, &p, id = node.Spec.Id] { _m.Harvest(p.Body, id); });
        return best;
    }

    HeadlessForest& _f;
    SurvivalMission& _m;
    std::vector<float> _busy;
};

}
