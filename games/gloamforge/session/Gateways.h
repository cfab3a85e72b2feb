#pragma once

#include <optional>
#include <span>

#include "games/gloamforge/logic/world/StageWorld.h"

namespace Zuvo::Games::Gloamforge::Gateways
{

/// Where players who have come out of a gate face: away from it, in degrees. None when there is no gate within 6 m.
std::optional<float> AwayFromGate(std::span<const Logic::GatewayPair> gateways, const Vec3& arrival);

}
