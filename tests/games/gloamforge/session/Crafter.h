#pragma once

#include "base/Task.h"
#include "games/gloamforge/logic/world/VoxelPath.h"
#include "games/gloamforge/session/CraftParty.h"
#include "platform/core/MotorInput.h"

namespace Zuvo::Games::Gloamforge::Testing
{

/// Somebody who plays as a person does: sees what their own phone holds, walks, and asks. Each of these lasts as long as it takes.
class Crafter final : public Platform::IMotorInput
{
public:
    /// Friends leave each other's blocks alone: of three, each takes every third column.
    Crafter(Machine& machine, int turn);

    Task<> Wait(double seconds);
    /// Near enough on the ground, or as near as it gets.
    Task<> GoTo(Logic::Cell goal, float near);
    /// Whatever of that kind is nearest, until there are `count` in the pack.
    Task<> Gather(Logic::Block wanted, Logic::Item item, int count);
    Task<> Dig(Logic::Cell cell);
    /// Straight on through whatever is there, without ever letting go of the stick.
    Task<> Tunnel(Int2 way, int length);
    Task<> Craft(Logic::Recipe recipe);
    /// Beside the feet.
    Task<> Put(Logic::Item item);
    /// Where nothing is overhead.
    Task<> GoOutside();
    /// Jumps, and puts a block below.
    Task<> BuildUp(Logic::Item item, int height);
    /// Strikes whatever comes near, for that many seconds.
    Task<> Fight(double seconds);

    CraftAgent& Me() const { return *Here.Agent(); }
    Vec3 Feet() const { return Me().Owner().Position(); }
    /// Where they have just come from.
    Logic::Cell Behind() const { return _came; }
    Logic::Cell At() const { return Logic::Cell::Of(Feet() + Vec3(0, 0.05f, 0)); }

    // IMotorInput
    Vec2 Move() override { return _stick; }
    bool SprintHeld() override { return false; }
    bool ConsumeJump() override { return std::exchange(_jump, false); }
    float CameraYaw() override { return _yaw; }

    Machine& Here;
    const Logic::VoxelGrid& Grid;
    std::string Doing;      ///< For failures.
    int Flickers = 0;       ///< Blocks that were shown and then weren't true.

private:
    Task<bool> Step(Logic::Cell to);
    std::optional<Logic::Cell> Nearest(Logic::Block wanted) const;
    void Face(const Vec3& point) { _yaw = HeadingOf(point - Feet()); }

    int _turn;
    Subscription _edits;
    Vec2 _stick{0.0f};
    float _yaw = 0.0f;
    bool _jump = false;
    Logic::Cell _came;
    std::vector<Logic::Cell> _tried;
};

}
