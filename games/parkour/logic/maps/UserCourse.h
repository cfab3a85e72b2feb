#pragma once

#include "games/parkour/logic/course/CourseLayout.h"
#include "games/parkour/logic/maps/UserMap.h"

namespace Zuvo::Games::Parkour::Logic::UserCourse
{

/// A player's level, ready to race on. Throws std::invalid_argument for a map that breaks a rule.
CourseLayout From(const UserMap& map);

}
