#pragma once

/// When the screen points a player to the beacon, and how it says how far it is. Metres on the ground.
namespace Zuvo::Games::Gloamforge::Logic::BeaconWay
{

inline constexpr float Near = 6.0f;        ///< Closer, nobody needs to be told.
inline constexpr float DayFar = 48.0f;     ///< By day and with empty hands only from here ...
inline constexpr float DayKeep = 40.0f;    ///< ... until this close, so the line doesn't flicker.
inline constexpr float Rough = 100.0f;     ///< Farther, steps of 5 m are enough.

bool Says(float distance, bool dark, bool carrying, bool said);
int Metres(float distance);

}
