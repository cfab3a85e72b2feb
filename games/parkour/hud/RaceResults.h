#pragma once

#include <map>

#include "games/parkour/session/ParkourRunner.h"
#include "platform/ui/session/ResultsPanel.h"

namespace Zuvo::Games::Parkour
{

/// The order at the finish, the rewards, and where to go now.
class RaceResults
{
public:
    /// `mine` is the player's own line; none for a player without a place.
    RaceResults(Platform::App& app, const ParkourRunner& session, Element& hud, const std::map<int, std::string>& names, const StandingNet* mine);

private:
    /// From beyond the finish, at those who have reached it; on players' courses at the winner.
    void LookBack(const ParkourRunner& session) const;
    std::string LineOf(const StandingNet& standing, const std::map<int, std::string>& names) const;

    Platform::App& _app;
    Platform::ResultsPanel _panel;
    Subscription _leaving;
};

}
