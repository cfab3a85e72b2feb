#pragma once

#include "engine/device/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "games/gloamforge/blocks/IslandDrawing.h"
#include "games/gloamforge/logic/stage/sky/CraftFog.h"
#include "games/gloamforge/mobs/CraftMobViews.h"
#include "games/gloamforge/session/CraftParty.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Gloamforge::Testing
{

/// A night on an island, played in this process by one player on a real connection, with a screen to look at it.
class NightStage
{
public:
    explicit NightStage(int stage)
        : Party({.SessionId = "night", .MapId = Logic::StageSpec::MapIdFor(stage), .Capacity = 1, .ExpectedPlayers = {"ana"}}),
          Phone(Party.Join("ana")), _device(Phone.Here)
    {
        Party.Player("ana").Invulnerable = true;
        Party.Until([this] { return Stage().Started; });
        Stage().SkipTo(Logic::CraftClock::DuskOf(Stage().Spec, 1) + Stage().Spec.DuskSeconds + 1.0f);
        Object& eye = Phone.Here.Create("Eye");
        eye.IsMainCamera = true;
        Eye = &eye.Add<Camera>();
        Moon = &Phone.Here.Create("Moon").Add<Light>();
        Light& moon = *Moon;
        moon.Kind = LightKind::Directional;
        moon.Shadows = LightShadows::Soft;
        moon.Tint = Color::Hex(0x6F86C0);
        moon.Intensity = 0.42f;
        moon.Owner().SetRotation(Euler(30, 30, 0));
        Environment::Fog.Enabled = true;
        Environment::Fog.Tint = Eye->Background = Color::Hex(0x0D111C);
        Environment::Ambient = AmbientSettings(Color::Hex(0x212A48));
        Phone.Runner().Island()->Drawing()->ApplyFog(Logic::CraftFog::Density(Stage().Spec, 1.0f, 0.0f));
    }
    ~NightStage()
    {
        Environment::Fog = {};
        Environment::Ambient = {};
    }

    Logic::CraftStage& Stage() const { return Party.Sim(); }
    CraftMobViews& Views() const { return *Phone.Here.FindFirst<CraftMobViews>(); }
    Vec3 Feet() const { return Phone.Agent()->Owner().Position(); }

    /// On the ground there, if anybody could stand.
    Logic::Mob* Put(Logic::MobKind kind, const Vec3& at)
    {
        const Logic::Cell cell = Logic::Cell::Of(at);
        const int y = Stage().Walking.StandingNear(cell.X, cell.Y, cell.Z, Logic::MobKinds::BodyCells(kind), 12);
        return y > 0 ? &Stage().Creatures.SpawnForTest(kind, Logic::Cell{cell.X, y, cell.Z}.Feet(), &Party.Player("ana")) : nullptr;
    }

    /// Behind the player, looking that way.
    void LookTo(float heading, float back = 4.5f, float up = 2.6f)
    {
        const Vec3 ahead = HeadingVector(heading), from = Feet() - ahead * back + Up * up;
        Eye->Owner().SetPose(from, LookRotation(Feet() + ahead * 6.0f + Up * 1.0f - from));
    }

private:
    // The island's meshes go to the GPU as they are built, which is before the phone has a screen.
    World _before;
    GraphicsDevice _gpu{_before};

public:
    CraftParty Party;
    Machine& Phone;
    Camera* Eye;
    Light* Moon;

private:
    GraphicsDevice _device;
};

}
