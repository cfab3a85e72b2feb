#pragma once

#include <array>

#include "platform/logic/Cheats.h"

namespace Zuvo::Platform::Logic
{

/// In the order of `CheatOp`, as logs and launch options write them.
inline constexpr std::array<std::string_view, 5> CheatOpNames{"State", "God", "Speed", "Items", "Finish"};

/// "?" for a number that isn't an operation: clients may send any.
constexpr std::string_view NameOf(CheatOp op)
{
    return size_t(op) < CheatOpNames.size() ? CheatOpNames[size_t(op)] : "?";
}

constexpr std::string_view NameOf(CheatAnswer answer)
{
    constexpr std::array<std::string_view, 3> Names{"Ok", "NotAllowed", "NotNow"};
    return Names[size_t(answer)];
}

}
