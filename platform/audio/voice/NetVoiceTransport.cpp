#include "platform/audio/voice/NetVoiceTransport.h"

#include <algorithm>

namespace Zuvo::Platform
{

NetVoiceTransport::NetVoiceTransport(std::function<bool()> connected, std::function<void(const VoicePacket&)> speak)
    : _connected(std::move(connected)), _speak(std::move(speak))
{
    _instance = this;
}

NetVoiceTransport::~NetVoiceTransport()
{
    if (_instance == this)
        _instance = nullptr;
}

void NetVoiceTransport::Send(uint16_t seq, uint8_t flags, std::span<const uint8_t> data)
{
    if (data.empty() || data.size() > VoicePacket::MaxBytes || !Connected())
        return;
    VoicePacket packet{.Seq = seq, .Flags = flags, .Length = static_cast<uint16_t>(data.size())};
    std::ranges::copy(data, packet.Data.begin());
    _speak(packet);
}

void NetVoiceTransport::Deliver(const std::string& userId, const VoicePacket& packet)
{
    if (_instance && packet.Length > 0)
        _instance->Received.Raise(userId, packet.Seq, packet.Flags, packet.Payload());
}

}
