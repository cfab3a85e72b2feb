#include <deque>

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "DrawnWorld.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Picture.h"
#include "games/mystery/BotProcess.h"
#include "games/mystery/logic/Station.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/logic/StationPlans.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryClient.h"
#include "games/mystery/session/MysteryRunner.h"
#include "games/mystery/session/MysteryStatue.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarFactory.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/social/CatalogClient.h"
#include "platform/logic/Flat.h"
#include "platform/ui/Handset.h"

// What players see of a match, on a phone in Persian and on a desktop in English. ZUVO_PICTURES names the folder they go to.
using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Mystery;
using namespace Zuvo::Games::Mystery::Testing;

namespace
{

using Platform::Testing::Desktop, Platform::Testing::Handset, Platform::Testing::Phone;

/// A player in a real match, whose screen can be looked at, and who may be shown another moment of it.
class Gallery
{
public:
    Gallery(const LocalBackend& backend, const Handset& handset, const std::string& mapId)
        : Player((handset.SetScreen(), backend), handset.Device), _handset(handset), _drawing(Player.World)
    {
        handset.Show(*Player.App);
        for (const char* name : handset.IsPersian() ? std::array{"سارا", "امید", "نیکا"} : std::array{"Sara", "Omid", "Nika"})
            _bots.emplace_back(backend, fmt::format("{}-{}", handset.Device, name), mapId, name);
        EXPECT_TRUE(EnterMatch(Player, handset.IsPersian() ? "آرش" : "Arash", mapId));
        Player.Does(Player.App->Catalog.RefreshAsync());
        EXPECT_TRUE(Player.Until([]
        {
            const MysteryClient* match = MysteryClient::Instance();
            return match && match->HasView() && match->View().Phase == MysteryPhase::Roam;
        }, 30));
        _receiving = Player.World.Receiving.Subscribe([this]
        {
            if (Shown)
                MysteryClient::Instance()->OnView(*Shown);
        });
    }

    /// As it is now. Returns how bright it is, 0..1.
    float Take(const std::string& name, double after = 0.6, double least = 40000)
    {
        Eye().SetEnabled(false);    // drawing takes long without a GPU
        Player.Pass(after);
        Eye().SetEnabled(true);
        for (int i = 0; i < 3; ++i)
            Player.Frame();
        const Picture picture = GraphicsDevice::ReadScreen();
        if (const char* folder = std::getenv("ZUVO_PICTURES"))
            WriteFile(std::filesystem::path(folder) / fmt::format("mystery-{}-{}.png", name, _handset.Device), EncodePng(picture));
        Zuvo::Testing::ExpectWorldDrawn(name, least);
        const Color mean = Resized(picture, 1, 1).At(0, 0).ToColor();
        return std::max({mean.R, mean.G, mean.B});
    }
    void Look(const Vec3& from, float heading)
    {
        const auto hands = std::make_shared<TestHands>();
        MysteryAgent& me = *MysteryAgent::Local();
        me.Motor()->SetInput(hands);
        Eye().SetEnabled(false);
        hands->Sprint = true;
        for (const Vec3& stop : StationMap::Current().Route(me.Owner().Position(), from))
            Player.Until([&]
            {
                const Vec3 way = stop - me.Owner().Position();
                hands->Yaw = HeadingOf(way);
                hands->Stick = {0, std::hypot(way.x, way.z) > 0.4f ? 1.0f : 0.0f};
                return hands->Stick.y == 0.0f;
            }, 15);
        Player.App->CurrentCamera()->TurnTo(heading);
    }
    /// Company that only this screen shows.
    AvatarAnimator& Stand(const Vec3& place, float heading, const Platform::Logic::AvatarConfig& look)
    {
        Object& figure = Player.World.Create("Guest");
        figure.SetLocalPose(place, AngleAxis(heading, Up));
        AvatarRig& rig = AvatarFactory::Create(figure, look);
        AvatarAnimator& animator = rig.Owner().Add<AvatarAnimator>();
        animator.Rig = rig;
        animator.Silent = true;
        return animator;
    }

    /// What somebody has left here, as this screen shows it.
    MysteryStatue& AddStatue(const Vec3& place, float heading, int seat)
    {
        MysteryStatue& statue = *Templates::Create(Player.World, MysteryRunner::StatueTemplate, place, AngleAxis(heading, Up))->Get<MysteryStatue>();
        statue.VictimSeat = static_cast<uint8_t>(seat);
        statue.Spawned();
        return statue;
    }

    Client Player;
    std::optional<MysteryViewNet> Shown;    ///< In place of what the server says.

private:
    Camera& Eye() const { return *Player.App->CurrentCamera()->Owner().Get<Camera>(); }

    const Handset _handset;
    GraphicsDevice _drawing;
    std::deque<BotProcess> _bots;
    Subscription _receiving;
};

}

TEST(Pictures, Match)
{
    LocalBackend backend;
    const bool isShown = std::getenv("ZUVO_PICTURES") != nullptr;
    for (const Handset& handset : {Phone, Desktop})
    {
        if (handset.IsPhone() && !isShown)
            continue;    // large pictures take long without a GPU
        WorkerProcess worker(backend, {"-zuvo-fast"});
        Gallery gallery(backend, handset, "mystery.polar-station");
        const StationPlan& plan = StationMap::Current();
        gallery.Take("arrival", 1.5);
        if (isShown)
        {
            const TaskNet task = MysteryClient::Instance()->View().Tasks[0];
            gallery.Look(plan.Find(SpotKind::Console, task.What().Id)->Position + Vec3(0, 0, -1.4f), 0);
            gallery.Player.App->Input.TouchInteract(true);
            gallery.Take("working", 1, 18000);    // before a wall
            gallery.Player.App->Input.TouchInteract(false);
        }
        gallery.Look(plan.Table + Vec3(4.5f, 0, -9), -25);
        std::vector<int> others;
        for (const SeatNet& seat : MysteryClient::Instance()->View().Seats)
            if (seat.Seat != MysteryClient::Instance()->View().You)
                others.push_back(seat.Seat);
        const Vec3 hall = plan.RoomOf(Station::Quarters).Area.Center();
        gallery.Stand(plan.Table + Vec3(3.2f, 0, -3.5f), 200, {.Hat = "beanie"});
        gallery.Stand(plan.Table + Vec3(-3.4f, 0, -1.8f), 100, {.TopColor = 2, .Hat = "cap"}).Speed = 3;
        gallery.Stand(hall + Vec3(9, 0, 6), 240, {.TopColor = 6});
        MysteryStatue& statue = gallery.AddStatue(plan.Table + Vec3(5.6f, 0, -6.6f), 170, others[0]);
        EXPECT_TRUE(statue.Owner().GetBelow<Renderer>()) << "somebody has to find it";
        const float lit = gallery.Take("station");

        // The same moment as a saboteur sees it, and as the crew does in the dark
        MysteryViewNet view = MysteryClient::Instance()->View();
        view.Phase = MysteryPhase::Roam;    // On a slow machine the others may have called a meeting.
        view.Role = MysteryRole::Saboteur;
        view.Partners = {static_cast<uint8_t>(others[0])};
        view.Clues = {{ClueKind::SensorTripped, Station::Lab, 0, 70},
                      {ClueKind::BreakerThrown, Station::Comms, 0, 130},
                      {ClueKind::SensorTripped, Station::Observatory, 0, 700}};
        view.TaskProgress = 0.4f;
        gallery.Shown = view;
        if (isShown)
            gallery.Take("saboteur");
        view.State = PlayerState::Frozen;
        view.Role = MysteryRole::Crew;
        gallery.Shown = view;
        if (isShown)
            gallery.Take("spirit");
        view.State = PlayerState::Active;
        view.Role = MysteryRole::Crew;
        view.Sabotage = SabotageKind::Lights;
        gallery.Shown = view;
        EXPECT_LT(gallery.Take("dark", 1.5), 0.6f * lit) << "the lights are out";

        statue.Despawned();
        statue.Owner().Destroy();
        view.Sabotage = SabotageKind::None;
        view.Phase = MysteryPhase::Vote;
        view.PhaseTimeLeft = 23;
        view.InMeeting = true;
        view.CalledBy = static_cast<int16_t>(others[1]);
        view.ReportedVictim = static_cast<int16_t>(others[0]);
        for (SeatNet& seat : view.Seats)
        {
            seat.State = seat.Seat == others[0] ? PlayerState::Frozen : PlayerState::Active;
            seat.HasVoted = seat.Seat == others[2];
        }
        gallery.Shown = view;
        MysteryClient& client = *MysteryClient::Instance();
        const bool rtl = gallery.Player.App->Loc.IsRtl();
        client.OnChat(ChatChannel::Meeting, others[1], rtl ? "توی آزمایشگاه پیدایش کردم." : "I found him in the lab.");
        client.OnChat(ChatChannel::Meeting, others[2], rtl ? "من پیش دیش مخابرات بودم." : "I was at the dish.");
        gallery.Take("meeting");

        const auto countButtons = []
        {
            std::vector<Button*> all;
            UiRoot::Instance()->Hud().FindAll(all, "btn--compact");
            return all.size();
        };
        const size_t buttons = countButtons();
        view.Phase = MysteryPhase::Result;
        view.Ejected = static_cast<int16_t>(others[2]);
        std::ranges::find(view.Seats, others[2], &SeatNet::Seat)->State = PlayerState::Ejected;
        gallery.Shown = view;
        gallery.Take("voted-out");
        EXPECT_EQ(countButtons(), buttons) << "a second tap must not meet another button";

        view.Phase = MysteryPhase::Ended;
        view.InMeeting = false;
        view.Outcome = MysteryOutcome::CrewWin;
        view.Reason = EndReason::SaboteursOut;
        for (SeatNet& seat : view.Seats)
            seat.Role = static_cast<uint8_t>(seat.Seat == others[2] ? MysteryRole::Saboteur : MysteryRole::Crew);
        gallery.Shown = view;
        gallery.Take("results");
    }
}

TEST(Pictures, Stations)
{
    if (!std::getenv("ZUVO_PICTURES"))
        GTEST_SKIP() << "only to be looked at";
    LocalBackend backend;
    for (const StationPlan& plan : StationPlans::All())
    {
        WorkerProcess worker(backend, {"-zuvo-fast"});
        Gallery gallery(backend, Desktop, std::string(plan.Id));
        gallery.Take(std::string(plan.Id.substr(8)), 1.5, 18000);
    }
}
