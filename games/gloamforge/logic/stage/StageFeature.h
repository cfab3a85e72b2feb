#pragma once

#include <functional>
#include <optional>
#include <span>

#include "games/gloamforge/logic/stage/StageState.h"
#include "games/gloamforge/logic/stage/shared/ActionResult.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/EyeThrow.h"
#include "games/gloamforge/logic/stage/shared/Placing.h"
#include "games/gloamforge/logic/stage/sky/CraftWeather.h"
#include "games/gloamforge/logic/world/VoxelPath.h"

namespace Zuvo::Games::Gloamforge::Logic
{

class CraftStage;

/// How near a creature must be to strike, and how often it does. Metres on the ground and in height, seconds.
struct Blow
{
    float Reach = 0.0f, Rise = 0.0f, Seconds = 0.0f;
};

using CellRule = std::function<bool(const Cell&)>;    ///< cells that a creature won't enter

/// One feature of a stage, or one kind of creature. It owns what it remembers and its chance, and reaches everything else
/// through the stage.
class StageFeature
{
public:
    explicit StageFeature(CraftStage& stage);
    StageFeature(const StageFeature&) = delete;
    StageFeature& operator=(const StageFeature&) = delete;

protected:
    // Steps of 0.1 s don't add up exactly, and requests travel.
    static constexpr float TimerSlack = 0.01f, RequestSlack = 0.05f;
    static constexpr float HuntSight = 14.0f;      ///< metres, in clear air
    static constexpr float StrollSpeed = 0.45f;    ///< of a hunter's speed
    static constexpr int StalkerCells = 3;         ///< What the Silent and the Elder fit into, tall as they are.
    static constexpr std::array<Cell, 6> Neighbors{{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};
    static constexpr std::array<Int2, 4> Sides{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};    ///< x and z

    SimRandom Stream(uint64_t number) const { return SimRandom(Spec.Seed ^ number); }
    VoxelGrid& World() const { return Gen.World; }
    // Rules for ways: never into lava or a gateway; nor into torchlight
    CellRule OffLava() const;
    CellRule InTheDark() const;

    CraftStage& Stage;
    const StageSpec& Spec;
    StageWorld& Gen;
};

}
