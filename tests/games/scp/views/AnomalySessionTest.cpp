#include "engine/device/Device.h"
#include "games/scp/session/Expedition.h"
#include "games/scp/views/Walk.h"
#include "games/scp/views/anomalies/AnomalyViews.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Testing;

/// Every game as a client lives through it: what hunts there can be seen, where the server says it is. The pictures show it as
/// somebody who stood before it with a flashlight would see it.
TEST(AnomalySession, ShowsWhoIsThere)
{
    for (const ScpGame& game : ScpGames::All)
    {
        SCOPED_TRACE(game.Id);
        Device::SetHeadless(true);
        Expedition match(game.Id, 12, {"ada"});
        Device::SetHeadless(false);
        World& here = match.Join("ada").Here;
        Screen::SetSize(1280, 720);
        const GraphicsDevice device(here);
        const Explorer& ada = match.Players.front().Brain;
        ASSERT_TRUE(match.Until([&] { return match.Session->State->Running() && ada.Agent(); }, 60));
        Object& eye = here.Create("Eye");
        eye.IsMainCamera = true;
        Camera& lens = eye.Add<Camera>();
        lens.SetEnabled(false);    // drawing takes long without a GPU, and the match goes on
        Flashlight beam(eye, 16.0f);
        beam.SetIntensity(3.2f);
        match.Session->ServerCheatGod(match.Identities.front(), true);
        match.Pass(4);

        const AnomalyViews& views = *here.FindFirst<AnomalyViews>();
        for (const AnomalyNet& net : ada.Session().Anomalies)
        {
            const AnomalyView* view = views.Find(net.Id);
            ASSERT_TRUE(view) << static_cast<int>(net.Kind);
            EXPECT_EQ(view->Now, net);
            EXPECT_LT(glm::distance(view->Root().Position(), net.Position()), 3.0f) << static_cast<int>(net.Kind);
        }
        if (ada.Session().Anomalies.Count() == 0)
            continue;
        const Vec3 at = ada.Session().Anomalies[0].Position();
        eye.SetPose(at + HeadingVector(ada.Session().Anomalies[0].YawDegrees()) * 3.0f + Up * 1.7f, NoRotation);
        eye.SetRotation(LookRotation(at + Up * 1.2f - eye.Position()));
        lens.SetEnabled(true);
        match.Frame();
        Keep("played-" + std::string(game.Id), GraphicsDevice::ReadScreen());
    }
}
