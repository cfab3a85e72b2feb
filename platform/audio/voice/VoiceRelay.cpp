#include "platform/audio/voice/VoiceRelay.h"

#include <unordered_map>

#include <fmt/format.h>

#include "base/Allowance.h"
#include "engine/world/World.h"
#include "platform/audio/voice/VoiceCodec.h"

namespace Zuvo::Platform
{

namespace
{

std::unordered_map<uint64_t, Allowance> Allowances;    // packets, by client

}

bool VoiceRelay::Accept(uint64_t clientId, const VoicePacket& packet)
{
    const bool accepted = packet.Length == VoiceCodec::EncodedBytes &&
                          Allowances.try_emplace(clientId, Burst, PacketsPerSecond).first->second.Take(Clock::Real());
    _dropped += !accepted;
    return accepted;
}

void VoiceRelay::Forget(uint64_t clientId)
{
    Allowances.erase(clientId);
}

std::string VoiceRelay::Summary()
{
    return fmt::format("voice relayed {}, dropped {}", _relayed, _dropped);
}

}
