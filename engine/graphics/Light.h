#pragma once

#include "base/Color.h"
#include "engine/world/Component.h"

namespace Zuvo
{

enum class LightKind : uint8_t
{
    Directional,    ///< The sun or moon: the same everywhere, along the object's +z.
    Point,
    Spot            ///< A torch, along the object's +z.
};

enum class LightShadows : uint8_t
{
    None,
    Hard,    ///< One look-up a pixel.
    Soft     ///< Nine: for Medium quality and up.
};

/// Off or at intensity 0 it costs nothing. The 24 strongest near the camera are used, of which each object takes as many as
/// the quality level allows.
class Light final : public Component
{
public:
    LightKind Kind = LightKind::Point;
    Color Tint = White;
    float Intensity = 1.0f;           ///< 1 directional fully lights a surface that faces it; lamps look right at 1 to 7.
    float Range = 10.0f;              ///< Metres, where a point or spot light has faded to exactly nothing.
    float Weight = 1.0f;              ///< Where an object can't take all lights, this one counts as this many times as strong.
    float OuterAngle = 30.0f;         ///< Whole angle of a spot light's cone, in degrees.
    float InnerAngle = 20.0f;         ///< Whole angle of the part that is evenly bright.
    LightShadows Shadows = LightShadows::None;    ///< The first directional light that has them casts them; others never.
    float ShadowStrength = 1.0f;      ///< 0.6 leaves a soft shade, 1 takes all of this light away.

    void Created() override;
};

}
