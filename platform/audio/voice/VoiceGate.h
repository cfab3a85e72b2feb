#pragma once

#include <cstdint>
#include <span>

namespace Zuvo::Platform
{

/// Tells speech from the silence of a room, frame by frame.
class VoiceGate
{
public:
    float OpenLevel = 0.02f;
    float CloseLevel = 0.012f;     ///< Lower than what opens it, or soft syllables would chop it.
    int HangoverFrames = 10;       ///< Quiet frames that close it. Pauses between words are shorter.

    /// Whether this frame should be heard.
    bool Feed(std::span<const int16_t> frame);
    void Reset();

    bool Open() const { return _open; }
    float LastLevel() const { return _lastLevel; }

private:
    int _quiet = 0;
    bool _open = false;
    float _lastLevel = 0.0f;
};

}
