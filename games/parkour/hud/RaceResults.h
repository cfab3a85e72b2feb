#pragma once

#include <map>

#include "games/parkour/session/ParkourRunner.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/session/ResultsPanel.h"

namespace Zuvo::Games::Parkour
{

/// The order at the finish, the rewards, and where to go now.
class RaceResults
{
public:
    /// `mine` is the player's own line; none for a player without a place.
    RaceResults(Platform::App& app, const ParkourRunner& session, Element& hud, const std::map<int, std::string>& names, const StandingNet* mine);

    /// A winner who has run on is looked at again once they stand.
    void Refresh(const CourseLayout& course);

private:
    /// From beyond the finish, at those who have reached it; on players' courses at the winner.
    void LookBack(const ParkourRunner& session);
    std::string LineOf(const StandingNet& standing, const std::map<int, std::string>& names) const;

    Platform::App& _app;
    Platform::ResultsPanel _panel;
    Subscription _leaving;
    Ref<const Platform::NetPlayer> _winner;    ///< On players' courses only.
    bool _winnerMoves = false;
};

}
