#pragma once

#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/device/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "engine/net/NetObject.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"
#include "games/gloamforge/logic/generation/WorldGen.h"
#include "games/gloamforge/logic/stage/sky/CraftClock.h"
#include "games/gloamforge/logic/stage/sky/CraftWeather.h"
#include "games/gloamforge/views/CraftWorldView.h"

namespace Zuvo::Games::Gloamforge::Testing
{

/// A phone that looks at a stage which nobody plays: the test says how late it is. ZUVO_PICTURES names the folder for its pictures.
class ViewedStage : public testing::Test
{
protected:
    ViewedStage()
    {
        Screen::SetSize(1600, 720);
        _device.emplace(World);
        Object& eye = World.Create("Eye");
        eye.IsMainCamera = true;
        Eye = &eye.Add<Camera>();
    }

    CraftWorldView& Open(std::shared_ptr<Logic::StageWorld> gen, const Logic::StageSpec& spec)
    {
        if (_island)
            _island->DestroyNow();
        _island = &World.Create("Island");
        Blocks = &_island->Add<IslandBlocks>();
        View = &_island->Add<CraftWorldView>();
        SetTime(spec, 1, Logic::DayPart::Day, 0.5f);
        Blocks->UseWorld(std::move(gen), spec);
        return *View;
    }
    CraftWorldView& Open(int stage)
    {
        const Logic::StageSpec spec = Logic::StageSpec::For(stage);
        return Open(std::make_shared<Logic::StageWorld>(Logic::WorldGen::Build(spec)), spec);
    }
    CraftWorldView& OpenFlat(int size = 48)
    {
        return Open(std::make_shared<Logic::StageWorld>(Logic::WorldGen::Flat(size, 24, 8)), Logic::StageSpec::For(1));
    }

    /// Some way through a part of the day before, during or after that night.
    void SetTime(const Logic::StageSpec& spec, int night, Logic::DayPart part, float share)
    {
        Logic::ClockReading clock;
        float elapsed = 0.0f;
        for (; elapsed < spec.TotalSeconds(); elapsed += 0.25f)
        {
            clock = Logic::CraftClock::Read(spec, elapsed);
            if (clock.Night == night && clock.Part == part && clock.PartElapsed >= share * clock.PartLength)
                break;
        }
        StageLook& look = View->Look;
        look.Clock = clock;
        look.Darkness = look.Clock.Darkness = Logic::CraftWeather::DayDark(spec, clock);
        look.Night = std::max(1, clock.Night);
        look.Fog = Logic::CraftWeather::FogOn(spec, clock.Night);
    }
    void SetTime(int night, Logic::DayPart part, float share = 0.5f) { SetTime(Blocks->Spec(), night, part, share); }

    void LookFrom(const Vec3& from, const Vec3& to)
    {
        Eye->Owner().SetPose(from, LookRotation(to - from));
        Blocks->Player = from;
    }
    /// Without drawing it.
    void Pass(float seconds)
    {
        Screen::SetSize(16, 9);
        for (float t = 0.0f; t < seconds; t += 1.0f / 30.0f)
            World.Frame(1.0 / 30.0);
        Screen::SetSize(1600, 720);
    }
    /// Until all that is in reach is drawn, without drawing it.
    void BuildAll()
    {
        Eye->SetEnabled(false);
        for (int i = 0; i < 3000 && !Blocks->Meshed(); ++i)
            World.Frame(1.0 / 60.0);
        Eye->SetEnabled(true);
        EXPECT_TRUE(Blocks->Meshed());
    }

    Picture Shoot(const std::string& name)
    {
        World.Frame(1.0 / 60.0);
        const Picture picture = GraphicsDevice::ReadScreen();
        if (const char* folder = std::getenv("ZUVO_PICTURES"))
            WriteFile(std::filesystem::path(folder) / (name + ".png"), EncodePng(picture));
        return picture;
    }

    /// Makes the view believe that there is a session, which tells nothing but what the test tells.
    CraftRunner& Session()
    {
        CraftRunner* runner = CraftRunner::In(World);
        if (!runner)
        {
            Object& session = World.Create("Session");
            session.Add<NetObject>();
            runner = &session.Add<CraftRunner>();
            World.Frame(0.01);
        }
        return *runner;
    }
    void Tell(Logic::CraftEventKind kind, const Vec3& at, int value = 0, uint16_t mob = 0)
    {
        Session().EventReceived.Raise({.Kind = kind, .At = at, .Value = value, .Mob = mob});
    }

    Logic::VoxelGrid& Grid() const { return Blocks->World(); }
    /// Meshes of that name that can be seen.
    int Shown(const char* name) const
    {
        int shown = 0;
        World.ForEach<MeshRenderer>([&](const MeshRenderer& part)
        { shown += part.Owner().Name == name && part.IsLive() && part.Mesh && part.Mesh->TriangleCount() > 0; });
        return shown;
    }

    Zuvo::World World;
    Camera* Eye;
    IslandBlocks* Blocks = nullptr;
    CraftWorldView* View = nullptr;

private:
    std::optional<GraphicsDevice> _device;
    Object* _island = nullptr;
};

}
