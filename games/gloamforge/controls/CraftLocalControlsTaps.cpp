// A tap on the screen: at a creature, a chest, or a block to dig.

#include <cctype>

#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "games/gloamforge/controls/CraftLocalControls.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/TapScreen.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr int PicksBlock = 0, PicksMob = 1;

/// The stick and its flame, not the air around them.
bool TouchesTorch(const VoxelGrid& world, const Camera& camera, const Cell& torch, const Vec2& tap)
{
    constexpr float Height = 0.7f, Half = 0.12f;    // metres
    return world.Get(torch) == Block::Torch &&
           TapScreen::PixelsToUpright(camera, torch.Feet(), Height, tap) <= TapScreen::HalfWidth(camera, torch.Center(), Half);
}

/// Whether the ray meets a trunk next, with nothing but leaves before it.
bool HideTrunk(const VoxelGrid& world, const Ray& ray, float from)
{
    constexpr float Deepest = 4.0f, Step = 0.2f;    // metres
    for (float at = from; at < from + Deepest; at += Step)
        if (const Block block = world.Get(Cell::Of(ray.Origin + ray.Direction * at)); block != Block::Leaves && block != Block::Air)
            return block == Block::Log;
    return false;
}

/// The player's figure hides a crystal under its feet, so a tap on the figure means the crystal, unless a wall shows behind it.
std::optional<Cell> CrystalUnderfoot(const PlayerView& view, const Camera& camera, const Vec2& tap, const std::optional<VoxelHit>& beyond)
{
    constexpr float Half = 0.4f, Height = 1.8f;    // metres
    const Cell below = Cell::Of(view.Feet - Up * 0.5f);
    if (beyond && beyond->Cell.Y > below.Y)
        return std::nullopt;
    const bool isOnBody = TapScreen::PixelsToUpright(camera, view.Feet, Height, tap) <= TapScreen::HalfWidth(camera, view.Feet, Half);
    return isOnBody && view.World.Get(below) == Block::CrystalOre ? std::optional(below) : std::nullopt;
}

/// The rest of a trunk that they have felled from below.
bool IsOverhead(const PlayerView& view, const Cell& cell)
{
    const Cell feet = Cell::Of(view.Feet);
    return std::max(std::abs(cell.X - feet.X), std::abs(cell.Z - feet.Z)) <= 1 && cell.Y > feet.Y + 1 && view.World.Get(cell) == Block::Log;
}

/// Past torches too.
bool MeetsCrystal(const VoxelGrid& world, const Ray& ray, float length)
{
    const std::optional<VoxelHit> wall = world.Raycast(ray.Origin, ray.Direction, length, true);
    return wall && world.Get(wall->Cell) == Block::CrystalOre;
}

}

void CraftLocalControls::OnTap(const PlayerView& view, const Vec2& tap)
{
    constexpr float Beyond = 8.0f, BehindBlock = 0.5f, InView = 40.0f;
    const Camera* const camera = TapScreen::CameraOf(_camera.View());
    if (!camera)
        return;
    // Whatever lies between the camera and the player is passed over, but for a crystal that one sees there, and what hangs overhead.
    const Ray seen = TapScreen::RayThrough(*camera, tap);
    const std::optional<VoxelHit> first = view.World.Raycast(seen.Origin, seen.Direction, Beyond, false);
    const bool isMeant = first && (view.World.Get(first->Cell) == Block::CrystalOre || IsOverhead(view, first->Cell));
    const Ray ray = isMeant ? seen : CraftSenses::FromPlayer(view, seen);
    const std::optional<VoxelHit> hit = view.World.Raycast(ray.Origin, ray.Direction, Beyond, false);
    const float finger = TapScreen::Finger();
    const std::optional<Cell> underfoot = CrystalUnderfoot(view, *camera, tap, hit);
    const bool isOnCrystal = underfoot || MeetsCrystal(view.World, ray, Beyond);
    Platform::Logic::TapPick pick;
    if (hit)
        pick.Offer(PicksBlock, 0, 0.0f, finger, 0);
    for (int i = 0; i < view.Runner.Mobs.Count(); ++i)
    {
        const MobNet& mob = view.Runner.Mobs[i];
        const float height = MobKinds::BodyHeight(mob.Kind);
        const Vec3 feet = mob.Position(), middle = feet + Up * (0.55f * height);
        const bool isBehind = hit && glm::dot(middle - ray.Origin, ray.Direction) > hit->Distance + BehindBlock;
        if (!MobKinds::IsStrikeable(mob.Kind) || mob.State == MobState::Crumble || isBehind)
            continue;
        // Beside a crystal, a tame beast is meant only by a tap on its very body.
        const float aside = isOnCrystal && !MobKinds::IsHostile(mob.Kind) ? 0.0f : finger;
        if (view.World.LineOfSight(ray.Origin, middle) || view.World.LineOfSight(ray.Origin, feet + Up * (0.9f * height)))
            pick.Offer(PicksMob, i, TapScreen::PixelsToUpright(*camera, feet, height, tap),
                       aside + TapScreen::HalfWidth(*camera, middle, MobKinds::BodyRadius(mob.Kind)), 1);
    }
    if (underfoot && !(pick.Found() && pick.Kind() == PicksMob))
        return TapBlock(view, *underfoot);
    if (!pick.Found())
    {
        if (view.World.Raycast(ray.Origin, ray.Direction, InView, false))
            Hint("touch.closer");
        return;
    }
    if (pick.Kind() == PicksMob)
        return TapMob(view, view.Runner.Mobs[pick.Id()]);
    // Players are told to put torches right before crystals.
    const std::optional<Cell> crystal = CraftReach::CrystalPast(view.World, ray.Origin, ray.Direction, Beyond);
    if (crystal && !TouchesTorch(view.World, *camera, hit->Cell, tap))
        return TapBlock(view, *crystal);
    TapBlock(view, hit->Cell);
    if (!_leavesTold && _tapDig && _tapDig->Block == Block::Leaves && HideTrunk(view.World, ray, hit->Distance))
    {
        _leavesTold = true;
        Hint("gloamforge.tap.leaves");
    }
}

void CraftLocalControls::TapMob(const PlayerView& view, const MobNet& mob)
{
    const StrikeReach reach = CraftReach::Strike(view.World, view.Feet, mob.Position(), mob.Kind, view.Yaw);
    const bool canShoot = Sight().BowReady && CraftSenses::BowCovers(view, mob);
    if (reach == StrikeReach::NotFacing && !canShoot)
    {
        _camera.SwingTo(view, mob.Position());
        return Hint("gloamforge.tap.face");
    }
    if (reach != StrikeReach::InReach && !canShoot)
        return Hint("touch.closer");
    StopDigging();
    if (reach == StrikeReach::InReach)
        Strike();
    else
        Shoot();
}

void CraftLocalControls::TapBlock(const PlayerView& view, const Cell& cell)
{
    if (JustUsed(cell))
        return;
    const Block block = view.World.Get(cell);
    if (block == Block::Chest)
    {
        if (glm::distance(view.Eye, cell.Center()) > CraftReach::Reach || !CraftReach::VisibleFrom(view.World, view.Eye, cell))
            return Hint("touch.closer");
        StopDigging();
        return Interact(cell);
    }
    switch (CraftReach::Dig(view.World, &view.Spec, view.Clock, view.Eye, cell, view.Pickaxe))
    {
    case ActionResult::Ok:
        if (block == Block::ChestEmpty)
            Hint("gloamforge.result.alreadyopen");
        if (cell != _broke || _sameCell.Ready(Now()))
            _tapDig = {cell, block};
        return;
    case ActionResult::TooFar: return Hint("touch.closer");
    case ActionResult::Hidden: return TapHidden(view, cell);
    case ActionResult::Asleep: return Hint(block == Block::Heart ? "gloamforge.result.heart_asleep" : "gloamforge.result.asleep");
    case ActionResult::NeedsTool:
        NoTool();
        return HintText(NeedsToolText(CraftReach::TierToBreak(&view.Spec, block)));
    default: return;
    }
}

/// Hands don't reach past torches and plants: one that stands in the way goes first, even at the player's own feet.
/// So do the leaves that hang before a trunk, and whatever hides a crystal that the camera sees.
void CraftLocalControls::TapHidden(const PlayerView& view, const Cell& cell)
{
    const Block block = view.World.Get(cell);
    const std::optional<VoxelHit> first = CraftSenses::InWay(view, cell);
    const std::optional<Cell> inWay = first ? std::optional(first->Cell) : std::nullopt;
    const bool goesFirst = inWay && (block == Block::CrystalOre || (block == Block::Log && view.World.Get(*inWay) == Block::Leaves));
    const std::optional<Cell> before = goesFirst ? inWay : CraftReach::TorchBefore(view.World, view.Eye, cell);
    if (!before || CraftReach::Dig(view.World, &view.Spec, view.Clock, view.Eye, *before, view.Pickaxe) != ActionResult::Ok)
    {
        if (inWay)
            Frame(*inWay);
        return Hint("gloamforge.tap.hidden");
    }
    _tapDig = {*before, view.World.Get(*before), cell};
}

bool CraftLocalControls::TapDigHolds(const PlayerView& view) const
{
    return _tapDig && view.World.Get(_tapDig->Cell) == _tapDig->Block &&
           CraftReach::Dig(view.World, &view.Spec, view.Clock, view.Eye, _tapDig->Cell, view.Pickaxe) == ActionResult::Ok;
}

std::string CraftLocalControls::NeedsToolText(ToolTier tier) const
{
    constexpr std::array Pickaxes{"", "woodpickaxe", "stonepickaxe", "ironpickaxe", "diamondpickaxe"};
    const std::string text = TextOf("gloamforge.result.needstool");
    if (tier == ToolTier::Hand)
        return text;
    return text + std::string(_app->Loc.Sep()) + TextOf(std::string("gloamforge.item.") + Pickaxes[static_cast<size_t>(tier)]);
}

}
