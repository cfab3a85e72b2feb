#include "games/creative/world/CreativeWorld.h"

#include <set>

#include "engine/graphics/Environment.h"
#include "engine/world/Object.h"
#include "games/creative/logic/PlotRules.h"
#include "games/creative/session/PlotSpace.h"
#include "games/creative/world/BlockView.h"
#include "games/creative/world/IslandScenery.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Creative
{

using namespace Logic;

namespace
{

int KeyOf(const Int3& cell)
{
    return PlotRules::Cell(cell.x, cell.y, cell.z);
}

}

void CreativeWorld::BuildIsland()
{
    if (_parent)
        return;
    _parent = Owner().AddChild("Blocks");
    const struct
    {
        const char* Name;
        Vec3 Center, Size;
    } solids[] = {
        {"Ground", {0, -0.25f, 0}, {2 * BeachHalf, 0.5f, 2 * BeachHalf}},
        {"Dock", {PlotSpace::Landing.x, -0.25f, PlotSpace::Origin.z - 4}, {4, 0.5f, 8}},
        // Nobody sees these, and nobody walks into the sea
        {"WallN", {0, 4, 23.5f}, {48, 8, 1}},
        {"WallS", {0, 4, -25.5f}, {48, 8, 1}},
        {"WallE", {23.5f, 4, -1}, {1, 8, 50}},
        {"WallW", {-23.5f, 4, -1}, {1, 8, 50}},
    };
    for (const auto& solid : solids)
        AddSolid(solid.Name, solid.Center, solid.Size);
    if (Platform::Build::Headless())
        return;
    _view = _parent->Add<BlockView>();
    Owner().AddChild("Scenery").Add<IslandScenery>();
}

void CreativeWorld::AddSolid(const char* name, const Vec3& center, const Vec3& size)
{
    Object& solid = Owner().AddChild(name);
    solid.SetLayer(Platform::ZuvoLayers::World());
    solid.SetLocalPosition(center);
    solid.Add<BoxCollider>(size);
}

void CreativeWorld::Destroyed()
{
    Environment::Fog.Enabled = false;
}

// Blocks

void CreativeWorld::Sync(const NetList<BlockNet>& blocks)
{
    if (!_parent)
        return;
    std::set<int> present;
    for (const BlockNet& block : blocks)
    {
        present.insert(block.Id);
        const BlockNet* const there = Find(block.Id);
        if (there && *there == block)
            continue;
        Drop(_blocks, block.Id);
        // The guess has come true
        if (const int guess = At(block.Cell()); guess < 0)
            Unpredict(guess);
        Put(_blocks, block);
    }
    if (present.size() == _blocks.size())
        return;
    std::vector<int> gone;
    for (const auto& [id, block] : _blocks)
        if (!present.contains(id))
            gone.push_back(id);
    for (const int id : gone)
        Drop(_blocks, id);
}

void CreativeWorld::Put(Blocks& into, const BlockNet& block)
{
    Object& solid = _parent->AddChild("Block " + std::to_string(block.Id));
    solid.SetLayer(Platform::ZuvoLayers::World());
    solid.SetLocalPosition(PlotSpace::CellCenter(block.Cell()));
    _byCollider[&solid.Add<BoxCollider>()] = block.Id;
    _byCell[KeyOf(block.Cell())] = block.Id;
    into[block.Id] = {solid, block};
    if (_view)
        _view->Show(block);
}

bool CreativeWorld::Drop(Blocks& from, int id)
{
    const auto found = from.find(id);
    if (found == from.end())
        return false;
    const Standing standing = found->second;
    from.erase(found);
    _byCollider.erase(standing.Solid->Get<Collider>());
    // Another may have taken the cell already
    if (const auto cell = _byCell.find(KeyOf(standing.Data.Cell())); cell != _byCell.end() && cell->second == id)
    {
        _byCell.erase(cell);
        if (_view)
            _view->Hide(standing.Data.Cell());
    }
    standing.Solid->DestroyNow();
    return true;
}

int CreativeWorld::At(const Int3& cell) const
{
    if (!PlotRules::InBounds(cell.x, cell.y, cell.z))
        return 0;
    const auto found = _byCell.find(KeyOf(cell));
    return found == _byCell.end() ? 0 : found->second;
}

int CreativeWorld::BlockOf(const Collider* collider) const
{
    const auto found = _byCollider.find(collider);
    return found == _byCollider.end() ? 0 : found->second;
}

const BlockNet* CreativeWorld::Find(int id) const
{
    const auto found = _blocks.find(id);
    return found == _blocks.end() ? nullptr : &found->second.Data;
}

// Guesses

int CreativeWorld::Predict(const Int3& cell, int kind, int rot)
{
    if (!_parent || !PlotRules::InBounds(cell.x, cell.y, cell.z) || PlotRules::KindAt(kind).empty() || At(cell) != 0)
        return 0;
    const int id = _nextGuess--;
    Put(_guesses, {id, static_cast<uint8_t>(cell.x), static_cast<uint8_t>(cell.y), static_cast<uint8_t>(cell.z), static_cast<uint8_t>(kind),
                   static_cast<uint8_t>(rot)});
    return id;
}

bool CreativeWorld::Unpredict(int id)
{
    return Drop(_guesses, id);
}

}
