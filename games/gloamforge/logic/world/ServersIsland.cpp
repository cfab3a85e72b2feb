/*
 * Replaces an island's blocks with received ones once their hash matches, then rebuilds the lists
 * that can be read from blocks; the other lists in the StageWorld stay as they were.
 */
#include "games/gloamforge/logic/world/ServersIsland.h"

#include "games/gloamforge/logic/world/IslesMap.h"

namespace Zuvo::Games::Gloamforge::Logic
{

bool ServersIsland::Lay(const WorldCodec::Bytes& wire, StageWorld& gen, uint64_t expected)
{
    // Decoded into a buffer of its own, so a failed read or a wrong hash leaves the island
    // untouched.
    WorldCodec::Bytes cells(gen.World.RawCells().size());
    if (!WorldCodec::FromWire(wire, cells) || WorldCodec::Hash(cells) != expected)
        return false;
    gen.World.LoadCells(cells);
    ReadTheDeep(gen);
    return true;
}

void ServersIsland::ReadTheDeep(StageWorld& gen)
{
    gen.Lava.clear();
    gen.Icicles.clear();
    gen.Ears.clear();
    gen.Screamers.clear();
    gen.HasHeart = false;
    const std::span<const uint8_t> cells = gen.World.RawCells();
    for (int i = 0; i < gen.World.CellCount(); ++i)
        switch (static_cast<Block>(cells[i]))
        {
        case Block::Lava: gen.Lava.push_back(gen.World.CellAt(i)); break;
        case Block::Icicle: gen.Icicles.push_back(gen.World.CellAt(i)); break;
        case Block::Ear: gen.Ears.push_back(gen.World.CellAt(i)); break;
        case Block::Screamer: gen.Screamers.push_back(gen.World.CellAt(i)); break;
        case Block::Heart:
            // The far isles' hearts go to `FinaleHearts` through IslesMap. Elsewhere the last
            // heart in index order wins.
            if (gen.Realm == Realm::FarIsles)
                break;
            gen.HasHeart = true;
            gen.Heart = gen.World.CellAt(i);
            break;
        default: break;
        }
    if (gen.Realm == Realm::FarIsles)
        IslesMap::Fill(gen);
}

}
