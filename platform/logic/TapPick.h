#pragma once

#include <limits>

namespace Zuvo::Platform::Logic
{

namespace TapRule
{

inline constexpr float Seconds = 0.3f;        ///< A finger that stays longer holds, it does not tap.
inline constexpr float Slop = 16.0f;          ///< Pixels a tapping finger may slide, at scale 1.
inline constexpr float UnknownDpi = 160.0f;

bool IsTap(float heldSeconds, float travel, float scale);
/// The width of a fingertip in pixels, given in millimetres; 24 at least.
float FingerPixels(float dpi, float mm);
/// From point p to the segment a–b.
float DistanceToSegment(float px, float py, float ax, float ay, float bx, float by);

}

/// Of all that one tap may mean, the highest rank wins, then the nearest; of equals the first. Kinds, ids and ranks are the
/// caller's own.
class TapPick
{
public:
    bool Found() const { return _found; }
    int Kind() const { return _kind; }
    int Id() const { return _id; }
    float Pixels() const { return _pixels; }
    int Rank() const { return _rank; }

    /// True when it is the best so far. Ignored when it lies beyond the radius, or nowhere (NaN).
    bool Offer(int kind, int id, float pixels, float radius, int rank);

private:
    bool _found = false;
    int _kind = -1;
    int _id = -1;
    float _pixels = std::numeric_limits<float>::max();
    int _rank = std::numeric_limits<int>::min();
};

}
