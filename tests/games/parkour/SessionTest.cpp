#include <deque>

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/device/DeviceEvents.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "games/parkour/BotProcess.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/session/ParkourRunner.h"
#include "games/parkour/session/RunnerAgent.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/social/CatalogClient.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/Handset.h"
#include "platform/ui/session/SessionUi.h"

// Whole sessions: the real backend, a game server and players, each a process of its own.
using namespace Zuvo;
using namespace Zuvo::Games::Parkour;
using namespace Zuvo::Games::Parkour::Logic;
using namespace Zuvo::Games::Parkour::Testing;

namespace
{

class SessionTest : public testing::Test
{
protected:
    static LocalBackend& Backend()
    {
        static LocalBackend backend;
        return backend;
    }

    void Start(int bots, const std::string& mapId, const std::vector<std::string>& options = {})
    {
        for (int i = 0; i < bots; ++i)
            Bots.emplace_back(Backend(), "bot" + std::to_string(i), mapId, options);
    }
    bool AllEnd(double seconds)
    {
        return Happens([this] { return std::ranges::all_of(Bots, [](BotProcess& bot) { return bot.ExitCode().has_value(); }); }, seconds);
    }

    std::deque<BotProcess> Bots;
};

}

TEST_F(SessionTest, FourRaceToTheFinishAndOneDropsOutOnTheWay)
{
    WorkerProcess worker(Backend());
    Start(4, std::string(BuiltinCourses::Frost));
    ASSERT_TRUE(Happens([this] { return Bots[0].HasLogged("[parkour-bot] course"); }, 60));
    Rest(20);
    Bots[0].Signal(SIGSTOP);    // as a phone in a lift
    Rest(14);
    Bots[0].Signal(SIGCONT);
    EXPECT_LT(worker.Measure().Memory, 60);

    ASSERT_TRUE(AllEnd(420));
    for (const BotProcess& bot : Bots)
    {
        EXPECT_EQ(bot.Told("finished"), 1) << bot.Log;
        EXPECT_GT(bot.Told("coins"), 0);
    }
    EXPECT_EQ(Bots[0].Told("returns"), 1);
}

TEST_F(SessionTest, AMakerTriesOutTheirLevel)
{
    WorkerProcess worker(Backend());
    Start(1, BotProcess::OwnLevel);
    ASSERT_TRUE(AllEnd(200));
    EXPECT_EQ(Bots[0].Told("finished"), 1);
    EXPECT_EQ(Bots[0].Told("publish"), 1) << "the backend hasn't seen the maker finish";
}

/// A whole client with a screen and a keyboard.
TEST_F(SessionTest, APersonPlaysWithKeysInHand)
{
    WorkerProcess worker(Backend());
    Device::SetHeadless(false);
    Platform::Testing::Desktop.SetScreen();
    {
        Client client(Backend(), "person");
        const GraphicsDevice device(client.World);
        Platform::UiRoot& ui = Platform::Testing::Desktop.Show(*client.App);
        Platform::InstallSessionUi(*client.App);
        ASSERT_TRUE(client.Does(client.App->Account.SignInAsGuestAsync("", "en")));
        ASSERT_TRUE(client.Does(client.App->Catalog.RefreshAsync()));
        client.App->Realtime.Start();
        client.Until([&] { return client.App->Realtime.State() == Platform::RealtimeState::Online; });
        ASSERT_TRUE(client.Does(Platform::Matchmaking::Queue(
            *client.App,
            {"parkour", Platform::Logic::ProtocolVersions::Parkour, "QUICK", "test", "none", {}, std::string(BuiltinCourses::Carnival)})));
        ASSERT_TRUE(client.Until([] { return RunnerAgent::Local() != nullptr; }, 60));
        const auto play = [&](const std::function<bool()>& until)
        {
            return client.Until([&]
            {
                DeviceEvents::Advance();
                return until();
            }, 40);
        };
        Camera& camera = *client.App->CurrentCamera()->Owner().Get<Camera>();
        camera.SetEnabled(false);    // drawn once, in the end
        const ParkourRunner& session = *ParkourRunner::Instance();
        const Object& me = RunnerAgent::Local()->Owner();

        DeviceEvents::Push(KeyEvent{Key::W, true});
        ASSERT_TRUE(play([&] { return session.Phase == RacePhase::Racing; }));
        ASSERT_TRUE(play([&] { return me.Position().z > 7 || me.Position().y < 5; })) << "W runs ahead";
        DeviceEvents::Push(KeyEvent{Key::W, false});

        std::vector<Label*> lines;
        ui.Column().InfoArea.FindAll(lines);
        std::string texts;
        for (const Label* line : lines)
            texts += line->IsShown() ? line->Text() + "|" : "";
        EXPECT_NE(texts.find("|Checkpoint 0 of 9|Next: "), std::string::npos) << texts;
        EXPECT_TRUE(texts.ends_with("|Lantern Carnival|")) << texts;
        std::vector<Label*> messages;
        ui.Column().MessagesArea.FindAll(messages);
        ASSERT_FALSE(messages.empty());
        EXPECT_EQ(messages[0]->Text(), client.App->Loc.T("controls.first_keys.parkour")) << "and nothing else has happened yet";

        camera.SetEnabled(true);
        client.Frame();
        client.Frame();
        const char* folder = std::getenv("ZUVO_PICTURES");
        WriteFile(std::filesystem::path(folder ? folder : testing::TempDir()) / "client.png", EncodePng(GraphicsDevice::ReadScreen()));
    }
    Device::SetHeadless(true);
}
