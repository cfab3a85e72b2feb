#include "platform/audio/voice/MicrophoneSource.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "engine/world/World.h"
#include "platform/core/Log.h"

namespace Zuvo::Platform
{

void MicrophoneSource::Start()
{
    if (_state == VoiceState::Starting || _state == VoiceState::Live)
        return;
    _state = VoiceState::Starting;
    _retried = false;
    _wantRate = VoiceCodec::SampleRate;
    if (Microphone::IsAllowed())
        Open();
    else if (!_asking)
        Ask();
}

void MicrophoneSource::Ask()
{
    _asking = true;
    Microphone::Ask([weak = weak_from_this()](Microphone::Answer answer)
    {
        const auto self = weak.lock();
        if (!self)
            return;
        self->_asking = false;
        const bool waits = self->_state == VoiceState::Starting;
        if (answer == Microphone::Answer::Granted)
        {
            if (waits)
                self->Open();
        }
        else if (answer != Microphone::Answer::Dismissed)
            self->Fail(VoiceState::NoPermission, "denied");
        else if (waits)
            self->Fail(VoiceState::NoPermission, "dismissed");
    });
}

void MicrophoneSource::Open()
{
    const std::vector<std::string> devices = Microphone::Devices();
    if (devices.empty())
        return Fail(VoiceState::NoDevice, "no device");
    const Microphone::Range rates = Microphone::Rates();
    const int rate = rates.Min >= 1 && rates.Max >= rates.Min ? std::clamp(_wantRate, rates.Min, rates.Max) : _wantRate;
    // What was heard before has stopped for another reason.
    _cancels = _cancelsEchoes && (!_retried || _hasSound);
    _microphone = Microphone::Open(rate, _cancels);
    if (!_microphone)
        return Fail(VoiceState::Error, "start returned null");

    const int given = _microphone->Rate();
    _readPos = 0;
    _lastPos = -1;
    _lastMoveAt = Clock::Real();
    _silence = 0.0;
    _hasSound = false;
    _floats.resize(static_cast<size_t>(_microphone->Length()));
    _shorts.resize(_floats.size());
    _resampler.reset();
    if (given != VoiceCodec::SampleRate)
    {
        _resampler.emplace(given, VoiceCodec::SampleRate);
        _resampled.resize(static_cast<size_t>(_resampler->MaxOutput(static_cast<int>(_shorts.size()))));
    }
    _lastError.clear();
    _state = VoiceState::Live;
    Log::Info(fmt::format("[voice] microphone open at {} Hz ({}).", given, devices.front()));
}

void MicrophoneSource::Fail(VoiceState state, std::string why)
{
    _state = state;
    _lastError = std::move(why);
}

void MicrophoneSource::Stop()
{
    _microphone.reset();
    _state = VoiceState::Off;
}

int MicrophoneSource::Read(std::span<int16_t> out)
{
    if (!_microphone)
        return 0;
    const int position = _microphone->WritePosition();
    if (RestartIfStalled(position) || position < 0 || position == _readPos)
        return 0;
    const std::span<const int16_t> samples = Fetch(position);
    const size_t count = std::min(samples.size(), out.size());
    std::ranges::copy(samples.first(count), out.begin());
    return static_cast<int>(count);
}

bool MicrophoneSource::RestartIfStalled(int position)
{
    const double now = Clock::Real();
    if (position != _lastPos)
    {
        _lastPos = position;
        _lastMoveAt = now;
    }
    const bool isMute = _silence > StallSeconds && !_retried;
    if (now - _lastMoveAt <= StallSeconds && !isMute)
        return false;
    Stop();
    if (std::exchange(_retried, true))
    {
        Fail(VoiceState::Error, "no samples");
        return true;
    }
    Log::Warn("[voice] microphone delivered nothing: trying again at 48 kHz.");
    _wantRate = 48000;
    _state = VoiceState::Starting;
    Open();
    return true;
}

/// A microphone hears its own noise at least: where all is 0, something holds it back.
void MicrophoneSource::LookForSound(std::span<const float> heard)
{
    if (_hasSound)
        return;
    _hasSound = std::ranges::any_of(heard, [](float v) { return v != 0.0f; });
    if (!_hasSound)
        _silence += static_cast<double>(heard.size()) / _microphone->Rate();
    else if (!_cancels && _silence <= StallSeconds)
        _cancelsEchoes = false;    // Else the first words would be lost each time.
}

/// All that was recorded since the last time, at the rate of speech.
std::span<const int16_t> MicrophoneSource::Fetch(int position)
{
    constexpr int Guard = 64;    // The device writes on meanwhile: what lies just ahead of it may be half new.
    const int length = _microphone->Length();
    int count = (position - _readPos + length) % length;
    if (count > length - Guard)
    {
        _readPos = (position + Guard) % length;
        count = length - Guard;
    }
    const std::span<float> heard = std::span(_floats).first(static_cast<size_t>(count));
    _microphone->Read(heard, _readPos);
    LookForSound(heard);
    _readPos = (_readPos + count) % length;
    std::ranges::transform(heard, _shorts.begin(), [](float v)
    {
        return static_cast<int16_t>(std::clamp(std::nearbyint(v * 32767.0f), -32768.0f, 32767.0f));
    });
    const std::span<const int16_t> recorded = std::span(_shorts).first(heard.size());
    if (!_resampler)
        return recorded;
    return std::span(_resampled).first(static_cast<size_t>(_resampler->Push(recorded, _resampled)));
}

}
