#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "base/Task.h"
#include "platform/core/ApiException.h"
#include "platform/logic/BackendWords.h"

/// Calls of the backend that a button makes. When one is refused, the player reads why. The button sleeps until its call has ended: a
/// second tap would ask again for what the first one is about to get. For this, the click's handler has to make the call before its own
/// first `co_await`.
namespace Zuvo::Platform
{

class App;

/// Instead of the general text of that code.
struct RefusalText
{
    std::string_view Code;
    std::string_view Key;
    float Seconds = 5.0f;    ///< On the screen.
};

/// Said on the way into a game, where the player knows what they have tapped.
inline constexpr RefusalText EnterTexts[] = {{Logic::Codes::NotPartyLeader, "party.leader_starts"},
                                             {Logic::Codes::MembersNotReady, "party.not_ready"},
                                             {Logic::Codes::HouseClosed, "house.visit_closed"},
                                             {Logic::Codes::PlotClosed, "creative.plot_closed"}};

/// Makes the call, and tells the player when the backend refuses it: false then. Any other failure is the caller's.
Task<bool> TryOrTell(App& app, Task<> call, float seconds = 3.5f, std::span<const RefusalText> texts = {});

/// Runs a call whose answer nobody needs.
template <typename T>
Task<> WithoutAnswer(Task<T> call)
{
    co_await std::move(call);
}

/// Puts a call's answer into `place`, for code that can only run calls without one. `place` has to outlive the call.
template <typename T>
Task<> Into(T& place, Task<T> call)
{
    T answer = co_await std::move(call);
    place = std::move(answer);
}

/// Makes the call for those who do more about a refusal than tell the player. None when it went through.
template <typename T>
Task<std::optional<ApiException>> RefusalOf(Task<T> call)
{
    try
    {
        co_await std::move(call);
    }
    catch (const ApiException& refusal)
    {
        co_return refusal;
    }
    co_return std::nullopt;
}

/// `TryOrTell` for a call that nobody waits for. `success` is the key of what the player reads when it went through.
void Safe(App& app, Task<> call, std::string success = {});
/// Makes a call that queues for a game, and tells the player when it is refused. Nobody waits for it.
void QueueOrTell(App& app, Task<> call);

}
