#pragma once

#include <algorithm>
#include <cstddef>

namespace Zuvo::Wire
{

/// Feeds a long transfer into a link so that everything else still gets through at once: never more under way than part of
/// ENet's window, no bursts, and slower as soon as the round trip grows, which means that data queues up somewhere on the way.
class BulkPacer
{
public:
    /// Bytes that may go out now; a packet may overdraw them.
    double Allowance(double now, double roundTrip, size_t underWay)
    {
        const double elapsed = std::min(now - _last, 0.1);
        _last = now;
        _shortest = roundTrip < _shortest ? roundTrip : _shortest + (roundTrip - _shortest) * elapsed / Forget;
        if (now >= _review)
        {
            _review = now + std::max(roundTrip, 0.05);
            const double queue = roundTrip - _shortest, accepted = 0.02 + 0.15 * _shortest;
            _window = std::clamp(_window + Step * std::clamp(1.0 - queue / accepted, -2.0, 1.0), MinWindow, MaxWindow);
        }
        const double rate = std::min(_window / (roundTrip + 0.01), MaxRate);
        _allowance = std::min(_allowance + elapsed * rate, rate * BurstSeconds);
        return static_cast<double>(underWay) < _window ? _allowance : 0.0;
    }
    void Spend(size_t bytes) { _allowance -= static_cast<double>(bytes); }

private:
    static constexpr double MinWindow = 5000;
    static constexpr double MaxWindow = 44000;    ///< ENet has at most 64 KB under way; the rest is for the game.
    static constexpr double Step = 3000;          ///< The change of pace with each round trip.
    static constexpr double MaxRate = 1'000'000;
    static constexpr double BurstSeconds = 0.01;    ///< Twice the time between two looks at the queue.
    static constexpr double Forget = 30.0;          ///< Seconds until a new route's longer round trip counts as normal.

    double _window = 12000;
    double _allowance = 0.0;
    double _shortest = 10.0;
    double _last = 0.0;
    double _review = 0.0;
};

}
