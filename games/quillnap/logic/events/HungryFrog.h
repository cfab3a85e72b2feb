#pragma once

#include "games/quillnap/logic/map/ValleyLayout.h"

/// Sits in the plaza, eats parasites and gives chests.
namespace Zuvo::Games::Quillnap::Logic::HungryFrog
{

inline constexpr float Reach = 3.0f;
inline constexpr float WatchRange = 14.0f;    ///< it looks at the nearest player within

inline const Vec3& Position() { return ValleyLayout::FrogPosition(); }

}
