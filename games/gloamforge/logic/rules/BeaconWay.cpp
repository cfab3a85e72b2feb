/*
 * Turns a distance into a yes or no with hysteresis, and into a rounded number.
 */
#include "games/gloamforge/logic/rules/BeaconWay.h"

#include "base/Math.h"

namespace Zuvo::Games::Gloamforge::Logic::BeaconWay
{

bool Says(float distance, bool dark, bool carrying, bool said)
{
    // At 44 m by day with empty hands, a shown line stays and a hidden one stays hidden.
    return distance > Near && (dark || carrying || distance > (said ? DayKeep : DayFar));
}

int Metres(float distance)
{
    return distance > Rough ? RoundToInt(distance / 5.0f) * 5 : RoundToInt(distance);
}

}
