/*
 * Gathers places for copies of a mesh and draws them in batches. A set holds one batch per
 * sub-mesh and passes each place to all of them; Flush then draws and empties them, so places
 * added after it wait for the next one.
 */
#include "games/quillnap/art/InstanceSet.h"

#include "games/quillnap/art/EggArtKit.h"

namespace Zuvo::Games::Quillnap
{

InstanceBatch::InstanceBatch(MeshPtr mesh, int subMesh, MaterialPtr material, ShadowCasting casting, float maxScale, int capacity)
    : _draw{.Mesh = std::move(mesh), .SubMesh = subMesh, .Material = std::move(material), .Casting = casting}, _reach(1.0f)
{
    if (_draw.Mesh)
    {
        const Bounds& bounds = _draw.Mesh->LocalBounds();
        // The farthest that a copy reaches from its origin, however it is turned. With centre (0,
        // 1, 0), size 2 each way and scale 2 it is 2 * (1 + 1.73), about 5.46.
        _reach = std::max(1.0f, maxScale) * (glm::length(bounds.Center()) + glm::length(bounds.Size()) * 0.5f);
    }
    _places.reserve(std::clamp(capacity, DefaultCapacity, Max));
}

void InstanceBatch::Add(const Mat4& place)
{
    // A full batch is drawn early, so copy 1024 starts a second draw with bounds of its own.
    if (Count() == Max)
        Flush();
    _middles.Grow(Vec3(place[3]));
    _places.push_back(place);
}

void InstanceBatch::Flush()
{
    if (_places.empty())
        return;
    _draw.WorldBounds = {_middles.Min - _reach, _middles.Max + _reach};
    DrawInstances(_draw, _places);
    _places.clear();
    _middles = {};
}

InstanceSet::InstanceSet(const EggArtKit& kit, const MeshPtr& mesh, bool shadows, float maxScale, int capacity)
{
    const std::vector<int>& slots = kit.SlotsOf(mesh.get());
    for (size_t i = 0; i < slots.size(); ++i)
        _parts.emplace_back(mesh, static_cast<int>(i), PaletteMesh::MaterialOf(kit, slots[i]),
                            shadows && slots[i] == PaletteMesh::Lit ? ShadowCasting::On : ShadowCasting::Off, maxScale, capacity);
}

std::optional<InstanceSet> InstanceSet::ShadowsOnly(const EggArtKit& kit, const MeshPtr& mesh, float maxScale, int capacity)
{
    std::vector<InstanceBatch> parts;
    const std::vector<int>& slots = kit.SlotsOf(mesh.get());
    // A slot's position is its sub-mesh's number, so unlit ones are skipped but still counted.
    for (size_t i = 0; i < slots.size(); ++i)
        if (slots[i] == PaletteMesh::Lit)
            parts.emplace_back(mesh, static_cast<int>(i), kit.Lit, ShadowCasting::Only, maxScale, capacity);
    return parts.empty() ? std::nullopt : std::optional<InstanceSet>(std::move(parts));
}

void InstanceSet::Add(const Mat4& place)
{
    for (InstanceBatch& part : _parts)
        part.Add(place);
}

void InstanceSet::Flush()
{
    for (InstanceBatch& part : _parts)
        part.Flush();
}

}
