#include "games/survival/bot/SurvivalBotPilot.h"

#include <bit>

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "engine/world/World.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/items/ItemRules.h"
#include "platform/core/Log.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace Platform::Logic::Flat;

BOOST_DESCRIBE_ENUM(InteractKind, None, Node, Workbench, Fire, Radio, Barricade, Survivor, Stash, Ground, Grinder, Peddler, Scout, Bed, Pond, Plot)
BOOST_DESCRIBE_ENUM(BotJob, None, Harvest, Deposit, Barricade, Feed, Install, Transmit, Revive, Guard, PickUp, BurnStore, Grind, Hunt, Trade, Upgrade,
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

// A frame

void SurvivalBotPilot::Tick(BotHands& hands, float)
{
    SurvivorAgent* const me = _sight.Me();
    if (!me || !_outcome.empty() || !_session.Forest() || !_session.Forest()->IsBuilt())
        return;
    const BotMoment m = _sight.Look(*me, hands);
    if (FinishIfOver(m))
        return;
    Settle(*me);
    if (!_session.Forest()->EnsureNavMesh() || _session.LobbyRemaining >= 0 || m.Body.Life == LifeState::Out)
        return;
    if (m.Body.Life == LifeState::Alive)
        return Play(m);

    if (const SurvivorAgent* helper = _sight.Nearest(m, LifeState::Alive, BotChoice::Far))
        Walk(m, helper->Position(), false);
}

/// Gets to know itself and the forest.
void SurvivalBotPilot::Settle(const SurvivorAgent& me)
{
    if (!std::exchange(_isSettled, true))
    {
        const uint32_t seed = SeedFrom(me.UserId());
        _sight.SetCharacter(seed);
        _random = Random(seed);
        _memory.GuardAngle = _random.NextDouble() * 2 * std::numbers::pi;
    }
    _sight.Learn();
}

void SurvivalBotPilot::Play(const BotMoment& m)
{
    FollowPrey(m);
    if (DodgeLightning(m) || HuntedByWalker(m) || WarmUp(m))
        return;
    const bool isFighting = Defend(m);
    Heal(m);
    if (KeepHolding(m))
        return;
    if (m.Now >= _nextPlan)
    {
        _nextPlan = m.Now + PlanEvery;
        Begin(m, _ladder.Next(m, _errand));
    }
    Eat(m);
    if (_errand.Job == BotJob::None || (isFighting && _errand.Job != BotJob::Revive) || DriveOut(m))
        return;
    if (DistanceXZ(m.Here, _errand.Place) <= _errand.Range)
        return Do(m);
    Walk(m, _errand.Place, m.Clock.Phase == DayPhase::Day && m.Body.Stamina > 40 && _errand.Job != BotJob::Escort);
}

void SurvivalBotPilot::Walk(const BotMoment& m, const Vec3& goal, bool sprint)
{
    _legs.MoveTo(m.Hands, _session.Forest()->EnsureNavMesh(), m.Here, goal, sprint, m.Now);
}

void SurvivalBotPilot::FollowPrey(const BotMoment& m)
{
    if (_errand.Job != BotJob::Hunt)
        return;
    const bool isLong = m.Now - _huntSince >= HuntLasts;
    if (const AnimalNetState* prey = _sight.AnimalAt(_errand.Target.Id); prey && !isLong)
    {
        _errand.Place = {prey->X, 0, prey->Z};
        return;
    }
    if (isLong)
        _memory.HuntBan[_errand.Target.Id] = m.Now + HuntBan;
    Begin(m, {.Place = m.Here});
    _nextPlan = 0;
}

void SurvivalBotPilot::Heal(const BotMoment& m)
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

void SurvivalBotPilot::Eat(const BotMoment& m)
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
bool SurvivalBotPilot::KeepHolding(const BotMoment& m)
{
    if (!_holding)
        return false;
    const double held = m.Now - _holdSince;
    const bool isDone = m.Me.Holding->Kind == InteractKind::None && held > Unanswered;
    if (!isDone)
    {
        if (held <= LongestHold && DistanceXZ(m.Here, _errand.Place) <= _errand.Range + WalkedOff)
            return true;
        m.Me.EndHoldRpc();
    }
    _holding = false;
    _nextPlan = 0;
    return false;
}

void SurvivalBotPilot::Begin(const BotMoment& m, const BotErrand& errand)
{
    if (!errand.IsSameAs(_errand))
    {
        _sight.Options.Tell(fmt::format("{} {}#{} at ({:.0f},{:.0f})", boost::describe::enum_to_string(errand.Job, "?"),
                                        boost::describe::enum_to_string(errand.Target.Kind, "?"), errand.Target.Id, errand.Place.x, errand.Place.z));
        if (errand.Job == BotJob::Hunt)
            _huntSince = m.Now;
    }
    _errand = errand;
}

/// It stands where it wanted to.
void SurvivalBotPilot::Do(const BotMoment& m)
{
    const auto once = [&](double& earliest, double pace, double pause, const auto& ask)
    {
        if (m.Now > earliest)
        {
            earliest = m.Now + pace;
            ask();
        }
        _errand.Job = BotJob::None;
        _nextPlan = m.Now + pause;
    };
    switch (_errand.Job)
    {
    case BotJob::Guard:
    case BotJob::Hunt:
    case BotJob::Escort: return;
    case BotJob::Fish: return TapFishing(m);
    case BotJob::PickUp:
        if (_memory.PickTries.size() > TriesKept)
            _memory.PickTries.clear();
        ++_memory.PickTries[_errand.Target.Id];
        m.Me.BeginHoldRpc(_errand.Target);
        _errand.Job = BotJob::None;
        _nextPlan = m.Now + 0.4;
        return;
    case BotJob::BurnStore: return once(_burnAt, 0.8, 0.9, [&] { m.Me.BurnFromStockRpc(_errand.Target.Id == 1 ? ItemId::Coal : ItemId::Wood); });
    case BotJob::Trade: return once(_memory.TradeAt, 1.5, 1.6, [&] { m.Me.TradeRpc(static_cast<uint8_t>(_errand.Target.Id)); });
    case BotJob::Upgrade: return once(_memory.UpgradeAt, 3, 1, [&] { m.Me.UpgradeBenchRpc(); });
    case BotJob::Craft: return once(_memory.CraftAt, 20, 1.2, [&] { m.Me.CraftRpc(static_cast<RecipeId>(_errand.Target.Id)); });
    default:
        m.Me.BeginHoldRpc(_errand.Target);
        _holdSince = m.Now;
        _holding = true;
    }
}

/// Casts, and pulls as fast as a person sees the bite.
void SurvivalBotPilot::TapFishing(const BotMoment& m)
{
    if (m.Body.FishingPond() != _errand.Target.Id)
    {
        if (m.Now <= _fishTapAt)
            return;
        _fishTapAt = m.Now + 2;
        return m.Me.BeginHoldRpc(_errand.Target);
    }
    if (!m.Body.Biting)
        return _biteAt.reset();
    if (!_biteAt)
        _biteAt = m.Now + 0.3 + 0.35 * _sight.Lean(_errand.Target.Id, 4);
    if (m.Now < *_biteAt || m.Now <= _fishTapAt)
        return;
    _biteAt.reset();
    _fishTapAt = m.Now + 1;
    m.Me.BeginHoldRpc(_errand.Target);
}

// The end

bool SurvivalBotPilot::FinishIfOver(const BotMoment& m)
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
    if (!_session.IsCamp() || _sight.Options.CampNights < 1 || nights < _sight.Options.CampNights)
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
