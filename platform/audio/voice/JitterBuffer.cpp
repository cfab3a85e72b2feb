#include "platform/audio/voice/JitterBuffer.h"

#include <algorithm>
#include <utility>

namespace Zuvo::Platform
{

void JitterBuffer::Put(uint16_t seq, const VoiceCodec::Frame& pcm, bool first)
{
    const int ahead = Ahead(seq);
    const bool movedOn = ahead < 0 && _missRun >= 2;    // The speaker's numbers have: the frame isn't late.
    if (first || !_active || movedOn || ahead > ResetGapFrames)
        Begin(seq);
    else if (ahead < 0 || (ahead <= ReorderWindow && SlotOf(seq).Full))
    {
        ++_dropped;
        return;
    }
    else if (ahead > ReorderWindow)
        SkipTo(static_cast<uint16_t>(seq - ReorderWindow));
    SlotOf(seq) = {true, pcm};
}

PulledFrame JitterBuffer::Pull(VoiceCodec::Frame& out)
{
    out.fill(0);
    if (!_active || (!_primed && Queued() < PrimeFrames))
        return PulledFrame::Silence;
    _primed = true;

    Slot& slot = SlotOf(_next++);
    if (slot.Full)
    {
        out = _last = slot.Pcm;
        slot.Full = false;
        _haveLast = true;
        _missRun = 0;
        ++_played;
        return PulledFrame::Played;
    }
    if (++_missRun >= ResetGapFrames)
        Clear();
    else if (_missRun == 1 && _haveLast)
    {
        std::ranges::transform(_last, out.begin(), [](int16_t s) { return static_cast<int16_t>(s / 2); });
        ++_concealed;
        return PulledFrame::Concealed;
    }
    return PulledFrame::Silence;
}

void JitterBuffer::Clear()
{
    for (Slot& slot : _slots)
        slot.Full = false;
    _active = _primed = _haveLast = false;
    _missRun = 0;
}

int JitterBuffer::Queued() const
{
    return static_cast<int>(std::ranges::count_if(_slots, &Slot::Full));
}

void JitterBuffer::Begin(uint16_t seq)
{
    Clear();
    _next = seq;
    _active = true;
}

void JitterBuffer::SkipTo(uint16_t seq)
{
    for (; _next != seq; ++_next)
        if (std::exchange(SlotOf(_next).Full, false))
            ++_dropped;
}

}
