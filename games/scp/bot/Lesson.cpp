/*
 * Builds each bot's own lessons from one shared table of makers.
 */
#include "games/scp/bot/Lesson.h"

namespace Zuvo::Games::Scp
{

std::array<Lessons::Maker, Lessons::Kinds>& Lessons::Makers()
{
    // Constructed on first use, so `Add` can run during static initialization.
    static std::array<Maker, Kinds> makers;
    return makers;
}

Lessons::Lessons()
{
    std::ranges::transform(Makers(), _lessons.begin(), [](const Maker& make) { return make ? make() : std::make_unique<Lesson>(); });
}

}
