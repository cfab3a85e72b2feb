#include "engine/ui/PanelDrawing.h"

#include <optional>
#include <stdexcept>
#include <utility>

#include <GLES3/gl3.h>

#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/Gpu.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/ui/Panel.h"

namespace Zuvo
{

namespace
{

constexpr const char* VertexSource = R"(#version 300 es
uniform vec2 Screen;
uniform vec2 Texels;
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texel;
layout(location = 2) in vec4 tint;
out vec2 pixel;
out vec2 uv;
out vec4 color;
void main()
{
    pixel = position;
    uv = texel / Texels;
    color = vec4(tint.rgb * tint.a, tint.a);
    gl_Position = vec4(position.x / Screen.x * 2.0 - 1.0, 1.0 - position.y / Screen.y * 2.0, 0.0, 1.0);
}
)";

constexpr const char* PlainSource = R"(#version 300 es
precision mediump float;
uniform sampler2D Picture;
in highp vec2 uv;
in vec4 color;
out vec4 result;
void main() { result = texture(Picture, uv) * color; }
)";

/// Two boxes with round corners, each as its corners' places and radii. Coverage fades over one pixel.
constexpr const char* MaskedSource = R"(#version 300 es
precision highp float;
uniform sampler2D Picture;
uniform bool Premultiplied;
uniform vec4 Masks[2];
uniform vec4 Radii[2];
in vec2 pixel;
in vec2 uv;
in vec4 color;
out vec4 result;
float covered(vec4 box, vec4 radii)
{
    vec2 middle = (box.xy + box.zw) * 0.5;
    vec2 sides = pixel.x < middle.x ? radii.xw : radii.yz;
    float radius = pixel.y < middle.y ? sides.x : sides.y;
    vec2 beyond = abs(pixel - middle) - (box.zw - middle) + radius;
    return clamp(radius + 0.5 - length(max(beyond, 0.0)) - min(max(beyond.x, beyond.y), 0.0), 0.0, 1.0);
}
void main()
{
    vec4 texel = texture(Picture, uv);
    if (!Premultiplied)
        texel.rgb *= texel.a;
    result = texel * color * covered(Masks[0], Radii[0]) * covered(Masks[1], Radii[1]);
}
)";

uint32_t CompileShader(uint32_t kind, const char* source)
{
    const uint32_t shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled)
    {
        char words[1024] = "";
        glGetShaderInfoLog(shader, sizeof(words), nullptr, words);
        throw std::runtime_error(std::string("The UI's shader does not compile: ") + words);
    }
    return shader;
}

uint32_t Link(const char* fragmentSource)
{
    const uint32_t program = glCreateProgram();
    const uint32_t shaders[] = {CompileShader(GL_VERTEX_SHADER, VertexSource), CompileShader(GL_FRAGMENT_SHADER, fragmentSource)};
    for (const uint32_t shader : shaders)
        glAttachShader(program, shader);
    glLinkProgram(program);
    for (const uint32_t shader : shaders)
        glDeleteShader(shader);
    return program;
}

struct Program
{
    explicit Program(const char* fragmentSource) : Name(Link(fragmentSource)) {}
    int Find(const char* uniform) const { return glGetUniformLocation(Name, uniform); }

    uint32_t Name;
    int Screen = Find("Screen");
    int Texels = Find("Texels");
    int Premultiplied = Find("Premultiplied");
    int Masks = Find("Masks");
    int Radii = Find("Radii");
};

/// Plain quads of the atlas are nearly everything and cost one look-up a pixel; pictures and round clips cost more.
struct Programs
{
    Program Plain{PlainSource};
    Program Masked{MaskedSource};
};

const Programs& CurrentPrograms()
{
    static std::optional<Programs> programs;
    static uint32_t context = 0;
    if (std::exchange(context, Gpu::Context()) != Gpu::Context() || !programs)
        programs.emplace();
    return *programs;
}

bool IsPlain(const DrawBatch& batch)
{
    static const RoundMask none;
    return !batch.Image && batch.Shape == none && batch.Clip == none;
}

}

/// Makes what the present context lacks.
void PanelDrawing::Prepare()
{
    if (!_layout.Make())
        return;
    _vertices.Make();
    _indices.Make();
    _indexedQuads = 0;
    glBindVertexArray(_layout.Name());
    glBindBuffer(GL_ARRAY_BUFFER, _vertices.Name());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.Name());
    const auto attribute = [](GLuint index, GLint count, GLenum type, GLboolean normalized, size_t offset)
    {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, count, type, normalized, sizeof(DrawVertex), reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, GL_FALSE, offsetof(DrawVertex, Position));
    attribute(1, 2, GL_FLOAT, GL_FALSE, offsetof(DrawVertex, Texture));
    attribute(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(DrawVertex, Tint));
    Upload();
}

void PanelDrawing::Upload()
{
    const auto& vertices = _builder.Vertices();
    glBindVertexArray(_layout.Name());
    glBindBuffer(GL_ARRAY_BUFFER, _vertices.Name());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(DrawVertex)), vertices.data(), GL_DYNAMIC_DRAW);
    const size_t quads = vertices.size() / 4;
    if (quads <= _indexedQuads)
        return;
    _indexedQuads = std::max<size_t>(quads * 2, 1024);
    std::vector<uint32_t> indices;
    indices.reserve(_indexedQuads * 6);
    for (uint32_t i = 0; i < _indexedQuads * 4; i += 4)
        indices.insert(indices.end(), {i, i + 1, i + 2, i + 1, i + 3, i + 2});
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)), indices.data(),
                 GL_STATIC_DRAW);
}

void PanelDrawing::Draw(Panel& panel)
{
    const DirectDraw target(panel.Settings.Target.get());
    if (!target)
        return;
    if (panel.Settings.ClearTarget)
    {
        const Color& color = panel.Settings.ClearColor;
        glClearColor(color.R, color.G, color.B, color.A);
        glClear(GL_COLOR_BUFFER_BIT);
    }

    Prepare();
    const Vec2 pixels(target.Width(), target.Height());
    if (!panel.IsUnchanged() || pixels != _pixels)
    {
        _pixels = pixels;
        _builder.Build(panel.Root(), pixels, panel.Scale());
        Upload();
    }

    glBindVertexArray(_layout.Name());
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    const Programs& programs = CurrentPrograms();
    const Program* used = nullptr;
    for (const DrawBatch& batch : _builder.Batches())
    {
        if (batch.QuadCount == 0)
            continue;
        const Program* program = IsPlain(batch) ? &programs.Plain : &programs.Masked;
        if (std::exchange(used, program) != program)
        {
            glUseProgram(program->Name);
            glUniform2f(program->Screen, pixels.x, pixels.y);
        }
        (batch.Image ? batch.Image : _atlas.Picture())->Bind(0);
        const Picture& atlas = _atlas.Picture()->Pixels();
        glUniform2f(program->Texels, batch.Image ? 1.0f : static_cast<float>(atlas.Width),
                    batch.Image ? 1.0f : static_cast<float>(atlas.Height));
        if (program == &programs.Masked)
        {
            const RoundMask masks[] = {batch.Shape, batch.Clip};
            float boxes[8], radii[8];
            for (int i = 0; i < 8; ++i)
            {
                const RoundMask& mask = masks[i / 4];
                const float sides[] = {mask.Box.X, mask.Box.Y, mask.Box.Right(), mask.Box.Bottom()};
                boxes[i] = sides[i % 4];
                radii[i] = mask.Radii[i % 4];
            }
            glUniform4fv(program->Masks, 2, boxes);
            glUniform4fv(program->Radii, 2, radii);
            glUniform1i(program->Premultiplied, !batch.Image || batch.Premultiplied);
        }
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.QuadCount * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t(batch.FirstQuad) * 24));
        FrameCounters::Add(FrameCounter::DrawCalls, 1);
        FrameCounters::Add(FrameCounter::Triangles, static_cast<int64_t>(batch.QuadCount) * 2);
    }
}

}
