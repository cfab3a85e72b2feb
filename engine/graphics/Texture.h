#pragma once

#include <memory>
#include <string>

#include "engine/graphics/GpuHandle.h"
#include "engine/graphics/Picture.h"

namespace Zuvo
{

enum class TextureFilter : uint8_t
{
    Point,
    Bilinear,
    Trilinear    ///< Only with mips; the same as Bilinear without.
};

enum class TextureWrap : uint8_t
{
    Repeat,
    Clamp
};

struct TextureSettings
{
    TextureFilter Filter = TextureFilter::Bilinear;
    TextureWrap Wrap = TextureWrap::Repeat;
    bool Mips = false;       ///< A third more memory; worth it only on large surfaces that run into the distance.
    int Anisotropy = 1;      ///< 2 keeps such surfaces sharp at flat angles, at twice the reads: only on graphics cards, above Low.
};

/// A picture that materials and the UI draw with. Rows run bottom up, so v = 0 is the picture's lower edge.
///
/// What is written through `Edit` reaches the GPU before the texture is next drawn with, once for all changes of a frame.
class Texture
{
public:
    Texture(std::string name, Picture picture, const TextureSettings& settings);
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    std::string Name;

    int Width() const { return _picture.IsEmpty() ? _width : _picture.Width; }
    int Height() const { return _picture.IsEmpty() ? _height : _picture.Height; }
    const TextureSettings& Settings() const { return _settings; }

    /// The copy in memory; empty once released.
    const Picture& Pixels() const { return _picture; }
    /// To write into. A new size or a new picture is fine too.
    Picture& Edit();
    /// The same, with a promise that only these rows change: large atlases then upload no more than that.
    Picture& EditRows(int firstRow, int count);
    /// Uploads and gives the copy in memory back: `Pixels` is empty from now on.
    void Release();

    /// In the order they were made: the same in each run, to sort by.
    uint32_t Number() const { return _number; }

    /// For code with GLES calls of its own: uploads what is new and binds the texture to that unit.
    void Bind(int unit);

protected:
    /// Brings the GPU's copy up to date, leaving it bound to the active unit.
    virtual void Prepare();
    void ApplySettings();
    /// As the quality level has it now.
    void ApplyAnisotropy();

    GpuHandle _gpu{GpuKind::Texture};
    int _width;     // of the GPU's copy
    int _height;

private:
    Picture _picture;
    TextureSettings _settings;
    uint32_t _number;
    int _anisotropy = 1;    // of the GPU's copy
    int _dirtyFrom = 0;
    int _dirtyTo = 0;
};

std::shared_ptr<Texture> MakeTexture(std::string name, Picture picture, const TextureSettings& settings = {});
/// White, 1 × 1: for materials and elements without a picture.
const std::shared_ptr<Texture>& WhiteTexture();

/// A texture that cameras and the UI draw into: RGBA of 8 bits, with depth and stencil. It starts out transparent black.
class RenderTexture final : public Texture
{
public:
    RenderTexture(std::string name, int width, int height, int samples, const TextureSettings& settings);
    /// Another size; what it held is gone.
    void Resize(int width, int height);

    /// What it holds now, row 0 at the bottom. Waits for the GPU. Transparent black on the null device.
    Picture Read();

    /// Samples a pixel that cameras draw with.
    int Samples() const { return _samples; }
    /// The frame buffer that writes into it; 0 on the null device.
    uint32_t Target();
    /// One with several samples a pixel, which never leave the chip: phones have that. 0 where the GPU can't.
    uint32_t SmoothTarget(int samples);

protected:
    void Prepare() override;

private:
    GpuHandle _target{GpuKind::Framebuffer};
    GpuHandle _depth{GpuKind::Renderbuffer};
    GpuHandle _smoothTarget{GpuKind::Framebuffer};
    GpuHandle _smoothDepth{GpuKind::Renderbuffer};
    int _smoothSamples = 0;
    int _samples;
};

/// `samples` smooths the edges of what cameras draw: 1 is jagged, 4 is enough for anything but posters.
std::shared_ptr<RenderTexture> MakeRenderTexture(std::string name, int width, int height, int samples = 4,
                                                 const TextureSettings& settings = {.Wrap = TextureWrap::Clamp});

}
