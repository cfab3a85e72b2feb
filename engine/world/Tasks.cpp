#include "engine/world/Tasks.h"

#include <algorithm>
#include <mutex>
#include <thread>
#include <vector>

#include <boost/asio/io_context.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>

#include "engine/world/Guarded.h"
#include "engine/world/World.h"

namespace Zuvo
{

namespace asio = boost::asio;

namespace
{

/// What a world's tasks do next. Its own thread may always post; answers from other threads may come while the world ends, or later.
class FrameContext : public asio::io_context
{
public:
    bool IsMine() const { return std::this_thread::get_id() == _thread; }

    template <typename Function>
    void Post(Function&& function)
    {
        if (IsMine())
            return PostTo(*this, std::forward<Function>(function));
        const std::lock_guard lock(_door);
        PostTo(_isClosed ? TooLate() : *this, std::forward<Function>(function));
    }

    /// Destroys what still waits. Nobody else may touch the queue meanwhile: the library empties it without a lock.
    void Close()
    {
        {
            const std::lock_guard lock(_door);
            _isClosed = true;
        }
        shutdown();
    }

private:
    template <typename Function>
    static void PostTo(asio::io_context& queue, Function&& function)
    {
        asio::require(queue.get_executor(), asio::execution::blocking.never).execute(std::forward<Function>(function));
    }

    /// Never runs: an answer must not be destroyed on the thread that brings it either.
    static asio::io_context& TooLate()
    {
        static auto* const context = std::make_unique<asio::io_context>().release();
        return *context;
    }

    const std::thread::id _thread = std::this_thread::get_id();
    std::mutex _door;
    bool _isClosed = false;
};

/// Runs what is dispatched on the world's own thread at once, so that a task starts inside the call that makes it;
/// everything posted, and everything from other threads, waits for the frame.
class FrameExecutor
{
public:
    FrameExecutor(std::shared_ptr<FrameContext> context, bool post) : _context(std::move(context)), _post(post) {}

    asio::execution_context& query(asio::execution::context_t) const noexcept { return *_context; }
    FrameExecutor require(asio::execution::blocking_t::never_t) const { return {_context, true}; }
    FrameExecutor require(asio::execution::blocking_t::possibly_t) const { return {_context, false}; }
    bool operator==(const FrameExecutor&) const noexcept = default;

    template <typename Function>
    void execute(Function&& function) const
    {
        if (!_post && _context->IsMine())
            std::decay_t<Function>(std::forward<Function>(function))();
        else
            _context->Post(std::forward<Function>(function));
    }

private:
    std::shared_ptr<FrameContext> _context;
    bool _post;
};

}

struct TaskLoop::State
{
    struct Waiter
    {
        double Due;
        std::unique_ptr<asio::steady_timer> Timer;
    };

    const std::shared_ptr<FrameContext> Context = std::make_shared<FrameContext>();
    asio::executor_work_guard<asio::io_context::executor_type> Guard = asio::make_work_guard(*Context);
    double Now = 0.0;
    std::vector<std::shared_ptr<Waiter>> Waiters;
};

TaskLoop::TaskLoop() : _state(std::make_unique<State>()) {}

TaskLoop::~TaskLoop()
{
    _state->Waiters.clear();
    _state->Context->Close();
    // Tasks that wait for another thread hold on to it: they will find it closed, and stay as they are.
    static auto* const outlived = std::make_unique<std::vector<std::shared_ptr<FrameContext>>>().release();
    if (_state->Context.use_count() > 1)
        outlived->push_back(_state->Context);
}

asio::any_io_executor TaskLoop::Executor() const
{
    return FrameExecutor(_state->Context, false);
}

void TaskLoop::Advance(double seconds)
{
    _state->Now += seconds;
}

void TaskLoop::RunFrame()
{
    const double time = _state->Now;
    for (const auto& waiter : _state->Waiters)
        if (waiter->Due <= time)
            waiter->Timer->cancel();
    std::erase_if(_state->Waiters, [time](const auto& w) { return w->Due <= time; });
    _state->Context->poll();
}

Task<> TaskLoop::WaitFor(double seconds)
{
    const auto waiter = std::make_shared<State::Waiter>();
    waiter->Due = _state->Now + std::max(seconds, 0.0);
    waiter->Timer = std::make_unique<asio::steady_timer>(*_state->Context, asio::steady_timer::time_point::max());
    _state->Waiters.push_back(waiter);
    boost::system::error_code cancelled;
    co_await waiter->Timer->async_wait(asio::redirect_error(asio::use_awaitable, cancelled));
}

asio::any_io_executor MainExecutor()
{
    return World::Current().Tasks().Executor();
}

namespace
{

asio::thread_pool& Threads()
{
    static asio::thread_pool pool(std::clamp(std::thread::hardware_concurrency(), 2u, 4u));
    return pool;
}

}

asio::any_io_executor ThreadExecutor() { return Threads().get_executor(); }

void StopThreads()
{
    Threads().stop();
    Threads().join();
}

void Start(Task<> task, std::source_location from)
{
    asio::co_spawn(MainExecutor(), std::move(task),
                   [from](std::exception_ptr failure)
                   {
                       if (failure)
                           Guarded([&] { std::rethrow_exception(failure); }, from.function_name());
                   });
}

Task<> NextFrame()
{
    return World::Current().Tasks().WaitFor(0.0);
}

Task<> Delay(std::chrono::duration<double> time)
{
    return World::Current().Tasks().WaitFor(time.count());
}

Task<bool> WaitUntil(std::function<bool()> condition, std::chrono::duration<double> atMost)
{
    const double end = World::Current().Time() + atMost.count();
    while (!condition())
    {
        if (World::Current().Time() >= end)
            co_return false;
        co_await NextFrame();
    }
    co_return true;
}

}
