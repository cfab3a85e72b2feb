#pragma once

#include "engine/world/Object.h"
#include "games/mystery/logic/StationPlan.h"

/// The landscape and sky around a station. The same in every match, and only to be looked at.
namespace Zuvo::Games::Mystery::Outside
{

void Build(Object& root, const Logic::StationPlan& plan);

}
