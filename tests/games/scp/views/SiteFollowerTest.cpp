#include "engine/device/Device.h"
#include "games/scp/session/Expedition.h"
#include "games/scp/views/Walk.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Testing;

/// A server that draws nothing, and a player who sees all that happens to them.
TEST(SiteFollower, ShowsTheMatchAsItGoes)
{
    Device::SetHeadless(true);
    Expedition match("scp173", 1, {"ada"});
    Device::SetHeadless(false);
    World& here = match.Join("ada").Here;
    Screen::SetSize(1280, 720);
    const GraphicsDevice device(here);
    const Explorer& ada = match.Players[0].Brain;
    ASSERT_TRUE(match.Until([&] { return match.Session->State->Running() && ada.Agent(); }, 60));
    EXPECT_EQ(match.Server.FindFirst<SiteView>(), nullptr);
    const SiteView* view = here.FindFirst<SiteView>();
    ASSERT_NE(view, nullptr);
    ASSERT_TRUE(match.Until([&] { return view->CellsBuilt(); }, 60));

    Object& eye = here.Create("Eye");
    eye.IsMainCamera = true;
    Camera& lens = eye.Add<Camera>();
    lens.SetEnabled(false);    // drawing takes long without a GPU, and the match goes on
    ScpAgent& me = *ada.Agent();
    const auto shoot = [&](const char* name)
    {
        const float way = me.Status->LookDegrees();
        eye.SetPose(me.Feet() + Up * 2.3f - HeadingVector(way) * 2.6f, Euler(12.0f, way, 0.0f));
        lens.SetEnabled(true);
        match.Frame();
        lens.SetEnabled(false);
        const Picture picture = GraphicsDevice::ReadScreen();
        Keep(name, picture);
        return picture;
    };
    const Picture before = shoot("play-light-off");
    me.FlashlightRpc(true);
    EXPECT_TRUE(match.Until([&] { return view->Owner().Find("Flashlight") != nullptr; }, 60));
    EXPECT_GT(Walk::Brighter(shoot("play-light-on"), 200), Walk::Brighter(before, 200) + 0.01);
    eye.Destroy();

    const auto fuses = [&]
    {
        int sum = 0;
        view->Owner().ForEach<Renderer>([&](const Renderer& shown) { sum += shown.Owner().Name == "Fuse"; });
        return sum;
    };
    const int atFirst = fuses();
    EXPECT_EQ(atFirst, std::ranges::count(ada.Session().Items, ItemKind::Fuse, &ItemNet::Kind));
    match.Session->ServerCheatGod(match.Identities[0], true);
    EXPECT_TRUE(match.Until([&] { return fuses() < atFirst; }, 120)) << "one was picked up";
}
