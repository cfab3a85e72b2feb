#pragma once

#include "games/scp/hud/ScpMoment.h"

/// How frightening things are for the player.
namespace Zuvo::Games::Scp::Fear
{

/// 0..1
float Danger(const ScpMoment& m);
/// Music and ambience of the place, as tense as things are.
void Play(const ScpMoment& m, float danger);
void FallSilent();

}
