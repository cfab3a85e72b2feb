#pragma once

#include "base/Math.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct CarriedEgg;

/// The dimension's money.
namespace CandyRules
{
inline constexpr int PerEggBase = 10;

/// For an egg brought home from there: 10, 20 or 30.
int PerEgg(int biome);
bool Pays(const CarriedEgg& egg);
}

/// Sells the eggs of the hollow's species.
namespace GiantPumpkin
{
inline constexpr int Price = 2250;    ///< candy
inline constexpr double HatchSeconds = 1500;
inline constexpr double Weights[] = {40, 30, 18, 9, 3};

int SlotFor(double u);
const Vec3& Position();
}

}
