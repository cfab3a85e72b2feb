#include "engine/graphics/GraphicsDevice.h"

#include <algorithm>
#include <utility>
#include <vector>

#include <GLES3/gl3.h>

#include "base/ThreadSeconds.h"
#include "engine/device/Screen.h"
#include "engine/device/Window.h"
#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/Gpu.h"
#include "engine/graphics/Painter.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/RenderScene.h"
#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"

namespace Zuvo
{

namespace
{

GraphicsDevice* Newest = nullptr;
using PictureTakers = std::vector<std::function<void(Picture)>>;
PictureTakers Takers, WorldTakers;    // of the finished frame, and of it before the UI is drawn

void HandOver(PictureTakers& waiting)
{
    const PictureTakers takers = std::exchange(waiting, {});
    if (takers.empty())
        return;
    const Picture picture = GraphicsDevice::ReadScreen();
    for (const auto& take : takers)
        take(picture);
}

std::function<void(Picture)> PngWriter(std::filesystem::path path)
{
#ifdef __ANDROID__
    path = DataFolder() / path;
#endif
    const auto write = [](std::filesystem::path to, Picture picture) -> Task<>
    {
        const auto encode = [to = std::move(to), picture = std::move(picture)] { WriteFile(to, EncodePng(picture)); };
        co_await OnThread(encode);
    };
    return [path = std::move(path), write](Picture picture) { Start(write(path, std::move(picture))); };
}

/// The one camera that fills the screen: the main one, else any.
Camera* ScreenCamera(RenderScene& scene)
{
    Camera* found = nullptr;
    for (const Ref<Camera>& camera : scene.Cameras)
        if (camera && camera->IsLive() && !camera->Target && (!found || (camera->Owner().IsMainCamera && !found->Owner().IsMainCamera)))
            found = camera.Get();
    return found;
}

}

GraphicsDevice::GraphicsDevice(World& world, Kind kind) : _world(world), _kind(kind)
{
    if (kind == Kind::Drawing)
    {
        Gpu::Open(Window::Current() ? Window::Current()->Handle() : nullptr);
        _painter = std::make_unique<Painter>(world);
        if (!Gpu::HasWindow())
            _screen = MakeRenderTexture("Screen", Screen::Width(), Screen::Height(), 1);
    }
    _begin = world.Receiving.Subscribe([this] { BeginFrame(); });
    _draw = world.Drawing.Subscribe([this] { DrawFrame(); });
    Newest = this;
}

GraphicsDevice::~GraphicsDevice()
{
    RenderScene::Of(_world).ForgetCopies();
    if (Newest == this)
        Newest = nullptr;
    _painter.reset();
    _screen.reset();
    _scaled.reset();
    if (_scale)
        Quality::DrawByLevelBelow(false);
    if (_kind == Kind::Drawing)
        Gpu::Close();
}

void GraphicsDevice::KeepFrameRate()
{
    _scale.emplace();
    Quality::DrawByLevelBelow(Gpu::IsSoftware());
}

bool GraphicsDevice::IsNull()
{
    return !CurrentPainter();
}

Painter* GraphicsDevice::CurrentPainter()
{
    return Newest ? Newest->_painter.get() : nullptr;
}

std::string GraphicsDevice::Description()
{
    return Gpu::Description();
}

uint32_t GraphicsDevice::ScreenTarget()
{
    return Newest && Newest->_screen ? Newest->_screen->Target() : 0;
}

void GraphicsDevice::BeginFrame()
{
    _frameBegan = Clock::Real();
    const double work = ThreadSeconds();
    _lastFrame = {_world.FrameSeconds(), work - std::exchange(_workBefore, work), 1.0 / std::max(_world.FrameRate, 1)};
}

void GraphicsDevice::DrawFrame()
{
    RenderScene& scene = RenderScene::Of(_world);
    if (_painter)
    {
        Gpu::FreeDropped();
        if (_screen)
            _screen->Resize(Screen::Width(), Screen::Height());
        for (size_t i = 0; i < scene.Cameras.size(); ++i)
            if (const Ref<Camera> camera = scene.Cameras[i]; camera && camera->IsLive() && camera->Target)
                camera->Render();
        if (!Window::Current() || !Window::Current()->IsMinimised())
            DrawScreen(ScreenCamera(scene));
    }
    Camera::FrameRendered.Raise();
    if (_painter)
    {
        HandOver(WorldTakers);
        {
            const DirectDraw overlay;
            DrawingOverlay.Raise();
        }
        HandOver(Takers);
    }
    scene.ForgetCopies();
    FrameCounters::Add(FrameCounter::MainThreadTime, static_cast<int64_t>((Clock::Real() - _frameBegan) * 1e9));
    FrameCounters::EndFrame();
    if (_painter)
        Gpu::Swap();
}

void GraphicsDevice::DrawScreen(Camera* camera)
{
    const int width = Screen::Width(), height = Screen::Height();
    if (!camera)
    {
        const DirectDraw empty;
        glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
        glClear(GL_COLOR_BUFFER_BIT);
        return;
    }
    const QualityLevel& quality = Quality::Current();
    const float scale = _scale ? _scale->Next(_lastFrame, quality.RenderScale) : quality.RenderScale;
    if (scale == 1.0f && _screen)
    {
        _painter->Paint(*camera, Canvas::Of(*_screen, quality.Samples));
        return;
    }
    // Samples don't resolve into a window's own format, nor at another size: they go by way of a texture.
    const auto part = [](int side, float share) { return std::max(static_cast<int>(static_cast<float>(side) * share), 1); };
    if (!_scaled)
        _scaled = MakeRenderTexture("Scaled screen", 1, 1, 1);
    _scaled->Resize(part(width, quality.RenderScale), part(height, quality.RenderScale));
    Canvas canvas = Canvas::Of(*_scaled, quality.Samples);
    canvas.Width = part(width, scale);
    canvas.Height = part(height, scale);
    _painter->Paint(*camera, canvas);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, canvas.Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, ScreenTarget());
    // Without the rim, the picture's edges would mix with what lies beside it in the texture.
    const int rim = scale < quality.RenderScale ? 1 : 0;
    glBlitFramebuffer(0, 0, canvas.Width, canvas.Height, -rim, -rim, width + rim, height + rim, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

Picture GraphicsDevice::ReadScreen()
{
    if (Newest && Newest->_screen)
        return Newest->_screen->Read();
    Picture picture(Screen::Width(), Screen::Height());
    if (IsNull())
        return picture;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    for (Color32& pixel : picture.Pixels)
        pixel.A = 255;    // a window has no alpha of its own
    return picture;
}

void GraphicsDevice::Capture(std::function<void(Picture)> take)
{
    if (!IsNull())
        Takers.push_back(std::move(take));
}

void GraphicsDevice::Capture(std::filesystem::path path)
{
    Capture(PngWriter(std::move(path)));
}

void GraphicsDevice::CaptureWorld(std::filesystem::path path)
{
    if (!IsNull())
        WorldTakers.push_back(PngWriter(std::move(path)));
}

}
