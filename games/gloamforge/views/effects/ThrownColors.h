#pragma once

#include "base/Color.h"

/// Colours of the trails and bursts of what is shot or thrown.
namespace Zuvo::Games::Gloamforge::ThrownColors
{

inline constexpr Color Ember(1.0f, 0.5f, 0.16f), Smoke(0.16f, 0.15f, 0.14f), Puff(0.3f, 0.27f, 0.25f);
inline constexpr Color OrbMote(0.86f, 0.82f, 0.98f), OrbShard(0.95f, 0.93f, 1.0f), EyeMote(0.22f, 0.55f, 0.32f);

}
