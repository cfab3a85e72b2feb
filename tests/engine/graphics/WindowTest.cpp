#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include <GLES3/gl3.h>

#include "engine/device/Screen.h"
#include "engine/device/Window.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Renderer.h"
#include "engine/world/World.h"

using namespace Zuvo;

/// Runs in a process of its own, started by the test below.
TEST(OnAWindow, DISABLED_InsideADisplay)
{
    for (int run = 0; run < 2; ++run)
    {
        World world;
        const Window window(world, {.Width = 320, .Height = 180});
        ASSERT_NE(window.Handle(), nullptr);
        const GraphicsDevice device(world);
        world.Create("Camera").Add<Camera>().Background = Color(0, 0, 1);
        auto& cube = world.Create("Cube").Add<MeshRenderer>(UnitMesh::Cube(), MakeMaterial("Paint", Shader::Unlit, Color(1, 0, 0)));
        cube.Owner().SetPosition({0, 0, 3});
        const Subscription ui = GraphicsDevice::DrawingOverlay.Subscribe(
            []
            {
                glEnable(GL_SCISSOR_TEST);
                glScissor(0, 0, 20, 10);
                glClearColor(0, 1, 0, 1);
                glClear(GL_COLOR_BUFFER_BIT);
            });
        // Levels take different ways to the window: by samples, or at another size.
        for (int quality = 0; quality < 3; ++quality)
        {
            Quality::Set(quality);
            Picture shown;
            GraphicsDevice::Capture([&](Picture picture) { shown = std::move(picture); });
            world.Frame(0.1);
            ASSERT_EQ(shown.Width, 320);
            EXPECT_EQ(shown.At(5, 5), Color32(0, 255, 0)) << quality << ", run " << run;
            EXPECT_EQ(shown.At(160, 90), Color32(255, 0, 0)) << quality << ", run " << run << ": meshes outlive a window";
            EXPECT_EQ(shown.At(310, 170), Color32(0, 0, 255)) << quality << ", run " << run;
            EXPECT_EQ(glGetError(), 0u);
        }
    }

    World world;
    const Window large(world, {.Width = 9000, .Height = 7000});
    EXPECT_LT(Screen::Width(), 9000) << "no part of a window lies beyond the screen";
    EXPECT_LT(Screen::Height(), 7000);
}

TEST(OnAWindow, ShowsWhatItShowsWithout)
{
    if (std::system("command -v xvfb-run > /dev/null") != 0)
        GTEST_SKIP() << "Install the package xvfb to test with a real window.";
    const std::string self = std::filesystem::read_symlink("/proc/self/exe");
    // A display begins anew when its last window closes, and refuses the next one meanwhile: "-noreset".
    const std::string command = "ASAN_OPTIONS=detect_leaks=0 xvfb-run -a -s '-screen 0 1280x1024x24 -noreset' '" + self +
                                "' --gtest_also_run_disabled_tests --gtest_filter=OnAWindow.DISABLED_InsideADisplay --gtest_brief=1";
    EXPECT_EQ(std::system(command.c_str()), 0);
}
