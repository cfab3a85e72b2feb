#pragma once

#include <string>

#include "games/scp/hud/ScpMoment.h"

/// The one line at the bottom of the screen: what is most useful to know or do right now. Empty when there is nothing to say. What stands
/// after a line break matters less.
///
/// `Now` reads as the order in which things matter. What anomalies need said is in their files in anomalies/.
namespace Zuvo::Games::Scp::ScpPrompts
{

std::string Now(const ScpMoment& m);

/// What the way out of the site asks for next.
std::string Hint(const ScpMoment& m);
/// The way there in a few words, for advice that takes the place of the hint for long; nothing where no place is meant.
std::string Onward(const ScpMoment& m);
/// Whether that begins with the arrow.
inline bool LeadsTo(std::string_view onward, std::string_view arrow) { return onward.find(arrow) != std::string_view::npos; }
/// Advice to look at something that goes when it is seen. In the dark that takes the flashlight first.
std::string ToLook(const ScpMoment& m, std::string_view key);
/// Whether the player is where the gate opens soon: there is no way on to speak of, only the seconds that are left.
bool WaitsAtGate(const ScpMoment& m);
/// Whether that way begins towards the place. True as well for players with nowhere to go: they can only keep away from what is there.
bool IsOnTheWay(const ScpMoment& m, const Vec3& place);
/// Somebody has to leave before the player can go on that way.
bool IsWayBarred(const ScpMoment& m);

}
