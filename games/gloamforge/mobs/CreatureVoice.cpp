/*
 * Keeps one audio source per voice on the creature and plays clips through it. Cry, Beat and Hum
 * each go through Prepare, which attaches the source or swaps its clip and sets range, volume and
 * pitch afresh; only on success do they touch the source.
 */
#include "games/gloamforge/mobs/CreatureVoice.h"

#include "platform/audio/AudioDirector.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

using Platform::AudioDirector;

bool CreatureVoice::Prepare(Object& from, const char* id, float volume, float pitch, const Range& range)
{
    if (_failed || !from.IsActive())
        return false;
    if (!_source)
        _source = AudioDirector::Attach(id, from);
    else if (_id != id)
        _source->Clip = Platform::SoundBank::ClipNow(id);
    // Stays set for good: one sound without a source or clip silences this voice for later ids
    // too, while an inactive object merely skips the call.
    _failed = !_source || !_source->Clip;
    if (_failed)
        return false;
    _id = id;
    _volume = volume;
    _source->Loops = false;
    _source->MinDistance = range.Near;
    _source->MaxDistance = range.Far;
    _source->Volume = AudioDirector::EffectsVolume() * volume;
    _source->Pitch = pitch;
    return true;
}

void CreatureVoice::Cry(Object& from, const char* id, float volume, const FloatRange& pitch, const Range& range)
{
    if (!Prepare(from, id, volume, pitch.Pick(Random::Shared()), range))
        return;
    _source->Stop();
    _source->SetPosition(0);
    _source->Play();
}

void CreatureVoice::Beat(Object& from, const char* id, float volume, const FloatRange& pitch, const Range& range)
{
    if (Prepare(from, id, volume, pitch.Pick(Random::Shared()), range))
        _source->PlayOneShot(_source->Clip);
}

void CreatureVoice::Hum(Object& from, const char* id, float volume, float pitch, const Range& range)
{
    if (!Prepare(from, id, volume, pitch, range))
        return;
    // Prepare has just cleared the loop, so it is set again even for a hum that goes on playing
    // with its new volume and pitch.
    _source->Loops = true;
    if (_source->IsPlaying())
        return;
    _source->SetPosition(static_cast<int64_t>(Random::Shared().Range(0.0f, 0.9f) * static_cast<float>(_source->Clip->Samples.size())));
    _source->Play();
}

void CreatureVoice::Stop()
{
    if (_source)
        _source->Stop();
}

void CreatureVoice::Fade(float share)
{
    if (share <= 0.0f)
        Stop();
    else if (_source)
        _source->Volume = AudioDirector::EffectsVolume() * _volume * share;
}

}
