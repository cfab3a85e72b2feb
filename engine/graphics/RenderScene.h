#pragma once

#include <vector>

#include "engine/graphics/Camera.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Light.h"

namespace Zuvo
{

/// Everything in one world that has to do with its pictures. Components enter and leave by themselves.
class RenderScene
{
public:
    static RenderScene& Of(World& world);

    void Enter(Renderer& renderer);
    void Leave(Renderer& renderer);

    /// What this view sees: renderers and this frame's copies.
    void Collect(DrawList& list, const View& view);

    void AddCopies(const InstancedDraw& draw, std::span<const Mat4> places);
    /// The frame is over.
    void ForgetCopies();

    std::vector<Ref<Light>> Lights;
    std::vector<Ref<Camera>> Cameras;

private:
    struct Copies
    {
        InstancedDraw What;
        size_t First;
        size_t Count;
    };

    std::vector<Renderer*> _renderers;    // live ones only
    std::vector<Copies> _copies;
    std::vector<Mat4> _places;
};

}
