#pragma once

#include <array>
#include <string_view>

#include <boost/describe/enum.hpp>

/// What every station has: seven zones, the tasks of the crew, and the chores of the spirits.
namespace Zuvo::Games::Mystery::Logic::Station
{

enum Zone : int
{
    Dock,
    Lab,
    Greenhouse,
    Generator,
    Comms,
    Quarters,       ///< With the meeting table.
    Observatory
};
BOOST_DESCRIBE_ENUM(Zone, Dock, Lab, Greenhouse, Generator, Comms, Quarters, Observatory)
inline constexpr int ZoneCount = 7;

struct StationTask
{
    std::string_view Id;
    int Zone;
    float Seconds;    ///< To hold.
};

/// The order counts: the deal shuffles this list, and views name tasks by their place in it.
inline constexpr std::array<StationTask, 10> Tasks{{
    {"calibrate_dish", Comms, 4},
    {"reset_breaker", Generator, 3},
    {"refuel_heater", Generator, 5},
    {"sort_samples", Lab, 4},
    {"patch_pipe", Lab, 4},
    {"water_plants", Greenhouse, 3},
    {"clear_vent", Quarters, 3},
    {"log_aurora", Observatory, 5},
    {"align_telescope", Observatory, 4},
    {"check_sled", Dock, 3},
}};

inline constexpr std::array<std::string_view, 3> Chores{"sweep_snow", "polish_lens", "hum_to_radio"};

/// None for an unknown id.
constexpr const StationTask* Find(std::string_view id)
{
    for (const StationTask& task : Tasks)
        if (task.Id == id)
            return &task;
    return nullptr;
}

}
