/*
 * Looks up the game's own courses by id: the first lookup builds all five, and later ones hand out
 * shared pointers to the same layouts.
 */
#include "games/parkour/logic/course/BuiltinCourses.h"

namespace Zuvo::Games::Parkour::Logic
{

Course BuiltinCourses::ById(std::string_view mapId)
{
    const auto build = [](CourseLayout (*recipe)()) { return std::make_shared<const CourseLayout>(recipe()); };
    // Must keep the order of Ids, since a position found there is the index here.
    static const std::array<Course, Ids.size()> all{build(BuildCarnival), build(BuildHarbor), build(BuildClocktower),
                                                    build(BuildFrost), build(BuildJungle)};
    const auto found = std::find(Ids.begin(), Ids.end(), mapId);
    return found == Ids.end() ? nullptr : all[static_cast<size_t>(found - Ids.begin())];
}

Course BuiltinCourses::Default()
{
    return ById(DefaultId);
}

const CourseLook& BuiltinCourses::DefaultLook()
{
    return Default()->Look;
}

}
