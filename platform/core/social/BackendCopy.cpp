#include "platform/core/social/BackendCopy.h"

#include "platform/core/Log.h"

namespace Zuvo::Platform
{

namespace
{

/// Entering the home screen and coming online often fall together.
constexpr double FreshSeconds = 5.0;

}

BackendCopy::BackendCopy(ApiClient& api, RealtimeClient& realtime, const char* name) : BackendCopy(api, name)
{
    _received = realtime.EventReceived.Subscribe([this](const std::string& type, const Json& data) { Received(type, data); });
    _lost = realtime.StateChanged.Subscribe([this](RealtimeState state)
    {
        if (state == RealtimeState::Disconnected)
            _awaySince = Clock::Real();
    });
    _resynced = realtime.Resynced.Subscribe(
        [this] { Start(Quietly(_flight.RunIfOlderThan([this] { return Load(); }, FreshSeconds, _awaySince))); });
}

void BackendCopy::LoadSoon()
{
    Start(Quietly(LoadAfresh()));
}

void BackendCopy::Empty()
{
    ++_emptied;
    _flight.Forget();
    Clear();
    Changed.Raise();
}

Task<> BackendCopy::Quietly(Task<> load)
{
    try
    {
        co_await std::move(load);
    }
    catch (const ApiException& failure)
    {
        Log::Warn(std::string(_name) + " refresh failed: " + failure.Code);
    }
}

Task<> BackendCopy::ThenLoad(Task<> change)
{
    try
    {
        co_await std::move(change);
    }
    catch (const ApiException&)
    {
        LoadSoon();
        throw;
    }
    co_await Quietly(LoadAfresh());
}

}
