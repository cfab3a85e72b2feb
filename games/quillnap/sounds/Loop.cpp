/*
 * Drives an endless sound by its volume: the source is made when first wanted, moved towards the
 * wanted volume a little each frame, and started or stopped as it leaves or reaches silence.
 */
#include "games/quillnap/sounds/Loop.h"

#include "engine/world/World.h"
#include "games/quillnap/sounds/Speaker.h"
#include "platform/audio/AudioDirector.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

void Loop::Play(const Vec3& at, float volume, float pitch)
{
    const float wanted = volume * AudioDirector::EffectsVolume();
    if (!_source)
    {
        // Without a clip nothing is attached, and the next frame simply tries again.
        if (wanted <= 0 || !SoundBank::Clip(_nature.Id))    // it is made in the background
            return;
        _source = AudioDirector::Attach(_nature.Id, _home);
        if (!_source)
            return;
        _source->MinDistance = _nature.Near;
        _source->MaxDistance = _nature.Far;
    }
    // A fading sound stays where it was, so callers may pass any place along with volume 0.
    if (wanted > 0)
        _at = at;
    _pitch = pitch;
    _volume = MoveTowards(_volume, wanted, _nature.Fade * Clock::Delta());
    _source->Owner().SetPosition(_at);
    _source->Pitch = pitch;
    _source->Volume = _volume;
    if (Silent() && _source->IsPlaying())
        _source->Stop();
    else if (!Silent() && !_source->IsPlaying())
    {
        _source->Play();
        // Raised once for each start, with the wanted volume, because _volume has only begun to
        // rise.
        Speaker::Heard.Raise({.Id = _nature.Id, .Volume = wanted});
    }
}

}
