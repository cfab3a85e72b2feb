#pragma once

#include "engine/world/Component.h"
#include "games/social/session/SocialSpaceRunner.h"

namespace Zuvo::Games::Social
{

/// The plaza at night: a fire with benches, a ring of gates to other games, lamps, and the forest around. Server and clients
/// build the same solid things from `PlazaLayout`; what is only seen is in HubScenery.
class HubWorld final : public Component
{
public:
    static const std::vector<Portal>& PortalSpots();
    /// Two a bench.
    static const std::vector<SeatSpot>& SeatSpots();
    static Vec3 Spawn(int index);

    /// Once.
    void Build();

    void Destroyed() override;

private:
    void BuildGate(const Portal& portal);

    bool _built = false;
};

}
