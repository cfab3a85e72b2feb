#pragma once

#include <algorithm>
#include <chrono>
#include <mutex>
#include <optional>
#include <string>
#include <unordered_map>

namespace Zuvo::Backend
{

/// Lets each sender do a number of things at once, and then a fixed number a second.
class RateLimit
{
public:
    RateLimit(double burst, double perSecond) : _burst(burst), _perSecond(perSecond) {}

    bool Allows(const std::string& sender) { return Wait(sender, 0.0).has_value(); }

    /// Seconds until it is the sender's turn; none, and nothing counted, when that is longer than `patience`.
    std::optional<double> Wait(const std::string& sender, double patience)
    {
        const auto now = std::chrono::steady_clock::now();
        const std::lock_guard lock(_guard);
        if (_senders.size() > 20000)
            std::erase_if(_senders, [&](const auto& one)
                          { return std::chrono::duration<double>(now - one.second.At).count() * _perSecond > _burst; });
        Bucket& bucket = _senders.try_emplace(sender, Bucket{_burst, now}).first->second;
        bucket.Left = std::min(_burst, bucket.Left + std::chrono::duration<double>(now - bucket.At).count() * _perSecond);
        bucket.At = now;
        const double wait = std::max(0.0, 1.0 - bucket.Left) / _perSecond;
        if (wait > patience)
            return std::nullopt;
        bucket.Left -= 1.0;
        return wait;
    }

    /// For costs that are only known afterwards. The sender may run into debt.
    void Charge(const std::string& sender, double amount)
    {
        const std::lock_guard lock(_guard);
        if (const auto found = _senders.find(sender); found != _senders.end())
            found->second.Left -= amount;
    }

private:
    struct Bucket
    {
        double Left;
        std::chrono::steady_clock::time_point At;
    };

    double _burst, _perSecond;
    std::mutex _guard;
    std::unordered_map<std::string, Bucket> _senders;
};

}
