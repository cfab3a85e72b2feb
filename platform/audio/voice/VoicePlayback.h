#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>

#include "engine/audio/AudioSource.h"
#include "platform/audio/voice/JitterBuffer.h"
#include "platform/audio/voice/VoiceInterfaces.h"

namespace Zuvo::Platform
{

class VoiceService;

/// One remote player's voice. The sound device's thread takes frames out of the jitter buffer as it needs them and brings
/// them to its own rate.
class VoiceSpeaker final : public Component
{
public:
    /// The clip is silence at the device's rate, for as long as the speaker is there: the voice is written over it.
    VoiceSpeaker(SoundClipPtr silence, float volume) : _silence(std::move(silence)), _volume(volume) {}

    void Put(uint16_t seq, bool first, const VoiceCodec::Frame& pcm);
    void SetVolume(float volume);
    /// The sound device has another rate now.
    void Reconfigure(SoundClipPtr silence);
    /// Stops until the next frame, which begins anew.
    void Rest();

    double LastFrameAt() const { return _lastFrameAt; }
    AudioSource& Source() const { return *_source; }

    void Created() override;

private:
    /// What both threads touch, each under the lock. The source's filter holds on to it.
    struct Stream
    {
        std::mutex Gate;
        JitterBuffer Buffer;
        VoiceCodec::Frame Current{}, Next{};    ///< Next is there to draw the line into it.
        double Position = 0.0;                  ///< In the current frame.
        double Step = 1.0;                      ///< Samples of speech for one of the device.

        void Render(std::span<float> out);
    };

    SoundClipPtr _silence;
    float _volume;
    std::shared_ptr<Stream> _stream = std::make_shared<Stream>();
    AudioSource* _source = nullptr;
    double _lastFrameAt = 0.0;
};

/// The voices of all others. Plays them even while the game is muted: muting a game doesn't mute people.
class VoicePlayback final : public Component, public IVoiceSink
{
public:
    static constexpr double IdleSeconds = 4.0;    ///< Silence after which a speaker's playback rests.

    /// Becomes the service's sink for as long as it lives.
    explicit VoicePlayback(std::shared_ptr<VoiceService> service) : _service(std::move(service)) {}

    void Play(const std::string& userId, uint16_t seq, bool first, const VoiceCodec::Frame& pcm) override;
    void SetVolume(float volume) override;
    void Forget(const std::string& userId) override;
    void Clear() override;

    VoiceSpeaker* SpeakerOf(const std::string& userId) const;

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    /// One second at the device's rate.
    SoundClipPtr Silence();

    std::shared_ptr<VoiceService> _service;
    std::map<std::string, Ref<VoiceSpeaker>> _speakers;
    SoundClipPtr _silence;
    float _volume = 1.0f;
    Subscription _deviceChanged;
};

/// Runs the voice service with the frames of the app. In the background nobody listens in: the microphone rests.
class VoicePump final : public Component
{
public:
    explicit VoicePump(std::shared_ptr<VoiceService> service) : _service(std::move(service)) {}

    void Update() override;
    void Paused(bool paused) override;
    void Destroyed() override;

private:
    std::shared_ptr<VoiceService> _service;
    bool _paused = false;
};

}
