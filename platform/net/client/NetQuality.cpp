#include "platform/net/client/NetQuality.h"

namespace Zuvo::Platform
{

int NetQuality::AverageRtt()
{
    return _samples == 0 ? 0 : RoundToInt(_sum / _samples);
}

void NetQuality::Tick(const NetManager& net)
{
    if (!net.IsConnectedClient())
    {
        if (_connected)
            Reset();
        return;
    }
    const double now = net.InWorld().Time();
    if (_connected && now < _nextSample)
        return;
    _nextSample = now + SampleEvery;
    _connected = true;
    const int rtt = std::min(net.RoundTripMs(), MostRtt);
    if (rtt == 0)
        return;
    _rtt = rtt;
    _maxRtt = std::max(_maxRtt, rtt);
    _sum += rtt;
    ++_samples;
}

void NetQuality::Reset()
{
    _connected = false;
    _rtt = _maxRtt = _samples = 0;
    _sum = _nextSample = 0.0;
}

}
