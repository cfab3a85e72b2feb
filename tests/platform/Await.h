#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <thread>

#include "Patience.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"

// Waiting for tasks in tests: the world's frames run until they are through.
namespace Zuvo::Platform::Testing
{

/// False when it never came true. A frame takes a millisecond here, and `frame` seconds for the world.
inline bool RunUntil(World& world, const std::function<bool()>& done, double frame = 1.0 / 60)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(10 * Patience);
    while (!done())
    {
        if (std::chrono::steady_clock::now() > end)
            return false;
        world.Frame(frame);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

/// The task's result, or its exception.
template <typename T>
T Await(World& world, Task<T> task, double frame = 1.0 / 60)
{
    using Value = std::conditional_t<std::is_void_v<T>, bool, T>;
    struct State
    {
        std::optional<Value> Result;
        std::exception_ptr Failure;
    };
    constexpr auto run = [](Task<T> task, std::shared_ptr<State> state) -> Task<>
    {
        try
        {
            if constexpr (std::is_void_v<T>)
            {
                co_await std::move(task);
                state->Result = true;
            }
            else
                state->Result.emplace(co_await std::move(task));
        }
        catch (...)
        {
            state->Failure = std::current_exception();
        }
    };
    const auto state = std::make_shared<State>();
    Start(run(std::move(task), state));
    if (!RunUntil(world, [&] { return state->Result || state->Failure; }, frame))
        throw std::runtime_error("A task never ended");
    if (state->Failure)
        std::rethrow_exception(state->Failure);
    if constexpr (!std::is_void_v<T>)
        return *std::move(state->Result);
}

}
