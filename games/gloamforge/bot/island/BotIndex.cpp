/*
 * Builds the block index of the bot's island and fills it over several calls. IndexReady starts
 * anew when it gets another grid and subscribes to its changes; from then on each change goes to
 * the index and to the isles. Only when IndexReady answers true do the counts cover the whole
 * island.
 */
#include "games/gloamforge/bot/island/BotIndex.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

bool BotIndex::IndexReady(VoxelGrid& world, const StageSpec& spec)
{
    constexpr int IndexSlice = 524288;    // cells: about a millisecond
    if (_indexed != &world)
    {
        _index = std::make_unique<BlockIndex>(world);
        _indexed = &world;
        // Before the first FillSome, as Add throws once reading has begun.
        AddKinds(spec.Realm == Realm::FarIsles);
        _onChanged = world.Changed.Subscribe([this](const Cell& c, Block before, Block after) { OnCellChanged(c, before, after); });
    }
    if (_index->Filled())
        return true;
    if (!_index->FillSome(IndexSlice))
        return false;
    _bot.Say("the island read: {} crystal(s), {} log(s), {} cage(s)", Count(Crystal), Count(Log), Count(Cage));
    return true;
}

void BotIndex::AddKinds(bool farIsles)
{
    Crystal = _index->Add({Block::CrystalOre});
    Coal = _index->Add({Block::CoalOre});
    Log = _index->Add({Block::Log});
    Iron = _index->Add({Block::IronOre});
    Table = _index->Add({Block::CraftingTable});
    Furnace = _index->Add({Block::Furnace, Block::FurnaceLit});
    Chest = _index->Add({Block::Chest});
    // Kept when broken, so its count never falls.
    Cage = _index->Add({Block::Spawner}, true, true);
    Ear = _index->Add({Block::Ear});
    Icicle = _index->Add({Block::Icicle});
    // Only counted: there are no cells to walk through.
    Burning = _index->Add({Block::Lava, Block::LavaSea, Block::SoulFlame}, false);
    Bloom = farIsles ? _index->Add({Block::Leaves}) : -1;
    Heart = farIsles ? -1 : _index->Add({Block::Heart});
}

void BotIndex::OnCellChanged(const Cell& c, Block before, Block after)
{
    _index->Note(c, before, after);
    _bot.Isles.OnCellChanged(*_indexed, c, before, after);
}

}
