#pragma once

#include <span>
#include <string_view>

namespace Zuvo
{

struct QualityLevel
{
    const char* Name;
    int ShadowMapSize;        ///< Texels a side. Half of it: shadow edges twice as coarse, a quarter of the work.
    float ShadowDistance;     ///< Metres from the camera. Farther spreads the same texels thinner.
    bool SoftShadows;         ///< Without them soft shadows have hard edges: a quarter of the look-ups.
    bool SharpGround;         ///< Textures get the anisotropy that they ask for.
    float RenderScale;        ///< Share of the screen's pixels on a side; the UI always has all of them.
    int Samples;              ///< Per pixel, for smooth edges.
    int LightsPerObject;      ///< Beyond the sun, the strongest first. At most 8.
};

/// How much a picture may cost. Phones begin at Low, everything else at Medium.
namespace Quality
{

std::span<const QualityLevel> Levels();
/// What was chosen.
int Index();
/// What pictures are drawn by: the same, or less.
const QualityLevel& Current();
/// Draws each level by the numbers of the one below.
void DrawByLevelBelow(bool below);
/// Clamped to the levels there are. Shows from the next frame on.
void Set(int index);
/// By name, in any letter case; false for an unknown one.
bool Set(std::string_view name);

}

}
