#include "platform/core/MainThread.h"

#include <deque>
#include <mutex>

#include "base/LogOutput.h"
#include "engine/world/Object.h"

namespace Zuvo::Platform
{

namespace
{

std::mutex Guard;
std::deque<std::function<void()>> Queue;
Ref<MainThread> Pump;

std::function<void()> TakeOldest()
{
    const std::lock_guard lock(Guard);
    if (Queue.empty())
        return nullptr;
    auto action = std::move(Queue.front());
    Queue.pop_front();
    return action;
}

}

void MainThread::Ensure(Object& host)
{
    if (!Pump)
        Pump = host.Add<MainThread>();
}

void MainThread::Post(std::function<void()> action)
{
    if (!action)
        return;
    const std::lock_guard lock(Guard);
    Queue.push_back(std::move(action));
}

void MainThread::Update()
{
    for (int i = 0; i < ActionsPerFrame; ++i)
    {
        const auto action = TakeOldest();
        if (!action)
            return;
        try
        {
            action();
        }
        catch (const std::exception& failure)
        {
            LogLine(LogLevel::Error, failure.what());
        }
    }
}

}
