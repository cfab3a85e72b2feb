#include <filesystem>

#include <fmt/format.h>

#include "DrawnWorld.h"
#include "engine/device/Device.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "games/vantorbel/FastArena.h"
#include "games/vantorbel/hud/ClashHud.h"
#include "games/vantorbel/session/server/ClashRoom.h"
#include "games/vantorbel/world/ClashWorld.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/ui/UiTest.h"
#include "platform/ui/session/NameTags.h"

// Every arena in play, as phones and desktops show it. ZUVO_PICTURES names the folder that the pictures go to.
namespace Zuvo::Games::Vantorbel
{

using namespace Platform;
using namespace Testing;

namespace
{

struct Look
{
    std::string_view Arena;
    Platform::Testing::Handset On;
};

void PrintTo(const Look& look, std::ostream* to)
{
    *to << look.Arena << " on a " << look.On.Name();
}

class ArenaPictures : public Platform::UiTest, public testing::WithParamInterface<Look>
{
protected:
    ArenaPictures() : _device(World)
    {
        Device::SetHeadless(false);
        Draw(true);
        GetParam().On.Show(TheApp());
        NameTags::Ensure(TheApp().Root, TheApp());
        World.Keep(TheApp().Root);
        Draw(false);
    }
    ~ArenaPictures() override { Device::SetHeadless(true); }

    void Watch(ClashAgent& me, const Vec3& at)
    {
        ThirdPersonCamera& camera = TheApp().GameplayCamera(me.Motor()->Visual.Get(), false);
        camera.Shoulder = 0.75f;
        camera.TurnTo(HeadingOf(at - me.Owner().Position()));
    }

    /// `late` is for what is over in a moment.
    void Shoot(FastArena& arena, const char* name, const std::function<void()>& late = {})
    {
        Draw(true);
        for (int i = 0; i < 20; ++i)    // bubbles fade in
        {
            if (i == 16 && late)
                late();
            TheApp().CurrentCamera()->Owner().Get<Camera>()->SetEnabled(i == 19);
            arena.Frame(1.0 / 60);
        }
        Zuvo::Testing::ExpectWorldDrawn(name, 5000);
        Draw(false);
        const char* folder = std::getenv("ZUVO_PICTURES");
        WriteFile(std::filesystem::path(folder ? folder : testing::TempDir()) /
                      fmt::format("{}-{}-{}.png", GetParam().Arena, GetParam().On.Name(), name),
                  EncodePng(GraphicsDevice::ReadScreen()));
    }

private:
    /// Only when somebody looks: a match has thousands of frames.
    void Draw(bool on)
    {
        GetParam().On.SetScreen();
        if (!on)
        {
            Screen::SetSize(16, 16);
            Screen::SetSafeArea({0, 0, 16, 16});
        }
        if (ThirdPersonCamera* camera = TheApp().CurrentCamera())
            camera->Owner().Get<Camera>()->SetEnabled(on);
        Root->Document().SetEnabled(on);
    }

    GraphicsDevice _device;
};

}

TEST_P(ArenaPictures, FromTheLobbyToTheResults)
{
    FastArena arena(World, GetParam().Arena);
    ClashRunner& session = *arena.Session;
    arena.Assignment.ExpectedPlayers = {"Latecomer"};    // so that there is a lobby to see
    session.ServerBegin(arena.Assignment);
    for (const char* name : {"MoonFox", "سارا", "آرش", "Owlet", "نسیم", "Robin"})
        arena.Join(name);
    ClashAgent& me = arena.Agent("MoonFox");
    session.Owner().Add<ClashHud>(session, TheApp()).Whom = me;
    const ClashArena& place = session.Arena();
    ASSERT_EQ(me.Team, 0);
    Watch(me, ClashArena::Well);
    arena.Pass(0.5);
    Shoot(arena, "1-lobby");

    arena.Start();
    const auto put = [&](const char* who, const Vec3& at, float facing) { arena.Agent(who).Motor()->ServerTeleport(at + Vec3(0, 0.05f, 0), facing); };
    ASSERT_TRUE(arena.Until([&] { return session.WellOpen.Value(); }, 60));
    put("MoonFox", {-9, 0, -1}, 90);
    put("آرش", {-4, 0, 2}, 90);
    put("سارا", {5, 0, 1}, -90);
    put("Owlet", {8, 0, -3}, -90);
    arena.Frame();
    for (const char* builder : {"آرش", "سارا"})
    {
        session.Room()->Match.Get(builder)->Energy = 70;
        session.Room()->Build(arena.Agent(builder));
    }
    session.Room()->Match.Get("MoonFox")->Energy = 70;
    Watch(me, ClashArena::Well);
    me.NoteReceived.Raise(ClashNote::WellCaptured, 0);
    ClashWorld& ground = *World.FindFirst<ClashWorld>();
    ground.Bolt({-4, 1.4f, 2}, {5, 1.2f, 1}, 0, true);
    Shoot(arena, "2-well");
    ASSERT_TRUE(ground.Owner().Find("Barrier 1"));
    EXPECT_TRUE(ground.Owner().Find("Barrier 1")->Get<Renderer>()) << "who runs into it has seen it";
    Shoot(arena, "2-blows", [&]
    {
        session.Room()->Match.HitPlayer("Owlet", "MoonFox", session.ServerTime());
        session.BoltFlew.Raise({arena.Agent("Owlet").Head(), me.Head(), 1, &arena.Agent("Owlet"), &me});
        session.BoltFlew.Raise({me.Head(), arena.Agent("Owlet").Head(), 0, &me, &arena.Agent("Owlet")});
        ground.Bolt(me.Head(), arena.Agent("Owlet").Head(), 0, true);
    });
    put("MoonFox", place.Shard(0, 0) - Vec3(0, 0, 2), 90);
    Watch(me, place.Core(1));
    arena.Pass(0.5);
    Shoot(arena, "2-shard");

    put("MoonFox", place.Core(1) - Vec3(11, 0, 4), 90);
    put("سارا", place.Core(1) - Vec3(4, 0, -3), -90);
    for (int i = 0; i < 70; ++i)
        session.Room()->Match.HitCore("MoonFox", 1, session.ServerTime());
    arena.Frame();
    Watch(me, place.Core(1));
    me.NoteReceived.Raise(ClashNote::NoEnergy, 0);
    Shoot(arena, "3-core");

    while (session.Room()->Match.CoreStanding(1))
        session.Room()->Match.HitCore("MoonFox", 1, session.ServerTime());
    me.NoteReceived.Raise(ClashNote::CoreDestroyed, 0);
    Shoot(arena, "3-fell");

    for (const char* name : {"سارا", "Owlet", "Robin"})
        arena.Leave(name);
    arena.Pass(1);
    Shoot(arena, "4-results");
}

INSTANTIATE_TEST_SUITE_P(All, ArenaPictures, testing::ValuesIn([]
{
    std::vector<Look> looks;
    for (const ClashArena& arena : ClashArenas::All())
        for (const char* device : {"phone", "desktop"})
            for (const char* language : {"fa", "en"})
                looks.push_back({arena.Id, {device, language}});
    if (!std::getenv("ZUVO_PICTURES"))
        looks = {looks[0], looks[3]};    // nobody is going to look
    return looks;
}()));

}
