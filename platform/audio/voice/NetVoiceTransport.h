#pragma once

#include <functional>

#include "platform/audio/voice/VoiceInterfaces.h"
#include "platform/audio/voice/VoicePacket.h"

namespace Zuvo::Platform
{

/// Sends voices over the game's connection: out as calls of this player's object, in as calls of the others'.
class NetVoiceTransport final : public IVoiceTransport
{
public:
    /// `connected` says whether the client is connected and has its player object; `speak` is its call to the server.
    NetVoiceTransport(std::function<bool()> connected, std::function<void(const VoicePacket&)> speak);
    ~NetVoiceTransport() override;

    bool Connected() const override { return _connected(); }
    void Send(uint16_t seq, uint8_t flags, std::span<const uint8_t> data) override;

    /// For a player object that is told what its player says. Nothing without a transport.
    static void Deliver(const std::string& userId, const VoicePacket& packet);

private:
    inline static NetVoiceTransport* _instance = nullptr;

    std::function<bool()> _connected;
    std::function<void(const VoicePacket&)> _speak;
};

}
