#include "games/scp/session/server/EventNames.h"

#include <array>
#include <utility>

namespace Zuvo::Games::Scp
{

namespace
{

/// The compiler knows the names already: a function's own name holds that of its template argument.
template <Logic::SiteEventKind Kind>
constexpr std::string_view Name()
{
    constexpr std::string_view Type = "SiteEventKind::", Function = __PRETTY_FUNCTION__;
    const size_t from = Function.find(Type) + Type.size();
    return Function.substr(from, Function.find_first_of(";]", from) - from);
}

constexpr size_t Kinds = static_cast<size_t>(Logic::SiteEventKind::Blinded) + 1;

constexpr auto Names = []<size_t... Kind>(std::index_sequence<Kind...>)
{ return std::array{Name<Logic::SiteEventKind(Kind)>()...}; }(std::make_index_sequence<Kinds>());

}

std::string_view NameOf(Logic::SiteEventKind kind)
{
    return Names.at(static_cast<size_t>(kind));
}

}
