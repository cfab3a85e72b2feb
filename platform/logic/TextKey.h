#pragma once

#include <string>
#include <string_view>

#include <boost/describe/enum_to_string.hpp>

#include "base/Text.h"

namespace Zuvo::Platform::Logic
{

/// The key of the text that names a value: "mystery.role." and MysteryRole::Crew give "mystery.role.crew".
template <typename Enum>
std::string TextKey(std::string_view prefix, Enum value)
{
    return std::string(prefix) + ToLowerAscii(boost::describe::enum_to_string(value, "unknown"));
}

}
