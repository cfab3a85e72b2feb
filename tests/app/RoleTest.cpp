#include <gtest/gtest.h>

#include "app/AppRoot.h"
#include "app/Usage.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Shell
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

TEST(Roles, NoOptionIsMistypedInSilence)
{
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"-zuvo-lang", "en", "-zuvo-bot-camp", "-zuvo-bot-class", "cook"}, ""},
        {{"-zuvo-touch-ui", "-zuvo-bot-clas", "cook"}, "-zuvo-bot-clas"},
        {{"-zuvo-touch-ui", "-lang", "en"}, "-lang"},
        {{"share"}, "share"},
    };
    for (const auto& [options, mistyped] : cases)
    {
        LaunchArgs::Set(options);
        EXPECT_EQ(Usage::Mistyped(), mistyped);
    }
    LaunchArgs::Set({});
}

}
