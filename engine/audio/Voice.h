#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <span>

#include "engine/audio/SoundClip.h"

namespace Zuvo
{

/// What all voices of one source have in common. The main thread changes it while they sound.
struct VoiceControls
{
    std::atomic<float> Left = 1.0f;     ///< Gain of each channel.
    std::atomic<float> Right = 1.0f;
    std::atomic<float> Pitch = 1.0f;    ///< 2 plays twice as fast and an octave higher.

private:
    friend class Mixer;

    bool IsHeard() const { return _fromLeft != 0.0f || _fromRight != 0.0f || _toLeft != 0.0f || _toRight != 0.0f; }

    // The audio thread's: the gains at both ends of the last block they were heard in.
    float _fromLeft = 0.0f, _fromRight = 0.0f;
    float _toLeft = 0.0f, _toRight = 0.0f;
    int64_t _block = -2;
};

/// Writes over a voice's samples before they get their volume. It runs on the audio thread: it allocates nothing and never
/// waits for long.
using VoiceFilter = std::function<void(std::span<float>)>;

struct VoiceStart
{
    SoundClipPtr Clip;
    std::shared_ptr<VoiceControls> Controls;
    float Scale = 1.0f;      ///< Product of the controls' gains.
    bool Loops = false;
    int64_t Position = 0;    ///< First sample.
    /// By the mixer's clock, to the sample; 0 for at once. A voice that comes too late begins where it would be by now.
    double At = 0.0;
    VoiceFilter Filter;
};

/// One playing of a clip. The main thread holds it to ask and to stop; once over it stays over.
class Voice
{
public:
    bool IsPlaying() const { return !_cut.load(std::memory_order_relaxed) && !_done.load(std::memory_order_acquire); }
    const SoundClipPtr& Clip() const { return _start.Clip; }
    /// The sample it had reached a moment ago.
    int64_t Position() const { return _shown.load(std::memory_order_relaxed); }
    void SetLooping(bool looping) { _loops.store(looping, std::memory_order_relaxed); }
    /// Ends it without a click. Its filter has run for the last time when this returns.
    void Stop();

private:
    friend class Mixer;

    VoiceStart _start;    ///< Left alone from the start until it is done.
    std::atomic<bool> _loops = false;
    std::atomic<bool> _cut = false;
    std::atomic<bool> _filtering = false;
    std::atomic<bool> _done = true;
    std::atomic<int64_t> _shown = 0;

    // The audio thread's.
    int64_t _position = 0;
    /// Part of a sample, counted in 1 / (output rate · 65536): whole numbers don't drift, not even in hours.
    uint64_t _fraction = 0;
    bool _begun = false;
    float _lastLeft = 0.0f, _lastRight = 0.0f;
    Voice* _next = nullptr;
};

}
