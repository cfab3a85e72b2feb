#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace Zuvo::Platform
{

/// Turns speech into a quarter of its size, 8 KB a second, in frames of 40 ms (IMA ADPCM). A frame begins with the state it
/// was made from, so each can be read alone, whatever got lost before it.
class VoiceCodec
{
public:
    static constexpr int SampleRate = 16000;
    static constexpr int FrameSamples = 640;
    static constexpr int HeaderBytes = 3;
    static constexpr int EncodedBytes = HeaderBytes + FrameSamples / 2;

    using Frame = std::array<int16_t, FrameSamples>;
    using Encoded = std::array<uint8_t, EncodedBytes>;

    /// With every burst of talk.
    void Reset() { _state = {}; }
    void Encode(const Frame& frame, Encoded& out);
    /// False for anything but one whole frame; `out` stays as it was then.
    static bool Decode(std::span<const uint8_t> data, Frame& out);

private:
    /// What both ends know of the wave so far.
    struct State
    {
        int Predictor = 0;    ///< The last sample, as the other end hears it.
        int Index = 0;        ///< Into the table of steps: how much the wave moves now.

        int Encode(int sample);
        int16_t Decode(int code);
    };

    State _state;
};

/// How loud speech is: 1 for a square wave at full scale.
float VoiceLevel(std::span<const int16_t> samples);

}
