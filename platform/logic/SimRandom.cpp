/*
 * Scatters points over a disc and turns text into seeds, both repeatably.
 */
#include "platform/logic/SimRandom.h"

#include "base/Text.h"

namespace Zuvo::Platform::Logic
{

Vec3 SimRandom::InsideCircleXZ(const Vec3& center, float radius)
{
    const float angle = NextFloat() * 6.2831855f;
    // Area grows with the square of the distance, so the root keeps points from crowding the
    // centre: a draw of 0.25 lands at half the radius.
    const float distance = std::sqrt(NextFloat()) * radius;
    return {center.x + distance * static_cast<float>(std::cos(static_cast<double>(angle))), center.y,
            center.z + distance * static_cast<float>(std::sin(static_cast<double>(angle)))};
}

uint64_t SimRandom::SeedFrom(std::string_view text)
{
    uint64_t hash = 0xCBF29CE484222325u;
    for (char16_t unit : ToUtf16(text))
        hash = (hash ^ unit) * 0x100000001B3u;
    return hash;
}

}
