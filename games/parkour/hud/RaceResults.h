#pragma once

#include <map>

#include "games/parkour/ParkourRunner.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class App;
struct RewardDto;
}

namespace Zuvo::Games::Parkour
{

/// Who came in when, what it brought, and where to go now.
class RaceResults
{
public:
    /// `mine` is the player's own line; none for who has no place.
    RaceResults(App& app, const ParkourRunner& session, Element& hud, const std::map<int, std::string>& names, const StandingNet* mine);

private:
    /// From beyond the finish, at those who have reached it.
    void LookBack(const ParkourRunner& session) const;
    std::string LineOf(const StandingNet& standing, const std::map<int, std::string>& names) const;
    void AddButtons(Element& panel, bool playAgain);
    void OnRewards(const RewardDto& rewards);

    App& _app;
    Ref<Label> _rewards;
    Ref<Button> _share;
    Subscription _listening;
};

}
