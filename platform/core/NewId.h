#pragma once

#include <string>

namespace Zuvo::Platform
{

/// 32 random lower-case hexadecimal digits: marks a request, so that the backend knows its repeat.
std::string NewId();

}
