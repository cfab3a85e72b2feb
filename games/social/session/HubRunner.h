#pragma once

#include "games/social/session/SocialSpaceRunner.h"

namespace Zuvo::Games::Social
{

/// The session of the plaza. All it adds is where things are.
class HubRunner final : public SocialSpaceRunner
{
public:
    static constexpr std::string_view Scene = "SocialHub";

    std::string GameId() const override;
    std::string Title() const override;
    std::vector<std::string_view> Tips() const override;
    const std::vector<SeatSpot>& Seats() const override;
    const std::vector<Portal>& Portals() const override;
    float WanderMin() const override;
    float WanderMax() const override;

protected:
    Vec3 SpawnPoint(int index) const override;
    void BuildWorld() override;
};

}
