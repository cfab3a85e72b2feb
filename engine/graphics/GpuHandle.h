#pragma once

#include <cstdint>

namespace Zuvo
{

enum class GpuKind : uint8_t
{
    Texture,
    Buffer,
    VertexArray,
    Framebuffer,
    Renderbuffer
};

/// Owns one thing on the GPU. May be let go of on any thread and after the device has gone: the name is freed by the device
/// at its next frame, if the context that made it still lives.
class GpuHandle
{
public:
    explicit GpuHandle(GpuKind kind) : _kind(kind) {}
    ~GpuHandle() { Reset(); }
    GpuHandle(const GpuHandle&) = delete;
    GpuHandle& operator=(const GpuHandle&) = delete;

    /// Its GL name; 0 when nothing was made yet or its context is gone.
    uint32_t Name() const;
    /// Makes it when it does not exist in the present context. True when it is new. Only with a device that draws.
    bool Make();
    void Reset();

private:
    GpuKind _kind;
    uint32_t _name = 0;
    uint32_t _context = 0;
};

}
