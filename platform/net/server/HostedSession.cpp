#include "platform/net/server/HostedSession.h"

#include "engine/world/Tasks.h"
#include "platform/core/Log.h"

namespace Zuvo::Platform
{

namespace
{

Task<> Deliver(Task<> call, std::string what)
{
    try
    {
        co_await std::move(call);
    }
    catch (const ApiException& failure)
    {
        Log::Warn(what + " report failed (" + failure.Code + ")");
    }
}

}

void Report(Task<> call, std::string what)
{
    Start(Deliver(std::move(call), std::move(what)));
}

}
