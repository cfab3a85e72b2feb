/*
 * Replaces the global new and delete of the whole program with versions that count, then checks
 * that a panel draws its frames without allocating when nothing changes or things only move. The
 * count is atomic because other threads may allocate too.
 */
#ifndef ZUVO_SANITIZE    // brings an allocator of its own
#include <atomic>
#include <cstdlib>
#include <new>

#include "engine/graphics/GraphicsDevice.h"
#include "engine/ui/PanelTest.h"
#include "engine/world/World.h"

namespace
{

std::atomic<int> Allocations = 0;

}

[[gnu::noinline]] void* operator new(size_t size)
{
    ++Allocations;
    // Memory comes from malloc, so both forms of delete below have to give it back with free.
    if (void* memory = std::malloc(size))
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

TEST_F(PanelTest, FramesThatChangeNothingOrOnlyMoveThingsAllocateNothing)
{
    World world;
    GraphicsDevice device(world);
    Panel.Settings.Target = MakeRenderTexture("Panel", 1000, 600, 1);
    UseTheme(*Resources::Text("Zuvo/UI/zuvo"));
    for (int i = 0; i < 50; ++i)
        Text(Root(), "A line of the HUD").AddClass("hud-clock");
    Element& tag = Box(Root(), 100, 20);
    tag.AddClass("nametag");
    Panel.Settings.ClearTarget = true;

    const auto frames = [&](bool moving)
    {
        const int before = Allocations;
        for (int i = 0; i < 20; ++i)
        {
            // What is written again must cost nothing, and a name tag follows its player in every frame.
            tag.Style().Opacity(0.5f).Width(100);
            if (moving)
                tag.Style().Left(i * 3).Top(i);
            Frame();
            Panel.Draw();
        }
        return Allocations - before;
    };
    // A warm-up whose count is dropped: first frames may allocate while buffers grow. It moves the
    // tag, so that both kinds of frame measured below find their memory ready.
    frames(true);
    EXPECT_EQ(frames(false), 0);
    EXPECT_EQ(frames(true), 0);
}
#endif
