#pragma once

#include "games/survival/logic/items/Ranged.h"

namespace Zuvo::Games::Survival
{

class SurvivalRoom;
class SurvivorAgent;

/// Arrows. Of all foes before the shooter the rules' aim picks one; walls and trees stop arrows, barricades don't.
namespace Shots
{

Logic::ShotResult Loose(SurvivalRoom& room, SurvivorAgent& shooter, Logic::ItemId weapon);

}

}
