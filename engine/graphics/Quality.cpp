#include "engine/graphics/Quality.h"

#include <algorithm>
#include <cctype>

namespace Zuvo::Quality
{

namespace
{

constexpr QualityLevel Table[] = {
    // name     shadow map, distance, soft   sharp ground  scale  samples  lights
    {"Low",     1024,       50.0f,    false, false,        0.8f,  1,       4},
    {"Medium",  2048,       70.0f,    true,  true,         1.0f,  4,       6},
    {"High",    4096,       90.0f,    true,  true,         1.0f,  4,       8},
};

#ifdef __ANDROID__
int Present = 0;
#else
int Present = 1;
#endif
int Below = 0;

}

std::span<const QualityLevel> Levels()
{
    return Table;
}

int Index()
{
    return Present;
}

const QualityLevel& Current()
{
    return Table[std::max(Present - Below, 0)];
}

void DrawByLevelBelow(bool below)
{
    Below = below ? 1 : 0;
}

void Set(int index)
{
    Present = std::clamp(index, 0, static_cast<int>(std::size(Table)) - 1);
}

bool Set(std::string_view name)
{
    const auto same = [](char a, char b) { return std::tolower(static_cast<unsigned char>(a)) == std::tolower(static_cast<unsigned char>(b)); };
    for (size_t i = 0; i < std::size(Table); ++i)
        if (const std::string_view own = Table[i].Name; std::equal(own.begin(), own.end(), name.begin(), name.end(), same))
        {
            Present = static_cast<int>(i);
            return true;
        }
    return false;
}

}
