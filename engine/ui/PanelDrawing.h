#pragma once

#include "engine/graphics/GpuHandle.h"
#include "engine/ui/DrawBuilder.h"

namespace Zuvo
{

class Panel;

/// Draws a panel with OpenGL ES. What it built stays on the GPU until something changes.
class PanelDrawing
{
public:
    void Draw(Panel& panel);

private:
    void Prepare();
    void Upload();

    Atlas _atlas;
    DrawBuilder _builder{_atlas};
    GpuHandle _layout{GpuKind::VertexArray};
    GpuHandle _vertices{GpuKind::Buffer};
    GpuHandle _indices{GpuKind::Buffer};
    size_t _indexedQuads = 0;
    Vec2 _pixels{0.0f};
};

}
