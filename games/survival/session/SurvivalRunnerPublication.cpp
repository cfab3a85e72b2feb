/*
 * Copies the server's mission into the replicated values. `Publish` runs the steps one after
 * another and needs the mission, `_life` and `_cult` to exist. Nodes, barricades, traps and plots
 * keep their place in their lists, while items on the ground are matched by id. Version numbers
 * spare the ground and the plots a pass when nothing has changed. Some notices also start here,
 * found by comparing a value with the one published before.
 */
#include <algorithm>
#include <set>

#include "games/survival/session/CultLife.h"
#include "games/survival/session/ForestLife.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"

// Copies the mission to what everybody sees. Lists are written entry by entry, and only where one has changed.
namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float LongestFire = 3600;    // seconds that are told

int16_t Short(int count)
{
    // A count of 40000 is sent as 32767 instead of turning negative in 16 bits.
    return static_cast<int16_t>(std::min(count, 32767));
}

// Callers count up from 0, so an index past the end is exactly the next free place. Entries are
// never removed here.
template <typename T>
void SetOrAdd(NetList<T>& list, int index, const T& value)
{
    index < list.Count() ? list.Set(index, value) : list.Add(value);
}

// Bit i stands for the i-th entry of `RadioParts`: with the first and third installed the mask is
// 1 + 4 = 5. Reordering that table changes what clients read.
uint8_t RadioMask(const RadioObjective& radio)
{
    uint8_t mask = 0;
    for (size_t i = 0; i < std::size(ItemRules::RadioParts); ++i)
        mask |= static_cast<uint8_t>(radio.Installed.contains(ItemRules::RadioParts[i]) << i);
    return mask;
}

void ShowFire(const SurvivalMission& mission, MissionNetState& state)
{
    const float left = mission.Fire.SecondsLeft(mission.Now(), LongestFire);
    // Rounded up to steps of 1/200, so that a fire with a little fuel left never shows as empty:
    // 0.501 becomes 101/200 = 0.505.
    state.FireFill = std::ceil(mission.Fire.Fill() * 200) / 200;
    // Clamped before the cast, as a float outside the range of 16 bits has no defined result. 12.3
    // seconds are sent as 13.
    state.FireLeft = static_cast<uint16_t>(std::clamp(std::ceil(left), 0.0f, LongestFire));
    // Compares the unrounded time; a fire that is out doesn't count as short.
    state.FireShort = mission.Fire.Lit() && left < Campfire::SecondsToDawn(mission.Config, mission.Now());
}

void ShowStore(const CampStock& store, MissionNetState& state)
{
    state.Wood = Short(store.Get(ItemId::Wood));
    state.Scrap = Short(store.Get(ItemId::Scrap));
    state.Cloth = Short(store.Get(ItemId::Cloth));
    state.Food = Short(store.Get(ItemId::Food));
    state.FuelCans = Short(store.Get(ItemId::FuelCan));
    state.Coal = Short(store.Get(ItemId::Coal));
    state.BunnyPelts = Short(store.Get(ItemId::BunnyPelt));
    state.WolfPelts = Short(store.Get(ItemId::WolfPelt));
    state.AlphaPelts = Short(store.Get(ItemId::AlphaPelt));
    state.BearPelts = Short(store.Get(ItemId::BearPelt));
}

}

void SurvivalRunner::Publish()
{
    PublishMission();
    PublishNodes();
    PublishBuildings();
    PublishGround();
    PublishPlots();
    _life->Publish(Animals, ScoutStates);
    _cult->Publish(Cultists, Orbs);
    // Whoever has a line out but has walked further than `StayReach` from the edge of the pond
    // stops fishing, as does anyone whose pond isn't found.
    for (SurvivorAgent* agent : _agents)
        if (Logic::Survivor& s = agent->Survivor(); s.Line)
            if (const PondSpec* pond = _sim->PondById(s.Line->Pond); !pond || pond->EdgeDistance(agent->Position()) > Fishing::StayReach)
                _sim->StopFishing(s);
}

void SurvivalRunner::PublishMission()
{
    const SurvivalMission& m = *_sim;
    // Designated initializers must follow the order of the struct's members. Fire and store are
    // left at their defaults here and filled in below, before the whole state is assigned at once.
    // Fog density goes in hundredths: 0.537 becomes 0.54.
    MissionNetState state{.Elapsed = m.Clock.Elapsed,
                          .Fog = m.Fog.State,
                          .FogDensity = static_cast<float>(RoundToInt(m.Fog.Density * 100)) / 100,
                          .FogTarget = m.Fog.Target,
                          .RadioMask = RadioMask(m.Radio),
                          .InstallProgress = m.Radio.InstallProgress,
                          .TransmitProgress = m.Radio.TransmitProgress,
                          .Transmitted = m.Radio.Transmitted,
                          .Outcome = m.Outcome,
                          .Defeat = m.Defeat,
                          .BenchLevel = static_cast<uint8_t>(m.BenchLevel),
                          .PeddlerHere = m.PeddlerHere(),
                          .BedMask = static_cast<uint8_t>(m.BedMask),
                          .Clues = static_cast<uint8_t>(m.CluesFound),
                          .ScoutNights = Short(m.ScoutNights),
                          .Weather = m.Weather,
                          .Difficulty = m.Config.Difficulty};
    ShowFire(m, state);
    ShowStore(m.Stock, state);
    Mission = state;
    FireLevel = static_cast<uint8_t>(m.FireLevel());

    // `exchange` stores the new state and returns the old one, so this is told once, on the step
    // from clear to light fog, and not again while the fog stays.
    if (std::exchange(_fogBefore, state.Fog) == FogState::Clear && state.Fog == FogState::LightFog)
        Tell(FeedbackKind::FogRolling);
    if (!std::exchange(_peddlerWasHere, state.PeddlerHere) && state.PeddlerHere)
        Tell(FeedbackKind::PeddlerArrived);
}

void SurvivalRunner::PublishNodes()
{
    // Entry i is always the i-th node of the mission, so the order of the nodes must not change
    // during a session. An inactive node shows 0 harvests, whatever it still holds.
    for (int i = 0; const ResourceNode& node : _sim->Resources.Nodes())
        SetOrAdd(Nodes, i++,
                 {.NodeId = static_cast<int16_t>(node.Spec.Id),
                  .Remaining = static_cast<uint8_t>(node.Active ? std::clamp(node.Remaining, 0, 255) : 0),
                  .Loot = node.Loot,
                  .Kind = node.Spec.Kind,
                  .Tier = node.Tier,
                  .Absent = node.Absent});
}

void SurvivalRunner::PublishBuildings()
{
    // Health is rounded up: a barricade with 0.2 left shows 1, not 0.
    for (int i = 0; const BarricadeSocket& socket : _sim->Sockets)
        SetOrAdd(Barricades, i++, {static_cast<uint8_t>(socket.Id), socket.Built, static_cast<int16_t>(std::ceil(socket.Health))});
    for (int i = 0; const Trap& trap : _sim->Traps)
        SetOrAdd(Traps, i++, {static_cast<int16_t>(trap.Id), trap.Position.x, trap.Position.z, trap.Armed});
}

/// What lies there never changes: it is added, and removed.
void SurvivalRunner::PublishGround()
{
    // Remembers the current version while comparing it with the last one seen; equal means nothing
    // was dropped or picked up.
    if (std::exchange(_groundVersion, _sim->Ground.Version) == _sim->Ground.Version)
        return;
    // Runs backwards, because removing an entry moves those behind it forward and a forward loop
    // would skip one.
    for (int i = Ground.Count() - 1; i >= 0; --i)
        if (!_sim->Ground.Get(Ground[i].Id))
            Ground.RemoveAt(i);
    // Ids that are still listed after the removal; the loop below adds just the others.
    std::set<int> shown;
    for (const GroundNetState& item : Ground)
        shown.insert(item.Id);
    for (const GroundItem& item : _sim->Ground.All())
        if (!shown.contains(item.Id))
            Ground.Add({static_cast<int16_t>(item.Id), item.Item, item.Position.x, item.Position.z});
}

void SurvivalRunner::PublishPlots()
{
    if (std::exchange(_plotsVersion, _sim->PlotsVersion) == _sim->PlotsVersion)
        return;
    // Growth is rounded down so that 255, which `Ripe` asks for, is reached only by a full-grown
    // crop: 0.999 gives 254.
    for (int i = 0; const FarmPlot& plot : _sim->Plots)
        SetOrAdd(Plots, i++,
                 {.Id = static_cast<uint8_t>(plot.Id),
                  .Built = plot.Built,
                  .Crop = plot.Crop,
                  .Growth = static_cast<uint8_t>(std::clamp(std::floor(plot.Growth * 255), 0.0f, 255.0f)),
                  .Watered = plot.Watered});
}

}
