#include <gtest/gtest.h>

#include "engine/device/Screen.h"
#include "games/creative/BotProcess.h"
#include "games/creative/controls/CreativeLocalControls.h"
#include "games/creative/session/CreativeAgent.h"
#include "games/creative/session/CreativeRunner.h"
#include "games/creative/session/PlotSpace.h"
#include "games/creative/world/CreativeWorld.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Creative;
using namespace Zuvo::Games::Creative::Testing;

namespace
{

/// Or what there is of it after that many seconds.
std::string OutcomeOf(const BotProcess& bot, double seconds)
{
    Happens([&] { return !bot.Outcome().empty(); }, seconds);
    return bot.Outcome();
}

}

TEST(SessionTest, FriendsBuildOnAnIslandThatIsStillThereLater)
{
    LocalBackend backend;
    {
        WorkerProcess worker(backend);
        const BotProcess host(backend, "Sara", {BotProcess::Visits, "Sara", "-zuvo-bot-pair-role", "host"});
        const BotProcess guest(backend, "Nima", {BotProcess::Visits, "Sara", "-zuvo-bot-pair-role", "guest"});
        EXPECT_EQ(OutcomeOf(host, 40), "host:granted=True,revoked=True,blocks=4")
            << ReadFile(host.Log).value_or("") << ReadFile(worker.Log).value_or("");
        EXPECT_EQ(OutcomeOf(guest, 5), "guest:denied=2,built=3,denied_after=2,blocks=4") << ReadFile(guest.Log).value_or("");
    }

    // Another day, another server
    WorkerProcess worker(backend);
    const BotProcess back(backend, "Sara", {BotProcess::Visits, "Sara"});
    EXPECT_EQ(OutcomeOf(back, 40), "built:18") << ReadFile(back.Log).value_or("") << ReadFile(worker.Log).value_or("");
}

TEST(SessionTest, ATapShowsTheBlockAtOnce)
{
    LocalBackend backend;
    WorkerProcess worker(backend);
    Screen::SetSize(1600, 900);
    Client client(backend, "Arash");
    Platform::App& app = *client.App;
    ASSERT_TRUE(client.Does(app.Account.SignInAsGuestAsync("Arash", "en")));
    app.Realtime.Start();
    ASSERT_TRUE(client.Until([&] { return app.Realtime.State() == RealtimeState::Online; }));
    const QueueRequest request{"creative", Platform::Logic::ProtocolVersions::Creative, "QUICK", "test", "none", app.Account.Me()->UserId};
    ASSERT_TRUE(client.Does(Matchmaking::Queue(app, request)));
    ASSERT_TRUE(client.Until([&] { return CreativeAgent::Local() && CreativeRunner::Instance()->Mode == CreativeMode::Plot; }, 30))
        << ReadFile(worker.Log).value();

    CreativeRunner& session = *CreativeRunner::Instance();
    CreativeAgent& me = *CreativeAgent::Local();
    const CreativeWorld& world = *client.World.FindFirst<CreativeWorld>();
    client.Pass(0.5);
    const auto tap = [&](const Vec3& place)
    {
        app.Input.TouchTap(Vec2(TapScreen::CameraOf(app.CurrentCamera())->WorldToScreen(place)));
        client.Frame();
    };
    // With the sea at one's back the camera stands out over the water, and taps still find the plot
    const auto goTo = [&](float pace, float z)
    {
        app.Input.TouchMove = {0, pace};
        EXPECT_TRUE(client.Until([&] { return (me.Owner().Position().z - z) * pace > 0.0f; }, 5));
        app.Input.TouchMove = {0, 0};
        client.Pass(0.5);
    };
    app.Input.SetActive(ActiveInput::Touch);
    goTo(-1, -22);
    EXPECT_GT(glm::distance(app.CurrentCamera()->Owner().Position(), me.Owner().Position()), 5.0f);
    const Int3 nearest(12, 0, 0);
    tap(PlotSpace::CellCenter(nearest) - Up * 0.5f);
    EXPECT_TRUE(client.Until([&] { return world.At(nearest) > 0; }, 5));
    goTo(1, PlotSpace::Landing.z);

    const Int3 cell(9, 0, 4);
    const Vec3 floor = PlotSpace::CellCenter(cell) - Up * 0.5f;
    tap(floor);
    EXPECT_LT(world.At(cell), 0) << "before the server has answered";
    EXPECT_TRUE(client.Until([&] { return world.At(cell) > 0; }, 5));
    EXPECT_EQ(me.LastResult, BuildResult::Ok);

    // On top of it, where its upper face is
    tap(PlotSpace::CellCenter(cell) + Up * 0.5f);
    EXPECT_TRUE(client.Until([&] { return world.At(cell + Int3(0, 1, 0)) > 0; }, 5));

    // What the server refuses goes again: nobody can tell here that the request comes too fast
    const int answers = me.ResultCount;
    for (int x = 5; x < 14; ++x)
        tap(PlotSpace::CellCenter({x, 0, 3}) - Up * 0.5f);
    EXPECT_TRUE(client.Until([&] { return me.ResultCount == answers + 9; }, 5));
    client.Pass(0.3);
    EXPECT_GT(me.CountOf(BuildResult::TooFast), 0);
    for (int x = 5; x < 14; ++x)
        EXPECT_GE(world.At({x, 0, 3}), 0) << x;

    app.Input.TouchUndo();
    const int blocks = session.BlockCount();
    EXPECT_TRUE(client.Until([&] { return session.BlockCount() == blocks - 1; }, 5));

    // Whoever looks down, holds the button and jumps ends up on a tower, wherever in a cell they stood, and beside a wall too
    app.Input.SetActive(ActiveInput::Touch);
    const auto walk = [&](float pace, double seconds)
    {
        app.Input.TouchMove = {0, pace};
        client.Pass(seconds);
        app.Input.TouchMove = {0, 0};
    };
    struct Case
    {
        float Into, Pitch;
    };
    for (const auto& [into, pitch] : {Case{0.65f, 77}, {0.1f, 85}, {0.5f, 77}, {0.9f, 77}})    // the first at the blocks from above
    {
        app.CurrentCamera()->TurnTo(app.CurrentCamera()->Yaw(), pitch);
        walk(1, 0.6);
        client.Pass(1.2);
        const auto isThere = [&] { return std::abs(glm::fract(me.Owner().Position().z - PlotSpace::Origin.z) - into) < 0.03f; };
        for (int step = 0; step < 60 && !isThere(); ++step)
        {
            walk(0.3f, 0.03);
            client.Pass(0.15);
        }
        EXPECT_TRUE(isThere()) << me.Owner().Position().z;
        const float before = me.Owner().Position().y;
        app.Input.TouchUse();
        app.Input.TouchUseHeld(true);
        const auto hasClimbed = [&] { return me.Owner().Position().y > before + 2.9f; };
        for (int jump = 0; jump < 6 && !hasClimbed(); ++jump)    // a busy machine may miss a block
        {
            app.Input.TouchJump();
            client.Pass(1.0);
        }
        app.Input.TouchUseHeld(false);
        EXPECT_TRUE(hasClimbed()) << "at " << me.Owner().Position().z;
    }
    EXPECT_LE(me.CountOf(BuildResult::PlayerThere), 8) << "beyond the four presses: no jump may ask before the server sees them gone";
}
