/*
 * Names the jobs that a bot can have and gives their text for the log.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>

namespace Zuvo::Games::Quillnap
{

/// What a bot can be doing. It has one job at a time.
enum class Job : uint8_t
{
    Wait, Train, Raid, Home, Lock, Rebirth, Fuse, Defend, Snatch, Theft, Scout, Crystal, Frog, Rift, Altar, BossShop, Shrine, Drones,
    ExperimentShop, Lab, Vault, LostPart, Crate, Wisp, Tree, Butterfly, EnchantShrine, Star, Race, Lute, Mushroom, Heads, Pumpkin, Express,
    Memory,
};
// Repeats the enum by hand: a job left out here still compiles, but is called "?".
BOOST_DESCRIBE_ENUM(Job, Wait, Train, Raid, Home, Lock, Rebirth, Fuse, Defend, Snatch, Theft, Scout, Crystal, Frog, Rift, Altar, BossShop,
                    Shrine, Drones, ExperimentShop, Lab, Vault, LostPart, Crate, Wisp, Tree, Butterfly, EnchantShrine, Star, Race, Lute,
                    Mushroom, Heads, Pumpkin, Express, Memory)

inline constexpr int JobCount = 35;
// Values start at 0, so 35 jobs end at 34. A job put in before Memory without raising JobCount
// stops the build; Memory has to stay last.
static_assert(static_cast<int>(Job::Memory) == JobCount - 1);

inline std::string_view NameOf(Job job)
{
    return boost::describe::enum_to_string(job, "?");
}

}
