#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "base/Event.h"
#include "engine/graphics/RenderScale.h"
#include "engine/graphics/Texture.h"

namespace Zuvo
{

class Camera;
class Painter;
class World;

/// Draws a world's frames: its cameras, then the UI, then shows the result in the window. Without a display the screen is a
/// picture of `Screen`'s size that can be read like any other.
///
/// Workers have no device, or a null one: textures, meshes, cameras and everything else here can be used all the same, and
/// nothing is drawn.
class GraphicsDevice
{
public:
    enum class Kind
    {
        Drawing,
        Null
    };

    /// For `Window::Current()`, or off-screen. Throws std::runtime_error when the machine has no OpenGL ES 3.0.
    explicit GraphicsDevice(World& world, Kind kind = Kind::Drawing);
    ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;
    GraphicsDevice& operator=(const GraphicsDevice&) = delete;

    /// For whoever plays: speed goes before sharpness. The world is drawn smaller while frames come late, and without a graphics
    /// card by the numbers of the quality level below. Otherwise a picture looks the same on every machine.
    void KeepFrameRate();

    /// No picture will ever be drawn here.
    static bool IsNull();
    /// "OpenGL ES 3.2, <the GPU's name>", or "none".
    static std::string Description();

    /// The frame's picture is finished but for what lies on top: the UI draws here. The screen is set up as `DirectDraw` says.
    static inline Event<> DrawingOverlay;

    /// The finished frame, UI and all, row 0 at the bottom. Between frames it is the last one. Off-screen also without a
    /// display; on a window only inside `DrawingOverlay` or through `Capture`.
    static Picture ReadScreen();
    /// Hands over this frame's picture once it is finished, before it is shown.
    static void Capture(std::function<void(Picture)> take);
    /// Writes it as a PNG, in its own time. On phones a relative path lies in the data folder.
    static void Capture(std::filesystem::path path);
    /// The same, but without the UI.
    static void CaptureWorld(std::filesystem::path path);

    /// For the other types here; none on the null device.
    static Painter* CurrentPainter();
    static uint32_t ScreenTarget();

private:
    void BeginFrame();
    void DrawFrame();
    void DrawScreen(Camera* camera);

    World& _world;
    Kind _kind;
    Subscription _begin;
    Subscription _draw;
    double _frameBegan = 0.0;
    double _workBefore = 0.0;
    RenderScale::Frame _lastFrame;
    std::optional<RenderScale> _scale;         // once the frame rate counts
    std::unique_ptr<Painter> _painter;
    std::shared_ptr<RenderTexture> _screen;    // stands for the window where there is none
    std::shared_ptr<RenderTexture> _scaled;
};

/// Room for GLES calls of one's own, onto the screen or into a texture. While it lives:
/// - the target is bound with the viewport over all of it, and holds what was drawn before;
/// - everything else is as in a new context: no depth, stencil, scissor, culling or blending, all channels written, no
///   program, vertex array or buffer, texture unit 0 active, rows packed tightly.
/// Leave whatever state you like behind. They nest: the outer one's target and viewport come back.
class DirectDraw
{
public:
    /// None: the screen.
    explicit DirectDraw(RenderTexture* target = nullptr);
    ~DirectDraw();
    DirectDraw(const DirectDraw&) = delete;
    DirectDraw& operator=(const DirectDraw&) = delete;

    /// False on the null device: make no GLES calls at all.
    explicit operator bool() const { return _drawing; }
    int Width() const { return _width; }
    int Height() const { return _height; }

private:
    void Enter();

    bool _drawing;
    uint32_t _framebuffer = 0;
    int _width;
    int _height;
    DirectDraw* _outer;
};

}
