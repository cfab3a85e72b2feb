#pragma once

#include <boost/json/object.hpp>
#include <boost/json/value.hpp>

#include "games/parkour/logic/maps/UserMap.h"

/// The form in which levels are kept and sent. Nobody else writes or reads it.
namespace Zuvo::Games::Parkour::Logic::UserMapJson
{

boost::json::object ToJson(const UserMap& map);
/// Whatever is missing or of the wrong kind becomes 0 or empty: the rules judge it later. Throws std::invalid_argument for
/// anything but an object.
UserMap Parse(const boost::json::value& data);

}
