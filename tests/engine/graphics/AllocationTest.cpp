#include <atomic>
#include <cstdlib>
#include <new>

#include "engine/graphics/Stage.h"

namespace
{

std::atomic<int> Allocations = 0;

}

[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept
{
    ++Allocations;
    return std::malloc(size);
}
[[gnu::noinline]] void* operator new(size_t size)
{
    if (void* memory = operator new(size, std::nothrow))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}

using namespace Zuvo;

TEST_F(Stage, FramesLikeTheLastOneAllocateNothing)
{
    Light& sun = Shine(LightKind::Directional, Zero, Euler(50, 0, 0));
    sun.Shadows = LightShadows::Soft;
    for (int i = 0; i < 30; ++i)
        Shine(LightKind::Point, {0, 0, 5});
    const auto lit = Paint(White, Shader::Lit);
    for (int i = 0; i < 50; ++i)
        Show(UnitMesh::Sphere(), lit, {static_cast<float>(i % 7) - 3, 0, 6});
    auto& flow =
        _world.Create("Flow").Add<ParticleSystem>(ParticleSettings{.Max = 100, .Rate = 60, .Prewarm = true, .Lifetime = 0.5f, .Drift = Forward});
    flow.Materials = {Paint(White, Shader::Fade)};
    auto& line = _world.Create("Line").Add<LineRenderer>();
    line.Points = {{-1, 0, 4}, {1, 0, 4}};
    line.Materials = {lit};
    auto& figure = _world.Create("Figure").Add<SkinnedRenderer>();
    MeshData data = UnitMesh::Cube()->Data();
    data.BindPoses = {Mat4(1.0f)};
    figure.Mesh = MakeMesh("Figure", data);
    figure.Materials = {lit};
    figure.Bones = {figure.Owner()};
    figure.Reach = Bounds::FromCenter(Zero, Vec3(20));

    const std::vector<Mat4> places(40, Compose({0, 1, 5}, NoRotation, One));
    const auto frame = [&]
    {
        figure.Owner().SetLocalPosition({0, 0, 4});
        DrawInstances({UnitMesh::Cube(), 0, lit, Bounds::FromCenter({0, 1, 5}, One), ShadowCasting::On}, places);
        _world.Frame(1.0 / 60);
    };
    for (int i = 0; i < 60; ++i)
        frame();
    const int before = Allocations;
    for (int i = 0; i < 60; ++i)
        frame();
    EXPECT_EQ(Allocations - before, 0);
}
