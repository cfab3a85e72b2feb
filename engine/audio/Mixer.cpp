#include "engine/audio/Mixer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <thread>
#include <utility>

#include "base/Math.h"

namespace Zuvo
{

namespace
{

constexpr int Taps = 16, Before = Taps / 2 - 1, Phases = 512;    // Before: taps on samples that lie earlier
constexpr double StepFadeSeconds = 0.003;

/// Weights of the samples around a place between two of them: sinc under a Kaiser window. On a sample they give that sample
/// exactly. Sixteen keep the ghosts of a 9 kHz tone in a 22 kHz clip 41 dB below it; eight would manage 17.
const auto Kernel = []
{
    std::array<std::array<float, Taps>, Phases + 1> kernel{};
    const auto sinc = [](double x) { return x == 0.0 ? 1.0 : std::sin(std::numbers::pi * x) / (std::numbers::pi * x); };
    const auto bessel = [](double x)
    {
        double sum = 1.0, term = 1.0;
        for (int i = 1; i < 30; ++i)
            sum += term *= x * x / (4.0 * i * i);
        return sum;
    };
    for (int phase = 0; phase <= Phases; ++phase)
    {
        double weights[Taps], sum = 0.0;
        for (int tap = 0; tap < Taps; ++tap)
        {
            const double x = tap - Before - static_cast<double>(phase) / Phases, edge = x / (Taps / 2.0);
            const bool onSample = phase % Phases == 0;
            sum += weights[tap] = onSample ? x == 0.0 : sinc(x) * bessel(5.0 * std::sqrt(std::max(1.0 - edge * edge, 0.0)));
        }
        for (int tap = 0; tap < Taps; ++tap)
            kernel[phase][tap] = static_cast<float>(weights[tap] / sum);
    }
    return kernel;
}();

}

void Voice::Stop()
{
    _cut.store(true);
    while (_filtering.load())
        std::this_thread::yield();
}

std::shared_ptr<Voice> Mixer::Start(VoiceStart start)
{
    // Only this list still knows it: nobody would notice that it plays something else.
    const auto unused = [](const std::shared_ptr<Voice>& voice)
    { return voice.use_count() == 1 && voice->_done.load(std::memory_order_acquire); };
    auto found = std::find_if(_voices.begin(), _voices.end(), unused);
    if (found == _voices.end())
        found = _voices.insert(found, std::make_shared<Voice>());
    Voice& voice = **found;

    const bool audible = start.Clip && !start.Clip->Samples.empty();
    voice._start = std::move(start);
    voice._loops = voice._start.Loops;
    voice._cut = false;
    voice._done = !audible;
    voice._position = std::max<int64_t>(voice._start.Position, 0);
    if (audible && voice._start.Loops)
        voice._position %= static_cast<int64_t>(voice._start.Clip->Samples.size());
    voice._shown = voice._position;
    voice._fraction = 0;
    voice._begun = false;
    voice._lastLeft = voice._lastRight = 0.0f;
    if (audible)
    {
        voice._next = _started.load(std::memory_order_relaxed);
        while (!_started.compare_exchange_weak(voice._next, &voice, std::memory_order_release, std::memory_order_relaxed))
            ;
    }
    return *found;
}

void Mixer::Stop(const VoiceControls& controls)
{
    for (const auto& voice : _voices)
        if (voice->_start.Controls.get() == &controls && voice->IsPlaying())
            voice->Stop();
}

void Mixer::Collect()
{
    for (const auto& voice : _voices)
        if (voice->_start.Clip && voice->_done.load(std::memory_order_acquire))
            voice->_start = {};
}

void Mixer::SetRate(int rate)
{
    _clockBase = Clock();
    _frames = 0;
    for (const auto& voice : _voices)
        voice->_fraction = voice->_fraction * static_cast<uint64_t>(rate) / static_cast<uint64_t>(_rate);
    _rate = rate;
}

void Mixer::Render(std::span<float> stereo)
{
    for (size_t done = 0; done < stereo.size() / 2;)
    {
        const int frames = static_cast<int>(std::min<size_t>(BlockFrames, stereo.size() / 2 - done));
        RenderBlock(frames);
        for (int i = 0; i < frames; ++i, ++done)
        {
            stereo[2 * done] = std::clamp(_left[i], -1.0f, 1.0f);
            stereo[2 * done + 1] = std::clamp(_right[i], -1.0f, 1.0f);
        }
        _frames.store(_frames.load(std::memory_order_relaxed) + frames, std::memory_order_release);
    }
}

void Mixer::TakeStarted()
{
    Voice* inOrder = nullptr;
    for (Voice* voice = _started.exchange(nullptr, std::memory_order_acquire); voice;)
    {
        Voice* const next = std::exchange(voice->_next, inOrder);
        inOrder = std::exchange(voice, next);
    }
    Voice** end = &_playing;
    while (*end)
        end = &(*end)->_next;
    *end = inOrder;
}

void Mixer::RenderBlock(int frames)
{
    TakeStarted();
    std::fill_n(_left, frames, 0.0f);
    std::fill_n(_right, frames, 0.0f);
    FadeStep(std::exchange(_stepLeft, 0.0f), std::exchange(_stepRight, 0.0f), 0, frames);
    for (Voice** at = &_playing; *at;)
    {
        Voice* const voice = *at;
        if (RenderVoice(*voice, frames))
        {
            at = &voice->_next;
            continue;
        }
        *at = voice->_next;
        voice->_done.store(true, std::memory_order_release);
    }
    ++_block;
}

bool Mixer::RenderVoice(Voice& voice, int frames)
{
    const uint64_t step = Step(voice);
    int first = 0;
    const bool begins = !voice._begun;
    if (begins && !voice._cut && !Begin(voice, step, frames, first))
        return true;

    const int last = first + FramesLeft(voice, step, frames - first);
    ReadGains(*voice._start.Controls);
    const std::span<float> samples(_mono + first, static_cast<size_t>(last - first));
    const bool heard = voice._start.Controls->IsHeard();
    if (heard || voice._start.Filter)
        Resample(voice, step, samples);
    if (!Filter(voice, samples))
    {
        FadeStep(voice._lastLeft, voice._lastRight, 0, frames);
        return false;
    }

    const bool midWave = begins && (voice._position > 0 || voice._fraction > 0);
    Advance(voice, step * samples.size());
    if (!heard)
        voice._lastLeft = voice._lastRight = 0.0f;
    else if (first < last)
        Mix(voice, first, last, frames, midWave);
    if (last == frames)
        return true;
    FadeStep(voice._lastLeft, voice._lastRight, last, frames);
    return false;
}

bool Mixer::Begin(Voice& voice, uint64_t step, int frames, int& first)
{
    if (voice._start.At > 0.0)
    {
        const int64_t wait = std::llround((voice._start.At - _clockBase) * _rate) - _frames.load(std::memory_order_relaxed);
        if (wait >= frames)
            return false;
        first = static_cast<int>(std::max<int64_t>(wait, 0));
        if (wait < 0)
            Advance(voice, step * static_cast<uint64_t>(-wait));
    }
    return voice._begun = true;
}

int Mixer::FramesLeft(const Voice& voice, uint64_t step, int atMost) const
{
    const auto size = static_cast<int64_t>(voice._start.Clip->Samples.size());
    if (voice._loops.load(std::memory_order_relaxed) || step == 0)
        return atMost;
    if (voice._position >= size)
        return 0;
    const uint64_t left = static_cast<uint64_t>(size - voice._position) * Whole() - voice._fraction;
    return static_cast<int>(std::min<uint64_t>(static_cast<uint64_t>(atMost), (left + step - 1) / step));
}

void Mixer::ReadGains(VoiceControls& controls) const
{
    if (controls._block == _block)
        return;
    // A source that was quiet begins at its volume: a ramp would soften the attack.
    const bool wasQuiet = controls._block != _block - 1;
    const float left = controls.Left.load(std::memory_order_relaxed), right = controls.Right.load(std::memory_order_relaxed);
    controls._fromLeft = wasQuiet ? left : controls._toLeft;
    controls._fromRight = wasQuiet ? right : controls._toRight;
    controls._toLeft = left;
    controls._toRight = right;
    controls._block = _block;
}

bool Mixer::Filter(Voice& voice, std::span<float> samples) const
{
    voice._filtering.store(true);
    const bool goesOn = !voice._cut.load();
    if (goesOn && voice._start.Filter)
        voice._start.Filter(samples);
    voice._filtering.store(false);
    return goesOn;
}

void Mixer::Mix(Voice& voice, int first, int last, int frames, bool midWave)
{
    const VoiceControls& controls = *voice._start.Controls;
    const float scale = voice._start.Scale, part = scale / static_cast<float>(frames);
    const float left = controls._fromLeft * scale, leftRise = (controls._toLeft - controls._fromLeft) * part;
    const float right = controls._fromRight * scale, rightRise = (controls._toRight - controls._fromRight) * part;
    const auto leftAt = [&](int i) { return _mono[i] * (left + leftRise * static_cast<float>(i + 1)); };
    const auto rightAt = [&](int i) { return _mono[i] * (right + rightRise * static_cast<float>(i + 1)); };
    for (int i = first; i < last; ++i)
    {
        _left[i] += leftAt(i);
        _right[i] += rightAt(i);
    }
    if (midWave)
        FadeStep(-leftAt(first), -rightAt(first), first, frames);
    voice._lastLeft = leftAt(last - 1);
    voice._lastRight = rightAt(last - 1);
}

void Mixer::FadeStep(float left, float right, int first, int frames)
{
    // Infinity and NaN must not stay in the mix for good.
    const float size = std::abs(left) + std::abs(right);
    if (!std::isfinite(size) || size < 1e-5f)
        return;
    const auto keep = static_cast<float>(std::exp(-1.0 / (StepFadeSeconds * _rate)));
    for (int i = first; i < frames; ++i)
    {
        _left[i] += left *= keep;
        _right[i] += right *= keep;
    }
    _stepLeft += left;
    _stepRight += right;
}

uint64_t Mixer::Step(const Voice& voice) const
{
    const float wanted = voice._start.Controls->Pitch.load(std::memory_order_relaxed);
    const float pitch = wanted > 0.0f ? std::min(wanted, 8.0f) : 0.0f;
    const uint64_t step = static_cast<uint64_t>(std::lround(pitch * 65536.0f)) * static_cast<uint64_t>(voice._start.Clip->Rate);
    return std::min(step, Whole() * MaxSpeed);
}

void Mixer::Advance(Voice& voice, uint64_t fractions) const
{
    fractions += voice._fraction;
    voice._position += static_cast<int64_t>(fractions / Whole());
    voice._fraction = fractions % Whole();
    if (voice._loops.load(std::memory_order_relaxed))
        voice._position %= static_cast<int64_t>(voice._start.Clip->Samples.size());
    voice._shown.store(voice._position, std::memory_order_relaxed);
}

void Mixer::Resample(const Voice& voice, uint64_t step, std::span<float> out)
{
    if (out.empty())
        return;
    constexpr double Scale = 4294967296.0;
    const double whole = static_cast<double>(Whole());
    auto at = static_cast<uint64_t>(static_cast<double>(voice._fraction) / whole * Scale);
    const auto move = static_cast<uint64_t>(static_cast<double>(step) / whole * Scale);
    const int count = static_cast<int>((at + move * (out.size() - 1)) >> 32) + Taps;
    const float* samples = Samples(voice, voice._position - Before, count);
    for (float& result : out)
    {
        const float* s = samples + (at >> 32);
        const auto& weight = Kernel[((at & 0xffffffffu) + (1u << 22)) >> 23];
        float sums[4] = {};
        for (int tap = 0; tap < Taps; tap += 4)
            for (int lane = 0; lane < 4; ++lane)
                sums[lane] += s[tap + lane] * weight[static_cast<size_t>(tap + lane)];
        result = (sums[0] + sums[1]) + (sums[2] + sums[3]);
        at += move;
    }
}

const float* Mixer::Samples(const Voice& voice, int64_t first, int count)
{
    const std::vector<float>& samples = voice._start.Clip->Samples;
    const auto size = static_cast<int64_t>(samples.size());
    if (first >= 0 && first + count <= size)
        return samples.data() + first;
    const bool loops = voice._loops.load(std::memory_order_relaxed);
    for (int i = 0; i < count; ++i)
    {
        const int64_t at = first + i;
        if (loops)
            _window[i] = samples[static_cast<size_t>((at % size + size) % size)];
        else    // Nothing before the first sample; the last one stands until FadeStep takes it away.
            _window[i] = at < 0 ? 0.0f : samples[static_cast<size_t>(std::min(at, size - 1))];
    }
    return _window;
}

}
