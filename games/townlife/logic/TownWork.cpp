/*
 * Holds the café's menu as fixed lists of stations.
 */
#include "games/townlife/logic/TownWork.h"

namespace Zuvo::Games::TownLife::Logic
{

// The spans point into static arrays, so they stay valid after the return. Reordering the menu
// would change the drinks' numbers.
std::span<const Drink> Drinks()
{
    using enum CafeStation;
    static constexpr CafeStation HotCocoa[] = {Cups, Cocoa, Marshmallow, Counter};
    static constexpr CafeStation SpicedTea[] = {Cups, Tea, Cinnamon, Counter};
    static constexpr CafeStation PumpkinLatte[] = {Cups, Cocoa, Cream, Cinnamon, Counter};
    static constexpr CafeStation MoonMilk[] = {Cups, Tea, Cream, Marshmallow, Counter};
    static constexpr Drink Menu[] = {
        {"hot_cocoa", HotCocoa}, {"spiced_tea", SpicedTea}, {"pumpkin_latte", PumpkinLatte}, {"moon_milk", MoonMilk}};
    return Menu;
}

}
