#include <gtest/gtest.h>

#include "app/AppRoot.h"
#include "app/StartTools.h"
#include "engine/world/World.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::App
{

TEST(Roles, FollowTheLaunchOptions)
{
    struct Case
    {
        std::vector<std::string> Options;
        bool Window;
    };
    const Case cases[] = {
        {{}, true},
        {{"-zuvo-backend", "http://127.0.0.1:1"}, true},
        {{"-zuvo-worker"}, true},    // without a backend it serves nobody
        {{"-zuvo-worker", "-zuvo-backend", "http://127.0.0.1:1"}, false},
        {{"-zuvo-bot"}, false},
        {{"-zuvo-bot", "-zuvo-bot-ui"}, true},
    };
    for (const Case& c : cases)
    {
        LaunchArgs::Set(c.Options);
        EXPECT_EQ(AppRoot::NeedsWindow(), c.Window) << testing::PrintToString(c.Options);
    }
    LaunchArgs::Set({});
}

TEST(Roles, FirstToolAskedForTakesTheProcess)
{
    std::string ran;
    const auto tool = [&](const char* option)
    { return StartTools::Register(option, [&ran, option](const ToolStart& start) { ran += option + start.Folder.string(); }); };
    const bool mine = tool("-zuvo-avatar-studio") && tool("-zuvo-card-art");
    if (!mine)
        GTEST_SKIP() << "the studios are in this build and would draw";
    LaunchArgs::Set({"-zuvo-card-art", "/b", "-zuvo-avatar-studio", "/a"});
    World world;
    world.LoadScene(AppRoot::BootScene);
    world.Frame(0);
    world.Frame(0);
    EXPECT_EQ(ran, "-zuvo-avatar-studio/a");
    EXPECT_EQ(world.FindFirst<AppRoot>()->Flow(), nullptr);
    LaunchArgs::Set({});
}

}
