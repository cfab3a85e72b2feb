#include "games/scp/views/Walk.h"

#include <map>

#include "Seen.h"

// What changes while a match is played, close up. ZUVO_PICTURES names the folder the pictures go to.
using namespace Zuvo;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Testing;

namespace
{

double Difference(const Picture& a, const Picture& b)
{
    double sum = 0.0;
    for (size_t i = 0; i < a.Pixels.size(); ++i)
        sum += std::abs(a.Pixels[i].R - b.Pixels[i].R) + std::abs(a.Pixels[i].G - b.Pixels[i].G) +
               std::abs(a.Pixels[i].B - b.Pixels[i].B);
    return sum / static_cast<double>(a.Pixels.size());
}

}

TEST(SiteThings, TeslasWarnAndStrike)
{
    Walk walk("scp079", 12);
    const TeslaGate& gate = walk.Map.Teslas.front();
    walk.LookFrom(gate.Center + (gate.AcrossX ? Forward : Right) * 4.0f + Up * 1.7f, gate.Center + Up * 1.5f);
    walk.Set(Walk::Power::Blackout, false);
    const std::vector<TeslaNet> teslas(walk.Map.Teslas.size(), TeslaNet{5.0f, 30.0f});
    const Picture idle = walk.Shoot("tesla-idle");
    walk.Site->SetTeslas(teslas, 4.9f);
    const Picture charging = walk.Shoot("tesla-charging");
    walk.Site->SetTeslas(teslas, 5.1f);
    const Picture firing = walk.Shoot("tesla-fires");
    EXPECT_GT(Walk::Brighter(charging, 120), Walk::Brighter(idle, 120));
    EXPECT_GT(Walk::Brighter(firing, 120), 4 * Walk::Brighter(charging, 120));
}

TEST(SiteThings, CamerasFollowAndDie)
{
    Walk walk("scp079", 12);
    walk.StandBefore(walk.Map.Cameras.front().Position, 2.7f, 2.2f);
    Picture last;
    for (const auto& [name, state] :
         {std::pair("camera-watching", CameraState::Watching), std::pair("camera-dead", CameraState::Dead)})
    {
        const std::vector<CameraNet> cameras(walk.Map.Cameras.size(), CameraNet{state, {}});
        for (int i = 0; i < 20; ++i)
        {
            walk.Here.Frame(0.1);
            walk.Site->SetCameras(cameras, 0.0f);
        }
        const Picture now = walk.Shoot(name);
        EXPECT_TRUE(last.IsEmpty() || Difference(last, now) > 0.05) << name;
        last = now;
    }
}

TEST(SiteThings, FusesLightTheWayOut)
{
    Walk walk("scp079", 12);
    walk.StandBefore(walk.Map.Panel, 1.3f, 2.4f);
    walk.Site->SetGate(1, 5, false);
    const Picture one = walk.Shoot("panel-1-of-5");
    walk.Site->SetGate(5, 5, true);
    EXPECT_GT(Difference(one, walk.Shoot("panel-open")), 0.5);
}

TEST(SiteThings, AcidFloodsItsRoomAlone)
{
    Walk walk("scp682", 10);
    const AcidRoom& room = walk.Map.AcidRooms.front();
    const Vec3 panel(room.Panel.x, 0.0f, room.Panel.z);
    walk.LookFrom(panel + HeadingVector(room.PanelYaw + 15.0f) * 2.0f + Up * 1.6f, panel + Up * 1.3f);
    walk.Shoot("acid-panel");
    walk.LookFrom({room.X0 + 0.6f, 1.7f, room.Z0 + 0.6f}, room.Center() + Up * 0.8f);
    const Picture dry = walk.Shoot("acid-before");
    walk.Site->SetAcid(std::vector{AcidNet{5.0f, 30.0f}}, 6.0f);
    EXPECT_GT(Difference(dry, walk.Shoot("acid-flood")), 40.0);
    walk.Site->SetAcid(std::vector{AcidNet{5.0f, 30.0f}}, 9.0f);
    EXPECT_LT(Difference(dry, walk.Shoot("acid-after")), 1.0);
}

TEST(SiteThings, MirrorsBreakOnce)
{
    Walk walk("scp125", 4);
    const SiteMirror& mirror = walk.Map.Mirrors.back();
    walk.LookFrom(mirror.Center + mirror.Normal * 2.2f + mirror.Along * 0.6f + Up * 1.6f, mirror.Center + Up * 1.4f);
    const Picture whole = walk.Shoot("mirror");
    walk.Site->BreakMirror(mirror.Id);
    const Picture broken = walk.Shoot("mirror-broken");
    EXPECT_GT(Difference(whole, broken), 1.0);
    walk.Site->BreakMirror(mirror.Id);
    walk.Site->BreakMirror(9999);
    EXPECT_LT(Difference(broken, walk.Shoot("mirror-broken")), 0.1);
}

TEST(SiteThings, FogFreezesCells)
{
    Walk walk("scp244", 2);
    walk.StandAt(walk.Map.Spawns.front());
    const Picture clear = walk.Shoot("fog-none");
    walk.Site->ShowFog(1.0f);
    const Object& eye = walk.Eye->Owner();
    const Vec3 ahead = eye.Position() + eye.ForwardAxis() * 3.2f;
    walk.Site->MakeFlare({ahead.x, 0.0f, ahead.z});
    EXPECT_GT(Difference(clear, walk.Shoot("fog-and-flare")), 30.0);
}

/// One after the other on the same spot, in a blackout: each is seen, and none looks like another.
TEST(SiteThings, ItemsAreToldApart)
{
    for (const char* game : {"scp173", "scp265", "scp432"})
    {
        Walk walk(game, 1);
        const Vec3 start = walk.Map.Spawns.front();
        walk.StandAt(start);
        walk.Set(Walk::Power::Blackout, true);
        const Object& eye = walk.Eye->Owner();
        const Vec3 ahead = glm::cross(eye.Rotation() * Right, Up);
        const Vec3 place = Vec3(start.x, 0.0f, start.z) + ahead * 2.8f;
        walk.LookFrom(eye.Position(), place + Up * 0.3f);
        walk.Eye->FieldOfView = 20.0f;
        const std::string prefix = std::string("items-") + game + "-";
        const Picture empty = walk.Shoot(prefix + "none");
        std::map<std::string, Picture> others;
        for (const ItemKind kind :
             {ItemKind::Fuse, ItemKind::Battery, ItemKind::Extinguisher, ItemKind::Cure, ItemKind::Case, ItemKind::Cupcake})
        {
            Object& item = walk.Site->MakeItem(kind, place);
            item.ForEach<Light>([](Light& glow) { glow.SetEnabled(false); });    // Its light on the floor would pass for the item itself.
            const std::string name = prefix + item.Name;
            walk.Here.Frame(0.0);    // No time passes, so that nothing else changes.
            const Picture picture = GraphicsDevice::ReadScreen();
            Keep(name, picture);
            EXPECT_GT(Seen(picture, empty), 0.003) << name;
            for (const auto& [otherName, other] : others)
                EXPECT_GT(Seen(picture, other), 0.003) << name << " looks like " << otherName;
            others[name] = picture;
            item.DestroyNow();
        }
    }
}

TEST(SiteThings, DoorsOpenInTheirTime)
{
    Walk walk("scp173", 3);
    const auto door = std::ranges::find_if(walk.Map.Doors, [](const SiteDoor& d) { return !d.Gate; });
    walk.LookFrom(door->Center + (door->AcrossX ? Forward : Right) * 3.0f + Up * 1.7f, door->Center + Up * 1.4f);
    const Picture shut = walk.Shoot("door-shut");
    walk.Site->SetDoor(door->Id, DoorState::Locked);
    const Picture locked = walk.Shoot("door-locked");
    EXPECT_GT(Difference(shut, locked), 0.05) << "its lamp is red";
    walk.Site->SetDoor(door->Id, DoorState::Open);
    walk.Here.Frame(0.3);
    const double halfWay = Difference(shut, GraphicsDevice::ReadScreen());
    EXPECT_GT(halfWay, 1.0);
    EXPECT_GT(Difference(shut, walk.Shoot("door-open")), halfWay);
}

TEST(SiteThings, OneCabinetLeadsOutOfTheMaze)
{
    Walk walk("scp432", 6);
    const MazeEntrance& entrance = walk.Map.Maze->Entrances.front();
    const Vec3 door = walk.Map.Doors[static_cast<size_t>(entrance.Door)].Center, inward = HeadingVector(entrance.Yaw);
    walk.LookFrom(door - inward * 3.5f + Up * 1.6f, door + Up * 1.2f);
    walk.Map.ActivateEntrance(-1);
    const Picture walled = walk.Shoot("cabinet-walled");
    walk.Map.ActivateEntrance(entrance.Id);
    const Picture ajar = walk.Shoot("cabinet-ajar");
    EXPECT_GT(Difference(walled, ajar), 10.0);
    walk.Site->AddChalk(walk.Map.TileIndexAt(door + inward * 1.6f), 0);
    walk.Site->AddChalk(-5, 0);
    walk.Site->SetDoor(entrance.Door, DoorState::Open);
    walk.Here.Frame(2.0);
    EXPECT_GT(Difference(ajar, walk.Shoot("cabinet-open")), 5.0);
}

TEST(SiteThings, FiresAndLedsGiveLight)
{
    {
        Walk walk("scp457", 1);
        walk.StandAt(walk.Map.Spawns.front());
        walk.Set(Walk::Power::Blackout, false);
        const Picture dark = walk.Shoot("fire-none");
        const Object& eye = walk.Eye->Owner();
        std::vector<uint16_t> tiles;
        for (const float away : {3.0f, 4.0f, 5.0f})
            tiles.push_back(static_cast<uint16_t>(walk.Map.TileIndexAt(eye.Position() + eye.ForwardAxis() * away)));
        walk.Site->SetFires(tiles);
        EXPECT_GT(Difference(dark, walk.Shoot("fire")), 10.0);
        walk.Site->SetFires({});
        EXPECT_LT(Difference(dark, walk.Shoot("fire-out")), 2.0);
    }
    Walk walk("scp087", 9);
    const StairLanding& landing = walk.Map.Stairs->Landings[2];
    const float outer = static_cast<float>(landing.OuterZ);
    walk.LookFrom({landing.Center.x, landing.Y + 1.7f, outer > 13.0f ? 14.0f : 13.0f}, {landing.Center.x, landing.Y + 1.2f, outer});
    const Picture dark = walk.Shoot("landing-dark");
    walk.Site->SetLeds(std::vector<uint16_t>{2, 999});
    EXPECT_GT(Difference(dark, walk.Shoot("landing-led")), 10.0);

    // On a phone, with friends who shine up the stairs
    const int quality = Quality::Index();
    Quality::Set(0);
    for (int friends = 0; friends < 4; ++friends)
    {
        Flashlight beam(walk.Site->Owner(), 12.0f);
        beam.Place().SetPose({landing.Center.x, landing.Y + 1.4f, 13.5f}, Euler(-80, 0, 0));
        beam.SetIntensity(2.4f);
    }
    const Picture beams = walk.Shoot("landing-led-friends");
    walk.Site->SetLeds({});
    EXPECT_GT(Difference(beams, walk.Shoot("landing-friends")), 10.0);
    Quality::Set(quality);
}
