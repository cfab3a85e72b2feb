#pragma once

#include <string>
#include <string_view>

#include <boost/describe/class.hpp>

namespace Zuvo::Platform
{

/// One text of the backend in both languages.
struct Localized
{
    std::string Fa;
    std::string En;

    /// English for "en", else Persian; the other one when that is empty.
    const std::string& Get(std::string_view language) const;
};
BOOST_DESCRIBE_STRUCT(Localized, (), (Fa, En))

}
