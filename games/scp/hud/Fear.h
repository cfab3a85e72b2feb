#pragma once

#include "games/scp/hud/ScpMoment.h"

/// How frightening things are for the player.
namespace Zuvo::Games::Scp::Fear
{

/// 1 up to `full` metres away, 0 from `none` on.
inline float Closeness(float away, float full, float none) { return Clamp01(1 - (away - full) / (none - full)); }
/// 0..1
float Danger(const ScpMoment& m);
/// Music and ambience of the place, as tense as things are.
void Play(const ScpMoment& m, float danger);
void FallSilent();

}
