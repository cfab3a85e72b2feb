#pragma once

#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Creative
{

/// The outline of the block that would stand there: green, or red where it can't. A tab on top shows which way it will look.
class BuildGhost
{
public:
    explicit BuildGhost(World& world);
    ~BuildGhost();
    BuildGhost(const BuildGhost&) = delete;
    BuildGhost& operator=(const BuildGhost&) = delete;

    /// Seen from that eye: its beams must not fill the picture in a narrow room.
    void Show(const Int3& cell, int rot, bool allowed, const Vec3& eye);
    void Hide();

private:
    Ref<Object> _object;
    Ref<MeshRenderer> _edges;
    std::shared_ptr<Mesh> _beams, _threads;    ///< The outline for afar and for close by.
};

}
