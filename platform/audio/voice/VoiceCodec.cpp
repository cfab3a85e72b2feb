#include "platform/audio/voice/VoiceCodec.h"

#include <algorithm>
#include <cmath>

namespace Zuvo::Platform
{

namespace
{

/// By the code just sent: large ones widen the steps.
constexpr int IndexTable[16] = {-1, -1, -1, -1, 2, 4, 6, 8, -1, -1, -1, -1, 2, 4, 6, 8};

constexpr int StepTable[89] = {
    7,     8,     9,     10,    11,    12,    13,    14,    16,    17,    19,    21,    23,    25,    28,    31,    34,    37,
    41,    45,    50,    55,    60,    66,    73,    80,    88,    97,    107,   118,   130,   143,   157,   173,   190,   209,
    230,   253,   279,   307,   337,   371,   408,   449,   494,   544,   598,   658,   724,   796,   876,   963,   1060,  1166,
    1282,  1411,  1552,  1707,  1878,  2066,  2272,  2499,  2749,  3024,  3327,  3660,  4026,  4428,  4871,  5358,  5894,  6484,
    7132,  7845,  8630,  9493,  10442, 11487, 12635, 13899, 15289, 16818, 18500, 20350, 22385, 24623, 27086, 29794, 32767};

constexpr int LastIndex = 88;
constexpr int Below = 8;    ///< Bit of a code whose sample lies under the prediction.

}

int VoiceCodec::State::Encode(int sample)
{
    int step = StepTable[Index], distance = sample - Predictor, code = 0;
    if (distance < 0)
    {
        code = Below;
        distance = -distance;
    }
    for (int bit = 4; bit != 0; bit >>= 1, step >>= 1)
        if (distance >= step)
        {
            code |= bit;
            distance -= step;
        }
    Decode(code);
    return code;
}

int16_t VoiceCodec::State::Decode(int code)
{
    const int step = StepTable[Index];
    const int distance = (step >> 3) + (code & 4 ? step : 0) + (code & 2 ? step >> 1 : 0) + (code & 1 ? step >> 2 : 0);
    Predictor = std::clamp(code & Below ? Predictor - distance : Predictor + distance, -32768, 32767);
    Index = std::clamp(Index + IndexTable[code], 0, LastIndex);
    return static_cast<int16_t>(Predictor);
}

void VoiceCodec::Encode(const Frame& frame, Encoded& out)
{
    out[0] = static_cast<uint8_t>(_state.Predictor);
    out[1] = static_cast<uint8_t>(_state.Predictor >> 8);
    out[2] = static_cast<uint8_t>(_state.Index);
    for (size_t i = 0; i < FrameSamples; i += 2)
    {
        const int low = _state.Encode(frame[i]), high = _state.Encode(frame[i + 1]);
        out[HeaderBytes + i / 2] = static_cast<uint8_t>(low | high << 4);
    }
}

bool VoiceCodec::Decode(std::span<const uint8_t> data, Frame& out)
{
    if (data.size() != EncodedBytes || data[2] > LastIndex)
        return false;
    State state{static_cast<int16_t>(data[0] | data[1] << 8), data[2]};
    for (size_t i = 0; i < FrameSamples; i += 2)
    {
        const int codes = data[HeaderBytes + i / 2];
        out[i] = state.Decode(codes & 0x0F);
        out[i + 1] = state.Decode(codes >> 4);
    }
    return true;
}

float VoiceLevel(std::span<const int16_t> samples)
{
    double sum = 0.0;
    for (const int16_t s : samples)
        sum += s / 32768.0 * (s / 32768.0);
    return samples.empty() ? 0.0f : static_cast<float>(std::sqrt(sum / static_cast<double>(samples.size())));
}

}
