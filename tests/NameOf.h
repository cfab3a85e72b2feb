#pragma once

#include <array>
#include <string_view>
#include <utility>

namespace Zuvo::Testing
{

template <auto Value>
constexpr std::string_view Spelling()
{
    std::string_view name = __PRETTY_FUNCTION__;
    name = name.substr(0, name.find_first_of("];", name.find("Value = ")));
    return name.substr(name.rfind(':') + 1);
}

/// A value of an enum as the code spells it, so that a red line names what it is about. Values count from 0 to `Last`.
template <auto Last>
std::string_view NameOf(decltype(Last) value)
{
    constexpr auto spell = []<size_t... At>(std::index_sequence<At...>) { return std::array{Spelling<decltype(Last)(At)>()...}; };
    return spell(std::make_index_sequence<size_t(Last) + 1>()).at(size_t(value));
}

}
