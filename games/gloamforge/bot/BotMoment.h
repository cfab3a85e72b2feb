#pragma once

#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/Gaze.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

/// One frame as the bot sees it.
struct Moment
{
    Platform::BotHands& Hands;
    CraftAgent& Me;
    const VoxelGrid& World;
    const StageSpec& Spec;
    const PackNet& Pack;
    const ClockReading Clock;
    const Vec3 Feet;
    const double Now;    ///< The world's clock, by which the bot loses its patience.

    Vec3 Eye() const { return Feet + Up * Gaze::EyeHeight; }
    int Has(Item item) const { return Pack.Count(item); }

    void Step(const Vec3& way) const { Hands.Move = way; }
    void StepTo(const Vec3& point) const { Hands.Move = Flat::DirectionXZ(Feet, point); }
    void LookAt(const Vec3& point) const
    {
        if (Flat::DistanceXZ(Feet, point) > 0.01f)
            Hands.Look = HeadingOf(point - Feet);
    }
    /// Turns on the spot, unless it looks somewhere already.
    void LookAround(float degreesPerSecond = 24.0f) const
    {
        if (!Hands.Look)
            Hands.Look = static_cast<float>(std::fmod(Now * degreesPerSecond, 360.0));
    }
};

}
