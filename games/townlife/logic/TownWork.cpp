#include "games/townlife/logic/TownWork.h"

namespace Zuvo::Games::TownLife::Logic
{

std::span<const Drink> Drinks()
{
    using enum CafeStation;
    static constexpr CafeStation hotCocoa[] = {Cups, Cocoa, Marshmallow, Counter};
    static constexpr CafeStation spicedTea[] = {Cups, Tea, Cinnamon, Counter};
    static constexpr CafeStation pumpkinLatte[] = {Cups, Cocoa, Cream, Cinnamon, Counter};
    static constexpr CafeStation moonMilk[] = {Cups, Tea, Cream, Marshmallow, Counter};
    static constexpr Drink drinks[] = {
        {"hot_cocoa", hotCocoa}, {"spiced_tea", spicedTea}, {"pumpkin_latte", pumpkinLatte}, {"moon_milk", moonMilk}};
    return drinks;
}

}
