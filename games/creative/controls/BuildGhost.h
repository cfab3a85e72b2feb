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

    void Show(const Int3& cell, int rot, bool allowed);
    void Hide();

private:
    Ref<Object> _object;
    Ref<MeshRenderer> _edges;
};

}
