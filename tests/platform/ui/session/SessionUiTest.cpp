#include <thread>

#include "engine/graphics/GraphicsDevice.h"
#include "engine/net/NetManager.h"
#include "engine/physics/Collider.h"
#include "engine/world/Files.h"
#include "platform/audio/voice/VoiceBar.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/net/PlayerIdentity.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/GameView.h"
#include "platform/ui/UiTest.h"
#include "platform/ui/session/CheatMenu.h"
#include "platform/ui/session/NameTags.h"

namespace Zuvo::Platform
{

using Logic::CheatAnswer;
using Logic::CheatFlags;
using Logic::CheatOp;

namespace
{

const bool Registered = Templates::Register("SessionUi/Player", [](Object& player) { NetPlayer::Build(player); });

NetPlayer& AddPlayer(World& world, const std::string& name, const Vec3& place, bool isBot = false, uint64_t owner = 0)
{
    Object* object = Templates::Create(world, "SessionUi/Player", place);
    NetPlayer& player = *object->Get<NetPlayer>();
    player.ServerInit({.UserId = name, .DisplayName = name, .IsBot = isBot});
    object->Get<NetObject>()->Spawn(owner);
    return player;
}

NetManager& AddNetwork(World& world)
{
    auto& net = world.Create("Network").Add<NetManager>();
    net.ListenAddress = "127.0.0.1";
    net.Port = 0;
    return net;
}

/// A meadow in which others stand about.
class NameTagsTest : public UiTest
{
protected:
    NameTagsTest() : _device(World)
    {
        BuildGameView(World).Destroy();
        World.Create("Ground").Add<BoxCollider>(Vec3(100, 1, 100), Vec3(0, -0.5f, 0));
        AddNetwork(World).StartServer();
        Frame();
    }

private:
    GraphicsDevice _device;
};

/// The player at this screen, in a game of another world.
class CheatMenuTest : public UiTest
{
protected:
    CheatMenuTest()
    {
        NetManager& server = AddNetwork(Server);
        server.ClientConnected.Always([this](uint64_t client) { ThereIs = AddPlayer(Server, "Sara", Zero, false, client); });
        server.StartServer();
        NetManager& client = AddNetwork(World);
        client.Port = server.Port;
        client.StartClient();
        CheatMenu::Install(TheApp());
        _asked = NetPlayer::ServerCheatRequested.Subscribe([this](NetPlayer&, CheatOp op) { Asked.push_back(op); });
        Until([] { return NetPlayer::Local() != nullptr; });
        Until([this] { return !Asked.empty(); });    // how things stand
        Asked.clear();
    }

    void Until(const std::function<bool()>& condition)
    {
        for (int i = 0; i < 2000 && !condition(); ++i)
        {
            Server.Frame(0.004);
            Frame(0.004);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
    }
    /// What the worker would say; returns what the player reads then.
    std::string Answer(CheatFlags usable, CheatFlags on, CheatOp op, CheatAnswer answer)
    {
        Root->ClearToasts();
        bool isHere = false;
        const auto shows = NetPlayer::CheatAnswered;
        NetPlayer::CheatAnswered = [&](NetPlayer& player, CheatOp what, CheatAnswer how)
        {
            shows(player, what, how);
            isHere = true;
        };
        ThereIs->CheatStateRpc.ToOwner(usable, on, op, answer);
        Until([&] { return isHere; });
        NetPlayer::CheatAnswered = shows;
        Frame();
        const Label* toast = Root->Root().Find<Label>("toast");
        return toast ? toast->Text() : "";
    }
    /// The buttons of the dialog, from its first to its last.
    std::vector<Button*> Buttons()
    {
        std::vector<Button*> buttons;
        if (const Element* dialog = Root->Root().Find("modal"))
            dialog->FindAll(buttons);
        return buttons;
    }
    std::vector<std::string> Choices()
    {
        std::vector<std::string> texts;
        for (const Button* button : Buttons())
            texts.push_back(button->Text());
        return texts;
    }
    std::string Say(const char* key) { return TheApp().Loc.T(key); }

    Zuvo::World Server;
    Ref<NetPlayer> ThereIs;
    std::vector<CheatOp> Asked;

private:
    Subscription _asked;
};

}

TEST_F(NameTagsTest, NamesFadeWithTheDistanceAndNeverCoverEachOther)
{
    ThirdPersonCamera& eye = TheApp().GameplayCamera(nullptr, false);
    eye.Owner().SetPose({0, 2.2f, 0}, NoRotation);
    struct Case
    {
        std::string Name;
        Vec3 Place;
        float Opacity;    ///< Negative when the name isn't there at all.
    };
    const std::vector<Case> cases{
        {"سارا", {-4, 0, 9}, 1.0f},
        {"Far", {12, 0, 17.2337f}, 0.5f},     // 21 m away
        {"Gone", {12, 0, 24}, -1.0f},
        {"Behind", {0, 0, -5}, -1.0f},
        {"Front", {3, 0, 8}, 1.0f},
        {"Second", {3.75f, 0, 10}, 0.0f},    // On the same spot of the screen
        {"Dropped", {0, 0, 10}, 0.45f},
        {"Bot", {-1.5f, 0, 7}, -1.0f},
        {"Gate", {-20, 5, 30}, 1.0f},        // seen from afar
        {"Door", {5, 9.5f, 8}, 1.0f},        // reaches above the screen
        {"Cellar", {2, 0, 5}, 1.0f},         // reaches below it
    };
    for (const Case& one : std::span(cases).last(3))
        NameTags::Places.push_back({one.Place, one.Name});
    for (const Case& one : std::span(cases).first(cases.size() - 3))
        AddPlayer(World, one.Name, one.Place, one.Name == "Bot").Connected = one.Name != "Dropped";
    NameTags::Ensure(TheApp().Root, TheApp());
    for (int i = 0; i < 5; ++i)
        Frame(0.3);

    std::vector<Label*> labels;
    Root->Tags().FindAll<Label>(labels, "nametag");
    for (const Case& one : cases)
    {
        const auto found = std::ranges::find_if(labels, [&](const Label* label) { return label->IsShown() && label->Text() == one.Name; });
        EXPECT_NEAR(found == labels.end() ? -1.0f : (*found)->Resolved().Opacity, one.Opacity, 0.01f) << one.Name;
        if (found != labels.end())
            EXPECT_GE((*found)->WorldBound().Y, 0.0f) << one.Name;
    }
    const char* folder = std::getenv("ZUVO_PICTURES");
    if (folder)
        WriteFile(std::filesystem::path(folder) / "nametags.png", EncodePng(GraphicsDevice::ReadScreen()));

    const Label& gate = **std::ranges::find(labels, "Gate", &Label::Text);
    const Vec2 place = gate.WorldBound().Center();
    for (const char* name : {"voice-btn", "net-pill"})
    {
        Element& above = Root->Overlay().Add(Ui::Column(name));
        above.Style().Position(Placement::Absolute).Left(place.x).Top(place.y - 20).Height(40);
        Frame(0.6);
        Frame();
        EXPECT_GE(gate.WorldBound().Y, above.WorldBound().Bottom() - 1) << "half of it would stand behind the " << name;
        EXPECT_NEAR(gate.WorldBound().Center().x, place.x, 1) << "it belongs to the gate";
        EXPECT_EQ(gate.Resolved().Opacity, 1.0f);
        above.Remove();
    }
    const Label& cellar = **std::ranges::find(labels, "Cellar", &Label::Text);
    const Vec2 low = cellar.WorldBound().Center();
    Element& lowest = Root->Overlay().Add(Ui::Column("voice-btn"));
    lowest.Style().Position(Placement::Absolute).Left(low.x).Top(low.y - 20).Height(Root->Document().Panel.Size().y - low.y + 10);
    Frame(0.6);
    Frame();
    EXPECT_EQ(cellar.Resolved().Opacity, 0.0f) << "the screen's edge would cut it";
    lowest.Remove();

    NameTags::Places.clear();
    Frame(0.6);
    EXPECT_FALSE(Root->Tags().Find("nametag--place"));

    const auto shows = [&](const char* name)
    {
        return std::ranges::any_of(labels, [&](const Label* label) { return label->Text() == name && label->IsShown(); });
    };
    labels.clear();
    Root->Tags().FindAll<Label>(labels, "nametag");
    World.Create("Wall").Add<BoxCollider>(Vec3(3, 6, 0.5f), Vec3(2.5f, 0, 5));
    Frame();
    EXPECT_TRUE(shows("Front"));
    NameTags::StopAtWalls = true;
    Frame();
    EXPECT_FALSE(shows("Front"));
    EXPECT_TRUE(shows("سارا"));
    NameTags::StopAtWalls = false;

    NameTags::Hidden = true;
    Frame();
    EXPECT_EQ(Root->Tags().ChildCount(), 0u);
    NameTags::Hidden = false;
}

TEST_F(CheatMenuTest, OffersWhatThePlayerMayDoAndTellsHowItWent)
{
    CheatMenu::Open(TheApp());
    EXPECT_TRUE(Choices().empty()) << "nothing to offer yet";
    EXPECT_FALSE(VoiceBar::CheatAvailable());

    const CheatFlags usable = CheatFlags::God | CheatFlags::Stages;
    EXPECT_EQ(Answer(usable, CheatFlags::God, CheatOp::State, CheatAnswer::Ok), "");
    EXPECT_TRUE(VoiceBar::CheatAvailable() && VoiceBar::CheatActive());
    CheatMenu::Open(TheApp());
    Frame();
    EXPECT_EQ(Choices(), (std::vector{Say("cheat.god_on"), Say("cheat.finish"), Say("cheat.close")}));

    Tap(*Buttons()[1]);
    Until([this] { return !Asked.empty(); });
    EXPECT_EQ(Asked, std::vector{CheatOp::Finish});
    EXPECT_TRUE(Choices().empty()) << "the dialog stays";

    EXPECT_EQ(Answer(usable, CheatFlags::None, CheatOp::God, CheatAnswer::Ok), Say("cheat.done.god_off"));
    EXPECT_EQ(Answer(usable, CheatFlags::None, CheatOp::Finish, CheatAnswer::NotNow), Say("cheat.not_now"));
    EXPECT_EQ(Answer(usable, CheatFlags::None, CheatOp::Items, CheatAnswer::NotAllowed), Say("cheat.not_allowed"));
}

}
