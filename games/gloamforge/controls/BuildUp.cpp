/*
 * Raises a player by a block at a time: they jump, and the block is placed under them while their
 * feet are clear of its cell. Start begins a hop or notes the wish with a deadline, and Update,
 * called each frame, takes the hop from Asked through Rising to Placed and back to None, where a
 * held button starts the next one. Begin looks for the cell and may first have the feet cleared or
 * the player moved to the middle. A refusal or an empty hand blocks further hops until Start is
 * called again.
 */
#include "games/gloamforge/controls/BuildUp.h"

#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/session/CrafterMotorRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr double WaitForGround = 0.3;    // seconds

}

void BuildUp::Start(const PlayerView& view, Item item)
{
    constexpr double WaitForHop = 0.7;
    _refused = false;
    if (_hop == Hop::None && view.Agent.Motor()->IsGrounded())
        Begin(view, item);
    else
        _wantUntil = view.Runner.InWorld().Time() + (_hop == Hop::None ? WaitForGround : WaitForHop);
}

void BuildUp::Stop()
{
    // The refusal is left as it is; only Start lifts it.
    _hop = Hop::None;
    _again = false;
    _wantUntil = -1.0;
    _inWaySince.reset();
    _middle.reset();
}

/// Whoever stands on the edge of a hole has one foot on the ground, or under the opening.
std::optional<Cell> BuildUp::CellUnderfoot(const PlayerView& view)
{
    constexpr float Foot = 0.3f;    // metres
    const auto hasRoof = [&view](const Cell& cell) { return view.World.IsSolid(cell.Offset(0, 2, 0)); };
    std::optional<Cell> cell = CraftReach::BuildUpCell(view.World, view.Feet);
    for (const Vec3& foot : {Vec3(Foot, 0, Foot), Vec3(-Foot, 0, Foot), Vec3(Foot, 0, -Foot), Vec3(-Foot, 0, -Foot)})
    {
        const std::optional<Cell> other = CraftReach::BuildUpCell(view.World, view.Feet + foot);
        // The cell under the middle of the body has precedence. A corner replaces it only when
        // there is none, or when it has a roof and the corner's has not.
        if (other && (!cell || (hasRoof(*cell) && !hasRoof(*other))))
            cell = other;
    }
    return cell;
}

/// Their head fits past it, but not their shoulders.
bool BuildUp::IsUnderEdge(const PlayerView& view)
{
    constexpr float Wide = Bodies::PlayerRadius;
    const Vec3 over = view.Feet + Up * 2.05f;
    return std::ranges::any_of(std::array{Vec3(Wide, 0, Wide), Vec3(-Wide, 0, Wide), Vec3(Wide, 0, -Wide), Vec3(-Wide, 0, -Wide)},
                               [&](const Vec3& shoulder) { return view.World.IsSolid(Cell::Of(over + shoulder)); });
}

/// In dark holes and caves a torch or a plant often stands at their feet, where the first block goes.
bool BuildUp::ClearsFeet(const PlayerView& view)
{
    constexpr double Takes = 1.0, Waits = 0.3;    // seconds
    constexpr std::array Small{Block::Torch, Block::GlowLichen, Block::Eyeblossom, Block::Icicle};
    const Cell feet = Bodies::StandCellOf(view.Feet);
    const Block block = view.World.Get(feet);
    const double now = view.Runner.InWorld().Time();
    if (std::ranges::find(Small, block) == Small.end())
        _inWaySince.reset();
    else if (!_inWaySince)
        _inWaySince = now;
    // After a second of trying it reports nothing to clear, so that Begin goes on instead of
    // waiting forever for a block that stays.
    if (!_inWaySince || now > *_inWaySince + Takes)
        return false;
    _body.PickUp(feet, block);
    // Begin stops here without a hop, and this new deadline is what makes Update call it again.
    _wantUntil = now + Waits;
    return true;
}

bool BuildUp::Begin(const PlayerView& view, Item item)
{
    _triedAt = view.Runner.InWorld().Time();
    if (ClearsFeet(view))
        return false;
    const std::optional<Cell> cell = CellUnderfoot(view);
    const bool hasRoof = cell && view.World.IsSolid(cell->Offset(0, 2, 0));
    if (!cell || hasRoof)
    {
        _body.Hint(hasRoof ? "gloamforge.buildup_roof" : "gloamforge.buildup_ground");
        return false;
    }
    constexpr double MoveMost = 0.8, MoveAgain = 2.0;    // seconds
    // Moving comes first, but not twice in a row: begun at 10.0 it lasts until 10.8 at most, and
    // until 12.8 the next attempt jumps even under an edge.
    if (_triedAt > _middleUntil + MoveAgain && IsUnderEdge(view))
    {
        _middle = cell->Center();
        _middleUntil = _triedAt + MoveMost;
        return true;
    }
    Enter(Hop::Asked, _triedAt);
    _from = view.Feet;
    _top = view.Feet.y;
    _cell = *cell;
    _item = item;
    _body.Jump();
    return true;
}

void BuildUp::Update(const PlayerView& view, Item item, bool aims, bool held)
{
    constexpr float LeftGround = 0.05f, InMiddle = 0.1f;                       // metres
    constexpr double JumpMost = 0.35, LandLeast = 0.1, LandMost = 1.5, TriesAgain = 2.0;
    const double now = view.Runner.InWorld().Time(), passed = now - _since;
    const bool grounded = view.Agent.Motor()->IsGrounded();
    switch (_hop)
    {
    case Hop::None:
        if (_middle && now < _middleUntil && Platform::Logic::Flat::DistanceXZ(*_middle, view.Feet) > InMiddle)
            return;
        // In the middle, or out of time for it: either way the hop itself is now due, so the wish
        // gets a fresh deadline.
        if (std::exchange(_middle, std::nullopt))
            _wantUntil = now + WaitForGround;
        _again = _again && held;
        if (_again && item == Item::None)
            return RunOut();
        // Whoever holds the button in vain hears why again, and gets up as soon as there is room, or they look down far enough.
        if (held && now > _triedAt + TriesAgain)
            _again = true;
        if ((now >= _wantUntil && !_again) || _refused || !aims || !grounded)
            return;
        // Cleared before Begin, because ClearsFeet may set a new deadline in there. Begin also has
        // to stand first in the next line: behind a false _again it would not be called at all.
        _wantUntil = -1.0;
        _again = Begin(view, item) && _again;
        return;
    case Hop::Asked:
        _top = std::max(_top, view.Feet.y);
        if (view.Feet.y > _from.y + LeftGround)
            Enter(Hop::Rising, now);
        else if (passed > JumpMost)
            BumpHead(now);
        return;
    case Hop::Rising:
    {
        // As soon as they fall. Where few frames are drawn, the next one may come too late for it.
        const float rise = view.Feet.y - _top, frame = static_cast<float>(view.Runner.InWorld().FrameSeconds());
        // While they rise, _top is the height of the frame before, so rise is the last step.
        // Adding it once more, less what the fall takes in one frame, foretells the next height.
        // If that is no longer clear of the cell, the block is placed now, even on the way up.
        const float next = view.Feet.y + rise - CrafterMotorRules::Fall * frame * frame;
        const bool isClear = CraftReach::ClearOf(view.Feet.y, _cell.Y), isLast = isClear && !CraftReach::ClearOf(next, _cell.Y);
        if (rise >= 0.0f && !isLast)
            _top = view.Feet.y;
        else if (isClear)
            Place(view);
        else if (_top < _from.y + 1.0f)
            BumpHead(now);
        else
        {
            Enter(Hop::None, now);
            _again = held;
        }
        return;
    }
    case Hop::Placed:
        // Right after placing, the motor may still report the ground, so a landing counts only
        // after 0.1 seconds.
        if (passed > LandLeast && grounded)
        {
            Enter(Hop::None, now);
            _again = held && !_refused;
        }
        else if (passed > LandMost)
            Enter(Hop::None, now);
        return;
    }
}

void BuildUp::Place(const PlayerView& view)
{
    // Entered before the hand is checked, so that even without a block the landing is awaited
    // before anything else begins.
    Enter(Hop::Placed, view.Runner.InWorld().Time());
    if (!view.Has(_item))
        return RunOut();
    _request = _body.Place(_cell, _item);
}

/// Over the place for the block there is room, but not over all of the body.
void BuildUp::BumpHead(double now)
{
    Enter(Hop::None, now);
    _again = false;
    _body.Frame(_cell.Offset(0, -1, 0));
    _body.Hint("gloamforge.buildup_edge");
}

void BuildUp::RunOut()
{
    _refused = true;
    _again = false;
    _body.Hint("gloamforge.hand_empty");
}

void BuildUp::OnResult(ActionResult result, uint32_t request)
{
    // An answer to an earlier request must not stop the present hop. A refusal that does match is
    // seen on landing, where it keeps a held button from going on.
    if (result == ActionResult::Ok || request != _request)
        return;
    _refused = true;
    _again = false;
}

}
