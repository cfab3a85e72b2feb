#pragma once

#include <array>

#include "platform/audio/voice/VoiceCodec.h"

namespace Zuvo::Platform
{

enum class PulledFrame : uint8_t
{
    Silence,
    Played,
    Concealed    ///< Lost: the frame before it, at half its volume.
};

/// Puts one speaker's frames back into order and holds them until it is their time. Numbers wrap.
class JitterBuffer
{
public:
    static constexpr int PrimeFrames = 2;        ///< Speech starts once this many have come. With fewer, every late frame tears a hole.
    static constexpr int ReorderWindow = 8;      ///< A frame further ahead pulls the play position after it.
    static constexpr int ResetGapFrames = 25;    ///< A longer jump or silence ends the burst.

    /// `first` begins a burst of talk.
    void Put(uint16_t seq, const VoiceCodec::Frame& pcm, bool first);
    /// The next 40 ms.
    PulledFrame Pull(VoiceCodec::Frame& out);
    void Clear();

    /// How far a number lies ahead of what plays next; negative once it is too late.
    int Ahead(uint16_t seq) const { return static_cast<int16_t>(seq - _next); }
    /// A burst is under way.
    bool Active() const { return _active; }
    int Queued() const;

    // Since the beginning
    int Played() const { return _played; }
    int Concealed() const { return _concealed; }
    int Dropped() const { return _dropped; }

private:
    /// All that wait lie within the window ahead, so their numbers find them a place of their own.
    struct Slot
    {
        bool Full = false;
        VoiceCodec::Frame Pcm;
    };
    static constexpr int SlotCount = 16;
    static_assert(SlotCount > ReorderWindow && 65536 % SlotCount == 0);

    Slot& SlotOf(uint16_t seq) { return _slots[seq % SlotCount]; }
    void Begin(uint16_t seq);
    void SkipTo(uint16_t seq);

    std::array<Slot, SlotCount> _slots;
    VoiceCodec::Frame _last{};
    bool _active = false;
    bool _primed = false;
    bool _haveLast = false;
    uint16_t _next = 0;
    int _missRun = 0;
    int _played = 0, _concealed = 0, _dropped = 0;
};

}
