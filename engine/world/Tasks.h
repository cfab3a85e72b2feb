#pragma once

#include <chrono>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <utility>

#include <boost/asio/any_io_executor.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "base/Task.h"

namespace Zuvo
{

/// Goes on with a world's tasks, always on its thread and in its frame.
class TaskLoop
{
public:
    TaskLoop();
    ~TaskLoop();

    boost::asio::any_io_executor Executor() const;
    /// Moves the clock that `Delay` goes by.
    void Advance(double seconds);
    /// Wakes what waited for this frame or until now, then runs everything that is ready.
    void RunFrame();

    Task<> WaitFor(double seconds);

private:
    struct State;
    std::unique_ptr<State> _state;
};

/// The current world's executor.
boost::asio::any_io_executor MainExecutor();
/// Threads for work that takes long and touches nothing of the world.
boost::asio::any_io_executor ThreadExecutor();
/// The last thing a program does before its own data goes: waits for what they are doing now, and drops the rest.
void StopThreads();

/// Runs the task up to its first wait, at once; the rest goes on by itself. A failure ends that task only, and is logged with the
/// function that started it.
void Start(Task<> task, std::source_location from = std::source_location::current());

Task<> NextFrame();
/// By the clock of the frames, but the time while the app is away counts: a new try to reach a server is due when it comes back.
Task<> Delay(std::chrono::duration<double> time);
/// Asks once a frame. False when time runs out first.
Task<bool> WaitUntil(std::function<bool()> condition, std::chrono::duration<double> atMost = std::chrono::hours(24 * 365));
/// Runs a function on another thread and comes back with its result or its exception.
template <typename Work>
Task<std::invoke_result_t<Work>> OnThread(Work work)
{
    using Result = std::invoke_result_t<Work>;
    // The function travels inside the coroutine's own frame: a lambda's captures would be gone by the first wait.
    constexpr auto run = [](Work inner) -> Task<Result> { co_return inner(); };
    co_return co_await boost::asio::co_spawn(ThreadExecutor(), run(std::move(work)), boost::asio::use_awaitable);
}

/// A task under way that several may wait for, each getting its result or its exception.
template <typename T = void>
class SharedTask
{
public:
    SharedTask() = default;
    /// Runs it up to its first wait, at once.
    explicit SharedTask(Task<T> task) : _state(std::make_shared<State>()) { Start(Track(std::move(task), _state)); }

    bool IsValid() const { return _state != nullptr; }
    bool IsDone() const { return _state && _state->Done; }
    bool IsUnderWay() const { return _state && !_state->Done; }
    bool HasFailed() const { return _state && _state->Failure; }

    Task<T> Wait() const { return Join(_state); }

private:
    struct Nothing
    {
    };
    using Value = std::conditional_t<std::is_void_v<T>, Nothing, T>;
    struct State
    {
        bool Done = false;
        std::exception_ptr Failure;
        std::optional<Value> Result;
    };

    static Task<> Track(Task<T> task, std::shared_ptr<State> state)
    {
        try
        {
            if constexpr (std::is_void_v<T>)
                co_await std::move(task);
            else
                state->Result.emplace(co_await std::move(task));
        }
        catch (...)
        {
            state->Failure = std::current_exception();
        }
        state->Done = true;
    }

    static Task<T> Join(std::shared_ptr<State> state)
    {
        while (!state->Done)
            co_await NextFrame();
        if (state->Failure)
            std::rethrow_exception(state->Failure);
        if constexpr (!std::is_void_v<T>)
            co_return *state->Result;
    }

    std::shared_ptr<State> _state;
};

}
