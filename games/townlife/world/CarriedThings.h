#pragma once

#include "engine/world/Object.h"

namespace Zuvo::Games::TownLife
{

// What hangs on hooks and is carried around, as a new child at a place of the parent's space.

/// Around its glass, which is about two thirds of `size` high.
Object& MakeLantern(Object& parent, const Vec3& position, float size, bool lit);
Object& MakeParcel(Object& parent, const Vec3& position);
Object& MakeCup(Object& parent, const Vec3& position);

}
