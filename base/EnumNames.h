#pragma once

#include <array>
#include <string_view>
#include <utility>

namespace Zuvo
{

/// As the code spells it: the compiler writes the name of a template's argument into that of its function.
template <auto Value>
constexpr std::string_view NameOf()
{
    std::string_view name = __PRETTY_FUNCTION__;
    name = name.substr(0, name.find_first_of("];", name.find("Value = ")));
    return name.substr(name.rfind(':') + 1);
}

/// The names of an enum's first values, which are numbered from 0.
template <typename Enum, size_t Count>
constexpr std::array<std::string_view, Count> NamesOf()
{
    return []<size_t... At>(std::index_sequence<At...>) { return std::array{NameOf<static_cast<Enum>(At)>()...}; }(std::make_index_sequence<Count>());
}

/// One of them, where `Last` is the highest.
template <auto Last>
std::string_view NameOf(decltype(Last) value)
{
    static constexpr auto Names = NamesOf<decltype(Last), static_cast<size_t>(Last) + 1>();
    return Names.at(static_cast<size_t>(value));
}

}
