#pragma once

#include <string>
#include <string_view>

#include "base/Event.h"

namespace Zuvo::Platform::Logic
{

enum class FlowState
{
    Home,            ///< Not in or near a session.
    Queued,          ///< In a matchmaking queue.
    Allocating,      ///< Matched; a server is being found.
    Connecting,      ///< A join ticket is in hand.
    InGame,
    Reconnecting,    ///< The connection dropped during play.
    Results          ///< The match ended; its result panel is shown.
};
/// For logs and probes.
std::string_view NameOf(FlowState state);

enum class FlowSignal
{
    QueueStarted,
    QueueCancelled,
    Matched,
    JoinTicket,
    Connected,
    ConnectFailed,
    Disconnected,
    SessionEnded,
    SessionFailed,
    ResultsDismissed,
    ReconnectGaveUp,
    LeftSession
};

/// What it means when the connection to the game server ends.
enum class FlowLink
{
    Held,         ///< It has dropped.
    Switching,    ///< It makes room for the next.
    Leaving       ///< The player is on the way home.
};

/// Where the player stands with a game session. The session coordinator feeds it signals; everybody else reads the state.
/// A signal that makes no sense in a state is ignored, so late events do no harm.
class SessionFlow
{
public:
    FlowState State() const { return _state; }
    const std::string& SessionId() const { return _sessionId; }
    const std::string& GameId() const { return _gameId; }
    /// Failed attempts since the connection dropped.
    int ReconnectAttempts() const { return _reconnectAttempts; }
    /// No connection to a game server exists or is being made.
    bool CanResume() const { return _state <= FlowState::Allocating; }

    /// False when the signal was ignored. Empty ids keep the old ones.
    bool Apply(FlowSignal signal, std::string_view sessionId = {}, std::string_view gameId = {});
    bool IsCurrent(std::string_view sessionId) const;
    /// Already joining, playing or showing the results of that session.
    bool IsJoining(std::string_view sessionId) const;

    FlowLink Link() const { return _link; }
    void BeginLeaving() { _link = FlowLink::Leaving; }
    /// Changes nothing while the player is leaving.
    void BeginSwitching();
    void EndSwitching();
    void ArriveHome() { _link = FlowLink::Held; }

    /// The state before and the new one. Whoever may read the state may listen.
    mutable Event<FlowState, FlowState> Changed;

private:
    FlowState _state = FlowState::Home;
    FlowLink _link = FlowLink::Held;
    std::string _sessionId;
    std::string _gameId;
    int _reconnectAttempts = 0;
};

}
