#pragma once

#include "games/survival/logic/creatures/ZombieStrength.h"
#include "games/survival/logic/mission/SurvivalConfig.h"

namespace Zuvo::Games::Survival::Logic
{

/// One value for each difficulty. Asked like a function.
template <typename T>
struct ByDifficulty
{
    T Normal, Hard, Nightmare;

    constexpr T operator()(Difficulty d) const
    {
        return d == Difficulty::Normal ? Normal : d == Difficulty::Hard ? Hard : Nightmare;
    }
};

/// All that a camp's difficulty changes.
namespace DifficultyRules
{

inline constexpr Difficulty Max = Difficulty::Nightmare;

inline constexpr ByDifficulty<const char*> Name{"Normal", "Hard", "Nightmare"};    ///< In logs.
inline constexpr ByDifficulty<float> ZombieCount{1, 1.3f, 1.6f};
inline constexpr ByDifficulty<float> DamageTaken{1, 1.2f, 1.4f};
inline constexpr ByDifficulty<float> Hunger{1, 1.2f, 1.4f};
inline constexpr ByDifficulty<float> FireBurn{1, 1.15f, 1.3f};
inline constexpr ByDifficulty<float> Cold{1, 1.25f, 1.5f};
inline constexpr ByDifficulty<float> HuntDelay{1, 0.75f, 0.55f};    ///< of the nightwalker
inline constexpr ByDifficulty<int> RaidExtra{0, 1, 2};              ///< cultists
inline constexpr ByDifficulty<int> RaidEvery{3, 3, 2};              ///< nights
inline constexpr ByDifficulty<int> CoinsPercent{100, 125, 150};
inline constexpr ByDifficulty<int> GemsPercent{100, 150, 200};

/// Any number is a difficulty, so that a broken save still plays.
constexpr Difficulty Of(int value)
{
    return value <= 0 ? Difficulty::Normal : value == 1 ? Difficulty::Hard : Difficulty::Nightmare;
}

constexpr ZombieStrength Scale(const ZombieStrength& s, Difficulty d)
{
    constexpr ByDifficulty<float> Health{1, 1.3f, 1.6f}, Speed{1, 1.05f, 1.1f};
    return {s.Health * Health(d), s.Damage, s.Speed * Speed(d)};
}

}

}
