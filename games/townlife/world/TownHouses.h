#pragma once

#include "games/social/scenery/SceneryMerge.h"

/// How the town's buildings look. Their walls are the solids of `TownLayout`.
namespace Zuvo::Games::TownLife
{

void AddHouse(Social::SceneryMerge& scenery, int house);
void AddKiosk(Social::SceneryMerge& scenery);
void AddHomesArch(Social::SceneryMerge& scenery);
void AddCafe(Social::SceneryMerge& scenery);
/// Apart from the rest: it must not hide those below it from their own camera.
void AddCafeRoof(Social::SceneryMerge& scenery);

}
