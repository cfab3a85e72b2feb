/*
 * Hands out the shared instance sets and batches that views add their copies to. Each is made on
 * first request and found again by its model, colour or mesh and material, and Flush sends them
 * all off once a frame.
 */
#include "games/quillnap/views/ViewStage.h"

#include "games/quillnap/valley/EggValleyArt.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

ViewStage::ViewStage(EggRunner& room, Object& root, EggValleyArt& art) : Room(room), Root(root), Art(art), Kit(art.Kit()) {}

InstanceSet& ViewStage::Set(const MeshPtr& model, ShadowCasting shadows, float largest)
{
    // A new key gives an empty slot, filled below. The first request settles shadows and
    // `largest`; later ones get that set whatever they pass.
    InstanceSet*& set = _setOf[model.get()];
    if (!set)
        set = &_sets.emplace_back(Kit, model, shadows != ShadowCasting::Off, largest);
    return *set;
}

InstanceSet* ViewStage::ShadowOf(const MeshPtr& model)
{
    // Not looked up by model: each call that succeeds adds another set, so callers should keep the
    // pointer.
    std::optional<InstanceSet> shadow = InstanceSet::ShadowsOnly(Kit, model, 2.0f);
    return shadow ? &_sets.emplace_back(std::move(*shadow)) : nullptr;
}

InstanceSet& ViewStage::Gems(uint32_t colour)
{
    InstanceSet*& set = _gemsOf[colour];
    if (!set)
        set = &Set(Kit.GemMesh(colour));
    return *set;
}

InstanceBatch& ViewStage::Batch(const MeshPtr& mesh, const MaterialPtr& material, float largest)
{
    // Mesh and material together make the key, so one mesh can have several batches.
    InstanceBatch*& batch = _batchOf[{mesh.get(), material.get()}];
    if (!batch)
        batch = &_batches.emplace_back(mesh, 0, material, ShadowCasting::Off, largest);
    return *batch;
}

InstanceBatch& ViewStage::Glows(const MaterialPtr& material)
{
    return Batch(Kit.QuadMesh(), material, 10.0f);
}

void ViewStage::Flush()
{
    for (InstanceSet& set : _sets)
        set.Flush();
    for (InstanceBatch& batch : _batches)
        batch.Flush();
}

}
