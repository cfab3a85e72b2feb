/*
 * Plays the island's single sounds and loops, and stops asking for ids whose making has thrown.
 * Single sounds, clips and attached loops go through `Try`, which shares one set of failed ids.
 * `NearLoop` builds on that: its calls each frame attach, move or stop one source, depending on
 * whether a place lies within reach of the ear.
 */
#include "games/gloamforge/views/CraftSounds.h"

#include <set>

#include "platform/audio/AudioDirector.h"
#include "platform/audio/bank/SoundBank.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

std::set<std::string, std::less<>>& Missing()
{
    // Lives until the program ends, so a failed id stays left out on later islands too.
    static std::set<std::string, std::less<>> missing;
    return missing;
}

/// Whatever `make` answers, or nothing when the sound has failed, now or before.
template <typename Make>
auto Try(const std::string& id, const Make& make) -> decltype(make())
{
    if (!Missing().contains(id))
        try
        {
            return make();
        }
        catch (const std::exception& error)
        {
            Missing().insert(id);
            Log::Warn("[gloamforge] no sound " + id + ": " + error.what());
        }
    // Null for a pointer, and also valid for `void`, so `At` can use the same template.
    return decltype(make())();
}

}

void CraftSounds::At(const std::string& id, const Vec3& at, float volume, const FloatRange& pitch)
{
    Try(id, [&] { AudioDirector::Hit(id, at, volume, pitch.Pick(Random::Shared())); });
}

SoundClipPtr CraftSounds::Clip(const std::string& id)
{
    return Try(id, [&] { return SoundBank::ClipNow(id); });
}

AudioSource* CraftSounds::Attach(const std::string& id, Object& parent)
{
    return AudioDirector::Instance() ? Try(id, [&] { return AudioDirector::Attach(id, parent); }) : nullptr;
}

NearLoop::~NearLoop()
{
    if (_source)
        _source->Owner().Destroy();
}

void NearLoop::Play(const std::optional<Vec3>& at, const Vec3& ear, float volume, float pitch)
{
    if (!at || glm::distance(*at, ear) >= _range.Reach)
        return Stop();
    // Made in the background: a loop may begin a moment late, but never halts the game.
    if (!_tried && AudioDirector::Instance() && !SoundBank::Clip(_id))
    {
        // While the clip is being made, the flag stays false and the next frame asks again. If it
        // is neither there nor being made, the loop counts as tried and stays silent.
        _tried = !SoundBank::IsBeingMade(_id);
        return;
    }
    // The flag is set before attaching, so there is one attempt, whether or not it gives a source.
    if (!std::exchange(_tried, true) && (_source = CraftSounds::Attach(_id, _root)))
    {
        _source->Fading = RollOff::Linear;
        _source->MinDistance = _range.Full;
        _source->MaxDistance = _range.Reach;
    }
    if (!_source)
        return;
    _source->Owner().SetPosition(*at);
    _source->Volume = volume * AudioDirector::EffectsVolume();
    _source->Pitch = pitch;
    if (!_source->IsPlaying())
        _source->Play();
}

void NearLoop::Stop()
{
    if (_source)
        _source->Stop();
}

void NearLoop::PlayNearest(std::span<const Logic::Cell> cells, const Vec3& ear, double now, float volume)
{
    // A cell that has left the list is replaced at once; otherwise the search waits for its
    // quarter of a second.
    const bool isGone = _nearest && std::ranges::count(cells, *_nearest) == 0;
    if (isGone || _look.Due(now, 0.25f))
        _nearest = NearestOf(cells, ear, _range.Reach);
    Play(_nearest ? std::optional(_nearest->Center()) : std::nullopt, ear, volume);
}

}
