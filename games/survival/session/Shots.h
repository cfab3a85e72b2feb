#pragma once

#include "games/survival/logic/items/Ranged.h"

namespace Zuvo::Games::Survival
{

class SurvivalRunner;
class SurvivorAgent;

/// Arrows, on the server. Of all foes before the shooter the rules' aim picks one; walls and trees stop arrows, barricades don't.
namespace Shots
{

Logic::ShotResult Loose(SurvivalRunner& session, SurvivorAgent& shooter, Logic::ItemId weapon);

}

}
