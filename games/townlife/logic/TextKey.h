#pragma once

#include <string>
#include <string_view>

#include <boost/describe/enum_to_string.hpp>

#include "base/Text.h"

namespace Zuvo::Games::TownLife::Logic
{

/// The key of the text that names a value: "town.day." and DayPart::Night give "town.day.night".
template <typename Enum>
std::string TextKey(std::string_view prefix, Enum value)
{
    return std::string(prefix) + ToLowerAscii(boost::describe::enum_to_string(value, ""));
}

}
