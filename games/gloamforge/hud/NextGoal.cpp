#include "games/gloamforge/hud/NextGoal.h"

#include "engine/graphics/Camera.h"
#include "games/gloamforge/hud/StatusLines.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr float Here = 4.0f, Above = 2.0f;    // metres

/// A few steps straight ahead, whatever way was planned from afar.
bool IsBeforeBeacon(const CraftMoment& m)
{
    constexpr float Near = 6.0f, Beside = 1.3f;    // metres
    const Vec3 beacon = m.Gen->Beacon.Feet(), way = (m.Feet - beacon) * Vec3(1, 0, 1);
    const float distance = glm::length(way);
    return distance <= Near && (distance <= Beside || Footpath::IsStraight(*m.Grid, m.Feet, beacon + way * (Beside / distance)));
}

/// To get at a log from where they stand: the log, or leaves that hide it.
std::optional<Cell> FirstToDig(const CraftMoment& m, const Cell& log)
{
    const Vec3 way = log.Center() - m.Look.Eye;
    if (glm::length(way) > CraftReach::Reach)
        return {};
    const Camera* const camera = Camera::Main();    // From behind the player it looks under crowns that hide the trunk from their eyes.
    const auto isSeenFrom = [&](const Vec3& eye) { return CraftReach::VisibleFrom(*m.Grid, eye, log); };
    if (isSeenFrom(m.Look.Eye) || (camera && isSeenFrom(camera->Owner().Position())))
        return log;
    const std::optional<VoxelHit> hit = m.Grid->Raycast(m.Look.Eye, way, glm::length(way), true);
    return hit && m.Grid->Get(hit->Cell) == Block::Leaves ? std::optional(hit->Cell) : std::nullopt;
}

/// The lowest log of a tree that they can walk to, or of one whose lower half they have felled.
std::optional<Vec3> NearestTrunk(const CraftMoment& m)
{
    constexpr int Around = 20, UpDown = 4;    // blocks
    const Cell feet = Bodies::StandCellOf(m.Feet);
    std::optional<Vec3> nearest;
    for (int y = -UpDown; y <= UpDown; ++y)
        for (int z = -Around; z <= Around; ++z)
            for (int x = -Around; x <= Around; ++x)
            {
                const Cell log = feet.Offset(x, y, z);
                const Block below = m.Grid->Get(log.Offset(0, -1, 0));
                if (m.Grid->Get(log) != Block::Log || below == Block::Log || !(Blocks::IsSolid(below) || FirstToDig(m, log)))
                    continue;
                if (!nearest || m.DistanceTo(log.Feet()) < m.DistanceTo(*nearest))
                    nearest = log.Feet();
            }
    return nearest;
}

/// They have lit it, and can't take it yet.
bool IsDone(const CraftMoment& m, const CrystalSpot& crystal)
{
    return m.Clock.Part == DayPart::Day && !crystal.IsAwake && m.Session.IsLit(crystal.At);
}

bool Finds(const CraftMoment& m, const CrystalSpot& crystal)
{
    return CraftSenses::Finds(*m.Grid, m.Look.Eye, Cell::Of(crystal.At));
}

std::optional<Vec3> NearestAnimal(const CraftMoment& m)
{
    std::optional<Vec3> nearest;
    for (const MobNet& mob : m.Session.Mobs)
        if (MobKinds::IsAnimal(mob.Kind) && mob.State != MobState::Crumble && (!nearest || m.DistanceTo(mob.Position()) < m.DistanceTo(*nearest)))
            nearest = mob.Position();
    return nearest;
}

bool IsTableAbove(const CraftMoment& m)
{
    constexpr float Step = 1.5f;    // metres
    return m.Sight.TableNearby && m.Sight.TableNearby->y > m.Feet.y + Step;
}

/// One doesn't walk straight to the goal.
bool IsAside(const Vec3& feet, const Vec3& next, const Vec3& goal)
{
    constexpr float Aside = 40.0f;    // degrees
    return std::abs(DeltaAngle(HeadingOf(next - feet), HeadingOf(goal - feet))) > Aside;
}

}

std::string NextGoal::Line(bool hasTip)
{
    const CraftHint step = _m.Pack.Pickaxe() < _m.Spec.CrystalTier ? _m.NextStep() : CraftHint::None;
    if (_ground.InPit && !DigsForCrystal())
        return _ground.RockToCrystal && !CanBuildUp() ? ToRockBeforeCrystal() : WayOut();
    if (IsOverhead(step))
        return LeaveCave();
    if (hasTip)
        return "";
    if (step != CraftHint::None)
        return StepText(step);
    if (_m.Pack.Has(Item::Crystal))
        return HomeWithCrystal();
    return _crystal ? ToCrystal() : _say.T("gloamforge.goal.far");
}

/// Where nothing but cacti grows, one looks in vain for a trunk.
std::string NextGoal::StepText(CraftHint step)
{
    const bool isCactus = step == CraftHint::PunchTree && Biomes::Trees(_m.Spec.Biome) == TreeShape::Cactus;
    const std::string text = isCactus ? _say.T(_say.ByHand("gloamforge.goal.cactus")) : _say.Hint(step);
    if (IsOverhead(step) || !_m.Grid)
        return text;
    if (step == CraftHint::BackToTable)
        return _m.Sight.TableNearby ? StatusLines::WithWay(_m, text, *_m.Sight.TableNearby) : text;
    const std::optional<Vec3> trunk = step == CraftHint::PunchTree ? NearestTrunk(_m) : std::nullopt;
    if (trunk)    // Under a low crown one hardly sees it.
        Mark = FirstToDig(_m, Cell::Of(*trunk));
    const bool isFar = trunk && !Mark && _m.DistanceTo(*trunk) > Here;
    return isFar ? StatusLines::WithWay(_m, text, *trunk, *trunk) : text;
}

/// What it asks for is up there, and they stand in a cave or a ditch: they are led out first.
bool NextGoal::IsOverhead(CraftHint step) const
{
    const bool isUp = step == CraftHint::PunchTree || (step == CraftHint::BackToTable && IsTableAbove(_m));
    return isUp && (_ground.UnderRock || _ground.InDitch) && (_ground.WayHome || _ground.RockHome);
}

// To the crystal

bool NextGoal::IsPastWalking() const
{
    const bool mustDig = _ground.RockToCrystal || (_ground.UnderRock && !_ground.WayToCrystal);
    return mustDig || _m.DistanceTo(_crystal->At) <= (_crystal->IsOpen ? Here : 2.0f * Here) || _m.Session.IsLit(_crystal->At);
}

bool NextGoal::WaitsForNight(const CraftMoment& m, const CrystalSpot& crystal)
{
    return m.GroundTo(crystal.At) > Here && IsDone(m, crystal);
}

/// Whoever was led down to one is where they should be, unless there is something to do elsewhere until it wakes.
bool NextGoal::DigsForCrystal() const
{
    constexpr float Overhead = 2.0f;    // metres
    if (!_crystal || _m.Pack.Has(Item::Crystal) || _m.GroundTo(_crystal->At) > Here || _crystal->At.y >= _m.Feet.y + Overhead)
        return false;
    return (_m.IsArmed() && _m.IsFed()) || !IsDone(_m, *_crystal) || !Finds(_m, *_crystal);
}

/// The ground over the crystal, or beside whoever stands there: the same block, however they turn. None up on a rim, or on a treetop.
std::optional<Cell> NextGoal::GroundToDig() const
{
    constexpr int Step = 2;    // blocks
    const Cell crystal = Cell::Of(_crystal->At), feet = Bodies::StandCellOf(_m.Feet);
    const auto isBeside = [&feet](const Cell& cell) { return std::max(std::abs(cell.X - feet.X), std::abs(cell.Z - feet.Z)) == 1; };
    const Cell beside = _last && isBeside(*_last) ? *_last : Cell::Of(feet.Center() + HeadingVector(_m.Yaw));
    const Cell& column = crystal.X == feet.X && crystal.Z == feet.Z ? beside : crystal;
    const Cell top{column.X, _m.Grid->Surface(column.X, column.Z) - 1, column.Z};
    const Block block = _m.Grid->Get(top);
    const bool isGround = block != Block::Leaves && block != Block::Log && std::abs(top.Y + 1 - feet.Y) <= Step;
    return isGround ? std::optional(top) : std::nullopt;
}

/// Straight down to one that lies deeper, or else the first one on the straight way there.
std::optional<Cell> NextGoal::BlockToDig() const
{
    constexpr float Below = 1.2f;    // metres
    if (const std::optional<Cell> ground = _crystal->At.y < _m.Feet.y - Below ? GroundToDig() : std::nullopt)
        return ground;
    const Vec3 way = _crystal->At - _m.Look.Eye;
    const std::optional<VoxelHit> hit = _m.Grid->Raycast(_m.Look.Eye, way, glm::length(way), true);
    return hit && hit->Cell != Cell::Of(_crystal->At) ? std::optional(hit->Cell) : std::nullopt;
}

NextGoal::Lie NextGoal::LieOfCrystal() const
{
    constexpr float Below = 1.2f, Underfoot = 2.0f;    // metres
    const bool isDown = _ground.UnderRock || _ground.InPit || _ground.InDitch;
    Lie lie{.Aside = _m.GroundTo(_crystal->At), .Rise = _crystal->At.y - _m.Feet.y, .IsSeen = Finds(_m, *_crystal)};
    lie.IsNear = lie.Aside <= Here;
    lie.IsHidden = !lie.IsSeen && ((isDown && !_ground.WayToCrystal) || (lie.IsNear && !_crystal->IsOpen));
    lie.IsBelow = lie.IsHidden && lie.IsNear && lie.Rise < -Below;
    lie.IsAhead = lie.IsBelow && !isDown && lie.Aside > Underfoot;
    lie.IsBuried = !isDown && !_crystal->IsOpen && !lie.IsSeen;
    lie.IsFar = lie.IsAhead || _m.DistanceTo(_crystal->At) > Here;
    return lie;
}

/// Players walk there over ground, and dig only at the end.
std::string NextGoal::ToCrystal()
{
    if (WaitsForNight(_m, *_crystal))
        return _ground.UnderRock && !_m.IsArmed() && IsTableAbove(_m) ? LeaveCave() : UntilNight();
    if (_ground.RockToCrystal)
        return ToRockBeforeCrystal();
    const Lie lie = LieOfCrystal();
    if (const std::string line = lie.IsNear ? "" : LeaveForCrystal(lie); !line.empty())
        return line;
    if (IsDone(_m, *_crystal) && !_ground.UnderRock && !_ground.InPit && !(lie.IsNear && lie.IsHidden))
        return UntilNight();
    if (lie.IsNear && lie.IsHidden && lie.Rise <= Above)    // Stairs begin where they like.
        Mark = BlockToDig();
    else if (lie.Aside <= 2.0f * Here && lie.IsFar && lie.IsBuried)
        Mark = GroundToDig();
    return WithWayToCrystal(_say.T(KeyFor(lie), {_say.N(RoundToInt(_crystal->Asleep))}));
}

/// Nothing for those who get there from where they are.
std::string NextGoal::LeaveForCrystal(const Lie& lie)
{
    constexpr float Tunnel = 12.0f;    // metres
    const bool isOverGround = _crystal->IsOpen || _ground.OpenAbove || lie.Aside > Tunnel;
    const bool isElsewhere = _ground.UnderRock ? lie.IsHidden && isOverGround : lie.IsHidden || !_ground.InDitch;
    if (_ground.WayHome && !_ground.WayToCrystal && isElsewhere)
        return _crystal->IsAwake && !_ground.RockAhead ? Walk("gloamforge.goal.walk_crystal", *_ground.WayHome) : WalkUp();
    return !_ground.WayHome && lie.IsHidden && _ground.UnderRock && _ground.OpenAbove ? WayOut() : "";
}

std::string_view NextGoal::KeyFor(const Lie& lie) const
{
    if (lie.IsHidden && !lie.IsAhead)
        return lie.IsBelow                             ? "gloamforge.goal.reach_down"
               : _ground.UnderRock && lie.Rise > Above ? "gloamforge.goal.reach_up"
                                                       : "gloamforge.goal.reach";
    if (lie.IsFar && lie.IsBuried)
        return "gloamforge.goal.find_below";
    if (_crystal->IsAwake)
        return "gloamforge.goal.dig";
    if (lie.IsFar)
        return "gloamforge.goal.find";
    if (!_m.Session.IsLit(_crystal->At) && lie.Rise <= Above && _m.Pack.Has(Item::Torch))
        return "gloamforge.goal.wait";
    return _m.Clock.Part == DayPart::Day ? "gloamforge.goal.wait_here" : "gloamforge.goal.wait_lit";
}

std::string NextGoal::ToRockBeforeCrystal()
{
    Mark = _ground.MarkToCrystal;
    return StatusLines::WithWay(_m, _say.T("gloamforge.goal.dig_there"), Mark ? Mark->Center() : *_ground.RockToCrystal);
}

std::string NextGoal::WithWayToCrystal(const std::string& line)
{
    const auto& next = _ground.WayToCrystal;
    if (!next || !IsAside(_m.Feet, *next, _crystal->At))
        return StatusLines::WithWayToCrystal(_noticed, line);
    Mark = _ground.MarkToCrystal;
    return StatusLines::WithWay(_m, _say.T("gloamforge.goal.walk_round"), *next, *next);
}

/// They know where the crystal is, and are not called back from the table.
std::string NextGoal::UntilNight() const
{
    if (!_m.IsArmed())
    {
        const std::optional<Recipe> next = _m.NextForSword();
        if (!next)
            return _say.T("gloamforge.goal.wait_wood");
        if (Recipes::StationOf(*next) == Station::Hand)
            return _say.Hint(next == Recipe::Planks ? CraftHint::MakePlanks : CraftHint::MakeSticks);
        const std::string sword = _say.T("gloamforge.goal.wait_sword");
        return _m.Sight.Table ? StatusLines::WithWay(_m, sword, *_m.Sight.Table) : sword;
    }
    if (!_m.IsFed())
    {
        const std::optional<Vec3> animal = NearestAnimal(_m);
        const std::string food = _say.T("gloamforge.goal.wait_food");
        return animal ? StatusLines::WithWay(_m, food, *animal) : food;
    }
    constexpr int Enough = 12;    // to get out of any cave
    if (const int blocks = Shaft::BlocksOf(_m.Pack); blocks < Enough)
        return _say.T("gloamforge.goal.wait_blocks", {_say.N(blocks), _say.N(Enough)});
    const std::string line = _say.T("gloamforge.goal.wait_ready");
    return _m.DistanceTo(_crystal->At) > 2.0f * Here ? StatusLines::WithWayToCrystal(_noticed, line) : line;
}

// Home

std::string NextGoal::HomeWithCrystal()
{
    const std::string_view another = Another();
    if (another.empty())
        return ToBeacon();
    Mark = Finds(_m, *_crystal) ? std::optional(Cell::Of(_crystal->At)) : BlockToDig();
    return StatusLines::WithWay(_m, _say.T(another), _crystal->At);
}

/// Whoever brings home the first alone is sent back for the one beside it.
std::string_view NextGoal::Another() const
{
    constexpr float Beside = 4.5f, DiggingTakes = 30.0f;    // metres, seconds with the way home
    const bool isBeside = _crystal && _crystal->IsAwake && _m.DistanceTo(_crystal->At) <= Beside;
    if (!isBeside || _m.State.Delivered + _m.Pack.Count(Item::Crystal) >= _m.State.Needed)
        return "";
    if (Finds(_m, *_crystal))
        return "gloamforge.goal.another";
    return _m.Clock.Remaining() > DiggingTakes ? "gloamforge.goal.another_hidden" : "";
}

std::string NextGoal::ToBeacon()
{
    constexpr float Step = 0.5f;    // metres
    const Vec3 beacon = _m.Gen->Beacon.Center();
    if (IsBeforeBeacon(_m))
        return StatusLines::WithWay(_m, _say.T("gloamforge.goal.home"), beacon);
    if (_ground.GoesUp())
        return WayOut();
    if (_ground.RockAhead)
        return ToRockAhead();
    if (_ground.WayHome)
    {
        // They see its light: an arrow that points elsewhere needs a word.
        const bool isRound = _ground.UnderRock || _ground.InDitch || !_ground.OpenAbove || IsAside(_m.Feet, *_ground.WayHome, beacon);
        return isRound ? Walk("gloamforge.goal.walk_out", *_ground.WayHome)
                       : StatusLines::WithWay(_m, _say.T("gloamforge.goal.home"), *_ground.WayHome, beacon);
    }
    if (_ground.UnderRock && CanBuildUp())
        return WayOut();
    if (const auto& rock = _ground.RockHome)
    {
        Mark = _ground.MarkHome;
        return StatusLines::WithWay(_m, _say.T(rock->y > _m.Feet.y + Step ? "gloamforge.goal.climb" : "gloamforge.goal.dig_on"), *rock);
    }
    return StatusLines::WithWay(_m, _say.T(_ground.UnderRock ? "gloamforge.goal.climb" : "gloamforge.goal.home"), beacon);
}

// Out

/// On blocks of one's own, or else by stairs.
std::string NextGoal::WayOut()
{
    if (_ground.GoesUp())
        Mark = _ground.Out.Rock;
    if (_ground.Out.Next == Shaft::Step::Dig)
        return _say.T("gloamforge.goal.out_roof");
    if (_ground.GoesUp() || CanBuildUp())
    {
        const bool hasBlock = _m.Pack.Has(_m.InHand()) && CraftSenses::BuildsWith(_m.InHand());
        return _say.T(hasBlock ? _say.ByHand("gloamforge.goal.out_up") : "gloamforge.goal.out_block");
    }
    if (_ground.PitIsLow || !_ground.RockHome)
        return _say.T(_ground.PitIsLow ? "gloamforge.goal.out" : "gloamforge.goal.out_stairs");
    Mark = _ground.MarkHome;
    return _say.T("gloamforge.goal.out_stairs") + " " + std::string(StatusLines::ArrowTo(_m, *_ground.RockHome));
}

std::string NextGoal::WalkUp()
{
    return _ground.RockAhead ? ToRockAhead() : Walk(_ground.UnderRock ? "gloamforge.goal.walk_up" : "gloamforge.goal.walk_open", *_ground.WayHome);
}

/// Nobody who is sent to a wall is told to walk out.
std::string NextGoal::ToRockAhead()
{
    return Walk("gloamforge.goal.dig_there", *_ground.WayHome, *_ground.RockAhead);
}

/// From the bottom of a shaft the way out may lead further down. The metres are those to the goal, if there is one behind that place.
std::string NextGoal::Walk(std::string_view key, const Vec3& to, const std::optional<Vec3>& goal)
{
    constexpr float Drop = 1.2f, Aside = 2.0f;    // metres
    Mark = _ground.MarkHome;
    const bool isDown = _m.Feet.y - to.y > Drop && _m.GroundTo(to) < Aside && _m.Me->Motor()->IsGrounded();    // not in the middle of a jump
    return isDown ? _say.T("gloamforge.goal.drop", {StatusLines::ArrowTo(_m, to)}) : StatusLines::WithWay(_m, _say.T(key), to, goal.value_or(to));
}

}
