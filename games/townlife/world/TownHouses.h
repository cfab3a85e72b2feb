#pragma once

#include "platform/scenery/Scenery.h"

/// How the town's buildings look. Their walls are the solids of `TownLayout`.
namespace Zuvo::Games::TownLife
{

using namespace Platform;

void AddHouse(Scenery& scenery, int house);
void AddKiosk(Scenery& scenery);
void AddHomesArch(Scenery& scenery);
void AddCafe(Scenery& scenery);
/// Apart from the rest: it must not hide those below it from their own camera.
void AddCafeRoof(Scenery& scenery);

}
