#pragma once

#include "games/gloamforge/blocks/CaveLight.h"
#include "games/gloamforge/blocks/SquareLayer.h"
#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/gloamforge/logic/world/VoxelMesher.h"

namespace Zuvo::Games::Gloamforge
{

/// What a client sees of an island's blocks: a mesh for each chunk in reach of its camera, a few built in every frame, the
/// nearest first. What stands on the blocks joins through layers and materials.
class IslandDrawing
{
public:
    /// Milliseconds a frame for building, while most is still missing and once one plays.
    static constexpr double LoadMs = 8.0, PlayMs = 3.0;
    static constexpr float LoadShare = 0.9f;

    IslandDrawing(Object& island, Logic::VoxelGrid& grid, const Logic::StageSpec& spec);

    /// Once a frame.
    void Build(const Vec3& focus);
    /// All of it, now, and the fog hides nothing: for pictures of whole islands.
    void BuildWhole();
    float Share() const { return _stream.Share(); }

    /// The land's block pictures, in the world's light and shining by themselves.
    const std::shared_ptr<Material>& Lit() const { return _chunkLook.Materials[0]; }
    const std::shared_ptr<Material>& Glow() const { return _chunkLook.Materials[1]; }

    /// How bright the blocks of a deep cave are, 0..1 of those under the sky.
    void SetCaveLight(float deepest);

    /// Which crystals, cages and hearts sleep. Set it before the first frame, and tell when one of them wakes.
    Logic::VoxelMesher::IsDormant IsDormant;
    void LookChanged(const Logic::Cell& cell);

    /// The layer lives as long as this.
    SquareLayer& AddLayer(DrawnPart::Look look, SquareLayer::Painter paint);

    /// Fog of that density (squared exponential), or thicker, so that nobody sees where the drawn island ends.
    void ApplyFog(float density) const;

private:
    void OnChanged(const Logic::Cell& cell);
    void RoofChanged(const Logic::Cell& cell);
    void BuildTask(const Logic::StreamTask& task);
    void BuildChunk(int index);
    void SortByLight(const Int3& chunk, MeshData& mesh);
    void Release(const Logic::StreamTask& task);
    void Cull(const Camera& camera);
    float FogEdge() const;

    Object& _island;
    Logic::VoxelGrid& _grid;
    const bool _farIsles, _hasDays, _small;
    bool _culls;
    Logic::ChunkStreamer _stream;
    DrawnPart::Look _chunkLook;
    std::vector<DrawnPart> _chunks;
    std::vector<std::unique_ptr<SquareLayer>> _layers;
    CaveLight _caveLight;
    Logic::ChunkMesh _faces;    // kept, so that building allocates nothing but the result
    std::vector<Logic::StreamTask> _released;
    Subscription _changed, _rendering;
};

}
