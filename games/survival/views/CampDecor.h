#pragma once

#include <vector>

#include "platform/scenery/Scenery.h"

/// What the camp gains with each level of its fire, over what it had before. Nothing of it is in anybody's way.
namespace Zuvo::Games::Survival::CampDecor
{

/// Where its lamps shine.
std::vector<Vec3> Add(Platform::Scenery& scenery, int level);

}
