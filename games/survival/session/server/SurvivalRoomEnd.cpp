#include <cmath>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/world/World.h"
#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/logic/mission/DifficultyRules.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/ZombieAgent.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "platform/core/Log.h"

// How a mission ends: its totals in the log, the results, and a camp's last save.
namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

std::string ClassLine(const std::vector<SurvivorResult>& results)
{
    std::vector<std::string> players;
    for (const SurvivorResult& one : results)
        players.push_back(fmt::format("{} {} {}/{}", one.Bot ? "bot" : "person", one.Class.ToString(), one.DeedA, one.DeedB));
    return players.empty() ? "nobody" : fmt::format("{}", fmt::join(players, "; "));
}

/// Printed, whole numbers stay without a point.
float ToTenth(float value)
{
    return std::round(value * 10) / 10;
}

PlayerOutcome OutcomeOf(const SurvivorResult& result)
{
    PlayerOutcome player{.UserId = result.UserId, .Completed = result.Completed, .ActiveSeconds = result.ActiveSeconds};
    player.Stats["nightsSurvived"] = result.NightsSurvived;
    if (result.Gems > 0)
        player.Stats["gems"] = result.Gems;
    if (!result.Bot && result.Class.Id != ClassId::None)
        player.ClassDeeds = ClassDeedsOutcome{static_cast<int>(result.Class.Id), result.DeedA, result.DeedB};
    return player;
}

}

void SurvivalRoom::FinishMission()
{
    _finished = true;
    LogTotals();
    const GameOutcome outcome = Results();
    SaveCamp("end");
    while (!Runner.Zombies().empty())
        Runner.Zombies().back()->Net().Despawn();
    Runner.Finish(outcome);
}

GameOutcome SurvivalRoom::Results() const
{
    const bool won = Sim.Outcome == MissionOutcome::Victory, left = Sim.Defeat == DefeatReason::Abandoned;
    const char* const word = won ? "victory" : !left ? "defeat" : Sim.Config.Camp ? "completed" : "aborted";
    GameOutcome outcome{word, static_cast<float>(Now() - _startedAt.value_or(Now())), {}};
    for (const SurvivorResult& result : Sim.Results())
    {
        PlayerOutcome& player = outcome.Players.emplace_back(OutcomeOf(result));
        if (Sim.Config.Camp)
            player.Score = Sim.CampNightsDone;
    }
    return outcome;
}

void SurvivalRoom::LogTotals() const
{
    const SurvivalMission& m = Sim;
    const auto& walker = _dangers->Walker();
    const auto& cult = Cult->Counts;
    const auto store = [&](ItemId item) { return m.Stock.Get(item); };
    const auto plots = std::ranges::count_if(m.Plots, &FarmPlot::Built);
    Log::Info(fmt::format("[survival] wood: {} chops, {} logs picked up; ground: {} picked up, {} put down, {} left lying, {} chest(s) opened; "
                          "store {} wood, {} coal.",
                          m.TreesChopped, m.LogsPickedUp, m.PickedUp, m.Dropped, m.Ground.Count(), m.ChestsOpened, store(ItemId::Wood),
                          store(ItemId::Coal)));
    Log::Info(fmt::format("[survival] fire: level {}, {} unit(s) fed this session, bar {:.0f} % of {}; grinder {} scrap; {} meat cooked; "
                          "nightwalker sent off {} time(s); {} zombie spawn(s) off the navmesh.",
                          m.FireLevel(), ToTenth(m.FireFed), m.Fire.Fill() * 100, ToTenth(m.Fire.Bar()), m.JunkGround, m.Cooked, walker.Scared,
                          Zombies->Misses()));
    Log::Info(fmt::format("[survival] arrows: {} loosed, {} hit, {} felled.", m.ArrowsLoosed, m.ArrowHits, m.ArrowKills));
    Log::Info(fmt::format("[survival] weather: {} change(s), {} strike(s), {} hit(s); {:.0f} second(s) frozen.", _weatherChanges,
                          _dangers->Strikes(), _dangers->LightningHits(), _frozenSeconds));
    Log::Info(fmt::format("[survival] water and fields: {} fish caught ({} big), {} plot(s), {} crop(s) brought in, {} watering(s); {} cooked.",
                          m.FishCaught, m.BigFishCaught, plots, m.CropsHarvested, m.PlotsWatered, m.Cooked));
    Log::Info(fmt::format("[survival] dread: nightwalker {} hunt(s), {} take(s), sent off {} time(s); mistkeepers {} raid(s), {} beaten back, "
                          "{} fallen, {} blow(s), {} orb(s) ({} hit), {} off the navmesh; gems {} awarded.",
                          walker.Hunts, walker.Takes, walker.Scared, cult.Raids, m.RaidsRepelled, m.RareziruresKilled, cult.Blows, cult.OrbsThrown,
                          cult.OrbHits, cult.Misplaced, m.GemsAwarded));
    Log::Info(fmt::format("[survival] classes: {}; difficulty {}.", ClassLine(m.Results()), DifficultyRules::Name(m.Config.Difficulty)));
    Log::Info(fmt::format("[survival] forest: {} animal(s), {} killed, {} bite(s), {} spawn(s) off the navmesh; store pelts {}/{}/{}/{}; "
                          "workbench level {}; {} trade(s); scouts {}/{} home, clues {}, beds {}, scout nights {}.",
                          Life->Beasts().size(), m.AnimalsKilled, Life->Bites(), Life->Misplaced(), store(ItemId::BunnyPelt),
                          store(ItemId::WolfPelt), store(ItemId::AlphaPelt), store(ItemId::BearPelt), m.BenchLevel, m.Trades, m.RescuedCount(),
                          m.Dens.size(), SurvivalCamp::Bits(m.CluesFound), SurvivalCamp::Bits(m.BedMask), m.ScoutNights));
}

Task<> SurvivalRoom::BeforeClose()
{
    if (!_camp)
        co_return;
    if (!_finished)
        SaveCamp("close");
    co_await _camp->Wait();
}

}
