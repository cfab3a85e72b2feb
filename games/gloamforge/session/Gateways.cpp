#include "games/gloamforge/session/Gateways.h"

namespace Zuvo::Games::Gloamforge
{

std::optional<float> Gateways::AwayFromGate(std::span<const Logic::GatewayPair> gateways, const Vec3& arrival)
{
    float nearest = 6.0f;
    std::optional<float> yaw;
    const auto consider = [&](const Logic::Cell& gate, const Logic::Cell& out)
    {
        const float distance = glm::distance(arrival, gate.Feet());
        if (distance >= nearest)
            return;
        nearest = distance;
        yaw = HeadingOf(out.Feet() - gate.Feet());
    };
    for (const Logic::GatewayPair& pair : gateways)
    {
        consider(pair.A, pair.OutA);
        consider(pair.B, pair.OutB);
    }
    return yaw;
}

}
