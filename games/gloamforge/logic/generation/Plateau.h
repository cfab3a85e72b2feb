#pragma once

#include "games/gloamforge/logic/generation/Site.h"

// The square of 9 × 9 columns where every stage begins and ends: level ground with the beacon in its middle. `base` is where
// one stands on it.
namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Takes away whatever grew or rose there, up to six cells.
void ClearPlateau(Site& site, int base);
/// Closes the caves under it.
void FloorPlateau(Site& site, int base, Block top, Block below);
/// With its four torches and the players' first cells.
void PlaceBeacon(Site& site, int base);

}
