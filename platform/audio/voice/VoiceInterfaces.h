#pragma once

#include <span>
#include <string>

#include "base/Event.h"
#include "platform/audio/voice/VoiceCodec.h"

/// What the voice service stands between: somewhere speech comes from, a way to the others, and the ears of the player.
namespace Zuvo::Platform
{

enum class VoiceState : uint8_t
{
    Off,
    NoDevice,
    NoPermission,
    Starting,
    Live,
    Error
};

/// Speech at VoiceCodec::SampleRate.
class ISpeechSource
{
public:
    virtual ~ISpeechSource() = default;
    virtual VoiceState State() const = 0;
    /// May take a while: Starting first, then Live.
    virtual void Start() = 0;
    /// Lets go of the device.
    virtual void Stop() = 0;
    /// What came since the last read, as far as there is room; says how much.
    virtual int Read(std::span<int16_t> out) = 0;
};

class IVoiceTransport
{
public:
    virtual ~IVoiceTransport() = default;
    virtual bool Connected() const = 0;
    /// May get lost.
    virtual void Send(uint16_t seq, uint8_t flags, std::span<const uint8_t> data) = 0;

    /// User, number, flags, data.
    Event<const std::string&, uint16_t, uint8_t, std::span<const uint8_t>> Received;
};

class IVoiceSink
{
public:
    virtual ~IVoiceSink() = default;
    virtual void Play(const std::string& userId, uint16_t seq, bool first, const VoiceCodec::Frame& pcm) = 0;
    virtual void SetVolume(float volume) = 0;
    /// Silences one speaker at once.
    virtual void Forget(const std::string& userId) = 0;
    virtual void Clear() = 0;
};

}
