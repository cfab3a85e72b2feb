/*
 * Picks a random amethyst block within 9 of the viewer every few seconds and plays one of five
 * notes there. With none that near, the turn passes in silence.
 */
#include "games/gloamforge/views/details/Geodes.h"

#include "games/gloamforge/views/CraftSounds.h"

namespace Zuvo::Games::Gloamforge
{

void Geodes::Update()
{
    constexpr float Notes[] = {0.84f, 0.94f, 1.0f, 1.12f, 1.26f};
    const std::vector<Logic::Cell>& amethyst = View.Cells.Of(Logic::Block::Amethyst);
    if (amethyst.empty() || !_chime.Due(View.Now, {2.5f, 5.5f}))
        return;
    if (const auto cell = RandomNear(amethyst, View.Focus, 9.0f))
        CraftSounds::At("geode.chime", cell->Center(), 0.3f, Notes[Random::Shared().Below(static_cast<int>(std::size(Notes)))]);
}

}
