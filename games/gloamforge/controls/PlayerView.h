#pragma once

#include "games/gloamforge/logic/stage/shared/Gaze.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"

namespace Zuvo::Games::Gloamforge
{

/// The player at this device for one frame: where they stand and look, and all that a decision of their hands goes by.
struct PlayerView
{
    PlayerView(const CraftAgent& agent, const CraftRunner& runner, float yaw, float pitch)
        : Agent(agent), Runner(runner), World(runner.Island()->World()), Spec(*runner.Spec()), Clock(runner.Clock()), Pack(agent.Pack),
          Pickaxe(Pack.Pickaxe()), Feet(agent.Owner().Position()), Eye(Feet + Up * Logic::Gaze::EyeHeight), Yaw(yaw), Pitch(pitch)
    {
    }

    const CraftAgent& Agent;
    const CraftRunner& Runner;
    const Logic::VoxelGrid& World;
    const Logic::StageSpec& Spec;
    Logic::ClockReading Clock;
    const PackNet& Pack;
    Logic::ToolTier Pickaxe;
    Vec3 Feet, Eye;
    float Yaw, Pitch;    ///< The camera's, in degrees; positive looks down.

    bool CanAct() const { return Runner.State->IsPlaying() && !Agent.Down; }
    bool Has(Logic::Item item) const { return Pack.Has(item); }
};

}
