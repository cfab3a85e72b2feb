#include "platform/net/server/Retry.h"

#include <fmt/format.h>

#include "platform/core/Log.h"

namespace Zuvo::Platform::Retry
{

namespace
{

bool MayTryAgain(const ApiException& failure, const std::string& what, int tries, int atMost)
{
    if (!MayPass(failure) || tries >= atMost)
        return false;
    Log::Warn(fmt::format("{} failed ({}); try {} of {}", what, failure.Code, tries + 1, atMost));
    return true;
}

}

bool MayPass(const ApiException& failure)
{
    constexpr int TooManyRequests = 429;
    return failure.IsNetwork() || failure.Status >= 500 || failure.Status == TooManyRequests;
}

std::optional<double> PauseForever(const ApiException& failure, const std::string& what, int tries, int)
{
    if (!MayPass(failure))
        return std::nullopt;
    Log::Warn(what + " failed (" + failure.Code + "); retrying");
    return std::min(10, tries);
}

std::optional<double> PauseSome(const ApiException& failure, const std::string& what, int tries, int atMost)
{
    if (!MayTryAgain(failure, what, tries, atMost))
        return std::nullopt;
    return std::min(8, 1 << (tries - 1));
}

std::optional<double> PauseContent(const ApiException& failure, const std::string& what, int tries, int atMost)
{
    if (!MayTryAgain(failure, what, tries, atMost))
        return std::nullopt;
    return tries;
}

}
