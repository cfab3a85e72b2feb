/*
 * Keeps a short list of ground rings and adds each to its batch every frame until its time is up.
 */
#include "games/quillnap/views/Shockwaves.h"

#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/views/ViewStage.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

void Shockwaves::Spread(const Vec3& at, float from, float to, const MaterialPtr& material, float time)
{
    // Making room first keeps the list within what was reserved.
    if (_live.size() == Most)
        _live.erase(_live.begin());
    _live.push_back({at, from, to, time, &_stage.Batch(_stage.Kit.RingMesh(), material)});
}

void Shockwaves::Draw(float time)
{
    std::erase_if(_live, [time](const Wave& wave) { return time - wave.Start >= Seconds; });
    for (const Wave& wave : _live)
    {
        // Fast at first, then slowing: at half time `left` is 0.5, and a ring from 1 to 5 is
        // already at 4.
        const float left = 1 - (time - wave.Start) / Seconds, radius = Lerp(wave.From, wave.To, 1 - left * left);
        wave.Ring->Add(wave.At + Up * 0.09f, NoRotation, {radius, 1, radius});
    }
}

}
