/*
 * Checks a course's rules and returns a line for each problem found, without stopping at the
 * first; an empty list means that all these checks passed.
 */
#include "games/parkour/logic/course/CourseDefinition.h"

#include <fmt/format.h>

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Parkour::Logic
{

using Platform::Logic::Flat::DistanceXZ;

std::vector<std::string> CourseDefinition::Validate() const
{
    std::vector<std::string> problems;
    const auto count = static_cast<int>(Checkpoints.size());
    if (count == 0)
        problems.emplace_back("needs a start");
    for (int i = 0; i < count; ++i)
    {
        if (Checkpoints[i].Index != i)
            problems.push_back(fmt::format("checkpoint {} has index {}", i, Checkpoints[i].Index));
        // Written as a negation so that NaN is reported too.
        if (!(Checkpoints[i].Radius > 0.5f))
            problems.push_back(fmt::format("checkpoint {} radius too small", i));
    }
    for (const ShortcutDef& shortcut : Shortcuts)
    {
        // From checkpoint 2 the next is 3 anyway, so 4 is the least that skips something. One past
        // the last index is still accepted.
        if (shortcut.SkipsTo <= shortcut.AvailableFromCheckpoint + 1 || shortcut.SkipsTo > count)
            problems.push_back(fmt::format("shortcut {} skips nothing or out of range", shortcut.Id));
        if (DistanceXZ(shortcut.SwitchA, shortcut.SwitchB) < 4.0f)
            problems.push_back(fmt::format("shortcut {} switches too close for two players", shortcut.Id));
    }
    return problems;
}

}
