#include "platform/audio/voice/VoiceRelay.h"

#include <unordered_map>

#include <fmt/format.h>

#include "engine/world/World.h"
#include "platform/audio/voice/VoiceCodec.h"

namespace Zuvo::Platform
{

namespace
{

/// Fills up with time; each packet takes one.
struct Bucket
{
    double Tokens = VoiceRelay::Burst;
    double At = Clock::Real();
};

std::unordered_map<uint64_t, Bucket> Buckets;

}

bool VoiceRelay::Accept(uint64_t clientId, const VoicePacket& packet)
{
    const bool accepted = packet.Length == VoiceCodec::EncodedBytes && Allow(clientId);
    _dropped += !accepted;
    return accepted;
}

bool VoiceRelay::Allow(uint64_t clientId)
{
    Bucket& bucket = Buckets[clientId];
    const double now = Clock::Real();
    bucket.Tokens = std::min(Burst, bucket.Tokens + (now - bucket.At) * PacketsPerSecond);
    bucket.At = now;
    if (bucket.Tokens < 1.0)
        return false;
    bucket.Tokens -= 1.0;
    return true;
}

void VoiceRelay::Forget(uint64_t clientId)
{
    Buckets.erase(clientId);
}

std::string VoiceRelay::Summary()
{
    return fmt::format("voice relayed {}, dropped {}", _relayed, _dropped);
}

}
