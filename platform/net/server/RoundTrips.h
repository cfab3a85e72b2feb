#pragma once

#include "platform/net/server/SessionPlayers.h"

namespace Zuvo::Platform
{

/// How far away the people of a session are, for its log and its result.
class RoundTrips
{
public:
    static constexpr double RttSampleEvery = 2.0;
    static constexpr double RttLogEvery = 30.0;
    static constexpr int RttSlowMs = 150;

    RoundTrips(const HostedSession& session, const SessionPlayers& players) : _session(session), _players(players) {}

    /// Each frame.
    void SampleRtt();
    void AttachRtt(GameOutcome& outcome) const;
    void LogRtt() const;

private:
    /// Outlives reconnections.
    struct RttRecord
    {
        std::string Name;
        double Sum = 0.0;    ///< Milliseconds.
        int Max = 0;
        int Samples = 0;

        double Average() const { return RoundToInt(Sum / Samples); }
    };

    const HostedSession& _session;
    const SessionPlayers& _players;
    std::map<std::string, RttRecord, std::less<>> _records;
    double _nextSample = 0.0;
    double _nextLog = 0.0;
};

}
