#include "games/gloamforge/session/Crafter.h"

#include "engine/world/Tasks.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Gaze.h"

namespace Zuvo::Games::Gloamforge::Testing
{

using namespace Logic;

Crafter::Crafter(Machine& machine, int turn) : Here(machine), Grid(machine.Grid()), _turn(turn)
{
    _edits = machine.Grid().Changed.Subscribe([this](const Cell&, Block, Block) { Flickers += Here.Runner().Guesses.IsRestoring(); });
    Me().Motor()->SetInput(std::shared_ptr<Platform::IMotorInput>(this, [](Platform::IMotorInput*) {}));
}

Task<> Crafter::Wait(double seconds)
{
    co_await Delay(std::chrono::duration<double>(seconds));
}

Task<bool> Crafter::Step(Cell to)
{
    const Vec3 goal = to.Feet();
    for (const double end = Here.Here.Time() + 2.0; Here.Here.Time() < end;)
    {
        const Vec3 way = goal - Feet();
        const float distance = glm::length(Vec2(way.x, way.z));
        if (distance < 0.2f && std::abs(way.y) < 0.3f)
            co_return true;
        Face(goal);
        _stick = {0.0f, distance < 0.2f ? 0.0f : 1.0f};
        if (way.y > 0.5f && distance < 1.3f && Me().Motor()->IsGrounded())
            _jump = true;
        co_await NextFrame();
    }
    co_return false;
}

Task<> Crafter::GoTo(Cell goal, float near)
{
    VoxelPath::Options route;
    route.MaxNodes = 20000;
    route.Near = near;
    route.HeuristicWeight = 1.5f;
    for (int tries = 0; tries < 4; ++tries)
    {
        const auto way = VoxelPath::Find(Grid, At(), goal, route);
        if (!way)
            break;
        bool arrived = true;
        for (const PathStep& step : *way)
        {
            arrived = co_await Step(step.To);
            if (!arrived)
                break;
        }
        if (arrived)
            break;
    }
    _stick = {};
}

Task<> Crafter::Dig(Cell cell)
{
    Face(cell.Center());
    const ToolTier tool = Me().Pack->Pickaxe();
    Me().StartMine(cell);
    co_await Wait(std::max(0.05f, Blocks::BreakSeconds(Grid.Get(cell), tool)));
    Me().Break(cell);
}

std::optional<Cell> Crafter::Nearest(Block wanted) const
{
    constexpr int Reach = 40;
    const Cell at = At();
    std::optional<Cell> best;
    for (int y = 1; y < Grid.SizeY(); ++y)
        for (int z = at.Z - Reach; z <= at.Z + Reach; ++z)
            for (int x = at.X - Reach; x <= at.X + Reach; ++x)
                if (const Cell c{x, y, z}; Grid.Get(c) == wanted && (x + z) % 3 == _turn &&
                                           (!best || SquaredDistance(c, at) < SquaredDistance(*best, at)) &&
                                           std::ranges::find(_tried, c) == _tried.end())
                    best = c;
    return best;
}

Task<> Crafter::Gather(Block wanted, Item item, int count)
{
    Doing = std::string(Blocks::Name(wanted));
    while (Me().Pack->Count(item) < count)
    {
        const std::optional<Cell> cell = Nearest(wanted);
        if (!cell)
            co_return;
        _tried.push_back(*cell);
        const auto inReach = [&] { return CraftReach::Dig(Grid, Here.Runner().Spec(), Here.Runner().Clock(), Feet() + Up * Gaze::EyeHeight, *cell,
                                                          Me().Pack->Pickaxe()) == ActionResult::Ok; };
        if (!inReach())
            co_await GoTo(*cell, 2.0f);
        if (inReach())
            co_await Dig(*cell);
        co_await Wait(0.5);
    }
}

Task<> Crafter::Tunnel(Int2 way, int length)
{
    Doing = "tunnel";
    Cell at = At();
    co_await Step(at);
    _yaw = HeadingOf(Vec3(way.x, 0, way.y));
    _stick = {0.0f, 1.0f};
    for (int i = 0; i < length; ++i)
    {
        _came = std::exchange(at, at.Offset(way.x, 0, way.y));
        for (const int up : {1, 0})
            if (const Cell cell = at.Offset(0, up, 0); Grid.IsSolid(cell))
            {
                co_await Dig(cell);
                _yaw = HeadingOf(Vec3(way.x, 0, way.y));
            }
    }
    co_await Wait(0.3);
    _stick = {};
}

Task<> Crafter::Craft(Recipe recipe)
{
    const int answers = Me().ResultCount;
    Me().CraftRpc(recipe);
    const std::function<bool()> answered = [this, answers] { return Me().ResultCount > answers; };
    co_await WaitUntil(answered, std::chrono::seconds(3));
    co_await Wait(0.2);
}

Task<> Crafter::Put(Item item)
{
    const Block block = Blocks::PlacedAs(item);
    for (const Cell& off : {Cell{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {1, 1, 0}, {-1, 1, 0}, {1, -1, 0}, {0, -1, 1}})
    {
        const Cell cell = At() + off;
        if (Grid.Get(cell) != Block::Air)
            continue;
        Me().Place(cell, item);
        co_await Wait(0.6);
        if (Grid.Get(cell) == block)
            co_return;
    }
}

Task<> Crafter::GoOutside()
{
    const Cell at = At();
    std::optional<Cell> best;
    for (int z = at.Z - 8; z <= at.Z + 8; ++z)
        for (int x = at.X - 8; x <= at.X + 8; ++x)
            if (const Cell c{x, Grid.Surface(x, z), z}; Grid.CanStand(c, 2) && std::abs(c.Y - at.Y) <= 2 && (x + z) % 3 == _turn &&
                                                        (!best || SquaredDistance(c, at) < SquaredDistance(*best, at)))
                best = c;
    if (best)
        co_await GoTo(*best, 0.0f);
}

Task<> Crafter::BuildUp(Item item, int height)
{
    Doing = "pillar";
    co_await Step(At());
    _stick = {};
    for (int i = 0; i < height; ++i)
    {
        const Cell below = At();
        const float from = Feet().y;
        _jump = true;
        const std::function<bool()> isClear = [this, below] { return CraftReach::ClearOf(Feet().y, below.Y); };
        if (co_await WaitUntil(isClear, std::chrono::seconds(1)))
            Me().Place(below, item);
        const std::function<bool()> landed = [this, from] { return Me().Motor()->IsGrounded() && Feet().y > from + 0.5f; };
        co_await WaitUntil(landed, std::chrono::seconds(1));
        co_await Wait(0.1);
    }
}

Task<> Crafter::Fight(double seconds)
{
    Doing = "fight";
    for (const double end = Here.Here.Time() + seconds; Here.Here.Time() < end;)
    {
        for (const MobNet& mob : Here.Runner().Mobs)
            if (MobKinds::IsHostile(mob.Kind) && mob.State != MobState::Crumble && glm::distance(mob.Position(), Feet()) < 2.6f)
            {
                Face(mob.Position());
                co_await Wait(0.1);    // the server strikes where one looks
                Me().AttackRpc();
                co_await Wait(0.4);
                break;
            }
        co_await NextFrame();
    }
}

}
