#pragma once

#include <gtest/gtest.h>

#include <string>

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// A room with a clock of its own that remembers what happened.
class TestRoom
{
public:
    static constexpr double Utc0 = 1.8e9;

    explicit TestRoom(uint64_t seed = 5) : Room(seed) { Room.Step(0.0, 0.0f, Utc0); }

    /// Fast enough for every gate of the valley and the dimension unless the farm says otherwise.
    SimPlayer& Join(const std::string& id, std::optional<FarmState> farm = Rich(), bool bot = false)
    {
        return *Room.AddPlayer(id, -1, std::move(farm), bot, !bot, Utc0);
    }
    static FarmState Rich()
    {
        FarmState farm = FarmState::Fresh();
        farm.Speed = 2e11;
        farm.Incubators = 8;
        farm.BestBiome = 3;
        return farm;
    }

    /// That many seconds, in steps of 0.1 s.
    void Pass(double seconds)
    {
        for (const double until = Room.Now + seconds; Room.Now < until - 1e-6;)
            Step(0.1);
    }
    /// One step, however long.
    void Step(double seconds)
    {
        Room.Step(Room.Now + seconds, static_cast<float>(seconds), Room.UtcNow + seconds);
        Collect();
    }
    /// To a moment of the timetable, without playing what lies between; then one step.
    void Until(double elapsed) { Step(elapsed - Room.Elapsed()); }

    int Count(SimEventKind kind)
    {
        Collect();
        return static_cast<int>(std::count_if(_seen.begin(), _seen.end(), [&](const SimEvent& e) { return e.Kind == kind; }));
    }
    /// The newest of a kind; an empty one when it never happened.
    SimEvent Last(SimEventKind kind)
    {
        Collect();
        const auto found = std::find_if(_seen.rbegin(), _seen.rend(), [&](const SimEvent& e) { return e.Kind == kind; });
        EXPECT_NE(found, _seen.rend()) << "no event " << static_cast<int>(kind);
        return found == _seen.rend() ? SimEvent{} : *found;
    }
    void Forget()
    {
        Collect();
        _seen.clear();
    }

    NestState& Nest(int biome, int i = 0) { return Room.Nests[ValleyLayout::NestIndex(biome, i)]; }
    /// Stands at the nest and takes its egg.
    void Grab(SimPlayer& p, int biome, int i = 0)
    {
        p.Position = Nest(biome, i).Nest.Position;
        ASSERT_EQ(Room.Hands.Grab(p, Nest(biome, i).Index()), ActionResult::Ok);
    }
    const PlotSpec& HomeOf(const SimPlayer& p) const { return *Room.Plots[p.Plot].Spec; }
    void GoHome(SimPlayer& p) { p.Position = HomeOf(p).Spawn; }
    EggRecord& Lay(SimPlayer& p, int slot, const std::string& species = "meadow.chick", EggKind kind = EggKind::Nest)
    {
        p.Farm.Eggs.push_back({.Slot = slot, .S = species, .Ready = static_cast<int64_t>(Utc0), .K = static_cast<int>(kind)});
        return p.Farm.Eggs.back();
    }

    EggSim Room;

private:
    void Collect()
    {
        _seen.insert(_seen.end(), Room.Events.begin(), Room.Events.end());
        Room.Events.clear();
    }

    std::vector<SimEvent> _seen;
};

inline std::ostream& operator<<(std::ostream& out, ActionResult result)
{
    return out << "ActionResult " << static_cast<int>(result);
}
}
