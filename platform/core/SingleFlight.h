#pragma once

#include <limits>

#include "engine/world/Tasks.h"
#include "engine/world/World.h"

namespace Zuvo::Platform
{

/// One refresh of one list at a time: whoever asks while it runs shares it, result and failure alike.
class SingleFlight
{
public:
    template <typename Work>
    Task<> Run(const Work& work)
    {
        if (!_running.IsUnderWay())
        {
            _beganAt = Clock::Real();
            _running = SharedTask<>(Track(work(), _doneAt));
        }
        return _running.Wait();
    }

    /// Shares only what begins from now on: a refresh under way may have been answered already. It ends first, so that no older
    /// answer comes after a newer one.
    template <typename Work>
    Task<> RunAfresh(Work work)
    {
        const SharedTask<> before = _running;
        co_await WaitUntil([&before] { return !before.IsUnderWay(); });
        co_await Run(work);
    }

    /// Does nothing when the last refresh succeeded less than that many seconds ago; one under way is joined. A refresh that didn't
    /// begin after `news` knows nothing of it and counts as none.
    template <typename Work>
    Task<> RunIfOlderThan(const Work& work, double seconds, double news)
    {
        if (_beganAt <= news)
            return RunAfresh(work);
        return !_running.IsUnderWay() && Clock::Real() - *_doneAt < seconds ? Nothing() : Run(work);
    }

    /// Nobody joins what is under way any more, nor relies on what has been loaded.
    void Forget() { *this = SingleFlight(); }

private:
    static Task<> Nothing() { co_return; }

    static Task<> Track(Task<> work, std::shared_ptr<double> doneAt)
    {
        co_await std::move(work);
        *doneAt = Clock::Real();
    }

    static constexpr double Never = -std::numeric_limits<double>::infinity();

    SharedTask<> _running;
    double _beganAt = Never;
    std::shared_ptr<double> _doneAt = std::make_shared<double>(Never);
};

}
