/*
 * Gives each lit furnace its own next time to crackle. Placed and Removed follow the lit block,
 * and Update plays those that are due and near.
 */
#include "games/gloamforge/views/details/Furnaces.h"

#include "games/gloamforge/views/CraftSounds.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

void Furnaces::Placed(const Cell& cell, Block block)
{
    constexpr float Catching = 0.15f;    // seconds
    // In a quiet view the first crackle is spread over 0.5 to 3 seconds, so furnaces placed
    // together do not sound at once.
    if (block == Block::FurnaceLit)
        _furnaces.push_back({cell, View.Now + (View.Quiet ? Random::Shared().Range(0.5f, 3.0f) : Catching)});
}

void Furnaces::Removed(const Cell& cell, Block block)
{
    if (block == Block::FurnaceLit)
        std::erase_if(_furnaces, [&](const Furnace& furnace) { return furnace.Cell == cell; });
}

void Furnaces::Update()
{
    constexpr float Heard = 14.0f;
    for (Furnace& furnace : _furnaces)
    {
        if (View.Now < furnace.CracklesAt)
            continue;
        // Drawn anew even when too far to hear, so walking up to a furnace does not set off an
        // overdue crackle.
        furnace.CracklesAt = View.Now + Random::Shared().Range(2.2f, 5.0f);
        if (const Vec3 at = furnace.Cell.Center(); View.Near(at, Heard))
            CraftSounds::At("craft.furnace", at, 0.45f, {0.9f, 1.1f});
    }
}

}
