#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include <boost/describe/enum.hpp>

// What there is to do in the town, as all its players know it. The values travel: never renumber them.
namespace Zuvo::Games::TownLife::Logic
{

enum class JobKind : uint8_t
{
    None,
    Delivery,
    Cafe
};

enum class CafeStation : uint8_t
{
    Cups,
    Cocoa,
    Tea,
    Cream,
    Marshmallow,
    Cinnamon,
    Counter
};
BOOST_DESCRIBE_ENUM(CafeStation, Cups, Cocoa, Tea, Cream, Marshmallow, Cinnamon, Counter)

/// A drink of the café: the stations to visit for it, one after the other.
struct Drink
{
    std::string_view Name;    ///< Behind "town.drink.".
    std::span<const CafeStation> Steps;
};
/// All of them. A drink's place here is its number.
std::span<const Drink> Drinks();

enum class FestivalPhase : uint8_t
{
    Idle,
    Active,    ///< Lanterns are handed out, and every hook wants one.
    Lit        ///< All hang.
};

/// Hooks for lanterns round the fountain.
inline constexpr int LanternHooks = 6;

}
