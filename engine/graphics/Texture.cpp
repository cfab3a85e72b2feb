#include "engine/graphics/Texture.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include <EGL/egl.h>
#include <GLES3/gl3.h>
#include <GLES2/gl2ext.h>

#include "engine/graphics/Gpu.h"
#include "engine/graphics/Quality.h"

namespace Zuvo
{

namespace
{

std::atomic<uint32_t> Made = 0;

constexpr GLenum MaxAnisotropy = GL_TEXTURE_MAX_ANISOTROPY_EXT;    // an extension that every phone has

/// The extension that keeps samples on the chip; both calls are null without it.
struct OnChip
{
    PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC Storage = nullptr;
    PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC Attach = nullptr;

    OnChip()
    {
        if (!Gpu::Has("GL_EXT_multisampled_render_to_texture"))
            return;
        Storage = reinterpret_cast<decltype(Storage)>(eglGetProcAddress("glRenderbufferStorageMultisampleEXT"));
        Attach = reinterpret_cast<decltype(Attach)>(eglGetProcAddress("glFramebufferTexture2DMultisampleEXT"));
    }
};

/// Binds a frame buffer for a moment, whatever was bound before.
class FramebufferFor
{
public:
    explicit FramebufferFor(uint32_t name)
    {
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &_before);
        glBindFramebuffer(GL_FRAMEBUFFER, name);
    }
    ~FramebufferFor() { glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(_before)); }

private:
    GLint _before = 0;
};

}

Texture::Texture(std::string name, Picture picture, const TextureSettings& settings)
    : Name(std::move(name)), _width(picture.Width), _height(picture.Height), _picture(std::move(picture)), _settings(settings),
      _number(++Made)
{
}

Texture::~Texture() = default;

Picture& Texture::Edit()
{
    _dirtyFrom = 0;
    _dirtyTo = 1 << 30;
    return _picture;
}

Picture& Texture::EditRows(int firstRow, int count)
{
    _dirtyFrom = _dirtyTo == 0 ? firstRow : std::min(_dirtyFrom, firstRow);
    _dirtyTo = std::max(_dirtyTo, firstRow + count);
    return _picture;
}

void Texture::Release()
{
    if (Gpu::IsOpen())
        Prepare();
    _width = Width();
    _height = Height();
    _picture = {};
}

void Texture::Bind(int unit)
{
    if (!Gpu::IsOpen())
        return;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    Prepare();
}

void Texture::Prepare()
{
    const bool made = _gpu.Make();
    glBindTexture(GL_TEXTURE_2D, _gpu.Name());
    made ? ApplySettings() : ApplyAnisotropy();
    if (_picture.IsEmpty() || (!made && _dirtyTo == 0))
        return;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    if (made || _picture.Width != _width || _picture.Height != _height)
    {
        _width = _picture.Width;
        _height = _picture.Height;
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE, _picture.Pixels.data());
    }
    else
    {
        const int from = std::clamp(_dirtyFrom, 0, _height), to = std::clamp(_dirtyTo, from, _height);
        if (to > from)
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, _width, to - from, GL_RGBA, GL_UNSIGNED_BYTE, &_picture.At(0, from));
    }
    if (_settings.Mips)
        glGenerateMipmap(GL_TEXTURE_2D);
    _dirtyFrom = _dirtyTo = 0;
}

void Texture::ApplySettings()
{
    const bool point = _settings.Filter == TextureFilter::Point;
    GLint shrink = point ? GL_NEAREST : GL_LINEAR;
    if (_settings.Mips)
        shrink = point                                            ? GL_NEAREST_MIPMAP_NEAREST
                 : _settings.Filter == TextureFilter::Trilinear ? GL_LINEAR_MIPMAP_LINEAR
                                                                  : GL_LINEAR_MIPMAP_NEAREST;
    const GLint wrap = _settings.Wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrink);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, point ? GL_NEAREST : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    _anisotropy = 1;
    ApplyAnisotropy();
}

void Texture::ApplyAnisotropy()
{
    const int wanted = Quality::Current().SharpGround && !Gpu::IsSoftware() ? _settings.Anisotropy : 1;
    if (std::exchange(_anisotropy, wanted) != wanted)
        glTexParameteri(GL_TEXTURE_2D, MaxAnisotropy, wanted);
}

std::shared_ptr<Texture> MakeTexture(std::string name, Picture picture, const TextureSettings& settings)
{
    return std::make_shared<Texture>(std::move(name), std::move(picture), settings);
}

const std::shared_ptr<Texture>& WhiteTexture()
{
    static const std::shared_ptr<Texture> white = MakeTexture("White", Picture(1, 1, {255, 255, 255}));
    return white;
}

RenderTexture::RenderTexture(std::string name, int width, int height, int samples, const TextureSettings& settings)
    : Texture(std::move(name), {}, settings), _samples(std::max(samples, 1))
{
    _width = std::max(width, 1);
    _height = std::max(height, 1);
}

void RenderTexture::Resize(int width, int height)
{
    if (width == _width && height == _height)
        return;
    _width = std::max(width, 1);
    _height = std::max(height, 1);
    _gpu.Reset();
}

void RenderTexture::Prepare()
{
    const bool made = _gpu.Make();
    glBindTexture(GL_TEXTURE_2D, _gpu.Name());
    if (!made)
        return;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    ApplySettings();
    _smoothTarget.Reset();

    _depth.Make();
    glBindRenderbuffer(GL_RENDERBUFFER, _depth.Name());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, _width, _height);
    _target.Make();
    const FramebufferFor target(_target.Name());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _gpu.Name(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, _depth.Name());
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClearColor(0.0f, 0.0f, 0.0f, 0.0f);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

uint32_t RenderTexture::Target()
{
    if (!Gpu::IsOpen())
        return 0;
    Prepare();
    return _target.Name();
}

uint32_t RenderTexture::SmoothTarget(int samples)
{
    if (!Gpu::IsOpen())
        return 0;
    static const OnChip extension;
    if (!extension.Storage || !extension.Attach)
        return 0;
    GLint most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    samples = std::min(samples, most);
    Prepare();
    if (!_smoothTarget.Make() && _smoothSamples == samples)
        return _smoothTarget.Name();
    _smoothSamples = samples;
    _smoothDepth.Make();
    glBindRenderbuffer(GL_RENDERBUFFER, _smoothDepth.Name());
    extension.Storage(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, _width, _height);
    const FramebufferFor target(_smoothTarget.Name());
    extension.Attach(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _gpu.Name(), 0, samples);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _smoothDepth.Name());
    return _smoothTarget.Name();
}

Picture RenderTexture::Read()
{
    Picture picture(_width, _height);
    if (const uint32_t name = Target())
    {
        const FramebufferFor target(name);
        glPixelStorei(GL_PACK_ALIGNMENT, 4);
        glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    }
    return picture;
}

std::shared_ptr<RenderTexture> MakeRenderTexture(std::string name, int width, int height, int samples, const TextureSettings& settings)
{
    return std::make_shared<RenderTexture>(std::move(name), width, height, samples, settings);
}

}
