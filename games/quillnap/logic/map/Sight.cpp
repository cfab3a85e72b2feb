/*
 * Chooses the blocker grid by the start point's x alone; the hollow uses the dimension's grid.
 */
#include "games/quillnap/logic/map/Sight.h"

#include "games/quillnap/logic/map/Spaces.h"

namespace Zuvo::Games::Quillnap::Logic
{

bool PropSight::Clear(const Vec3& from, const Vec3& to) const
{
    return (Spaces::Of(from) == EggSpace::Main ? _valley.Grid : _dimension.Grid).ClearSight(from, to);
}

}
