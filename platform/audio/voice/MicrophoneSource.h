#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/audio/Microphone.h"
#include "platform/audio/voice/Resampler.h"
#include "platform/audio/voice/VoiceInterfaces.h"

namespace Zuvo::Platform
{

/// The player's microphone. Asks for the permission when it is first started, and copes with devices that record at another
/// rate or, for a start, nothing at all, as some phones do while they cancel echoes. Hold it in a shared_ptr: the player may answer
/// after it has gone.
class MicrophoneSource final : public ISpeechSource, public std::enable_shared_from_this<MicrophoneSource>
{
public:
    static constexpr double StallSeconds = 2.0;    ///< After this many seconds of nothing the device is tried once more, at 48 kHz.

    VoiceState State() const override { return _state; }
    /// Why it isn't live; empty after a good start.
    const std::string& LastError() const { return _lastError; }

    void Start() override;
    void Stop() override;
    int Read(std::span<int16_t> out) override;

private:
    void Ask();
    void Open();
    void Fail(VoiceState state, std::string why);
    void LookForSound(std::span<const float> heard);
    /// True when it had stalled: there is nothing to read then.
    bool RestartIfStalled(int position);
    std::span<const int16_t> Fetch(int position);

    VoiceState _state = VoiceState::Off;
    std::string _lastError;
    bool _asking = false;
    bool _retried = false;
    bool _cancelsEchoes = true;    ///< Until it turns out that the phone hears nothing then.
    bool _cancels = true;          ///< This recording does.
    int _wantRate = VoiceCodec::SampleRate;

    std::unique_ptr<Microphone> _microphone;
    int _readPos = 0;
    int _lastPos = -1;
    double _lastMoveAt = 0.0;
    double _silence = 0.0;    ///< Seconds of this recording before its first sound.
    bool _hasSound = false;

    std::vector<float> _floats;
    std::vector<int16_t> _shorts;
    std::vector<int16_t> _resampled;
    std::optional<Resampler> _resampler;
};

}
