#pragma once

/// Whether a phone draws a creature at all, through distance and fog.
namespace Zuvo::Games::Gloamforge::Logic::MobSight
{

inline constexpr float DrawRadius = 120.0f, Least = 40.0f;    ///< metres
inline constexpr float Slack = 6.0f;    ///< What shows goes on showing this much farther, so nothing flickers.

/// Small islands show all of their creatures.
float DrawRadiusFor(int sizeX, int sizeZ);
/// How far away creatures are drawn. `depthReach`: how deep fog lets one see; `cornerCos`: between the view and its corners.
float ReachFor(float depthReach, float cornerCos, float drawRadius);
bool Seen(float nearestDepth, float depthReach, bool seen);
bool InView(float depth, float distance, float cornerCos, float radius);
bool Shows(float distanceSquared, float reach, bool drawn);

}
