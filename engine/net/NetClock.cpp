#include "engine/net/NetClock.h"

#include <algorithm>
#include <cmath>

namespace Zuvo
{

namespace
{

/// Larger errors are not smoothed away but jumped over; less than half a second of strange stamps is a stall on the way.
constexpr double Jump = 0.25;
constexpr int StrangeInARow = 15;
constexpr int MemorySamples = 64;
constexpr double LeadSeconds = 2.0;
/// A clock runs this much fast or slow to correct itself.
constexpr double MaxSlew = 0.05;

}

void NetClock::Hand::Advance(double now, double elapsed, double target)
{
    const double error = target - Offset;
    if (error > Jump)
        Offset = target;
    else if (error < -Jump)
        Offset -= elapsed * 0.5;
    else
        Offset += std::clamp(error * std::min(elapsed * 2.0, 1.0), -MaxSlew * elapsed, MaxSlew * elapsed);
    Reading = std::max(Reading, now + Offset);
}

void NetClock::Hand::Set(double now, double target)
{
    Offset = target;
    Reading = now + target;
}

void NetClock::Sample(double stamp, double arrived)
{
    const double offset = stamp - arrived;
    if (_samples == 0 || (std::abs(offset - _offset) > Jump && ++_strange > StrangeInARow))
    {
        _offset = offset;
        _strange = 0;
        if (_samples++ == 0)
        {
            _server.Set(_now, _offset);
            _local.Set(_now, _offset + _lead);
        }
        return;
    }
    if (std::abs(offset - _offset) > Jump)
        return;
    _strange = 0;
    _samples = std::min(_samples + 1, MemorySamples);
    _offset += (offset - _offset) / _samples;
}

void NetClock::Advance(double now, double lead)
{
    const double elapsed = now - _now;
    _now = now;
    // Round trips are measured one by one; their mean is what commands need.
    _lead += (lead - _lead) * (_samples == 0 ? 1.0 : std::min(elapsed / LeadSeconds, 1.0));
    _server.Advance(now, elapsed, _offset);
    _local.Advance(now, elapsed, _offset + _lead);
}

}
