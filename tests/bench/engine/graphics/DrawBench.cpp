/*
 * Draws the same 350 balls in two ways and times a frame of each: through the world with a camera,
 * a light and materials, and with bare OpenGL calls. Both take meshes, places and colours from the
 * same three functions and draw into pictures of the same size, so the difference is what the
 * layer costs. Each draws three frames before the timing and ends every timed frame with glFinish,
 * so that one frame's work is not charged to the next.
 */
#include <benchmark/benchmark.h>

#include <GLES3/gl3.h>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"
#include "engine/world/World.h"

// What our layer adds to the triangles themselves: 350 objects with 150,000 triangles, through the world and by hand. The
// pictures are small, so that the time is that of the processor's side. Ours should stay within 1.3 times the bare ones.
using namespace Zuvo;

namespace
{

// 350 balls of 432 triangles make 151,200. Each of the 50 meshes serves seven objects.
constexpr int Objects = 350, Meshes = 50, Across = 15, Width = 160, Height = 90;

/// A ball of 2 · (rings − 1) · sides triangles: 432.
MeshData MakeBall()
{
    constexpr uint32_t Rings = 13, Sides = 18;
    MeshData data;
    data.Clear(1);
    // The last column of each ring repeats the first, as round comes back to its start: 14 rows of
    // 19 make 266 corners.
    for (uint32_t ring = 0; ring <= Rings; ++ring)
        for (uint32_t side = 0; side <= Sides; ++side)
        {
            const float down = static_cast<float>(ring) * Pi / Rings, round = static_cast<float>(side) * 2 * Pi / Sides;
            const Vec3 out{std::sin(down) * std::cos(round), std::cos(down), std::sin(down) * std::sin(round)};
            data.Positions.push_back(out * 0.5f);
            data.Normals.push_back(out);
            // The corner right above. On ring 0 it wraps around below zero, but both tests below
            // leave that ring out.
            const uint32_t low = ring * (Sides + 1) + side, high = low - Sides - 1;
            // At the poles a ring shrinks to a point, so one half of each square would be empty:
            // the top row skips this triangle, the bottom row the other. Twelve rows of 18 remain
            // for each, 432 in all.
            if (ring > 1 && side < Sides)
                data.Triangles[0].insert(data.Triangles[0].end(), {high, high + 1, low + 1});
            if (ring > 0 && ring < Rings && side < Sides)
                data.Triangles[0].insert(data.Triangles[0].end(), {high, low + 1, low});
        }
    return data;
}

Vec3 PlaceOf(int object)
{
    // Layers of 15 by 8, 120 objects each. Object 137 stands in column 2, row 1 of the second
    // layer: (−5, −2.5, 13).
    return {static_cast<float>(object % Across) - 7.0f, static_cast<float>(object / Across % 8) - 3.5f, 12.0f + static_cast<float>(object / 120)};
}

Color ColorOf(int object)
{
    return Color::Hsv(static_cast<float>(object % 97) / 97.0f, 0.5f, 0.9f);
}

void DrawThroughTheWorld(benchmark::State& state)
{
    World world;
    GraphicsDevice device(world);
    Environment::Fog = {true, FogMode::ExponentialSquared, Black, 0.01f};
    auto& camera = world.Create("Camera").Add<Camera>();
    camera.Target = MakeRenderTexture("Picture", Width, Height, 1);
    auto& sun = world.Create("Sun").Add<Light>();
    sun.Kind = LightKind::Directional;
    sun.Owner().SetLocalRotation(Euler(50, 30, 0));
    std::vector<std::shared_ptr<Mesh>> meshes;
    for (int i = 0; i < Meshes; ++i)
        meshes.push_back(MakeMesh("Ball", MakeBall()));
    for (int i = 0; i < Objects; ++i)
    {
        Object& object = world.Create("Ball");
        object.SetPosition(PlaceOf(i));
        object.Add<MeshRenderer>(meshes[static_cast<size_t>(i % Meshes)], MakeMaterial("Paint", Shader::Lit, ColorOf(i)));
    }
    for (int i = 0; i < 3; ++i)
        camera.Render();
    glFinish();
    for (auto _ : state)
    {
        camera.Render();
        glFinish();
    }
}

/// The same triangles, colours and light with nothing around them.
void DrawByHand(benchmark::State& state)
{
    World world;
    GraphicsDevice device(world);
    const auto target = MakeRenderTexture("Picture", Width, Height, 1);

    // The version must open the text, so it follows the bracket directly. The normals need no
    // inverse matrix, because the balls are only moved.
    const char* vertexText = R"(#version 300 es
        layout(location = 0) in vec3 Position;
        layout(location = 1) in vec3 Normal;
        uniform mat4 ViewProjection, Model;
        out vec3 Facing;
        void main() { Facing = mat3(Model) * Normal; gl_Position = ViewProjection * (Model * vec4(Position, 1.0)); })";
    const char* fragmentText = R"(#version 300 es
        precision highp float;
        in vec3 Facing;
        uniform vec4 Color;
        uniform vec3 Sun;
        out vec4 Result;
        void main() { Result = vec4(Color.rgb * (0.2 + max(dot(normalize(Facing), Sun), 0.0)), 1.0); })";
    const GLuint program = glCreateProgram();
    for (const auto& [stage, text] : {std::pair(GL_VERTEX_SHADER, vertexText), std::pair(GL_FRAGMENT_SHADER, fragmentText)})
    {
        const GLuint shader = glCreateShader(static_cast<GLenum>(stage));
        glShaderSource(shader, 1, &text, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    const GLint model = glGetUniformLocation(program, "Model"), color = glGetUniformLocation(program, "Color");

    const MeshData ball = MakeBall();
    std::vector<float> corners;
    for (size_t i = 0; i < ball.Positions.size(); ++i)
        for (const Vec3& v : {ball.Positions[i], ball.Normals[i]})
            corners.insert(corners.end(), {v.x, v.y, v.z});
    // 266 corners fit in 16 bits.
    const std::vector<uint16_t> indices(ball.Triangles[0].begin(), ball.Triangles[0].end());
    GLuint arrays[Meshes], buffers[2 * Meshes];
    glGenVertexArrays(Meshes, arrays);
    glGenBuffers(2 * Meshes, buffers);
    for (int i = 0; i < Meshes; ++i)
    {
        // The array object remembers the index buffer and the inputs, so it has to be bound first,
        // and a draw then needs only this one bind. All 50 hold copies of the same ball.
        glBindVertexArray(arrays[i]);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[2 * i]);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * 4), corners.data(), GL_STATIC_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[2 * i + 1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
        for (GLuint input = 0; input < 2; ++input)
        {
            // Six floats a corner: 24 bytes, the position at 0 and the normal at 12.
            glVertexAttribPointer(input, 3, GL_FLOAT, GL_FALSE, 24, reinterpret_cast<const void*>(static_cast<size_t>(input) * 12));
            glEnableVertexAttribArray(input);
        }
    }
    std::vector<Mat4> places;
    for (int i = 0; i < Objects; ++i)
        places.push_back(Compose(PlaceOf(i), NoRotation, One));

    // The projection of a camera at the origin: 60° high, 16:9.
    Mat4 projection(0.0f);
    // 1 / tan 30° = 1.732, and 0.974 across. With near 0.1 and far 400, a point at z = 0.1 gets
    // depth (0.10005 − 0.20005) / 0.1 = −1, one at 400 gets 1.
    projection[1][1] = 1.0f / std::tan(30 * DegToRad);
    projection[0][0] = projection[1][1] * Height / Width;
    projection[2] = {0, 0, 400.1f / 399.9f, 1};
    projection[3][2] = -2 * 400 * 0.1f / 399.9f;

    const DirectDraw draw(target.get());
    const auto frame = [&]
    {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glEnable(GL_DEPTH_TEST);
        glEnable(GL_CULL_FACE);
        // Seen from outside, the ball's triangles run clockwise; the other winding would cull the
        // near side.
        glFrontFace(GL_CW);
        glUseProgram(program);
        glUniformMatrix4fv(glGetUniformLocation(program, "ViewProjection"), 1, GL_FALSE, &projection[0][0]);
        // Points toward the light, against a sun turned 50° down and 30° aside: −cos 50° · sin 30°
        // = −0.32, sin 50° = 0.77, −cos 50° · cos 30° = −0.56.
        glUniform3f(glGetUniformLocation(program, "Sun"), -0.3f, 0.77f, -0.55f);
        for (int i = 0; i < Objects; ++i)
        {
            const Color c = ColorOf(i);
            glBindVertexArray(arrays[i % Meshes]);
            glUniformMatrix4fv(model, 1, GL_FALSE, &places[static_cast<size_t>(i)][0][0]);
            glUniform4f(color, c.R, c.G, c.B, 1);
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices.size()), GL_UNSIGNED_SHORT, nullptr);
        }
        glFinish();
    };
    for (int i = 0; i < 3; ++i)
        frame();
    for (auto _ : state)
        frame();
    glDeleteProgram(program);
    glDeleteVertexArrays(Meshes, arrays);
    glDeleteBuffers(2 * Meshes, buffers);
}

BENCHMARK(DrawByHand)->Unit(benchmark::kMillisecond)->Repetitions(5)->ReportAggregatesOnly();
BENCHMARK(DrawThroughTheWorld)->Unit(benchmark::kMillisecond)->Repetitions(5)->ReportAggregatesOnly();

}
