#pragma once

#include <cstdint>

#include <boost/describe/enum.hpp>

namespace Zuvo::Games::Quillnap::Logic
{

/// The hill of light and shadow looks different every night, and its nests lay by it.
enum class HillForm : uint8_t { Light, Shadow, Merged };
BOOST_DESCRIBE_ENUM(HillForm, Light, Shadow, Merged)

/// Which form a night brings. All machines of a room know it from the room's seed.
namespace HillForms
{
inline constexpr double LightChance = 0.475, ShadowChance = 0.475, MergedChance = 0.05;

HillForm FromRoll(double u);
HillForm ForNight(uint64_t seed, int night);
/// The night that counts: from dusk on, the coming one.
int NightAt(double elapsed);
/// Light until the first dusk.
HillForm InForce(uint64_t seed, double elapsed);
}

/// What the hill's nests lay: slots 0 to 7 in the light, 8 to 15 in the shadow, all when merged.
namespace HillNests
{
inline constexpr double MergedRareFactor = 2.0;

double Weight(int slot, HillForm form, bool night);
int SlotFor(double u, HillForm form, bool night);
double Chance(int slot, HillForm form, bool night);
}

/// What the dimension's nests lay: six slots, the rarer ones more often at night.
namespace DimensionNests
{
inline constexpr double Weights[] = {60, 28, 7, 3, 1.5, 0.5};
inline constexpr int FirstRareSlot = 2;

double Weight(int slot, bool night);
int SlotFor(double u, bool night);
double Chance(int slot, bool night);
}

}
