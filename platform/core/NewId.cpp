#include "platform/core/NewId.h"

#include <random>

#include <fmt/format.h>

namespace Zuvo::Platform
{

std::string NewId()
{
    std::random_device random;
    std::string id;
    for (int i = 0; i < 4; ++i)
        id += fmt::format("{:08x}", random());
    return id;
}

}
