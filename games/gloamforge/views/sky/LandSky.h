#pragma once

#include "base/Color.h"
#include "games/gloamforge/logic/rules/Biomes.h"

namespace Zuvo::Games::Gloamforge
{

/// A land's colours by day and by night.
struct LandSky
{
    Color DaySky, NightSky;
    Color DayAmbient, NightAmbient;
    Color Sun;

    static LandSky Of(Logic::Biome biome);
};

}
