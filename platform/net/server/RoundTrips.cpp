#include "platform/net/server/RoundTrips.h"

#include <fmt/format.h>

#include "platform/core/Log.h"

namespace Zuvo::Platform
{

void RoundTrips::SampleRtt()
{
    const double now = _session.Now();
    if (now < _nextSample)
        return;
    _nextSample = now + RttSampleEvery;
    const bool logs = now >= _nextLog;
    if (logs)
        _nextLog = now + RttLogEvery;
    for (const auto& [clientId, identity] : _players.ByClient())
    {
        const int rtt = identity->Connected && !identity->IsBot ? _session.Net.RoundTripMs(clientId) : 0;
        if (rtt == 0)
            continue;
        RttRecord& record = _records[identity->UserId];
        record.Name = identity->DisplayName.empty() ? Log::Short(identity->UserId) : identity->DisplayName;
        record.Sum += rtt;
        record.Max = std::max(record.Max, rtt);
        ++record.Samples;
        if (logs && rtt > RttSlowMs)
            Log::Info(fmt::format("[net] {} rtt {} ms", record.Name, rtt));
    }
}

void RoundTrips::AttachRtt(GameOutcome& outcome) const
{
    for (PlayerOutcome& player : outcome.Players)
        if (const auto found = _records.find(player.UserId); found != _records.end())
        {
            player.Stats["rttMs"] = found->second.Average();
            player.Stats["rttMaxMs"] = found->second.Max;
        }
}

void RoundTrips::LogRtt() const
{
    for (const auto& [userId, record] : _records)
        Log::Info(fmt::format("[net] {}: rtt avg {} ms, max {} ms, {} samples (user {})", record.Name, record.Average(), record.Max,
                              record.Samples, Log::Short(userId)));
}

}
