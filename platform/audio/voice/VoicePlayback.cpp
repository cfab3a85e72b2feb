#include "platform/audio/voice/VoicePlayback.h"

#include <algorithm>

#include "engine/audio/AudioOutput.h"
#include "engine/world/World.h"
#include "platform/audio/voice/VoiceService.h"

namespace Zuvo::Platform
{

void VoiceSpeaker::Created()
{
    _source = &Owner().Add<AudioSource>();
    _source->Loops = true;
    _source->IgnoresListenerVolume = true;
    _source->Volume = _volume;
    _source->Filter = [stream = _stream](std::span<float> out) { stream->Render(out); };
    Reconfigure(_silence);
}

void VoiceSpeaker::Reconfigure(SoundClipPtr silence)
{
    {
        const std::lock_guard lock(_stream->Gate);
        _stream->Step = static_cast<double>(VoiceCodec::SampleRate) / silence->Rate;
    }
    _source->Clip = std::move(silence);
}

void VoiceSpeaker::Put(uint16_t seq, bool first, const VoiceCodec::Frame& pcm)
{
    {
        const std::lock_guard lock(_stream->Gate);
        _stream->Buffer.Put(seq, pcm, first);
    }
    _lastFrameAt = Clock::Time();
    if (!_source->IsPlaying())
        _source->Play();
}

void VoiceSpeaker::SetVolume(float volume)
{
    _source->Volume = volume;
}

void VoiceSpeaker::Rest()
{
    _source->Stop();
    const std::lock_guard lock(_stream->Gate);
    _stream->Buffer.Clear();
    _stream->Current.fill(0);
    _stream->Next.fill(0);
    _stream->Position = 0.0;
}

void VoiceSpeaker::Stream::Render(std::span<float> out)
{
    const std::lock_guard lock(Gate);
    for (float& sample : out)
    {
        while (Position >= VoiceCodec::FrameSamples)
        {
            Current = Next;
            Position -= VoiceCodec::FrameSamples;
            Buffer.Pull(Next);
        }
        const auto at = static_cast<size_t>(Position);
        const float from = Current[at], to = at + 1 < Current.size() ? Current[at + 1] : Next[0];
        sample = ((to - from) * static_cast<float>(Position - static_cast<double>(at)) + from) / 32768.0f;
        Position += Step;
    }
}

void VoicePlayback::Created()
{
    _service->Sink = this;
    if (AudioOutput* const output = AudioOutput::Current())
        _deviceChanged = output->Changed.Subscribe([this](bool)
        {
            for (const auto& [userId, speaker] : _speakers)
                if (speaker)
                    speaker->Reconfigure(Silence());
        });
}

void VoicePlayback::Destroyed()
{
    if (_service->Sink == this)
        _service->Sink = nullptr;
    Clear();
}

SoundClipPtr VoicePlayback::Silence()
{
    const AudioOutput* const output = AudioOutput::Current();
    const int rate = std::max(output ? output->Rate() : 0, 8000);
    if (!_silence || _silence->Rate != rate)
        _silence = std::make_shared<SoundClip>(SoundClip{"voice-silence", rate, std::vector<float>(static_cast<size_t>(rate))});
    return _silence;
}

VoiceSpeaker* VoicePlayback::SpeakerOf(const std::string& userId) const
{
    const auto speaker = _speakers.find(userId);
    return speaker == _speakers.end() ? nullptr : speaker->second.Get();
}

void VoicePlayback::Play(const std::string& userId, uint16_t seq, bool first, const VoiceCodec::Frame& pcm)
{
    if (userId.empty())
        return;
    VoiceSpeaker* speaker = SpeakerOf(userId);
    if (!speaker)
        _speakers[userId] = speaker = &Owner().AddChild("Voice " + userId).Add<VoiceSpeaker>(Silence(), _volume);
    speaker->Put(seq, first, pcm);
}

void VoicePlayback::SetVolume(float volume)
{
    _volume = Clamp01(volume);
    for (const auto& [userId, speaker] : _speakers)
        if (speaker)
            speaker->SetVolume(_volume);
}

void VoicePlayback::Forget(const std::string& userId)
{
    if (VoiceSpeaker* const speaker = SpeakerOf(userId))
        speaker->Owner().DestroyNow();
    _speakers.erase(userId);
}

void VoicePlayback::Clear()
{
    while (!_speakers.empty())
        Forget(std::string(_speakers.begin()->first));
}

void VoicePlayback::Update()
{
    for (const auto& [userId, speaker] : _speakers)
        if (speaker && speaker->Source().IsPlaying() && Clock::Time() - speaker->LastFrameAt() > IdleSeconds)
            speaker->Rest();
}

void VoicePump::Update()
{
    // A phone's last frames in the background would open the microphone again.
    if (!_paused)
        _service->Tick(Clock::Delta());
}

void VoicePump::Paused(bool paused)
{
    _paused = paused;
    if (paused)
        _service->Suspend();
}

void VoicePump::Destroyed()
{
    _service->Suspend();
}

}
