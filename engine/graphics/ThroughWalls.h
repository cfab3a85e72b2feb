#pragma once

namespace Zuvo
{

/// The `Material::Queue` from which on nothing hides what is drawn: for signs that must be seen from anywhere.
inline constexpr int QueueThroughWalls = 4000;

}
