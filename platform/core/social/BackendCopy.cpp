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
    _resynced = realtime.Resynced.Subscribe(
        [this] { Start(InBackground(_flight.RunIfOlderThan([this] { return Load(); }, FreshSeconds))); });
}

void BackendCopy::LoadSoon()
{
    Start(InBackground(LoadAfresh()));
}

Task<> BackendCopy::InBackground(Task<> load)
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
    co_await std::move(change);
    co_await LoadAfresh();
}

}
