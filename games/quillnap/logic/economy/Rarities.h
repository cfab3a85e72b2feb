#pragma once

#include <string_view>

#include "games/quillnap/logic/economy/Species.h"

/// What a rarity is worth.
namespace Zuvo::Games::Quillnap::Logic::Rarities
{

struct Row
{
    double Income;
    int HatchSeconds;
    std::string_view En, Fa;
};

inline constexpr int Count = 9;
inline constexpr Row Table[Count] = {
    {1, 12, "Common", "معمولی"},
    {2.2, 25, "Uncommon", "نامعمول"},
    {5, 50, "Rare", "کمیاب"},
    {12, 100, "Epic", "حماسی"},
    {30, 240, "Legendary", "افسانه‌ای"},
    {80, 480, "Mythic", "اسطوره‌ای"},
    {400, 900, "Divine", "آسمانی"},
    {1500, 1800, "Secret", "رازآلود"},
    {4000, 2400, "Eternal", "جاودان"},
};

/// Income factor; 1 for a value outside the table.
constexpr double Income(Rarity rarity)
{
    const int i = static_cast<int>(rarity);
    return i < Count ? Table[i].Income : 1.0;
}
/// In a nest egg's incubation; a value outside the table takes as long as the last.
constexpr int HatchSeconds(Rarity rarity)
{
    const int i = static_cast<int>(rarity);
    return Table[i < Count ? i : Count - 1].HatchSeconds;
}
constexpr std::string_view En(Rarity rarity)
{
    const int i = static_cast<int>(rarity);
    return i < Count ? Table[i].En : std::string_view();
}
constexpr std::string_view Fa(Rarity rarity)
{
    const int i = static_cast<int>(rarity);
    return i < Count ? Table[i].Fa : std::string_view();
}

// How its pets and eggs look
constexpr bool Glows(Rarity rarity) { return rarity > Rarity::Rare; }

}
