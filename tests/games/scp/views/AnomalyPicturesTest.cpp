#include "games/scp/anomalies/Things.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/views/Walk.h"
#include "games/scp/views/anomalies/AnomalyView.h"

// Every anomaly in its own site, in its key poses, met by somebody with a flashlight. ZUVO_PICTURES names the folder the
// pictures go to.
using namespace Zuvo;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Testing;

namespace
{

struct Meeting
{
    const char* Game;
    AnomalyKind Kind;
    uint8_t State;
    uint8_t Param = 0;
    float Pace = 0.0f;    ///< Metres a second, on its way to whoever looks.
    float Away = 4.0f;
    const char* Name = "";
};

constexpr Meeting Meetings[] = {
    {"scp173", AnomalyKind::Sculpture, 1, 0, 0, 2.6f},
    {"scp096", AnomalyKind::ShyGuy, ShyGuyTraits::Sitting, 0, 0, 3.2f, "-sits"},
    {"scp096", AnomalyKind::ShyGuy, ShyGuyTraits::Distressed, 0, 0, 3.2f, "-panics"},
    {"scp096", AnomalyKind::ShyGuy, ShyGuyTraits::Charging, 0, 7, 3.6f, "-charges"},
    {"scp106", AnomalyKind::OldMan, OldManTraits::Rising, 130, 0, 3, "-rises"},
    {"scp106", AnomalyKind::OldMan, OldManTraits::Hunting, 255, 1.5f, 2.8f},
    {"scp049", AnomalyKind::Doctor, DoctorTraits::Pursuing, 0, 1.5f, 3},
    {"scp049", AnomalyKind::Patient, 1, 0, 1.5f, 3, "-patient"},
    {"scp939", AnomalyKind::Voices, VoicesTraits::Hunting, 0, 3, 3.2f},
    {"scp966", AnomalyKind::SleepKiller, 1, 0, 1, 3},
    {"scp457", AnomalyKind::Burning, 0, 170, 1, 4},
    {"scp280", AnomalyKind::Shadow, 1, 0, 1, 3.4f},
    {"scp513", AnomalyKind::Haunt, HauntTraits::Closing, 0, 1, 3.6f},
    {"scp682", AnomalyKind::Reptile, ReptileTraits::Hunting, 2, 3, 4.4f},
    {"scp178", AnomalyKind::Onlooker, OnlookerTraits::Hostile, 0, 3, 3.4f},
    {"scp372", AnomalyKind::Jumper, 1, 0, 3, 4},
    {"scp303", AnomalyKind::Doorman, 2, 0, 0, 2.6f},
    {"scp079", AnomalyKind::Ai, AiTraits::Watching, 0, 0, 2},
    {"scp3008", AnomalyKind::Staff, StaffTraits::Hunting, 0, 3, 3},
    {"scp035", AnomalyKind::Mask, 0, 0, 0, 1.3f, "-mask"},
    {"scp035", AnomalyKind::Mannequin, MannequinTraits::Possessed, 120, 1.5f, 2.6f},
    {"scp3199", AnomalyKind::Breeder, BreederTraits::Hunting, 255, 3, 3.6f},
    {"scp3199", AnomalyKind::Egg, 0, 120, 0, 1.8f, "-egg"},
    {"scp250", AnomalyKind::Skeleton, SkeletonTraits::Hunting, 0, 3, 5.4f},
    {"scp250", AnomalyKind::Skeleton, SkeletonTraits::Dormant, 0, 0, 4.4f, "-sleeps"},
    {"scp017", AnomalyKind::Shroud, ShroudTraits::Drifting, 120, 0.5f, 2},
    {"scp087", AnomalyKind::Face, FaceTraits::Watching, 0, 0, 1.6f},
    {"scp019", AnomalyKind::Vase, VaseTraits::Boiling, 255, 0, 4.4f},
    {"scp019", AnomalyKind::Potling, PotlingTraits::Hunting, 0, 3, 1.4f, "-potling"},
    {"scp1471", AnomalyKind::Malo, 1, 0, 0, 2.8f},
    {"scp066", AnomalyKind::Yarn, YarnTraits::Rolling, 0, 1, 1.3f},
    {"scp066", AnomalyKind::Yarn, YarnTraits::Kitten, 0, 0, 1.2f, "-kitten"},
    {"scp066", AnomalyKind::Bee, 0, 0, 0, 0.9f, "-bee"},
    {"scp650", AnomalyKind::Startler, StartlerTraits::Behind, 0, 0, 2.4f},
    {"scp650", AnomalyKind::Startler, StartlerTraits::Lounging, StartlerTraits::Huddled, 0, 3.2f, "-huddled"},
    {"scp432", AnomalyKind::Prowler, ProwlerTraits::Charging, 0, 4, 3.4f},
    {"scp432", AnomalyKind::Prowler, ProwlerTraits::Roaring, 0, 0, 3.8f, "-roars"},
    {"scp265", AnomalyKind::Volga, VolgaTraits::Following, 0, 3, 7},
    {"scp244", AnomalyKind::Jar, JarTraits::Pouring, 0, 0, 1.8f, "-jar"},
    {"scp244", AnomalyKind::Chill, ChillTraits::Seeking, 110, 0.5f, 4},
};

/// Where it waits, once somebody stands before it.
Vec3 FindPlace(const Meeting& meeting, Walk& walk, uint16_t& ref)
{
    const auto before = [&](const Vec3& thing, float height)
    {
        walk.StandBefore(thing, height, meeting.Away);
        return Vec3(thing.x, 0, thing.z);
    };
    if (meeting.Kind == AnomalyKind::Ai)
        return before(walk.Map.Terminal, 1.1f);
    if (meeting.Kind == AnomalyKind::Vase)
        return before(walk.Map.Pot, 1.5f);
    if (meeting.Kind == AnomalyKind::Doorman)
    {
        const auto door = std::ranges::find_if(walk.Map.Doors, [](const SiteDoor& d) { return !d.Gate; });
        const Vec3 normal = door->AcrossX ? Forward : Right;
        ref = static_cast<uint16_t>(door->Id);
        walk.Site->SetDoor(door->Id, DoorState::Open);
        walk.LookFrom(door->Center - normal * meeting.Away + Up * 1.6f, door->Center + Up * 1.5f);
        return door->Center + normal;
    }
    const Object& eye = walk.Eye->Owner();
    const Vec3 from = eye.Position(),
               goal = Vec3(from.x, walk.Map.HeightAt(from), from.z) + Normalize(eye.ForwardAxis() * Vec3(1, 0, 1)) * meeting.Away;
    if (meeting.Away < 2.0f && meeting.Kind != AnomalyKind::Face)
        walk.LookFrom(from, goal + Up * (meeting.Kind == AnomalyKind::Bee ? 1.3f : 0.5f));
    return goal;
}

/// A second or two of it, up to the moment of the picture.
Picture Meet(const Meeting& meeting, Walk& walk)
{
    AnomalyNet net;
    const Vec3 goal = FindPlace(meeting, walk, net.Ref), eye = walk.Eye->Owner().Position(),
               ahead = Normalize((goal - eye) * Vec3(1, 0, 1));
    AnomalyScene scene;
    scene.Map = &walk.Map;
    scene.Ear = eye;
    scene.NightVision = walk.Site->Eyes.NightVision;
    scene.Haunted = scene.Exposed = true;
    scene.Delta = 1.0f / 30;

    net.Kind = meeting.Kind;
    net.State = meeting.State;
    net.Param = meeting.Param;
    net.Yaw = TurnNet::From(HeadingOf(-ahead) + 12.0f);
    const auto stand = [&](float left)
    {
        const Vec3 at = goal + ahead * (left * meeting.Pace) + (meeting.Kind == AnomalyKind::Face ? Up * 1.2f : Zero);
        std::tie(net.X, net.Y, net.Z) = std::tuple(ScpWire::Cm(at.x), ScpWire::Cm(at.y), ScpWire::Cm(at.z));
    };
    stand(2.0f);
    Object& place = walk.Here.Create("Anomalies");
    const auto view = AnomalyView::Make(place, net);
    for (int frame = 0; frame < 65; ++frame, scene.Time += scene.Delta)
    {
        stand(2.0f - scene.Time);
        view->Now = net;
        view->Step(scene);
    }
    const Picture there = walk.Shoot(std::string("met-") + meeting.Game + meeting.Name);
    place.SetActive(false);
    const Picture gone = walk.Shoot("");
    int seen = 0;
    for (size_t i = 0; i < there.Pixels.size(); ++i)
        seen += std::abs(there.Pixels[i].R - gone.Pixels[i].R) + std::abs(there.Pixels[i].G - gone.Pixels[i].G) > 16;
    EXPECT_GT(seen, static_cast<int>(there.Pixels.size()) / 500) << meeting.Game << meeting.Name;
    return there;
}

void MeetAll(Walk::Screen screen, const std::string& name)
{
    constexpr int Columns = 4, Width = 640, Height = 360;
    Picture sheet(Columns * Width, (static_cast<int>(std::size(Meetings)) + Columns - 1) / Columns * Height);
    int count = 0;
    for (const Meeting& meeting : Meetings)
    {
        Walk walk(meeting.Game, 3, screen);
        walk.Site->Eyes.NightVision = meeting.Kind == AnomalyKind::SleepKiller || meeting.Kind == AnomalyKind::Onlooker;
        walk.Set(Walk::Power::Blackout, true);
        walk.StandAt(walk.Map.Spawns.front());
        const Picture small = Resized(Meet(meeting, walk), Width, Height);
        const int left = count % Columns * Width, bottom = sheet.Height - (count / Columns + 1) * Height;
        ++count;
        for (int y = 0; y < Height; ++y)
            std::copy_n(&small.At(0, y), Width, &sheet.At(left, bottom + y));
    }
    Keep(name, sheet);
}

}

/// One sheet of all, and each of them large.
TEST(AnomalyPictures, FlashlightsFindThem) { MeetAll(Walk::Screen::Desktop, "anomaly-poses"); }
TEST(AnomalyPictures, SoDoPhones) { MeetAll(Walk::Screen::Phone, "anomaly-poses-phone"); }
