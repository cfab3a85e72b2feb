#pragma once

#include <string>
#include <string_view>

namespace Zuvo::Shell::Usage
{

/// "--help" or "-h" stands among the program's arguments.
bool IsWanted(int count, const char* const* arguments);
/// The first launch option that there isn't, or nothing.
std::string Mistyped();
/// What the options do, a line each. A release build has none.
std::string_view Text();

}
