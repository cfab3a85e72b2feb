#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/world/Component.h"
#include "games/social/hud/SpaceDialog.h"
#include "games/townlife/session/TownAgent.h"
#include "platform/core/Arrows.h"

namespace Zuvo::Games::Social
{
class SocialHud;
}

namespace Zuvo::Games::TownLife
{

class TownRunner;

/// The town's own lines below the social HUD's: the hour and the festival, the job with its way and time, what was earned. Besides
/// it says what the server answers, and asks whose home to go to.
class TownHud final : public Component
{
public:
    static constexpr float WayHere = 3.0f;    ///< Metres to the target below which no way is shown.

    TownHud(TownRunner& town, Platform::App& app);

    /// The dialog at the arch; once.
    void OpenHomes();

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    /// The station that the job wants next, or −1.
    static int TargetOf(const TownAgent& me);
    Platform::Way WayOfJob(const TownAgent& me) const;
    std::string_view ArrowTo(const TownAgent& me, int station) const;

    void Listen(TownAgent* me);
    void Refresh(const TownAgent* me);
    void NamePlaces(const TownAgent& me) const;
    /// −1 when all are taken.
    int NearestFreeHook(const TownAgent& me) const;
    /// Where the festival wants them: at the crate, or with a lantern at a free hook.
    int LanternStation(const TownAgent& me) const;
    std::string NameOf(int station) const;
    void AnnounceFestival(FestivalPhase before, FestivalPhase now) const;
    std::string FestivalLine(const TownAgent* me) const;
    void ShowJob(const TownAgent& me);
    std::string JobsToTake(const TownAgent& me) const;
    std::string DrinkSteps(const TownAgent& me, const std::string& timeLeft) const;

    void OnMessage(TownMessage message, int value);
    void AnnounceJob(const TownAgent& me);
    void GoHome(std::string ownerId);

    TownRunner& _town;
    Social::SocialHud& _social;
    Platform::App& _app;
    const std::shared_ptr<Element> _root = Platform::Ui::Column("hud");
    Ref<Label> _when, _job, _jobSteps, _earned;
    std::unique_ptr<Social::SpaceDialog> _homes;
    bool _compact = false;    ///< On a phone.
    bool _paidOut = false;    ///< Work earns no more coins today.

    Ref<TownAgent> _hooked;    ///< The agent whose messages are heard.
    Subscription _messages, _festival;
    std::optional<int> _jobTaken;    ///< Told already, though the job itself is still on its way.
    Platform::Way _way;    ///< To where the job wants them.
    double _nextRefresh = 0.0;
};

}
