/*
 * Brings the bot up to a target out of reach by hopping and setting a block beneath itself. Climb
 * runs once a frame: it digs if it can, else throws an eye, else picks a column beside the target,
 * walks there and hops. One hop spans many frames, from the jump in BeginHop through the block
 * sent in FinishHop to the landing, and OnResult notes refusals for the next one. When blocks run
 * short the job is dropped, and the number needed is kept for BlocksWanted.
 */
#include "games/gloamforge/bot/body/BotBuilding.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr float Reach = 3.8f;    ///< Metres from the eye to the target's middle.
constexpr int ClimbMost = 24;    ///< Blocks that it builds up at most.

}

// Between jobs everything is reset, the column included; a change of column within a job goes
// through NewColumn alone.
void BotBuilding::NewJob()
{
    _hopping = _hasClimb = _climbReached = _climbedUp = false;
    NewColumn();
}

// Refusals and tries belong to one column. Whether the bot has built or got there belongs to the
// job, so that stays.
void BotBuilding::NewColumn()
{
    _climbRefused = false;
    _climbTries = 0;
    _climbBest = -1;
}

// `why` is a format string with one place for the target. It is checked only at run time, so a
// wrong one isn't caught by the compiler.
void BotBuilding::LetTargetBe(const Moment& m, const char* why)
{
    // Must come before Skip, which ends the task that the target is read from.
    _bot.Say(fmt::runtime(why), *_bot.Task.Target());
    _bot.Skip(m.World);
}

void BotBuilding::FetchBlocks(int need)
{
    // The target isn't marked as skipped, so it can be chosen again when the blocks are there.
    _climbNeed = std::min(need, BlocksMost);
    _bot.Drop();
}

bool BotBuilding::OnColumn(const Vec3& feet) const
{
    // Height counts too: with the foot at 10, feet at 9.8 are on the column, and at 9.6 they have
    // fallen off it.
    const Cell at = Cell::Of(feet);
    return _hasClimb && (_bot.Task.Is(Job::Pillar) || _bot.Task.Is(Job::Climb)) && at.X == _climb.Foot.X && at.Z == _climb.Foot.Z &&
           feet.y > static_cast<float>(_climb.Foot.Y) - 0.3f;
}

// The job

void BotBuilding::Climb(const Moment& m)
{
    // A hop under way goes first, or its block would not be sent and its landing not noticed.
    if (_hopping)
        return Hop(m);
    // Only from firm ground, and tried before anything else, so the bot builds no higher than it
    // must.
    if (m.Me.Motor()->IsGrounded() && glm::distance(m.Eye(), _bot.Task.Target()->Center()) <= Reach && DigFromHere(m))
        return;
    if (_bot.Eyes.ThrowUp(m))
        return;
    if (!FindColumn(m))
        return;
    if (OnColumn(m.Feet))
        Hop(m);
    else
        GoToColumn(m);
}

/// Also waits here until the target can be dug.
bool BotBuilding::DigFromHere(const Moment& m)
{
    const Cell target = *_bot.Task.Target();
    const Block b = m.World.Get(target);
    const bool seen = CraftReach::VisibleFrom(m.World, m.Eye(), target);
    // Crystal ore has to be awake and a heart needs the dark; other blocks are ready at once.
    const bool ready = b == Block::CrystalOre ? Waking::CrystalAwake(m.Spec, m.Clock, target) : b != Block::Heart || m.Clock.IsDark();
    const bool waits = seen && !ready;
    // A target out of sight still passes if only a bar hides it. Waiting is for targets that are
    // seen but not ready.
    if (!waits && ((!seen && !CellTests::BarHides(m.World, m.Eye(), target)) || !BotDigging::DigLet(m, target, seen)))
        return false;
    if (!std::exchange(_climbReached, true))
    {
        // Adds a bool: 1 if a block was sent during this job, 0 if the target was in reach without
        // one. The exchange above lets this happen once a job.
        _bot.Tally.Pillars += _climbedUp;
        _bot.Say("up by {}", target);
    }
    if (waits)
    {
        _bot.Task.Wait(m.Now);
        m.LookAround();
    }
    else
        _bot.Digging.StartDig(m, target);
    return true;
}

bool BotBuilding::FindColumn(const Moment& m)
{
    // While the bot stands on the column, its own blocks fill the foot, so a filled foot means
    // trouble only when it is elsewhere.
    const bool isBlocked = _hasClimb && !OnColumn(m.Feet) && m.World.Get(_climb.Foot) != Block::Air;
    if (_hasClimb && !isBlocked)
        return true;
    // A blocked column needs a fresh search, because the cache could return the same one for some
    // seconds more.
    _climb = isBlocked ? ClimbSpot(m, *_bot.Task.Target()) : ClimbSpotCached(m, *_bot.Task.Target());
    _hasClimb = _climb.Top >= 0;
    NewColumn();
    if (!_hasClimb)
        LetTargetBe(m, isBlocked ? "no column left to build up beside {}: let be" : "no column to build up beside {}: let be");
    return _hasClimb;
}

void BotBuilding::GoToColumn(const Moment& m)
{
    // Too few blocks don't matter if an eye can be thrown instead. Otherwise two more than needed
    // are fetched, to have some in hand.
    const int need = _climb.Blocks(), carried = BuildBlocks(m);
    if (carried < need && !_bot.Eyes.CanThrow(m))
    {
        _bot.Say("{} blocks to build up to {}, {} carried: fetching more", need, *_bot.Task.Target(), carried);
        return FetchBlocks(need + 2);
    }
    if (_bot.Legs.HasArrived())
        _bot.Legs.StepToward(m, _climb.Foot);
    else
        _bot.Legs.Walk(m, _climb.Foot, 0.0f, BotLegs::Errand::Job);
}

// Hopping

void BotBuilding::Hop(const Moment& m)
{
    _buildLookAt = m.Now;
    if (_hopping)
        FinishHop(m);
    else if (Flat::DistanceXZ(m.Feet, _climb.Foot.Center()) > 0.2f)
        m.StepTo(_climb.Foot.Center());
    else
        BeginHop(m);
}

void BotBuilding::FinishHop(const Moment& m)
{
    constexpr float Falls = 0.005f;
    constexpr double HopMost = 2.5, HopLeast = 0.3;
    // The block is sent on the way down: 5 mm below the highest point so far, and clear of the
    // cell it will fill. If the allowance is used up, the next frame tries again.
    _hopPeak = std::max(_hopPeak, m.Feet.y);
    if (m.Feet.y < _hopPeak - Falls && !_hopSent && CraftReach::ClearOf(m.Feet.y, _hopCell.Y) && _bot.Budget(m.Now))
        SendBuild(m);
    const double passed = m.Now - _hopAt;
    // The hop ends on landing, but not within the first 0.3 s, when the bot may not have left the
    // ground yet. After 2.5 s it ends in any case.
    if (passed <= HopMost && (passed <= HopLeast || !m.Me.Motor()->IsGrounded()))
        return;
    _hopping = false;
    _nextHop = m.Now + 0.05;
}

void BotBuilding::BeginHop(const Moment& m)
{
    constexpr int BuildTries = 3;
    // Climb has already tried to dig from here. At the planned height that should have worked, so
    // building on would not help.
    if (m.Feet.y >= static_cast<float>(_climb.Top) - 0.05f)
        return LetTargetBe(m, "built up beside {}, but it is not in reach from here: let be");
    if (_climbRefused)
        return LetTargetBe(m, "a block to build up beside {} refused: let be");
    if (!m.Me.Motor()->IsGrounded() || m.Now < _nextHop)
        return;
    const Cell feet = Bodies::StandCellOf(m.Feet);
    if (BuildItem(m) == Item::None)
    {
        _bot.Say("no blocks left to build up with: fetching more");
        // Counts from the present height: with the top at 14 and the feet at 11, it asks for 3 + 2
        // = 5.
        return FetchBlocks(_climb.Top - feet.Y + 2);
    }
    const std::optional<Cell> cell = CraftReach::BuildUpCell(m.World, m.Feet);
    // On the new block the bot needs three free cells, as in ClimbHeight; the highest of them is
    // three above `cell`.
    if (!cell || m.World.IsSolid(cell->Offset(0, 3, 0)))
    {
        // With nothing beneath its feet the bot is about to fall, so the target is kept and a
        // later frame looks again.
        const bool falls = m.World.In(feet) && m.World.Get(feet) == Block::Air && !m.World.IsSolid(feet.Offset(0, -1, 0));
        return falls ? void() : LetTargetBe(m, "no room to build up beside {}: let be");
    }
    // Only a higher cell counts as progress. If the cell stays at 12, the bot hops three times and
    // gives up when it would start a fourth.
    if (cell->Y > _climbBest)
    {
        _climbBest = cell->Y;
        _climbTries = 0;
    }
    else if (++_climbTries >= BuildTries)
        return LetTargetBe(m, "building up beside {}: hop after hop came to nothing, let be");
    _hopping = true;
    _hopSent = false;
    _hopCell = *cell;
    _hopPeak = m.Feet.y;
    _hopAt = m.Now;
    m.Hands.Jump = true;
}

void BotBuilding::SendBuild(const Moment& m)
{
    // Chosen again, as the pack may have changed since the jump. Without a block the hop just
    // ends, and BeginHop deals with the lack.
    const Item item = BuildItem(m);
    if (item == Item::None)
        return;
    _hopSeq = m.Me.Place(_hopCell, item);
    _hopSent = true;
    _climbedUp = true;
    _bot.Say("build up: {} at {}", item, _hopCell);
}

void BotBuilding::OnResult(ActionResult result, uint32_t request)
{
    if (request != _hopSeq || result == ActionResult::Ok)
        return;
    // `Blocked` may pass, so it only costs a try. Any other refusal makes BeginHop give the target
    // up.
    _climbRefused |= result != ActionResult::Blocked;
    _bot.Say("a block to build up on refused: {}", result);
}

// Columns

bool BotBuilding::ClimbReady(const Moment& m, const Cell& target)
{
    // Asked before the job is taken on. False has two meanings: without a column the target is
    // skipped, while with too few blocks their number is noted and the target stays open.
    if (_bot.Eyes.CanThrow(m))
        return true;
    const Column column = ClimbSpotCached(m, target);
    if (column.Top < 0)
    {
        _bot.Task.Skip(m.World.Index(target));
        _bot.Say("no column to build up beside {}: let be", target);
        return false;
    }
    if (BuildBlocks(m) >= column.Blocks())
        return true;
    _climbNeed = std::min(column.Blocks() + 2, BlocksMost);
    return false;
}

BotBuilding::Column BotBuilding::ClimbSpotCached(const Moment& m, const Cell& target)
{
    // Searching the columns is costly, so a result is kept for 6 seconds, including the result
    // that there is none. New entries replace old ones in turn.
    constexpr double Lasts = 6.0;
    for (const Known& known : _climbCache)
        if (known.Target == target && m.Now - known.At < Lasts)
            return known.Spot;
    Known& known = _climbCache[_climbCacheNext++ % _climbCache.size()];
    known = {target, ClimbSpot(m, target), m.Now};
    return known.Spot;
}

/// The cheapest of the columns two steps from the target.
BotBuilding::Column BotBuilding::ClimbSpot(const Moment& m, const Cell& target) const
{
    const Cell own = BotLegs::StandCell(m.World, m.Feet);
    Column best;
    float least = BlockIndex::Everywhere;
    for (int dz = -2; dz <= 2; ++dz)
        for (int dx = -2; dx <= 2; ++dx)
        {
            const int x = target.X + dx, z = target.Z + dz;
            // Leaves the 16 outer cells of a 5 by 5 square around the target.
            if (std::max(std::abs(dx), std::abs(dz)) != 2 || !m.World.In(x, 0, z) || _bot.Footing.VoidGap(x, z) < 2)
                continue;
            const Cell foot{x, m.World.StandAtOrBelow(x, target.Y, z, 2), z};
            // The foot must be empty, and the bot must already stand there or be able to step or
            // hop in from a side.
            if (foot.Y < 1 || target.Y - foot.Y > ClimbMost || m.World.Get(foot) != Block::Air || (foot != own && !HopOnto(m.World, foot)))
                continue;
            const int top = ClimbHeight(m, foot, target);
            // A block costs as much as 10 metres of way: 5 blocks at 10 m cost 12, and beat 6
            // blocks at 2 m with 12.4.
            const float cost = 2.0f * static_cast<float>(top - foot.Y) + 0.2f * Flat::DistanceXZ(m.Feet, foot.Center());
            if (top < 0 || cost >= least)
                continue;
            least = cost;
            best = {foot, top};
        }
    return best;
}

/// The lowest level of a column from which the target can be dug, or −1.
int BotBuilding::ClimbHeight(const Moment& m, const Cell& foot, const Cell& target) const
{
    for (int h = foot.Y; h <= std::min(foot.Y + ClimbMost, target.Y + 2); ++h)
    {
        const Cell at{foot.X, h, foot.Z};
        // The bot passes through each level on its way up, so one that is blocked ends the search
        // instead of being left out.
        if (m.World.IsSolid(at) || m.World.IsSolid(at.Offset(0, 1, 0)) || m.World.IsSolid(at.Offset(0, 2, 0)))
            return -1;
        const Vec3 eye = at.Feet() + Up * Gaze::EyeHeight;
        if (glm::distance(eye, target.Center()) <= Reach &&
            (CraftReach::VisibleFrom(m.World, eye, target) || CellTests::BarHides(m.World, eye, target)))
            return h;
    }
    return -1;
}

bool BotBuilding::HopOnto(const VoxelGrid& world, const Cell& c)
{
    // A neighbour at the same level will do, or one a block lower that passes the stricter test
    // with 3.
    for (const Cell& side : {Cell{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
        if (world.CanStand(c + side, 2) || world.CanStand((c + side).Offset(0, -1, 0), 3))
            return true;
    return false;
}

// Blocks to build with

/// What tools and a furnace don't need.
int BotBuilding::SpareStone(const Moment& m) const
{
    // A negative need is a surplus: -5 with 8 stones carried leaves 5 to spare, and a need of 3
    // leaves none.
    return std::clamp(-_bot.Plan.StoneForFurnace(), 0, m.Has(Item::Stone));
}

int BotBuilding::BuildBlocks(const Moment& m) const
{
    // Must count the same items that BuildItem hands out, or the bot would set off with blocks it
    // can't use.
    return m.Has(Item::Dirt) + m.Has(Item::PurpleBrick) + m.Has(Item::Wool) + SpareStone(m);
}

Item BotBuilding::BuildItem(const Moment& m) const
{
    for (const Item item : {Item::Dirt, Item::PurpleBrick, Item::Wool})
        if (m.Has(item) > 0)
            return item;
    return SpareStone(m) > 0 ? Item::Stone : Item::None;
}

// Outside the finale this is what the last climb lacked. In the finale it is 16 for each heart
// left, so 48 for three, up to the most it carries, but no less than a climb has asked for.
int BotBuilding::BlocksWanted(const Moment& m)
{
    constexpr int BlocksPerHeart = 16;
    if (m.Spec.Kind != StageKind::Finale)
        return _climbNeed;
    const int hearts = _bot.Isles.MyHeartsLeft(m);
    if (hearts == 0)
        return _climbNeed = 0;
    return std::max(std::min(BlocksPerHeart * hearts, BlocksMost), _climbNeed);
}

std::optional<Cell> BotBuilding::FindBuildBlock(const Moment& m) const
{
    constexpr int HomeClear = 6;
    const Cell at = BotLegs::StandCell(m.World, m.Feet), home = _bot.Beacon();
    std::optional<Cell> best;
    float least = BlockIndex::Everywhere;
    for (int dy = -4; dy <= 2; ++dy)
        for (int dz = -6; dz <= 6; ++dz)
            for (int dx = -6; dx <= 6; ++dx)
            {
                const Cell c = at.Offset(dx, dy, dz);
                const Block b = m.World.Get(c);
                // Stone needs a tool better than the bare hand. It also costs 1 more below, so
                // earth wins when both are about as near.
                const bool isStone = b == Block::Stone && _bot.Plan.Tier() > ToolTier::Hand;
                if ((b != Block::Grass && b != Block::Dirt && !isStone) || !m.World.In(c))
                    continue;
                // The ground within 6 cells of the beacon, measured as a square, is left whole.
                if (std::max(std::abs(c.X - home.X), std::abs(c.Z - home.Z)) <= HomeClear || _bot.Task.Skipped(m.World, c) ||
                    !_bot.Isles.MayDigGround(m.World, c))
                    continue;
                const float cost = BotTargets::DigCost(m.World, c, at) + (isStone ? 1.0f : 0.0f);
                if (cost >= least)
                    continue;
                best = c;
                least = cost;
            }
    return best;
}

void BotBuilding::Took(const Cell& crystal)
{
    // Stays true once set, whatever crystals are taken later.
    _pillarDone |= _bot.Isles.OnPillar(crystal);
}

std::optional<Cell> BotBuilding::PillarCrystal(const Moment& m)
{
    const std::optional<Cell> nearest = _bot.Isles.NearestPillarCrystal(m);
    if (!nearest)
    {
        // No pillar is left to build for, so the need is cleared. In the finale BlocksWanted
        // clears it, when no hearts are left.
        if (m.Spec.Kind != StageKind::Finale)
            _climbNeed = 0;
        return std::nullopt;
    }
    // Also gives nothing while blocks are short; ClimbReady has then noted how many to gather
    // first.
    return ClimbReady(m, *nearest) ? nearest : std::nullopt;
}

}
