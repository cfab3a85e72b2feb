#include "games/survival/bot/SurvivalBotPilot.h"

#include <bit>

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "engine/world/World.h"
#include "games/survival/logic/items/ItemRules.h"
#include "platform/core/Log.h"
#include "platform/net/BotPilot.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Survival
{

using namespace Platform::Logic::Flat;
using Job = SurvivalBotPilot::Job;

BOOST_DESCRIBE_ENUM(InteractKind, None, Node, Workbench, Fire, Radio, Barricade, Survivor, Stash, Ground, Grinder, Peddler, Scout, Bed, Pond, Plot)
BOOST_DESCRIBE_ENUM(Job, None, Harvest, Deposit, Barricade, Feed, Install, Transmit, Revive, Guard, PickUp, BurnStore, Grind, Hunt, Trade, Upgrade,
                    Bed, Scout, Escort, Craft, Fish, Plot)

namespace
{

const bool Registered = BotPilots::Register<SurvivalRunner, SurvivalBotPilot>();

/// The best first.
constexpr ItemId Meals[] = {ItemId::CookedBigFish, ItemId::CookedMeat, ItemId::CookedFish, ItemId::Pumpkin, ItemId::Food, ItemId::Carrot};
constexpr ItemId RawMeals[] = {ItemId::RawMeat, ItemId::BigFish, ItemId::RawFish};
constexpr float Hungry = 35, Starving = 15;

// Seconds
constexpr double PlanEvery = 0.5, HuntLasts = 25, HuntBan = 60, LongestHold = 16, Unanswered = 0.5;
constexpr double EndSeen = 1;         ///< Until the last of it has arrived.
constexpr float WalkedOff = 1.5f;     ///< Metres beyond a job's range.
constexpr size_t TriesKept = 400;

uint32_t SeedFrom(std::string_view userId)
{
    uint32_t seed = 23;
    for (const char unit : userId)
        seed = seed * 31 + static_cast<uint8_t>(unit);
    return seed;
}

}

// What it sees

int SurvivalBotPilot::Moment::CountOf(bool (*is)(ItemId)) const
{
    int count = 0;
    for (const ItemStack& stack : Bag.Sack())
        count += is(stack.Item) ? stack.Count : 0;
    return count;
}

int SurvivalBotPilot::Moment::SpaceFor(ItemId item) const
{
    return ItemRules::IsSack(item) ? Bag.SackCapacity < ItemRules::SackSize(item) : Bag.SpaceFor(item);
}

SurvivorAgent* SurvivalBotPilot::Me() const
{
    const auto mine = std::ranges::find_if(_session.Agents(), [](const SurvivorAgent* agent) { return agent->IsOwner(); });
    return mine == _session.Agents().end() ? nullptr : *mine;
}

SurvivalBotPilot::Moment SurvivalBotPilot::Look(SurvivorAgent& me, BotHands& hands) const
{
    std::vector<ItemStack> slots;
    for (const InventorySlotNet& slot : me.Inventory)
        slots.push_back({slot.Item, slot.Count});
    Logic::Inventory bag;
    bag.Restore(slots, me.SackSize);
    const MissionNetState& camp = _session.Mission;
    return {hands, me, me.Vitals, camp, std::move(bag), me.Position(), _session.InWorld().Time(), MissionClock::Read(_session.Config(), camp.Elapsed)};
}

/// A preference from 0 to 1, so that bots don't all run to the same tree.
float SurvivalBotPilot::Lean(int id, int kind) const
{
    uint32_t x = static_cast<uint32_t>(kind) * 0xC2B2AE3Du ^ static_cast<uint32_t>(id) * 0x85EBCA77u ^ _lean.value_or(0) * 0x9E3779B1u;
    x ^= x >> 15;
    x *= 0x85EBCA77u;
    x ^= x >> 13;
    return static_cast<float>(x & 0xFFFF) / 65535.0f;
}

void SurvivalBotPilot::Debug(const std::string& line) const
{
    if (_options.Debug)
        Log::Info("[survival-bot] " + line);
}

// A frame

void SurvivalBotPilot::Tick(BotHands& hands, float)
{
    SurvivorAgent* const me = Me();
    if (!me || !_outcome.empty() || !_session.Forest() || !_session.Forest()->IsBuilt())
        return;
    const Moment m = Look(*me, hands);
    if (IsOver(m))
        return;
    Settle(*me);
    if (!_session.Forest()->EnsureNavMesh() || _session.LobbyRemaining >= 0 || m.Body.Life == LifeState::Out)
        return;
    if (m.Body.Life == LifeState::Alive)
        return Play(m);

    if (const SurvivorAgent* helper = Nearest(m, LifeState::Alive, Far))
        Walk(m, helper->Position(), false);
}

/// Gets to know itself and the forest.
void SurvivalBotPilot::Settle(const SurvivorAgent& me)
{
    if (!_lean)
    {
        _lean = SeedFrom(me.Owner().Get<NetPlayer>()->UserIdString());
        _random = Random(*_lean);
        _guardAngle = _random.NextDouble() * 2 * std::numbers::pi;
    }
    if (std::exchange(_seed, _session.Seed) == _session.Seed)
        return;
    _nodes.clear();
    for (const NodeSpec& node : SurvivalLayout::Nodes(_seed))
        _nodes.emplace(node.Id, node.Position);
    _ponds = PondPlan::For(_seed);
}

void SurvivalBotPilot::Play(const Moment& m)
{
    FollowPrey(m);
    if (DodgeLightning(m) || HuntedByWalker(m) || WarmUp(m))
        return;
    const bool isFighting = Defend(m);
    Heal(m);
    if (IsBusy(m))
        return;
    if (m.Now >= _nextPlan)
    {
        _nextPlan = m.Now + PlanEvery;
        Plan(m);
    }
    Eat(m);
    if (_job == Job::None || (isFighting && _job != Job::Revive) || DriveOut(m))
        return;
    if (DistanceXZ(m.Here, _targetPlace) <= _targetRange)
        return Do(m);
    Walk(m, _targetPlace, m.Clock.Phase == DayPhase::Day && m.Body.Stamina > 40 && _job != Job::Escort);
}

void SurvivalBotPilot::Walk(const Moment& m, const Vec3& goal, bool sprint)
{
    _legs.MoveTo(m.Hands, _session.Forest()->EnsureNavMesh(), m.Here, goal, sprint, m.Now);
}

void SurvivalBotPilot::FollowPrey(const Moment& m)
{
    if (_job != Job::Hunt)
        return;
    const bool isLong = m.Now - _huntSince >= HuntLasts;
    if (const AnimalNetState* prey = AnimalAt(_target.Id); prey && !isLong)
    {
        _targetPlace = {prey->X, 0, prey->Z};
        return;
    }
    if (isLong)
        _huntBan[_target.Id] = m.Now + HuntBan;
    Set(Job::None, {}, m.Here, 0);
    _nextPlan = 0;
}

void SurvivalBotPilot::Heal(const Moment& m)
{
    if (m.Body.Health >= Hurt || m.Now <= _healAt)
        return;
    for (const ItemId item : {ItemId::Medkit, ItemId::Bandage})
        if (m.Carries(item) > 0)
        {
            _healAt = m.Now + 4;
            return m.Me.UseItemRpc(item);
        }
}

void SurvivalBotPilot::Eat(const Moment& m)
{
    if (m.Body.Hunger >= Hungry || m.Now <= _eatAt)
        return;
    const auto carried = [&](ItemId item) { return m.Carries(item) > 0; };
    const ItemId* meal = std::ranges::find_if(Meals, carried);
    if (meal == std::end(Meals))
    {
        meal = std::ranges::find_if(RawMeals, carried);
        if (meal == std::end(RawMeals) || m.Body.Hunger >= Starving)
            return;
    }
    _eatAt = m.Now + 3;
    m.Me.UseItemRpc(*meal);
}

/// True while its hands are on something. The server says when that is done.
bool SurvivalBotPilot::IsBusy(const Moment& m)
{
    if (!_holding)
        return false;
    const double held = m.Now - _holdSince;
    const bool isDone = m.Me.Holding->Kind == InteractKind::None && held > Unanswered;
    if (!isDone)
    {
        if (held <= LongestHold && DistanceXZ(m.Here, _targetPlace) <= _targetRange + WalkedOff)
            return true;
        m.Me.EndHoldRpc();
    }
    _holding = false;
    _nextPlan = 0;
    return false;
}

void SurvivalBotPilot::Set(Job job, const InteractTarget& target, const Vec3& place, float range)
{
    if (job != _job || target != _target)
        Debug(fmt::format("{} {}#{} at ({:.0f},{:.0f})", boost::describe::enum_to_string(job, "?"), boost::describe::enum_to_string(target.Kind, "?"),
                          target.Id, place.x, place.z));
    _job = job;
    _target = target;
    _targetPlace = place;
    _targetRange = range;
}

/// It stands where it wanted to.
void SurvivalBotPilot::Do(const Moment& m)
{
    const auto once = [&](double& earliest, double pace, double pause, const auto& ask)
    {
        if (m.Now > earliest)
        {
            earliest = m.Now + pace;
            ask();
        }
        _job = Job::None;
        _nextPlan = m.Now + pause;
    };
    switch (_job)
    {
    case Job::Guard:
    case Job::Hunt:
    case Job::Escort: return;
    case Job::Fish: return TapFishing(m);
    case Job::PickUp:
        if (_pickTries.size() > TriesKept)
            _pickTries.clear();
        ++_pickTries[_target.Id];
        m.Me.BeginHoldRpc(_target);
        _job = Job::None;
        _nextPlan = m.Now + 0.4;
        return;
    case Job::BurnStore: return once(_burnAt, 0.8, 0.9, [&] { m.Me.BurnFromStockRpc(_target.Id == 1 ? ItemId::Coal : ItemId::Wood); });
    case Job::Trade: return once(_tradeAt, 1.5, 1.6, [&] { m.Me.TradeRpc(static_cast<uint8_t>(_target.Id)); });
    case Job::Upgrade: return once(_upgradeAt, 3, 1, [&] { m.Me.UpgradeBenchRpc(); });
    case Job::Craft: return once(_craftAt, 20, 1.2, [&] { m.Me.CraftRpc(static_cast<RecipeId>(_target.Id)); });
    default:
        m.Me.BeginHoldRpc(_target);
        _holdSince = m.Now;
        _holding = true;
    }
}

/// Casts, and pulls as fast as a person sees the bite.
void SurvivalBotPilot::TapFishing(const Moment& m)
{
    if (m.Body.FishingPond() != _target.Id)
    {
        if (m.Now <= _fishTapAt)
            return;
        _fishTapAt = m.Now + 2;
        return m.Me.BeginHoldRpc(_target);
    }
    if (!m.Body.Biting)
        return _biteAt.reset();
    if (!_biteAt)
        _biteAt = m.Now + 0.3 + 0.35 * Lean(_target.Id, 4);
    if (m.Now < *_biteAt || m.Now <= _fishTapAt)
        return;
    _biteAt.reset();
    _fishTapAt = m.Now + 1;
    m.Me.BeginHoldRpc(_target);
}

// The end

bool SurvivalBotPilot::IsOver(const Moment& m)
{
    const int nights = m.Body.NightsSurvived;
    if (m.Camp.Outcome != MissionOutcome::Running)
    {
        if (!_endSeenAt)
            _endSeenAt = m.Now;
        if (m.Now - *_endSeenAt >= EndSeen)
            Finish(fmt::format("survival:{},nights={},tutorial={}", m.Camp.Outcome == MissionOutcome::Victory ? "victory" : "defeat", nights,
                               _session.IsTutorial() ? "True" : "False"),
                   m.Camp);
        return true;
    }
    if (!_session.IsCamp() || _options.CampNights < 1 || nights < _options.CampNights)
        return false;
    Finish(fmt::format("survival:camp-day-done,nights={}", nights), m.Camp);
    return true;
}

void SurvivalBotPilot::Finish(const std::string& line, const MissionNetState& camp)
{
    const auto scouts = [&](ScoutState state) { return std::ranges::count(_session.ScoutStates, state, &ScoutNetState::State); };
    _outcome = line + fmt::format(",fire=level{}/fill{:.0f}", static_cast<int>(_session.FireLevel), std::nearbyint(camp.FireFill * 100));
    if (_session.IsCamp())
        _outcome += fmt::format(",camp=night{}/start{}", static_cast<int>(_session.CampNights), static_cast<int>(_session.CampStart));
    _outcome += fmt::format(",forest=bench{}/pelts{}-{}-{}-{}/scouts{}of{}+{}waiting/clues{}/beds{}/scoutnights{}", camp.BenchLevel, camp.BunnyPelts,
                            camp.WolfPelts, camp.AlphaPelts, camp.BearPelts, scouts(ScoutState::Rescued), _session.ScoutStates.Count(),
                            scouts(ScoutState::WaitingForBed), std::popcount(camp.Clues), std::popcount(camp.BedMask), camp.ScoutNights);
    Log::Info("[survival-bot] " + _outcome);
}

}
