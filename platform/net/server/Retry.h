#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <type_traits>

#include "engine/world/Tasks.h"
#include "platform/core/ApiException.h"

/// How workers, and phones that load a level, repeat calls to a backend that is away or overloaded.
namespace Zuvo::Platform::Retry
{

/// After a failure: seconds until the next try, or none to give up. `tries` counts those that have failed.
using Pause = std::optional<double> (*)(const ApiException& failure, const std::string& what, int tries, int atMost);

std::optional<double> PauseForever(const ApiException& failure, const std::string& what, int tries, int atMost);
std::optional<double> PauseSome(const ApiException& failure, const std::string& what, int tries, int atMost);
std::optional<double> PauseContent(const ApiException& failure, const std::string& what, int tries, int atMost);

/// Whether the same call may succeed later. A refusal stays one.
bool MayPass(const ApiException& failure);

/// `call` makes a new task for each try.
template <typename Call>
std::invoke_result_t<Call> Run(Call call, std::string what, int atMost, Pause pause)
{
    for (int tries = 1;; ++tries)
    {
        double seconds = 0.0;
        try
        {
            if constexpr (std::is_same_v<std::invoke_result_t<Call>, Task<>>)
            {
                co_await call();
                co_return;
            }
            else
                co_return co_await call();
        }
        catch (const ApiException& failure)
        {
            const auto wait = pause(failure, what, tries, atMost);
            if (!wait)
                throw;
            seconds = *wait;
        }
        co_await Delay(std::chrono::duration<double>(seconds));
    }
}

}

namespace Zuvo::Platform
{

/// Until it succeeds or is refused: 1, 2, 3 … 10 s apart; also when the backend asks for patience.
template <typename Call>
std::invoke_result_t<Call> RetryForever(Call call, std::string what)
{
    return Retry::Run(std::move(call), std::move(what), 0, Retry::PauseForever);
}

/// Tries `attempts` times, 1, 2, 4, 8, 8 … s apart.
template <typename Call>
std::invoke_result_t<Call> RetrySome(Call call, std::string what, int attempts)
{
    return Retry::Run(std::move(call), std::move(what), attempts, Retry::PauseSome);
}

/// For camps, farms, homes and courses, which players wait for: tries `attempts` times, 1, 2, 3 … s apart.
template <typename Call>
std::invoke_result_t<Call> RetryContent(Call call, std::string what, int attempts)
{
    return Retry::Run(std::move(call), std::move(what), attempts, Retry::PauseContent);
}

}
