#pragma once

#include <array>
#include <string_view>

#include "games/parkour/logic/course/CourseLayout.h"

/// The game's own five courses, built once and shared by everybody in the process. Any thread may ask.
namespace Zuvo::Games::Parkour::Logic::BuiltinCourses
{

inline constexpr std::string_view Carnival = "parkour.lantern-carnival";
inline constexpr std::string_view Harbor = "parkour.harbor-cranes";
inline constexpr std::string_view Clocktower = "parkour.clocktower";
inline constexpr std::string_view Frost = "parkour.frost-bridges";
inline constexpr std::string_view Jungle = "parkour.jungle-ruins";

inline constexpr std::string_view DefaultId = Carnival;
inline constexpr std::array Ids{Carnival, Harbor, Clocktower, Frost, Jungle};

/// None for an id that isn't one of them.
Course ById(std::string_view mapId);
Course Default();
/// For courses of players, which have no look of their own.
const CourseLook& DefaultLook();

// The recipes, each in its own file
CourseLayout BuildCarnival();
CourseLayout BuildHarbor();
CourseLayout BuildClocktower();
CourseLayout BuildFrost();
CourseLayout BuildJungle();

}
