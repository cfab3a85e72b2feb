#include "games/gloamforge/controls/CraftCamera.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr float ShaftDistance = 0.6f;    // The figure is hidden there.
constexpr float ShoulderRate = 10.0f;
// Degrees. Steeply up one looks out of the player's eyes: from behind, their own head would hide the block above it.
constexpr float UpFrom = -35.0f, UpTo = -55.0f, UpMost = -80.0f;

/// Walls on all sides, at most two blocks apart: from above one would see nothing but one's own head.
bool IsInShaft(const PlayerView& view)
{
    constexpr int Wide = 2;
    const Cell head = Bodies::StandCellOf(view.Feet).Offset(0, 1, 0);
    const auto room = [&](const Cell& step)
    {
        int cells = 0;
        for (Cell c = head + step; cells < Wide && (!view.World.IsSolid(c) || view.World.Get(c) == Block::Leaves); c = c + step)
            ++cells;
        return cells;
    };
    return 1 + room({1, 0, 0}) + room({-1, 0, 0}) <= Wide && 1 + room({0, 0, 1}) + room({0, 0, -1}) <= Wide;
}

/// How far back the camera may stand: in leaves, which nobody sees from within, but not behind them, nor above those beside it.
float RoomForCamera(const PlayerView& view)
{
    constexpr float Height = 1.6f, Step = 0.2f, Before = 1.2f, ShowsFigure = 1.8f;    // metres
    constexpr std::array HereAndAround{Cell{0, 0, 0}, Cell{1, 0, 0}, Cell{-1, 0, 0}, Cell{0, 0, 1}, Cell{0, 0, -1}};
    const Vec3 start = view.Feet + Up * Height + HeadingVector(view.Yaw + 90.0f) * CraftCamera::Shoulder;
    const Vec3 back = Euler(view.Pitch, view.Yaw, 0.0f) * -Forward;
    const int overHead = Bodies::StandCellOf(view.Feet).Y + 2;
    const auto isLeaves = [&view](const Cell& cell) { return view.World.Get(cell) == Block::Leaves; };
    // Leaves right before their eyes would fill the picture: seen from behind the figure, they open.
    const std::optional<VoxelHit> ahead = view.World.Raycast(view.Eye, -back, Before, false);
    const float least = ahead && isLeaves(ahead->Cell) ? ShowsFigure : 0.0f;
    bool inLeaves = false;
    std::optional<int> roof;
    for (float distance = Step; distance < CraftCamera::Distance + Step / 2; distance += Step)    // the last one is where the camera would stand
    {
        const Cell cell = Cell::Of(start + back * distance);
        if ((inLeaves && !isLeaves(cell)) || (roof && cell.Y > *roof))
            return std::max(distance - Step, least);
        inLeaves = isLeaves(cell);
        if (!roof && cell.Y >= overHead && std::ranges::any_of(HereAndAround, [&](const Cell& side) { return isLeaves(cell + side); }))
            roof = cell.Y;
    }
    return CraftCamera::Distance;
}

}

void CraftCamera::Begin(ThirdPersonCamera& camera, const Vec3& ahead)
{
    _camera = camera;
    camera.CollisionMask = Layers::Only(ZuvoLayers::Overhead());
    camera.MinDistance = 0.1f;    // Farther, it would look into the ground from a wall right behind the player.
    camera.MinPitch = UpMost;
    camera.TurnTo(HeadingOf(ahead));
}

void CraftCamera::Place(const PlayerView& view)
{
    const float looksUp = Clamp01((view.Pitch - UpFrom) / (UpTo - UpFrom));
    _camera->Distance = IsInShaft(view) ? ShaftDistance : Lerp(RoomForCamera(view), ShaftDistance, looksUp);
    // Out of the player's eyes one looks straight ahead: from beside them, past the very block that they walk into.
    const bool isCramped = _camera->HidesFigure(0.0f) && _camera->HidesFigure(Shoulder);
    const float shoulder = isCramped ? 0.0f : Lerp(Shoulder, 0.0f, looksUp);
    _camera->Shoulder = Approach(_camera->Shoulder, shoulder, ShoulderRate, static_cast<float>(_camera->InWorld().FrameSeconds()));
}

void CraftCamera::SwingTo(const PlayerView& view, const Vec3& creature)
{
    constexpr float Aside = 25.0f;    // degrees: straight ahead it would stand behind the player's back, where no tap gets at it
    _swingTo = HeadingOf(creature - view.Feet) - Aside;
}

void CraftCamera::Swing()
{
    constexpr float Rate = 720.0f;    // degrees a second: quick, and one still sees which way it goes
    if (!_swingTo)
        return;
    const float left = DeltaAngle(_camera->Yaw(), *_swingTo), step = Rate * static_cast<float>(_camera->InWorld().FrameSeconds());
    _camera->TurnTo(_camera->Yaw() + std::clamp(left, -step, step));
    if (std::abs(left) <= step)
        _swingTo.reset();
}

}
