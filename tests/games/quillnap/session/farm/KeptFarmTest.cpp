#include <gtest/gtest.h>

#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"
#include "platform/net/Play.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Platform::Testing;
using Zuvo::Platform::Logic::FlowState;

namespace
{

/// Into a room, until the farm is there.
void Enter(Client& client)
{
    const Platform::QueueRequest room{"quillnap", Platform::Logic::ProtocolVersions::Quillnap, "QUICK", "test", "none"};
    ASSERT_TRUE(client.Does(Matchmaking::Queue(*client.App, room)));
    ASSERT_TRUE(client.Reaches(FlowState::InGame, 40.0));
    ASSERT_TRUE(client.Until([] { return EggAgent::Local() && EggAgent::Local()->Pets.Count() > 0; }));
    const auto loaded = [] { return EggRunner::Instance()->Plots[EggAgent::Local()->PlotIndex()].Loaded; };
    ASSERT_TRUE(client.Until([&] { return loaded() != PlotNet::Loading; }));
    ASSERT_EQ(loaded(), PlotNet::LoadedSaved);
}

}

TEST(KeptFarm, GoesFromRoomToRoom)
{
    const LocalBackend backend;
    Client client(backend, "farmer");
    ASSERT_TRUE(client.Does(client.App->Account.SignInAsGuestAsync("", "en")));
    client.App->Realtime.Start();
    ASSERT_TRUE(client.Until([&] { return client.App->Realtime.State() == RealtimeState::Online; }));
    {
        const WorkerProcess worker(backend);
        ASSERT_NO_FATAL_FAILURE(Enter(client));
        EggAgent& me = *EggAgent::Local();
        ASSERT_TRUE(me.Pets[0].Equipped);
        me.EquipRpc(me.Pets[0].Id, false);
        ASSERT_TRUE(client.Until([&] { return !me.Pets[0].Equipped; }));
        const SharedTask<> leave = client.Session->Leave();
        ASSERT_TRUE(client.Until([&] { return leave.IsDone() && client.Session->Flow().State() == FlowState::Home; }));
        client.Until([] { return false; }, 3.0);    // the room saves when it hears of it
    }
    const WorkerProcess worker(backend);
    ASSERT_NO_FATAL_FAILURE(Enter(client));
    EXPECT_FALSE(EggAgent::Local()->Pets[0].Equipped);
}
