#include <algorithm>
#include <set>

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/server/SurvivalRoom.h"

// Copies the mission to what everybody sees. Lists are written entry by entry, and only where one has changed.
namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float LongestFire = 3600;    // seconds that are told

int16_t Short(int count)
{
    return static_cast<int16_t>(std::min(count, 32767));
}

template <typename T>
void SetOrAdd(NetList<T>& list, int index, const T& value)
{
    index < list.Count() ? list.Set(index, value) : list.Add(value);
}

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
    state.FireFill = std::ceil(mission.Fire.Fill() * 200) / 200;
    state.FireLeft = static_cast<uint16_t>(std::clamp(std::ceil(left), 0.0f, LongestFire));
    state.FireShort = mission.Fire.Lit() && !mission.Fire.LastsTillDawn(mission.Now());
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

void SurvivalRoom::Publish()
{
    PublishMission();
    PublishNodes();
    PublishBuildings();
    PublishGround();
    PublishPlots();
    Life->Publish(Runner.Animals, Runner.ScoutStates);
    Cult->Publish(Runner.Cultists, Runner.Orbs);
    for (SurvivorAgent* agent : Runner.Agents())
        if (Logic::Survivor& s = agent->Survivor(); s.Line)
            if (const PondSpec* pond = Sim.PondById(s.Line->Pond); !pond || pond->EdgeDistance(agent->Position()) > Fishing::StayReach)
                Sim.StopFishing(s);
}

void SurvivalRoom::PublishMission()
{
    const SurvivalMission& m = Sim;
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
    Runner.Mission = state;
    Runner.FireLevel = static_cast<uint8_t>(m.FireLevel());

    if (std::exchange(_fogBefore, state.Fog) == FogState::Clear && state.Fog == FogState::LightFog)
        Tell(FeedbackKind::FogRolling);
    if (!std::exchange(_peddlerWasHere, state.PeddlerHere) && state.PeddlerHere)
        Tell(FeedbackKind::PeddlerArrived);
}

void SurvivalRoom::PublishNodes()
{
    for (int i = 0; const ResourceNode& node : Sim.Resources.Nodes())
        SetOrAdd(Runner.Nodes, i++,
                 {.NodeId = static_cast<int16_t>(node.Spec.Id),
                  .Remaining = static_cast<uint8_t>(node.Active ? std::clamp(node.Remaining, 0, 255) : 0),
                  .Loot = node.Loot,
                  .Kind = node.Spec.Kind,
                  .Tier = node.Tier,
                  .Absent = node.Absent});
}

void SurvivalRoom::PublishBuildings()
{
    for (int i = 0; const BarricadeSocket& socket : Sim.Sockets)
        SetOrAdd(Runner.Barricades, i++, {static_cast<uint8_t>(socket.Id), socket.Built, static_cast<int16_t>(std::ceil(socket.Health))});
    for (int i = 0; const Trap& trap : Sim.Traps)
        SetOrAdd(Runner.Traps, i++, {static_cast<int16_t>(trap.Id), trap.Position.x, trap.Position.z, trap.Armed});
}

/// What lies there never changes: it is added, and removed.
void SurvivalRoom::PublishGround()
{
    if (std::exchange(_groundVersion, Sim.Ground.Version) == Sim.Ground.Version)
        return;
    NetList<GroundNetState>& shown = Runner.Ground;
    for (int i = shown.Count() - 1; i >= 0; --i)
        if (!Sim.Ground.Get(shown[i].Id))
            shown.RemoveAt(i);
    std::set<int> ids;
    for (const GroundNetState& item : shown)
        ids.insert(item.Id);
    for (const GroundItem& item : Sim.Ground.All())
        if (!ids.contains(item.Id))
            shown.Add({static_cast<int16_t>(item.Id), item.Item, item.Position.x, item.Position.z});
}

void SurvivalRoom::PublishPlots()
{
    if (std::exchange(_plotsVersion, Sim.PlotsVersion) == Sim.PlotsVersion)
        return;
    for (int i = 0; const FarmPlot& plot : Sim.Plots)
        SetOrAdd(Runner.Plots, i++,
                 {.Id = static_cast<uint8_t>(plot.Id),
                  .Built = plot.Built,
                  .Crop = plot.Crop,
                  .Growth = static_cast<uint8_t>(std::clamp(std::floor(plot.Growth * 255), 0.0f, 255.0f)),
                  .Watered = plot.Watered});
}

}
