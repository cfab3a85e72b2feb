#include "games/quillnap/valley/ChunkSet.h"

namespace Zuvo::Games::Quillnap
{

MeshRenderer* ShowPiece(Object& parent, const std::string& name, const PaletteMesh& piece, const MaterialPtr& material)
{
    std::vector<int> slots;
    const MeshPtr mesh = piece.ToMesh(name, &slots);
    if (!mesh)
        return nullptr;
    MeshRenderer& renderer = parent.AddChild(name).Add<MeshRenderer>(mesh, material);
    renderer.IsScenery = true;
    if (material)
        renderer.Casting = ShadowCasting::Off;
    else
        renderer.Materials = PaletteMesh::MaterialsOf(piece.Kit(), slots);
    mesh->Release();
    return &renderer;
}

void ChunkSet::Add(MeshRenderer* renderer)
{
    if (renderer)
        _chunks.push_back({renderer, GroundArea::Of(renderer->WorldBounds())});
}

void ChunkSet::Add(Object& parent, const std::string& name, const ChunkGrid& grid)
{
    for (size_t i = 0; i < grid.Chunks.size(); ++i)
        if (grid.Chunks[i])
            Add(ShowPiece(parent, name + " " + std::to_string(i % grid.Columns) + "," + std::to_string(i / grid.Columns), *grid.Chunks[i]));
}

void ChunkSet::Cull(const Vec3& camera, float distance)
{
    for (const Chunk& chunk : _chunks)
        chunk.Renderer->SetEnabled(chunk.Area.DistanceSq(camera) <= distance * distance);
}

void ChunkSet::Hide()
{
    for (const Chunk& chunk : _chunks)
        chunk.Renderer->SetEnabled(false);
}

void ChunkSet::SetShadows(bool on)
{
    for (const Chunk& chunk : _chunks)
    {
        chunk.Renderer->Casting = on ? ShadowCasting::On : ShadowCasting::Off;
        chunk.Renderer->ReceivesShadows = on;
    }
}

}
