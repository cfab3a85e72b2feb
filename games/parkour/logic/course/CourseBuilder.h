#pragma once

#include "games/parkour/logic/course/CourseLayout.h"

namespace Zuvo::Games::Parkour::Logic
{

/// Writes a built-in course. Its section is told once, leg by leg in its own coordinates, and laid three times along z: the
/// second leg is mirrored, and timing and angles differ, so that nobody runs the same leg twice.
class CourseBuilder
{
public:
    static constexpr int Legs = 3;

    CourseBuilder(std::string_view mapId, float legPitch);

    // The whole course, in its own coordinates
    /// Eight points in two rows of four, the gate before them, the start's own checkpoint, and the bounds. `ground` is where feet
    /// stand.
    void Start(float ground);
    /// On the last leg, as that is written.
    void Finish(float x, float y, float z);

    // The leg that is written now
    void Leg(int leg);
    void Block(float x, float y, float z, float w, float h, float d, bool decor = false);
    void Decor(float x, float y, float z, float w, float h, float d) { Block(x, y, z, w, h, d, true); }
    void Mover(const Vec3& a, const Vec3& b, const Vec3& size, float period, float phase = 0.0f);
    void Sweeper(float x, float y, float z, float length, float degreesPerSecond, float startAngle = 0.0f);
    /// All blinkers keep one rhythm; the phase sets off one against the next.
    void Blinker(float x, float y, float z, float side, float phase);
    void Checkpoint(float x, float y, float z);

    CourseLayout C;

private:
    Vec3 Place(float x, float y, float z) const { return {_mirror ? -x : x, y, _dz + z}; }

    float _dz = 0.0f;
    bool _mirror = false;
    float _shift = 0.0f;    ///< Share of a period by which moving pieces are ahead.
    float _angle = 0.0f;    ///< The same for arms, in degrees.
};

}
