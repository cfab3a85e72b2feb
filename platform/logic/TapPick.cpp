/*
 * Measures taps and fingertips in pixels and keeps the best candidate offered for a tap.
 */
#include "platform/logic/TapPick.h"

#include "base/Math.h"

namespace Zuvo::Platform::Logic
{

bool TapRule::IsTap(float heldSeconds, float travel, float scale)
{
    return heldSeconds >= 0.0f && heldSeconds <= Seconds && travel <= Slop * scale;
}

float TapRule::FingerPixels(float dpi, float mm)
{
    // Without a usable dpi, 7 mm come to 7 / 25.4 * 160, about 44 pixels.
    return std::max(24.0f, mm / 25.4f * (dpi > 1.0f ? dpi : UnknownDpi));
}

float TapRule::DistanceToSegment(float px, float py, float ax, float ay, float bx, float by)
{
    const Vec2 p(px, py), a(ax, ay), way = Vec2(bx, by) - a;
    const float length = glm::dot(way, way);
    // A segment without length would divide by zero; its distance is that to a.
    const float t = length > 0.000001f ? Clamp01(glm::dot(p - a, way) / length) : 0.0f;
    return glm::length(a + way * t - p);
}

bool TapPick::Offer(int kind, int id, float pixels, float radius, int rank)
{
    // Negated rather than written as a greater-than, so that NaN is refused too.
    if (!(pixels <= radius) || (_found && (rank < _rank || (rank == _rank && pixels >= _pixels))))
        return false;
    _found = true;
    _kind = kind;
    _id = id;
    _pixels = pixels;
    _rank = rank;
    return true;
}

}
