#pragma once

#include <array>

#include "engine/graphics/Light.h"
#include "games/quillnap/valley/ValleyCanvas.h"

namespace Zuvo::Games::Quillnap
{

/// What lies over everything: the fog's colour, which is the sky's too, and the light from all sides.
struct Air
{
    Color Fog, Ambient;
};
Air Lerp(const Air& a, const Air& b, float t);

/// The sun, which is the moon at night, and six lamps that stand at the lanterns nearest to the camera. No more are ever lit.
class ValleyLight
{
public:
    static constexpr int LanternLights = 6;

    explicit ValleyLight(Object& root);

    /// 1 by day, 0 by night. Only for the valley: the dimension has a moon of its own.
    void ApplyValleySun(float daylight, const Color& ambient);
    Light& Sun() { return *_sun; }

    /// The valley's air changes along the road.
    static Air AirAt(float z, float daylight, HillForm form);

    /// To the nearest within 90 m. At most every half second, or after 5 m.
    void PlaceLamps(const Vec3& camera, const std::vector<LanternPlace>& lanterns, HillForm form);
    /// The next call moves them at once: the lanterns are others, or shine differently.
    void ForgetLamps() { _nextLamps = 0; }
    void SwitchLampsOff();

private:
    static Color LampColour(LampKind kind, HillForm form);

    Light* _sun;
    std::array<Light*, LanternLights> _lamps;
    double _nextLamps = 0;
    Vec3 _lampsFrom{0.0f};
};

}
