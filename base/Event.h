#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Zuvo
{

/// Ends one subscription when it is destroyed or reset. Outliving the event is harmless.
class Subscription
{
public:
    Subscription() = default;
    explicit Subscription(std::weak_ptr<bool> active) : _active(std::move(active)) {}
    Subscription(Subscription&& other) noexcept : _active(std::exchange(other._active, {})) {}
    Subscription& operator=(Subscription&& other) noexcept
    {
        Reset();
        _active = std::exchange(other._active, {});
        return *this;
    }
    ~Subscription() { Reset(); }

    void Reset()
    {
        if (const auto active = _active.lock())
            *active = false;
        _active.reset();
    }

private:
    std::weak_ptr<bool> _active;
};

/// Handlers run in the order of their subscription, on the thread that raises: the main one. While the event is being
/// raised a handler may subscribe, unsubscribe itself or others, raise again, or destroy the event's owner.
template <typename... Args>
class Event
{
public:
    using Handler = std::function<void(Args...)>;

    [[nodiscard]] Subscription Subscribe(Handler handler)
    {
        auto active = std::make_shared<bool>(true);
        _entries->push_back({active, std::make_shared<Handler>(std::move(handler))});
        return Subscription(active);
    }

    /// For subscribers that live as long as the event.
    void Always(Handler handler) { _entries->push_back({std::make_shared<bool>(true), std::make_shared<Handler>(std::move(handler))}); }

    void Raise(Args... args) const
    {
        const auto entries = _entries;
        for (size_t i = 0, count = entries->size(); i < count && i < entries->size(); ++i)
        {
            const Entry entry = (*entries)[i];
            if (*entry.Active)
                (*entry.Call)(args...);
        }
        if (entries.use_count() <= 2)
            std::erase_if(*entries, [](const Entry& e) { return !*e.Active; });
    }

private:
    struct Entry
    {
        std::shared_ptr<bool> Active;
        std::shared_ptr<Handler> Call;
    };

    std::shared_ptr<std::vector<Entry>> _entries = std::make_shared<std::vector<Entry>>();
};

}
