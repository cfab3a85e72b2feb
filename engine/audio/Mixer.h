#pragma once

#include <vector>

#include "engine/audio/Voice.h"

namespace Zuvo
{

/// Turns voices into one stereo stream. The main thread starts and steers them; the audio device's thread calls Render,
/// which never allocates, frees or waits. The stream depends on nothing but the voices, so it may be made at any speed.
class Mixer
{
public:
    explicit Mixer(int rate) : _rate(rate) {}

    // Main thread
    int Rate() const { return _rate; }
    /// Seconds of sound handed out so far: the time by which starts are planned.
    double Clock() const { return _clockBase + static_cast<double>(_frames.load(std::memory_order_acquire)) / _rate; }
    std::shared_ptr<Voice> Start(VoiceStart start);
    /// Ends all voices of these controls.
    void Stop(const VoiceControls& controls);
    /// Lets go of what ended voices held.
    void Collect();
    /// Only while nothing renders: everything goes on from its place.
    void SetRate(int rate);

    // Audio thread
    /// Left, right, left...
    void Render(std::span<float> stereo);

private:
    static constexpr int BlockFrames = 512;
    static constexpr int MaxSpeed = 16;    ///< Samples of a clip for one of the output.

    void TakeStarted();
    void RenderBlock(int frames);
    /// These say false when the voice is over, and Begin also when it is not due yet.
    bool RenderVoice(Voice& voice, int frames);
    bool Begin(Voice& voice, uint64_t step, int frames, int& first);
    bool Filter(Voice& voice, std::span<float> samples) const;

    void ReadGains(VoiceControls& controls) const;
    void Mix(Voice& voice, int first, int last, int frames, bool midWave);
    /// A voice that begins or ends in the middle of a wave leaves a step in the mix: it would click, so it fades away.
    void FadeStep(float left, float right, int first, int frames);

    // Places in clips, in whole samples and fractions of them
    uint64_t Step(const Voice& voice) const;
    int FramesLeft(const Voice& voice, uint64_t step, int atMost) const;
    void Advance(Voice& voice, uint64_t fractions) const;
    void Resample(const Voice& voice, uint64_t step, std::span<float> out);
    const float* Samples(const Voice& voice, int64_t first, int count);
    /// How many fractions make a sample.
    uint64_t Whole() const { return static_cast<uint64_t>(_rate) << 16; }

    int _rate;
    double _clockBase = 0.0;
    std::atomic<int64_t> _frames = 0;
    std::vector<std::shared_ptr<Voice>> _voices;    ///< The main thread's: all there are. Ended ones serve again.
    std::atomic<Voice*> _started = nullptr;         ///< On their way to the audio thread, newest first.

    // The audio thread's.
    Voice* _playing = nullptr;
    int64_t _block = 0;
    float _stepLeft = 0.0f, _stepRight = 0.0f;    ///< What FadeStep has left to fade.
    float _left[BlockFrames], _right[BlockFrames], _mono[BlockFrames];
    float _window[BlockFrames * MaxSpeed + 16];
};

}
