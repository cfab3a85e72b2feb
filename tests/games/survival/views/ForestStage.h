#pragma once

#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "DrawnWorld.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "games/survival/session/FastForest.h"
#include "games/survival/views/SurvivalClient.h"
#include "platform/logic/AvatarPack.h"

namespace Zuvo::Games::Survival::Testing
{

using namespace Platform;

/// Whoever tests views has eyes; nobody else in this program does.
struct OpenEyes
{
    OpenEyes() { Device::SetHeadless(false); }
    ~OpenEyes() { Device::SetHeadless(true); }
};

/// Has the last word on what players see, each frame.
class Director final : public Component
{
public:
    std::function<void()> Cue;
    void Update() override
    {
        if (Cue)
            Cue();
    }
};

/// A whole game whose picture can be taken: a real server, with the views of its players in the same world. ZUVO_PICTURES names
/// the folder the pictures go to.
class ForestStage : private OpenEyes, public FastForest
{
public:
    explicit ForestStage(int players = 1, const std::string& mapId = "survival.forest") : FastForest(mapId, players), _drawing(World)
    {
        Object& eye = World.Create("Eye");
        eye.IsMainCamera = true;
        _eye = eye.Add<Camera>();
        _director = World.Create("Director").Add<Director>();
        constexpr const char* Tops[] = {"jacket", "hoodie", "raincoat", "tee"};
        for (size_t i = 0; i < Session->Agents().size(); ++i)
        {
            Platform::Logic::AvatarConfig look{.Skin = static_cast<int>(i) + 1, .Top = Tops[i % 4], .TopColor = static_cast<int>(3 * i + 4) % 12};
            PlayerOf(i).AvatarPacked = look.Pack();
        }
        PlayerOf(0).GainedOwnership();    // the player at this screen
        Look(false);
        Pass(0.2);
    }

    NetPlayer& PlayerOf(size_t index) { return *Agent(index).Owner().Get<NetPlayer>(); }
    SurvivalClient& Views() { return *World.FindFirst<SurvivalClient>(); }
    void Cue(std::function<void()> cue) { _director->Cue = std::move(cue); }

    void GoTo(int cycle, DayPhase phase, float into = 3)
    {
        Mission().Clock.Elapsed = MissionClock::PhaseStart(Mission().Config, cycle, phase) + into;
    }
    void SetFire(int level, float fill = 0.8f)
    {
        Mission().Fire.Level = level;
        Mission().Fire.Fuel = Mission().Fire.Bar() * fill;
    }

    /// As the player's own camera does, `beside` degrees off the way they face.
    void LookAsPlayer(float beside = 0)
    {
        const Vec3 head = Agent().Position() + Up * 1.6f;
        const Quat turn = Euler(18, Agent().Motor()->Facing() + beside, 0);
        _eye->Owner().SetPose(head - turn * Forward * 5.5f, turn);
    }
    void LookFrom(const Vec3& from, const Vec3& to) { _eye->Owner().SetPose(from, LookRotation(to - from)); }
    /// Draws what is seen now, the last of a few frames.
    Picture Shoot(const std::string& name, Int2 size = {1600, 900})
    {
        Look(true);
        Screen::SetSize(size.x / 40, size.y / 40);
        for (int i = 0; i < 8; ++i)    // what is far or near fades in and out
            World.Frame(0.1);
        Screen::SetSize(size.x, size.y);
        World.Frame(1.0 / 60);
        Look(false);
        Picture picture = GraphicsDevice::ReadScreen();
        if (const char* folder = std::getenv("ZUVO_PICTURES"))
            WriteFile(std::filesystem::path(folder) / (name + ".png"), EncodePng(picture));
        Zuvo::Testing::ExpectWorldDrawn(name, 9000);
        return picture;
    }

private:
    /// Nothing is drawn on the way, which takes long without a GPU.
    void Look(bool on) { _eye->SetEnabled(on); }

    GraphicsDevice _drawing;
    Ref<Camera> _eye;
    Ref<Director> _director;
};

}
