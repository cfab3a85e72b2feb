#pragma once

#include "games/gloamforge/hud/watch/CreatureWatch.h"

/// How frightening it is, for the eyes and for the music.
namespace Zuvo::Games::Gloamforge::NightMood
{

/// Fear of the Silent One and the Elder, 0..1.
float Fear(const CraftMoment& m, const CreatureWatch& creatures);
/// The land's song and ambience, as tense as things are. `hush` silences the rest.
void Play(const CraftMoment& m, const CreatureWatch& creatures, bool quietHere, float hush);
void FallSilent();

}
