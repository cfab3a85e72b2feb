/*
 * Runs a state machine over a fixed table. Apply looks up the current state and signal, and a pair
 * without a row changes nothing. Otherwise it takes over the ids, updates the attempt counter,
 * stores the state and raises Changed last. The link is kept apart from the table, so switching
 * servers doesn't move the state.
 */
#include "platform/logic/SessionFlow.h"

#include <optional>

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>

namespace Zuvo::Platform::Logic
{

BOOST_DESCRIBE_ENUM(FlowState, Home, Queued, Allocating, Connecting, InGame, Reconnecting, Results)

namespace
{

using enum FlowState;
using enum FlowSignal;

// One bit per state, by its place in the enum: Any(Home, Results) is 1 | 64 = 65.
constexpr unsigned Any(auto... states)
{
    return ((1u << static_cast<int>(states)) | ...);
}

struct Transition
{
    FlowSignal Signal;
    unsigned From;
    FlowState To;
};

// Rows that share a signal have no source state in common, so their order doesn't matter; with an
// overlap the earlier row would win. A row that leads back to its own state still makes Apply
// accept the signal and its ids.
constexpr Transition Transitions[] = {
    {QueueStarted, Any(Home, Results), Queued},
    {QueueCancelled, Any(Queued), Home},
    {Matched, Any(Home, Queued), Allocating},
    {JoinTicket, Any(Home, Queued, Allocating, Connecting), Connecting},
    {JoinTicket, Any(Reconnecting), Reconnecting},
    {Connected, Any(Connecting, Reconnecting), InGame},
    {ConnectFailed, Any(Connecting), Home},
    {ConnectFailed, Any(Reconnecting), Reconnecting},
    {Disconnected, Any(Connecting), Home},
    {Disconnected, Any(InGame), Reconnecting},
    {SessionEnded, Any(Connecting, InGame, Reconnecting), Results},
    {SessionFailed, Any(Queued, Allocating, Connecting, InGame, Reconnecting), Home},
    {ResultsDismissed, Any(Results), Home},
    {ReconnectGaveUp, Any(Reconnecting), Home},
    {LeftSession, Any(Allocating, Connecting, InGame, Reconnecting, Results), Home},
};

std::optional<FlowState> Next(FlowState state, FlowSignal signal)
{
    for (const Transition& t : Transitions)
        if (t.Signal == signal && (t.From & Any(state)))
            return t.To;
    return std::nullopt;
}

}

std::string_view NameOf(FlowState state)
{
    return boost::describe::enum_to_string(state, "?");
}

bool SessionFlow::Apply(FlowSignal signal, std::string_view sessionId, std::string_view gameId)
{
    const FlowState before = _state;
    const std::optional<FlowState> next = Next(before, signal);
    if (!next)
        return false;

    if (!sessionId.empty())
        _sessionId = sessionId;
    if (!gameId.empty())
        _gameId = gameId;
    // A drop starts the count anew, and each ConnectFailed while reconnecting adds one.
    if (before != Reconnecting && *next == Reconnecting)
        _reconnectAttempts = 0;
    else if (before == Reconnecting && signal == ConnectFailed)
        ++_reconnectAttempts;

    _state = *next;
    // Comes after the ids are taken over, so that ids sent along with a signal that leads home
    // don't stay.
    if (_state == Home)
    {
        _sessionId.clear();
        _gameId.clear();
    }
    // Listeners already read the new state and ids. Staying in the same state raises nothing,
    // though Apply returns true.
    if (before != _state)
        Changed.Raise(before, *next);
    return true;
}

void SessionFlow::BeginSwitching()
{
    if (_link == FlowLink::Held)
        _link = FlowLink::Switching;
}

void SessionFlow::EndSwitching()
{
    if (_link == FlowLink::Switching)
        _link = FlowLink::Held;
}

bool SessionFlow::IsCurrent(std::string_view sessionId) const
{
    return !sessionId.empty() && _state != Home && sessionId == _sessionId;
}

bool SessionFlow::IsJoining(std::string_view sessionId) const
{
    // Reconnecting is left out here, whereas IsCurrent accepts it.
    return !sessionId.empty() && sessionId == _sessionId && (Any(_state) & Any(Connecting, InGame, Results));
}

}
