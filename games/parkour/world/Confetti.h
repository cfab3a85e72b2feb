#pragma once

#include "engine/world/Object.h"

namespace Zuvo::Games::Parkour
{

/// Paper in four colours that flutters down over a place, for as long as the place stands.
void ThrowConfetti(Object& root, const Vec3& over);

}
