#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Light.h"

namespace Zuvo
{

class Camera;
class RenderScene;
class World;

/// What cameras draw into.
struct Canvas
{
    uint32_t Framebuffer = 0;    ///< A texture's: the window's own takes neither samples nor another size.
    int Width = 1;
    int Height = 1;
    int Samples = 1;             ///< More than one needs a frame buffer of RGBA8, the only format that samples resolve into.
    uint32_t Smooth = 0;         ///< Takes these samples by itself: see RenderTexture::SmoothTarget.
    /// The frame buffer's own size. A smaller picture lies in its lower left corner, so that another size costs nothing.
    int WholeWidth = Width;
    int WholeHeight = Height;

    static Canvas Of(RenderTexture& target, int samples);
};

/// Draws one camera's picture: its lights and shadows, then all it sees.
class Painter
{
public:
    explicit Painter(World& world);
    ~Painter();

    void Paint(Camera& camera, RenderTexture& target);
    void Paint(Camera& camera, const Canvas& canvas);

private:
    struct Samples;

    View LookThrough(const Camera& camera, float aspect, float near, float far) const;
    void GatherLights(const View& view);
    void SetEnvironment();
    void PaintShadows(const Camera& camera, float aspect, const View& view);
    void UploadConstants(const Mat4& viewProjection);
    const Samples& SamplesFor(const Canvas& canvas);

    RenderScene& _scene;
    DrawList _list;
    FrameConstants _constants;
    GpuHandle _constantsBuffer{GpuKind::Buffer};

    std::vector<Lamp> _lamps;
    std::vector<std::pair<float, Light*>> _lampOrder;
    Light* _shadowSun = nullptr;
    GpuHandle _shadowMap{GpuKind::Texture};
    GpuHandle _shadowTarget{GpuKind::Framebuffer};
    int _shadowSize = 0;

    std::vector<std::unique_ptr<Samples>> _samples;
};

}
