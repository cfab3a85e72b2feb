#pragma once

#include "games/scp/logic/site/SiteFixtures.h"

namespace Zuvo::Games::Scp::Logic::ScpTapRules
{

inline constexpr float PaneOffset = 0.02f;    ///< of the glass, before the wall
inline constexpr float PaneSlack = 0.12f;     ///< for fingers

/// How far along the ray, in lengths of `dir`, it meets the mirror's glass from the front; -1 when it misses.
float RayToPane(const SiteMirror& mirror, const Vec3& origin, const Vec3& dir, float slack);

/// Which creature a swat hits: the lowest rank, then the nearest. -1 can't be hit.
int SwatRank(bool onSwatter, bool clinging, float distance, bool clear, bool inFront);
bool SwatBetter(int rank, float distance, int bestRank, float bestDistance);

}
