#include <gtest/gtest.h>

#include "games/scp/session/Explorer.h"
#include "games/scp/session/ScpPlay.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/net/Play.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Testing;
using namespace Zuvo::Platform::Testing;
using Zuvo::Platform::Logic::FlowState;

/// The real backend and a game server: from the queue into a stage, out of it, and the next one is open.
TEST(SessionTest, AStageClearedOpensTheNext)
{
    LocalBackend backend;
    WorkerProcess worker(backend);
    Client client(backend, "ada");
    Platform::App& app = *client.App;
    ASSERT_TRUE(client.Does(app.Account.SignInAsGuestAsync("Ada", "en")));
    app.Realtime.Start();
    ASSERT_TRUE(client.Until([&] { return app.Realtime.State() == RealtimeState::Online; }));

    const ScpGame& game = *ScpGames::Find("scp265");
    const auto queue = [&](int stage)
    { return client.Does(Matchmaking::Queue(app, ScpPlay::Of(game).Request(app, stage, "QUICK"))); };
    EXPECT_FALSE(queue(2)) << "is locked";
    ASSERT_TRUE(queue(1));
    ASSERT_TRUE(client.Reaches(FlowState::InGame, 60)) << ReadFile(worker.Log).value_or("");

    Explorer brain(client.World);
    ASSERT_TRUE(client.Until([&]
    {
        brain.Play();
        return client.Session->LastRewards() != nullptr;
    }, 240)) << ReadFile(worker.Log).value_or("");
    const double memory = worker.Measure().Memory;
    printf("A game server with this stage takes %.0f MB\n", memory);
    EXPECT_LT(memory, 60);
    EXPECT_GT(client.Session->LastRewards()->Coins, 0);

    ASSERT_TRUE(client.Does(app.Progress.RefreshAsync()));
    ASSERT_NE(app.Progress.For(game.Id), nullptr);
    EXPECT_EQ(app.Progress.For(game.Id)->BestScore, 1);
    client.Session->Leave();
    ASSERT_TRUE(client.Until([&] { return client.Homecomings > 0; }));
    EXPECT_TRUE(queue(2));
}
