#pragma once

#include "platform/audio/voice/VoiceInterfaces.h"

namespace Zuvo::Platform
{

/// A test voice for bots and for machines without a microphone: a short chord every few seconds, at the pace of real speech.
class SynthSpeechSource final : public ISpeechSource
{
public:
    /// A pace of its own, so that bots don't talk in chorus.
    SynthSpeechSource();
    /// 0 for the quickest talker, 1 for the slowest.
    explicit SynthSpeechSource(double cadence);

    /// Seconds from one chord to the next.
    double Period() const { return _period; }

    VoiceState State() const override { return _live ? VoiceState::Live : VoiceState::Off; }
    void Start() override;
    void Stop() override { _live = false; }
    int Read(std::span<int16_t> out) override;

private:
    double _period;
    bool _live = false;
    double _startedAt = 0.0;
    int64_t _produced = 0;    ///< Since the start.
    int64_t _phase = 0;       ///< Runs on over stops.
};

}
