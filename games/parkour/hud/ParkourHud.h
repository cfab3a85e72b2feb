#pragma once

#include <map>

#include "games/parkour/hud/FallTips.h"
#include "games/parkour/hud/GoalGuide.h"
#include "games/parkour/hud/LandingMark.h"
#include "games/parkour/session/ParkourRunner.h"
#include "platform/ui/TouchControls.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Parkour
{

class RaceResults;
class RunnerAgent;

/// What lies over the race: clock, progress, the countdown, and words for what just happened. In the end, the results. It
/// reads what the session holds.
class ParkourHud final : public Component
{
public:
    ParkourHud(ParkourRunner& session, Platform::App& app);
    ~ParkourHud() override;

    /// The runner whose race is shown; none: the local player.
    Ref<RunnerAgent> Whom;

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void AddTouchButtons();
    void Listen();

    void Refresh();
    void ShowPhase(double now);
    void ShowLines();
    void ShowWay();
    void TellOfBlinkers();
    void TellOfCheckpoints();
    void TellOfSwitches();
    void ShowBig(std::string_view text);
    void RememberNames();
    void ShowResults();

    void ShowHurry(double now);
    void ShowWhoStillRuns();

    void OnLocalEvent(RunnerEventKind kind, int checkpoint);
    void OnFinished(int runnerIndex);
    /// To where the way goes on from that checkpoint.
    void TurnCamera(int checkpoint) const;
    std::string CheckpointText(int checkpoint) const;

    const RunnerAgent* Me() const;
    const StandingNet* MyStanding() const;

    ParkourRunner& _session;
    Platform::App& _app;

    std::shared_ptr<Element> _root;
    Ref<Label> _clock, _place, _progress, _way, _course, _level, _big;
    std::unique_ptr<Platform::TouchControls> _touch;
    std::unique_ptr<RaceResults> _results;
    std::vector<Subscription> _listening;
    std::optional<Surfaces> _surfaces;    ///< With the course.
    FallTips _fallTips;
    std::unique_ptr<GoalGuide> _guide;
    std::unique_ptr<LandingMark> _landing;

    std::map<int, std::string> _names;    ///< By runner: also of those who have left before the end.
    double _nextRefresh = 0.0;
    double _lastStepAt = 0.0;             ///< When this player last did anything but look around.
    int _lastCount = 0;                   ///< The countdown's last number.
    bool _toldOfBlinkers = false, _toldOfCheckpoints = false, _toldOfEnd = false;
    RacePhase _lastPhase = RacePhase::WaitingForPlayers;
};

}
