/*
 * Shows a shriek as a glowing throat on top of the screamer. A shriek event makes Begin find the
 * block and open its throat for 2.4 s; Update makes the throat quiver and ends it when its time is
 * up, and Removed ends it early if the block goes.
 */
#include "games/gloamforge/views/details/Screamers.h"

#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr Vec3 ThroatSize{0.3f, 0.006f, 0.3f};

}

void Screamers::Happens(const StageEventNet& event)
{
    if (event.Kind != CraftEventKind::Shriek)
        return;
    Begin(event.At);
    CraftSounds::At("screamer.shriek", event.At, 1.0f, {0.96f, 1.04f});
}

void Screamers::Begin(const Vec3& at)
{
    constexpr double Seconds = 2.4;
    const std::optional<Cell> cell = NearestOf(View.Cells.Of(Block::Screamer), at, 2.0f);
    if (!cell)
        return;
    // A screamer that shrieks again keeps its throat and just gets more time.
    auto shriek = std::ranges::find(_shrieks, *cell, &Shriek::Cell);
    if (shriek == _shrieks.end())
    {
        // The plate is 0.006 thick and so floats from 1.001 to 1.007, just above the block's top.
        Object& throat = Build::Part(View.Root, "Throat", PrimitiveType::Cube, ZuvoMaterials::Glow(Color(0.498f, 0.91f, 0.941f)),
                                     cell->Feet() + Up * 1.004f, ThroatSize);
        shriek = _shrieks.insert(shriek, {*cell, &throat, 0.0});
    }
    shriek->Until = View.Now + Seconds;
    CraftParticles::Emit(CraftFx::Motes, Color(0.094f, 0.243f, 0.267f), cell->Feet() + Up * 2.2f, 14);
}

void Screamers::End(size_t index)
{
    _shrieks[index].Throat->SetActive(false);
    _shrieks[index].Throat->Destroy();
    // Those behind it move up by one, so callers walk the list from its end.
    _shrieks.erase(_shrieks.begin() + static_cast<ptrdiff_t>(index));
}

void Screamers::Removed(const Cell& cell, Block block)
{
    for (size_t i = _shrieks.size(); block == Block::Screamer && i-- > 0;)
        if (_shrieks[i].Cell == cell)
            End(i);
}

void Screamers::Update()
{
    // Scales the width between 0.75 and 1; the thickness stays.
    const float open = View.Calm ? 0.9f : 0.75f + 0.25f * std::abs(View.Wave(19.0f));
    for (size_t i = _shrieks.size(); i-- > 0;)
        if (View.Now >= _shrieks[i].Until)
            End(i);
        else
            _shrieks[i].Throat->SetLocalScale(ThroatSize * Vec3(open, 1.0f, open));
}

}
