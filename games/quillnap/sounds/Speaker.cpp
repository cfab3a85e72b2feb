/*
 * Carries cues from the game to the audio director. A cue without delay is played at once, and one
 * with a delay lies in a fixed array until a later Listen finds it due. Listen also sets the ears,
 * the time and the open flag that the other methods rely on, so until its first call with open set
 * nothing is heard.
 */
#include "games/quillnap/sounds/Speaker.h"

#include "base/Random.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using Platform::AudioDirector;

namespace
{

/// Unless the cue says how high it is. The same sound again and again would seem to come from a machine.
Cue Varied(Cue cue)
{
    if (cue.Tone.Low == 1 && cue.Tone.High == 1)
        cue.Tone = {0.96f, 1.04f};
    return cue;
}

}

float Tone::Draw() const { return Low == High ? Low : Random::Shared().Range(Low, High); }

void Speaker::Listen(const Vec3& ears, float time, bool open)
{
    _ears = ears;
    _time = time;
    _open = open;
    // Runs backwards because a removed entry is overwritten by the last one, which this pass has
    // already looked at. The copy is taken before that. Entries that fall due while the game isn't
    // open are removed unheard.
    for (size_t i = _count; i-- > 0;)
    {
        if (_waiting[i].At > time)
            continue;
        const Waiting due = _waiting[i];
        _waiting[i] = _waiting[--_count];
        if (open && time - due.At <= TooLate)
            PlayNow(due.What, due.Placed, due.Where);
    }
}

void Speaker::Play(const Cue& cue)
{
    cue.Delay > 0 ? Wait(cue, false, Zero) : PlayNow(cue, false, Zero);
}

void Speaker::At(const Vec3& at, const Cue& cue)
{
    cue.Delay > 0 ? Wait(Varied(cue), true, at) : PlayNow(cue, true, at);
}

void Speaker::Here(const Vec3& at, const Cue& cue)
{
    // Varying here and again in At does no harm: the second time the tone is no longer exactly 1
    // and is left alone.
    if (Distance(at) <= Carries)
        At(at, Varied(cue));
}

Vec3 Speaker::Pulled(const Vec3& at, float metres) const
{
    const Vec3 way = at - _ears;
    // Something already near stays where it is, which also keeps a point right at the ears from
    // being normalized with length 0.
    return glm::length(way) <= metres ? at : _ears + Normalize(way) * metres;
}

void Speaker::Wait(const Cue& cue, bool placed, const Vec3& where)
{
    // With 32 cues waiting, a further one is dropped without notice.
    if (_open && _count < MostWaiting)
        _waiting[_count++] = {cue, _time + cue.Delay, placed, where};
}

void Speaker::PlayNow(const Cue& cue, bool placed, const Vec3& where) const
{
    // An empty id is a normal case: Voices gives one for a biome without a guardian.
    if (!AudioDirector::Instance() || !_open || cue.Id.empty())
        return;
    Heard.Raise(cue);
    const std::string id(cue.Id);
    // The place wins over Stinger, so a stinger that is given a place is played as an ordinary
    // hit.
    if (placed)
        AudioDirector::Hit(id, where, cue.Volume, cue.Tone.Draw());
    else if (cue.Stinger)
        AudioDirector::Stinger(id, cue.Volume);
    else
        AudioDirector::Play(id, cue.Volume, cue.Tone.Draw());
}

}
