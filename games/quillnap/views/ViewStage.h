#pragma once

#include <deque>
#include <map>

#include "games/quillnap/art/InstanceSet.h"
#include "games/quillnap/views/Shockwaves.h"
#include "games/quillnap/views/Sparks.h"
#include "games/quillnap/views/ViewCone.h"

namespace Zuvo::Games::Quillnap
{

class EggRunner;
class EggValleyArt;

/// What all views draw with: one set for each model, whoever shows copies of it, so that a frame needs few calls.
///
/// Take a set once, in the view's constructor, and `Add` copies each frame. The host flushes.
class ViewStage
{
public:
    ViewStage(EggRunner& room, Object& root, EggValleyArt& art);

    EggRunner& Room;
    Object& Root;         ///< At the world's origin: for the few things that need objects. It goes with the views.
    EggValleyArt& Art;
    EggArtKit& Kit;
    Sparks Bursts{*this};
    Shockwaves Waves{*this};

    /// A model of the kit. `largest` is the highest scale that anybody draws it in: the first to ask decides.
    InstanceSet& Set(const MeshPtr& model, ShadowCasting shadows = ShadowCasting::Off, float largest = 2.0f);
    /// Only the model's shadow, for those copies that are near enough to need one. None for what throws none.
    InstanceSet* ShadowOf(const MeshPtr& model);
    /// Glowing splinters, one metre tall.
    InstanceSet& Gems(uint32_t colour);
    /// Any mesh in any material.
    InstanceBatch& Batch(const MeshPtr& mesh, const MaterialPtr& material, float largest = 10.0f);
    /// Squares of light, one metre wide: turn them to the camera.
    InstanceBatch& Glows(const MaterialPtr& material);

    /// Draws everything that was added in this frame.
    void Flush();

private:
    // Deques: views keep references
    std::deque<InstanceSet> _sets;
    std::deque<InstanceBatch> _batches;
    std::map<const Mesh*, InstanceSet*> _setOf;
    std::map<std::pair<const Mesh*, const Material*>, InstanceBatch*> _batchOf;
    std::map<uint32_t, InstanceSet*> _gemsOf;
};

}
