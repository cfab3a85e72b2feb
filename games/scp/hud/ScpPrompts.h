#pragma once

#include <string>

#include "games/scp/hud/ScpMoment.h"

/// The one line at the bottom of the screen: what is most useful to know or do right now. Empty when there is nothing to say. What stands
/// after a line break matters less.
///
/// `Now` reads as the order in which things matter. What only one game has to say is in GamePrompts.cpp.
namespace Zuvo::Games::Scp::ScpPrompts
{

std::string Now(const ScpMoment& m);

/// What the way out of the site asks for next.
std::string Hint(const ScpMoment& m);
/// The way there in a few words, for advice that takes the place of the hint for long; nothing where no place is meant.
std::string Onward(const ScpMoment& m);
/// Whether the player is where the gate opens soon: there is no way on to speak of, only the seconds that are left.
bool WaitsAtGate(const ScpMoment& m);
/// Whether that way begins towards the place. True as well for players with nowhere to go: they can only keep away from what is there.
bool IsOnTheWay(const ScpMoment& m, const Vec3& place);
/// Somebody has to leave before the player can go on that way.
bool IsWayBarred(const ScpMoment& m);
/// Advice about an anomaly in sight or beside the player, in any game: one of them wears the others' shapes.
std::string Sighting(const ScpMoment& m);
/// Advice from the game's own rules.
std::string OfGame(const ScpMoment& m);

}
