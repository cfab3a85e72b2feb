#pragma once

#include "engine/net/NetManager.h"

namespace Zuvo::Platform
{

/// How far away the game server is, measured twice a second while a session is connected. Milliseconds; all 0 without one.
class NetQuality
{
public:
    static constexpr double SampleEvery = 0.5;
    static constexpr int MostRtt = 60000;

    static bool Connected() { return _connected; }
    /// The latest measurement.
    static int Rtt() { return _rtt; }
    static int AverageRtt();
    static int MaxRtt() { return _maxRtt; }
    static int Samples() { return _samples; }

    /// Each frame: the session coordinator does it.
    static void Tick(const NetManager& net);
    static void Reset();

private:
    inline static bool _connected = false;
    inline static int _rtt = 0;
    inline static int _maxRtt = 0;
    inline static int _samples = 0;
    inline static double _sum = 0.0;
    inline static double _nextSample = 0.0;
};

}
