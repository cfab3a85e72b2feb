#pragma once

#include "engine/net/NetStream.h"

namespace Zuvo::Platform
{

/// One frame of a voice as it travels: number, flags and length in 5 bytes, then the frame.
struct VoicePacket
{
    static constexpr int HeaderBytes = 5;
    static constexpr int MaxBytes = 400;

    uint16_t Seq = 0;
    uint8_t Flags = 0;
    uint16_t Length = 0;    ///< 0 for a packet without data.
    std::array<uint8_t, MaxBytes> Data;

    std::span<const uint8_t> Payload() const { return {Data.data(), Length}; }

    void Serialize(NetStream& s)
    {
        s.Fields(Seq, Flags, Length);
        if (Length > MaxBytes || (s.IsReading() && Length > s.Remaining()))
            Length = 0;
        s.Bytes(Data.data(), Length);
    }
};

}
