#pragma once

#include <optional>
#include <string>

#include "app/bots/BotPlay.h"
#include "base/Task.h"
#include "engine/world/Component.h"
#include "platform/logic/SessionFlow.h"

namespace Zuvo
{
class NetManager;
}

namespace Zuvo::Platform
{
class SessionCoordinator;
struct PartyDto;
}

namespace Zuvo::Shell
{

/// A bot that stands by to keep people company. The backend seats it in matches that lack players, or puts it into a party. It says
/// that it is ready, plays, goes when the match is over or its party's leader has gone, and waits again, for as long as the
/// process runs.
///
/// It signs in as the pool's account of its slot, with the key in ZUVO_BOT_KEY.
class BotCompanion final : public Component
{
public:
    static constexpr const char* KeyVariable = "ZUVO_BOT_KEY";
    static constexpr double LeaderCheckSeconds = 4.0;
    static constexpr double LeaderGoneGraceSeconds = 8.0;    ///< Whoever only lost the connection is back by then.
    static constexpr double StuckSeconds = 240.0;

    /// Whoever started the process starts it again after these.
    enum ExitCode : int
    {
        NoKey = 3,
        Stuck = 4    ///< It hung between home and a game.
    };

    BotCompanion(App& app, SessionCoordinator& session, int slot);

    void Created() override;
    void Update() override;

private:
    Task<> SignIn();

    // At home
    void AtHome(double now);
    Task<> RefreshParty();
    Task<> SayReady();
    /// The call to a session may have come while it was leaving the last one.
    Task<> PickUpMissedSession();

    // In a session
    void FollowLeader(double now);
    Task<> CheckLeader();
    void MatchOver(double now);
    Task<> Leave(std::string_view why);

    void OnFlow(Logic::FlowState from, Logic::FlowState to);
    void OnHome();
    void OnParty();

    /// "[companion] bot 3 …"
    std::string Line(const std::string& what) const;

    App& _app;
    SessionCoordinator& _session;
    NetManager& _net;
    BotPlay _play;
    const int _slot;

    // Under way
    bool _signedIn = false;
    bool _signingIn = false;
    bool _readyBusy = false;
    bool _checkingLeader = false;
    bool _leaving = false;
    bool _isAwaited = false;    ///< By its party's leader, for the next match.

    // Real time
    double _nextReady = 0.0;
    double _nextPartyRefresh = 0.0;
    double _nextLeaderCheck = 0.0;
    double _stateSince = 0.0;
    std::optional<double> _leaderGoneSince;
    std::optional<double> _overSince;

    std::string _rewardedSession;    ///< The last one that paid.
    std::string _partyId;
    int _sessions = 0;
};

}
