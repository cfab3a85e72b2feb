#pragma once

#include <thread>

#include "engine/device/Device.h"
#include "games/quillnap/Stage.h"
#include "games/quillnap/session/Valley.h"

namespace Zuvo::Games::Quillnap::Testing
{

/// A room on its server, with friends in it whom the test moves, and one client that looks.
class LivingRoom : public testing::Test
{
protected:
    /// So late by the server's clock that the room may have begun at any hour.
    LivingRoom()
    {
        Clock::Skip(2000);
        Device::SetHeadless(true);
    }
    ~LivingRoom() override { Device::SetHeadless(false); }

    /// Somebody without a client. Before `Open`.
    EggAgent& Friend(const std::string& userId, const Platform::Logic::AvatarConfig& look = {})
    {
        Room.Identity(userId).Avatar = look;
        return *Room.Join(userId);
    }

    /// Seven friends on full farms; the client gets the eighth.
    void FillFarms()
    {
        Room.Prepare = [n = 0](SimPlayer& p) mutable { Fill(p.Farm, n++); };
        constexpr struct
        {
            const char *Name, *Hair, *Top;
            int Colour;
        } Looks[] = {{"ada", "long", "tee", 7}, {"bo", "short", "hoodie", 4}, {"cy", "curly", "jacket", 2}, {"dee", "bun", "tee", 9},
                     {"eli", "short", "jacket", 5}, {"fay", "long", "hoodie", 3}, {"gus", "none", "tee", 1}};
        for (const auto& look : Looks)
            Friend(look.Name, {.Skin = look.Colour % 5, .Hair = look.Hair, .HairColor = look.Colour % 7, .Top = look.Top, .TopColor = look.Colour});
    }

    /// What the client has besides a camera, before its room appears.
    virtual void Furnish(World&) {}

    /// Lets the client in and waits until it stands in the valley.
    void Open()
    {
        Me = &Room.Enter("me");
        Camera.emplace(Me->Here);
        Camera->Eye->SetEnabled(false);
        Furnish(Me->Here);
        const auto arrived = [] { return EggRunner::Instance() && EggRunner::Instance()->ClientWorldReady() && EggAgent::Local(); };
        for (int i = 0; i < 300 && !arrived(); ++i)
            Pass(0.1);
        ASSERT_TRUE(arrived());
        Pass(0.5);
    }

    SimPlayer& Player(const std::string& userId) { return *Room.Sim().Find(userId); }
    EggAgent& Body(const std::string& userId) { return *Room.Room().AgentOf(userId); }
    void Put(const std::string& userId, const Vec3& place, float facing = 0) { Body(userId).Motor()->ServerTeleport(place + Up * 0.05f, facing); }

    /// On both sides, as fast as packets travel. Nothing is drawn.
    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 30 + 0.5); i > 0; --i)
        {
            Clock::Skip(1.0 / 30 - 0.002);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Device::SetHeadless(true);
            Room.Here.Frame(1.0 / 30);
            Device::SetHeadless(false);
            Me->Here.Frame(1.0 / 30);
        }
    }
    /// The room's day, in seconds since the first morning: 350 is night.
    void SetClock(double elapsed) { Room.Sim().RoomStart = Room.Sim().Now - elapsed; }

    /// From behind a player who stands there.
    Picture Follow(const std::string& name, const Vec3& feet, float heading, float pitch = 12, float metres = 7)
    {
        const Quat turn = Euler(pitch, heading, 0);
        const Vec3 eye = feet + Up * 1.6f;
        return Shoot(name, eye - turn * Forward * metres, eye);
    }
    Picture Shoot(const std::string& name, const Vec3& from, const Vec3& to)
    {
        Camera->LookFrom(from, to);
        Camera->Eye->SetEnabled(true);
        Me->Here.Frame(1.0 / 60);    // lamps and land come to the camera
        Picture picture = Camera->Shoot(name);
        Camera->Eye->SetEnabled(false);
        return picture;
    }

    /// How much of the picture's middle looks different once something has happened, from 0 to 1.
    float Changes(const Vec3& from, const Vec3& to, const std::function<void()>& happen, double after = 0.5)
    {
        const Picture before = Shoot("before", from, to);
        happen();
        Pass(after);
        const Picture now = Shoot("after", from, to);
        const int width = now.Width / 4, height = now.Height / 4;
        int changed = 0;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
            {
                const Color32 a = before.At(now.Width * 3 / 8 + x, now.Height * 3 / 8 + y), b = now.At(now.Width * 3 / 8 + x, now.Height * 3 / 8 + y);
                changed += std::abs(a.R - b.R) + std::abs(a.G - b.G) + std::abs(a.B - b.B) > 60;
            }
        return static_cast<float>(changed) / static_cast<float>(width * height);
    }

    static void Fill(FarmState& farm, int number)
    {
        farm.Speed = 1e12;    // no gate holds them back
        farm.Forest = true;
        farm.Treadmill = number % 6 + 1;
        farm.Incubators = 8;
        farm.Pen = 6;
        farm.Sakura = number % 3 == 0;
        farm.Pets.clear();
        for (int i = 0; i < 16; ++i)
            farm.Pets.push_back({.Id = i + 1, .S = std::string(SpeciesCatalog::All[(i * 9 + number * 23) % SpeciesCatalog::Count].Id),
                                 .M = (i + number) % 14, .Z = 0.9 + 0.05 * (i % 5), .St = i % 4, .Eq = true});
        farm.NextPetId = 100;
    }

    Valley Room;
    Thief* Me = nullptr;
    std::optional<Studio> Camera;
};

}
