#pragma once

#include "games/quillnap/session/EggAgent.h"

/// Points of a player's figure, for whoever shows or shoots something there. They hold for players without a figure too.
namespace Zuvo::Games::Quillnap::ThiefBody
{

/// The right hand, raised: their sling shoots from here.
Vec3 Hand(const EggAgent& a);
/// Between both hands; none without a figure.
std::optional<Vec3> BetweenHands(const EggAgent& a);
Vec3 Head(const EggAgent& a);
/// How they are seen to face.
Quat Facing(const EggAgent& a);

}
