#pragma once

#include <string_view>

namespace Zuvo::Platform
{

/// Whether this is the first time on this device; from then on it isn't.
bool FirstTime(std::string_view what);

}
