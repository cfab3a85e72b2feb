#include <gtest/gtest.h>

#include "engine/world/Files.h"
#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/session/FastForest.h"
#include "games/survival/session/SurvivalPlay.h"
#include "games/survival/session/server/CampJson.h"
#include "platform/core/Loc.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"
#include "platform/net/Play.h"

namespace Zuvo::Games::Survival::Testing
{

using namespace Platform;
using namespace Platform::Testing;
using Platform::Logic::FlowState;

TEST(CampJson, KeepsACampAndReadsANewOne)
{
    CampSave camp = SurvivalCamp::NewCamp();
    camp.Night = 12;
    camp.Level = 3;
    camp.Fire = 0.0625f;
    camp.Stock = {{ItemId::Coal, 7}, {ItemId::Wood, 30}, {ItemId::Food, 0}};
    camp.Barricades = {{3, 12.25f}};
    camp.Kits = {{"somebody", 15, 1}};
    camp.Looted = {101, 7};
    camp.Bench = 3;
    camp.Plots = {{2, CropKind::Pumpkin, 40, true}};
    JsonObject document = CampJson::ToJson(camp);
    EXPECT_TRUE(WriteJson(document).starts_with(R"({"night":12,"level":3,"fire":0.062,"stock":{"wood":30,"coal":7},"barricades":[{"socket":3,"health":12.2}])"))
        << WriteJson(document);
    EXPECT_FALSE(document.contains("difficulty")) << "the backend's own";

    document["difficulty"] = 2;
    CampSave back = CampJson::Parse(document);
    EXPECT_EQ(back.Difficulty, 2);
    back.Difficulty = camp.Difficulty;
    camp.Fire = 0.062f;
    camp.Barricades[0].Health = 12.2f;
    camp.Stock.erase(ItemId::Food);
    EXPECT_EQ(back, camp);

    const CampSave fresh = CampJson::Parse({});
    EXPECT_EQ(fresh, CampSave());
    const Json odd = ParseJson(R"({"fire":null,"level":null,"stock":{"wood":0,"coal":-3,"food":4,"gold":9},"kits":[{"sack":25},{"userId":"a"}],"plots":[{}]})");
    const CampSave read = CampJson::Parse(odd.as_object());
    EXPECT_EQ(read.Level, 1);
    EXPECT_EQ(read.Stock, (ItemCounts{{ItemId::Food, 4}}));
    EXPECT_EQ(read.Kits, (std::vector<CampKit>{{"a", 5, 0}}));
    EXPECT_EQ(read.Plots.at(0).Plot, -1);
    EXPECT_THROW(CampJson::Parse(ParseJson(R"({"night":"many"})").as_object()), JsonError);
}

TEST(ClassPlay, SaysWhatASessionHasDone)
{
    const Loc loc("en");
    const auto line = [&](const char* key, int before, int level, std::vector<int> deeds)
    { return ClassPlay::ProgressLine(loc, {.Key = key, .Level = level, .LevelBefore = before, .Deeds = std::move(deeds)}); };
    EXPECT_EQ(line("lumberjack", 1, 1, {130, 7}), "Lumberjack level 1: Trees felled\u00A0120/120 · Logs picked up\u00A07/250");
    EXPECT_EQ(line("lumberjack", 2, 2, {130, 7}), "Lumberjack level 2: Trees felled\u00A0130/350 · Logs picked up\u00A07/700");
    EXPECT_EQ(line("lumberjack", 1, 2, {130, 260}), "Lumberjack made it to level 2!");
    EXPECT_EQ(line("lumberjack", 3, 3, {999, 999}), "Lumberjack: top level!");
    EXPECT_EQ(line("wizard", 1, 2, {1, 2}), "");
    EXPECT_EQ(line("lumberjack", 1, 2, {1}), "");
}

namespace
{

class CampSession : public testing::Test
{
protected:
    void Enter(Client& client)
    {
        QueueRequest request{std::string(Platform::Logic::GameIds::Survival), Platform::Logic::ProtocolVersions::Survival, "QUICK", "test", "none"};
        request.Target = client.App->Account.UserId();
        ASSERT_TRUE(client.Does(Matchmaking::Queue(*client.App, request)));
        ASSERT_TRUE(client.Reaches(FlowState::InGame, 30));
        ASSERT_TRUE(client.Until([] { return SurvivorAgent::Local() && SurvivalRunner::Instance()->LobbyRemaining < 0; }, 30));
    }
    static bool HasLogged(const ChildProcess& worker, const std::string& line) { return ReadFile(worker.Log).value_or("").find(line) != std::string::npos; }

    LocalBackend Backend;
};

}

/// One evening puts a log into the store, the next finds it there.
TEST_F(CampSession, GoesOnWhereItWasLeft)
{
    Client client(Backend, "camper");
    ASSERT_TRUE(client.Does(client.App->Account.SignInAsGuestAsync("", "en")));
    client.App->Realtime.Start();
    ASSERT_TRUE(client.Until([&] { return client.App->Realtime.State() == RealtimeState::Online; }));

    int wood = 0;
    uint64_t seed = 0;
    {
        WorkerProcess worker(Backend);
        ASSERT_NO_FATAL_FAILURE(Enter(client));
        SurvivalRunner& session = *SurvivalRunner::Instance();
        SurvivorAgent& me = *SurvivorAgent::Local();
        EXPECT_TRUE(session.IsCamp());
        EXPECT_FALSE(session.CampOwnerName->IsEmpty());
        wood = session.Mission->Wood;
        EXPECT_EQ(wood, 4) << "every new camp has some";
        seed = session.Seed;

        const GroundNetState* log = nullptr;
        for (const GroundNetState& item : session.Ground)
            if (item.Item == ItemId::Wood && (!log || std::hypot(item.X, item.Z) < std::hypot(log->X, log->Z)))
                log = &item;
        ASSERT_TRUE(log);
        const InteractTarget target{InteractKind::Ground, log->Id};
        const auto legs = std::make_shared<Legs>(me, *session.Forest()->EnsureNavMesh());
        me.Motor()->SetInput(legs);
        legs->GoTo({log->X, 0, log->Z});
        ASSERT_TRUE(client.Until([&] { return legs->Arrived(); }, 40));
        client.Pass(0.3);
        me.BeginHoldRpc(target);
        ASSERT_TRUE(client.Until([&] { return me.Inventory.Count() > 4 && me.Inventory[4].Item == ItemId::Wood; }, 5));
        legs->GoTo(SurvivalLayout::Stash);
        ASSERT_TRUE(client.Until([&] { return legs->Arrived(); }, 40));
        client.Pass(0.3);
        me.BeginHoldRpc({InteractKind::Stash});
        ASSERT_TRUE(client.Until([&] { return session.Mission->Wood == wood + 1; }, 5));

        client.Session->Leave();
        ASSERT_TRUE(client.Until([&] { return client.Homecomings == 1; }));
        ASSERT_TRUE(client.Until([&] { return HasLogged(worker, "Camp saved (end)"); }, 60));
        ASSERT_TRUE(client.Until([&] { return worker.ExitCode().has_value(); }, 60));
    }
    WorkerProcess worker(Backend);
    ASSERT_NO_FATAL_FAILURE(Enter(client));
    EXPECT_EQ(SurvivalRunner::Instance()->Mission->Wood, wood + 1);
    EXPECT_EQ(SurvivalRunner::Instance()->Seed, seed) << "the same forest";
    const ChildProcess::Costs costs = worker.Measure();
    printf("A server takes %.0f MB\n", costs.Memory);
    EXPECT_LT(costs.Memory, 60);
    worker.Signal(SIGTERM);
    EXPECT_TRUE(client.Until([&] { return HasLogged(worker, "Camp saved (close)"); }, 10)) << "the server is shut down while they play";
}

}
