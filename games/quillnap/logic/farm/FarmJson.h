#pragma once

#include <optional>
#include <string>

#include <boost/json/object.hpp>
#include <boost/json/value.hpp>

#include "games/quillnap/logic/farm/FarmState.h"

/// The form in which farms are kept. Nobody else writes or reads it.
namespace Zuvo::Games::Quillnap::Logic::FarmJson
{

/// Writes the newest version of a farm that `FarmRules` allow.
boost::json::object Write(const FarmState& farm);

struct Reading
{
    std::optional<FarmState> Farm;    ///< brought to the newest version; none when the save is not sound
    std::string Fault;                ///< then: "json" for no object, "keys", or the first key whose value breaks the rules
};
/// Any save of this version or an older one. Never throws.
Reading Read(const boost::json::value& save);

/// The version that a save claims, or -1.
int VersionOf(const boost::json::value& save);

}
