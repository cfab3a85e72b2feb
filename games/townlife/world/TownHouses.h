#pragma once

#include "platform/scenery/Scenery.h"

/// How the town's buildings look. Their walls are the solids of `TownLayout`.
namespace Zuvo::Games::TownLife
{

void AddHouse(Platform::Scenery& scenery, int house);
void AddKiosk(Platform::Scenery& scenery);
void AddHomesArch(Platform::Scenery& scenery);
void AddCafe(Platform::Scenery& scenery);
/// Apart from the rest: it must not hide those below it from their own camera.
void AddCafeRoof(Platform::Scenery& scenery);

}
