#include "engine/audio/AudioSource.h"

#include <utility>

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioOutput.h"
#include "engine/world/Object.h"

namespace Zuvo
{

namespace
{

constexpr float SideGain = 0.85f;       ///< A sound from the side still reaches the far ear: headphones feel odd without.
constexpr float NearestSide = 1.0f;     ///< Metres. Closer, a sound moves to the middle instead of jumping between the ears.

float Loudness(const AudioSource& source, float distance)
{
    const float nearest = std::max(source.MinDistance, 0.001f), farthest = std::max(source.MaxDistance, nearest);
    if (source.Fading == RollOff::Linear)
        return farthest > nearest ? 1.0f - InverseLerp(nearest, farthest, distance) : distance <= nearest ? 1.0f : 0.0f;
    return nearest / std::clamp(distance, nearest, farthest);
}

}

void AudioSource::Play()
{
    const int64_t from = IsPlaying() ? 0 : _resumeAt;
    Begin(from, 0.0);
}

void AudioSource::PlayScheduled(double at)
{
    Begin(_resumeAt, at);
}

void AudioSource::Begin(int64_t position, double at)
{
    if (_voice)
        _voice->Stop();
    _voice.reset();
    _resumeAt = 0;
    AudioOutput* const output = AudioOutput::Current();
    if (!output || !Clip || !IsLive())
        return;
    Apply();
    _voice = output->Voices().Start(
        {.Clip = Clip, .Controls = _controls, .Loops = Loops, .Position = position, .At = at, .Filter = Filter});
}

void AudioSource::PlayOneShot(const SoundClipPtr& clip, float scale)
{
    AudioOutput* const output = AudioOutput::Current();
    if (!output || !clip || !IsLive())
        return;
    Apply();
    output->Voices().Start({.Clip = clip, .Controls = _controls, .Scale = scale});
}

void AudioSource::Pause()
{
    if (!IsPlaying())
        return;
    _voice->Stop();
    _resumeAt = _voice->Position();
}

void AudioSource::Stop()
{
    if (_voice)
        _voice->Stop();
    _voice.reset();
    _resumeAt = 0;
    if (AudioOutput* output = AudioOutput::Current())
        output->Voices().Stop(*_controls);
}

int64_t AudioSource::Position() const
{
    return IsPlaying() ? _voice->Position() : _resumeAt;
}

void AudioSource::SetPosition(int64_t sample)
{
    if (IsPlaying())
        Begin(sample, 0.0);
    else
        _resumeAt = sample;
}

void AudioSource::LateUpdate()
{
    // Nobody else holds the controls of a source that is quiet.
    if (_controls.use_count() == 1)
        return;
    if (IsPlaying() && _voice->Clip() != Clip)
        Begin(_voice->Position(), 0.0);
    if (_voice)
        _voice->SetLooping(Loops);
    Apply();
}

void AudioSource::LiveChanged()
{
    if (!IsLive())
        Stop();
}

void AudioSource::Destroyed()
{
    Stop();
}

void AudioSource::Apply()
{
    const float volume = Volume * (IgnoresListenerVolume ? 1.0f : AudioListener::Volume);
    float left = volume, right = volume;
    if (Positioned)
    {
        const AudioListener::Place& ear = AudioListener::Heard();
        const Vec3 way = Owner().Position() - ear.Position;
        const float distance = glm::length(way);
        const float side = SideGain * glm::dot(way, ear.Right) / std::max(distance, NearestSide);
        // The loudness of both ears together is the same from every side.
        left *= Loudness(*this, distance) * std::sqrt(1.0f - side);
        right *= Loudness(*this, distance) * std::sqrt(1.0f + side);
    }
    _controls->Left = left;
    _controls->Right = right;
    _controls->Pitch = Pitch;
}

}
