#pragma once

#include "base/Color.h"

namespace Zuvo
{

enum class FogMode : uint8_t
{
    Linear,               ///< Clear up to Start, closed from End on.
    Exponential,          ///< e^(−density · d) is left of a thing at depth d.
    ExponentialSquared    ///< e^(−(density · d)²): clear near the camera, then closing quickly.
};

/// Thickens by depth along the view, not by distance: the whole picture closes on one plane, and what is culled there is
/// never seen to vanish.
struct FogSettings
{
    bool Enabled = false;
    FogMode Mode = FogMode::ExponentialSquared;
    Color Tint{0.5f, 0.5f, 0.5f};    ///< Give cameras the same background.
    float Density = 0.01f;           ///< Per metre. 1 % is left at 2.146 ÷ density when squared.
    float Start = 0.0f;              ///< Metres; linear only, as is End.
    float End = 300.0f;
};

/// Light from everywhere: by where a surface faces, or the same for all.
struct AmbientSettings
{
    Color Sky{0.2f, 0.2f, 0.2f};
    Color Equator{0.2f, 0.2f, 0.2f};
    Color Ground{0.2f, 0.2f, 0.2f};

    AmbientSettings() = default;
    AmbientSettings(const Color& all) : Sky(all), Equator(all), Ground(all) {}
    AmbientSettings(const Color& sky, const Color& equator, const Color& ground) : Sky(sky), Equator(equator), Ground(ground) {}
};

/// What lies over every picture, off-screen ones too. It outlives scenes: each view sets its own, and leaves the fog off when
/// it goes.
namespace Environment
{

inline FogSettings Fog;
inline AmbientSettings Ambient;

}

}
