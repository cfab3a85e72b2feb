/*
 * Keeps the drawn meshes of an island in step with its grid and with the camera. A change in the
 * grid only marks chunks stale; Build, called once a frame, lets the streamer plan what to drop
 * and what to draw, then works through its tasks within a time budget. A chunk's task meshes its
 * blocks and sorts the faces by daylight, while a square's task goes to every layer. For the main
 * camera, Cull then tests the drawn parts against the fog, whose density ApplyFog chooses to fit
 * the drawn distance.
 */
#include "games/gloamforge/blocks/IslandDrawing.h"

#include <limits>

#include "engine/graphics/Environment.h"
#include "engine/world/World.h"
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/logic/stage/sky/CraftFog.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using Logic::Block;
using Logic::Cell;
using Logic::ChunkStreamer;
using Logic::StreamTask;
namespace VoxelMesher = Logic::VoxelMesher;

// The streamer is declared before the chunks because its count sizes them. A small island is
// wanted whole from the start; if it also belongs to the far isles, it is never culled and FogEdge
// sets no limit for it.
IslandDrawing::IslandDrawing(Object& island, Logic::VoxelGrid& grid, const Logic::StageSpec& spec)
    : _island(island),
      _grid(grid),
      _farIsles(spec.Realm == Logic::Realm::FarIsles),
      _hasDays(spec.Realm == Logic::Realm::Overworld),
      _small(ChunkStreamer::SmallIsland(grid.SizeX(), grid.SizeZ())),
      _culls(!_farIsles || !_small),
      _stream(ChunkStreamer::For(grid)),
      _chunks(_stream.ChunkCount()),
      _caveLight(grid)
{
    const std::shared_ptr<Texture>& atlas = BlockAtlas::TextureFor(spec.Biome);
    _chunkLook = {"Chunk", {Platform::ZuvoMaterials::NewLitTextured(atlas, 0.05f), Platform::ZuvoMaterials::NewUnlitTextured(atlas)}, true};
    // Sub-mesh 0 takes the lit material, 1 the glowing one, and cave level n, from 1 on, takes n +
    // 1. SetCaveLight and SortByLight both count on this order.
    for (int level = 1; level < CaveLight::Levels; ++level)
        _chunkLook.Materials.push_back(Platform::ZuvoMaterials::NewLitTextured(atlas, 0.05f));
    if (_small)
        _stream.WantEverything(true);
    _changed = grid.Changed.Subscribe([this](const Cell& cell, Block, Block) { OnChanged(cell); });
    _rendering = Camera::Rendering.Subscribe([this](const Camera& camera)
                                             {
                                                 if (_culls && &camera == Camera::Main())
                                                     Cull(camera);
                                             });
}

void IslandDrawing::Build(const Vec3& focus)
{
    _stream.SetCamera(focus);
    if (_stream.NeedsPlan())
    {
        // The list is a member that is used again, so it must be emptied before each plan, or
        // parts released earlier would be hidden again.
        _released.clear();
        _stream.Plan(_released);
        for (const StreamTask& task : _released)
            Release(task);
    }
    const double start = Clock::Real();
    // The second callback tells the pump how many milliseconds have gone since the releases were
    // done. At a share of 0.5 the budget is 8 ms; from 0.9 on it is 3 ms.
    _stream.Pump([this](const StreamTask& task) { BuildTask(task); }, [start] { return (Clock::Real() - start) * 1000.0; },
                 Share() < LoadShare ? LoadMs : PlayMs);
}

void IslandDrawing::BuildWhole()
{
    _culls = false;
    _stream.WantEverything(true);
    _released.clear();
    _stream.Plan(_released);
    while (const std::optional<StreamTask> task = _stream.Peek())
    {
        // BuildTask asks the streamer whether a square was built already, so the task is reported
        // as built only afterwards.
        BuildTask(*task);
        _stream.Built(*task);
    }
}

void IslandDrawing::OnChanged(const Cell& cell)
{
    for (const Int3& chunk : VoxelMesher::ChunksTouching(_grid, cell))
        _stream.Stale(chunk, true);
    // Daylight changes only if no roof lies above the edited cell. With a roof at 40, an edit at
    // 20 is skipped, since 40 <= 20 fails; a roof block placed at 50 is itself the topmost and
    // passes.
    if (_hasDays && CaveLight::RoofBelow(_grid, cell.X, _grid.SizeY(), cell.Z) <= cell.Y)
        RoofChanged(cell);
}

/// What lies between the old roof and the new one has another light, a few steps around.
void IslandDrawing::RoofChanged(const Cell& cell)
{
    // The search starts at the edited cell and finds the next roof under it. With a block placed
    // at 50 over a roof at 40, the heights 41 to 50 are lit anew. Sideways the box is clamped to
    // the grid, so that no chunk outside it is marked.
    const int below = CaveLight::RoofBelow(_grid, cell.X, cell.Y, cell.Z) + 1;
    const Int3 first(std::max(0, cell.X - CaveLight::Reach), below, std::max(0, cell.Z - CaveLight::Reach));
    const Int3 last(std::min(_grid.SizeX() - 1, cell.X + CaveLight::Reach), cell.Y, std::min(_grid.SizeZ() - 1, cell.Z + CaveLight::Reach));
    for (int y = first.y / VoxelMesher::Chunk; y <= last.y / VoxelMesher::Chunk; ++y)
        for (int z = first.z / VoxelMesher::Chunk; z <= last.z / VoxelMesher::Chunk; ++z)
            for (int x = first.x / VoxelMesher::Chunk; x <= last.x / VoxelMesher::Chunk; ++x)
                _stream.Stale({x, y, z}, false);
}

void IslandDrawing::SetCaveLight(float deepest)
{
    for (int level = 1; level < CaveLight::Levels; ++level)
    {
        // The last level gets exactly `deepest`, the ones before it even steps from 1. The
        // materials are changed in place, so no chunk needs a new mesh.
        const float light = Lerp(1.0f, deepest, static_cast<float>(level) / (CaveLight::Levels - 1));
        _chunkLook.Materials[static_cast<size_t>(level) + 1]->BaseColor = Color(light, light, light);
    }
}

void IslandDrawing::LookChanged(const Cell& cell)
{
    // Only the picture of the block differs, not which faces are open, so the neighbouring chunks
    // stay as they are.
    if (_grid.In(cell))
        _stream.Stale(Int3(cell.X, cell.Y, cell.Z) / VoxelMesher::Chunk, false);
}

SquareLayer& IslandDrawing::AddLayer(DrawnPart::Look look, SquareLayer::Painter paint)
{
    // Each layer is held by pointer, so the returned reference stays valid when the vector grows.
    return *_layers.emplace_back(std::make_unique<SquareLayer>(_island, _grid, _stream, std::move(look), std::move(paint)));
}

void IslandDrawing::BuildTask(const StreamTask& task)
{
    // A square that isn't built yet is painted by every layer in use; otherwise only the layers
    // that were marked paint again.
    if (task.Square)
        for (const auto& layer : _layers)
            layer->Build(task.Index, !_stream.SquareBuilt(task.Index));
    else if (Any(task.Need & Logic::StreamNeed::Render))
        BuildChunk(task.Index);
}

void IslandDrawing::BuildChunk(int index)
{
    const Int3 chunk = _stream.ChunkOf(index);
    VoxelMesher::Build(_grid, chunk, _faces, IsDormant, _farIsles);
    MeshData mesh;
    // A chunk whose faces are all in the hidden list gets no vertices. It still goes through Show,
    // so that an edit which empties a chunk also replaces its old mesh.
    if (!_faces.Lit.empty() || !_faces.Glow.empty())
        mesh = {.Positions = _faces.Positions, .Normals = _faces.Normals, .Uvs = _faces.Uvs, .Triangles = {{}, _faces.Glow}};
    mesh.Triangles.resize(_chunkLook.Materials.size());
    SortByLight(chunk, mesh);
    const bool isBuried = mesh.Triangles[0].empty();    // Nothing of it lies under the sky.
    const Vec3 corner = Vec3(chunk) * static_cast<float>(VoxelMesher::Chunk);
    _chunks[index].Show(_island, _chunkLook, {corner, corner + static_cast<float>(VoxelMesher::Chunk)}, std::move(mesh), isBuried);
}

/// The lit faces, each to the others that get as much daylight.
void IslandDrawing::SortByLight(const Int3& chunk, MeshData& mesh)
{
    constexpr size_t Face = 6;    // corners of its two triangles
    if (_hasDays)
        _caveLight.MoveTo(chunk);
    for (size_t i = 0; i < _faces.Lit.size(); i += Face)
    {
        const auto first = _faces.Lit.begin() + static_cast<ptrdiff_t>(i);
        // The lowest index is the first corner of the face and two further on is the opposite one,
        // so their mean is the middle. Half a step along the normal leads into the cell in front:
        // the top of a block at height 10 lies at 11, and 11.5 falls into cell 11, whose light
        // counts.
        const uint32_t corner = *std::min_element(first, first + Face);
        const Vec3 middle = (_faces.Positions[corner] + _faces.Positions[corner + 2]) * 0.5f;
        const int level = _hasDays ? _caveLight.LevelAt(Cell::Of(middle + _faces.Normals[corner] * 0.5f)) : 0;
        std::vector<uint32_t>& triangles = mesh.Triangles[static_cast<size_t>(level == 0 ? 0 : level + 1)];
        triangles.insert(triangles.end(), first, first + Face);
    }
}

void IslandDrawing::Release(const StreamTask& task)
{
    if (!task.Square)
        _chunks[task.Index].Hide();
    else
        for (const auto& layer : _layers)
            layer->Release(task.Index);
}

void IslandDrawing::Cull(const Camera& camera)
{
    const FogReach reach(camera);
    for (DrawnPart& chunk : _chunks)
        chunk.Cull(reach);
    for (const auto& layer : _layers)
        for (SquareLayer::Square& square : layer->_squares)
            square.Part.Cull(reach);
}

/// How deep along the view the drawn island may end, seen in a corner of the screen.
float IslandDrawing::FogEdge() const
{
    // An island that is drawn whole has no edge to hide, so the fog keeps the density it was asked
    // for.
    if (_small || !_culls)
        return std::numeric_limits<float>::infinity();
    const Camera* camera = Camera::Main();
    // Without a main camera, a view of 60 degrees at 16:9 stands in.
    return Logic::CraftFog::EdgeDepth(camera ? Logic::FogCull::CornerCos(camera->FieldOfView, camera->CurrentAspect())
                                             : Logic::FogCull::CornerCos(60.0f, 16.0f / 9.0f));
}

void IslandDrawing::ApplyFog(float density) const
{
    const Logic::FogSetting fog = Logic::CraftFog::For(density, FogEdge());
    Environment::Fog.Mode = fog.Linear ? FogMode::Linear : FogMode::ExponentialSquared;
    Environment::Fog.Density = fog.Density;
    // Start and End are written for linear fog only; in the other mode they keep their last
    // values.
    if (fog.Linear)
    {
        Environment::Fog.Start = fog.Start;
        Environment::Fog.End = fog.End;
    }
}

}
