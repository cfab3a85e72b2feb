#pragma once

#include "games/quillnap/logic/map/PlotSpec.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The farm that a point belongs to, and who may enter it.
namespace Plots
{
inline constexpr float LockMargin = 0.4f;
inline constexpr float SnatchBackRange = 40.0f;

/// The plot that holds the point, or -1.
int At(const Vec3& p);
/// On the plot, or in the open within 40 m of its gate.
bool NearFarm(const Vec3& p, int plot);
/// Whether a locked farm puts a visitor out who stands here: on its ground, or nearer than the margin to its open gate.
bool PutsOut(const PlotSpec& plot, const Vec3& p, float margin);
/// Puts a visitor of a locked farm back in front of its gate.
Vec3 LockClamp(const Vec3& position, int plot, bool isOwner, bool locked);
}

/// The moving pads on which players train.
namespace Treadmill
{
inline constexpr float BeltSpeed = 3.5f;    ///< metres a second, toward the gate
inline constexpr float MinPush = 0.5f;      ///< a stick pushed less than half counts as standing
inline constexpr float PushCos = 0.5f;      ///< within 60 degrees of straight in

/// The plot whose pad holds the point, or -1.
int PadAt(const Vec3& p);
/// Where the belt under the point carries; zero beside every pad.
Vec3 Belt(const Vec3& p);
/// Whether a player runs against the belt, which is what trains. The stick is x and z of the ground.
bool PushesIn(int plot, const Vec2& move);
constexpr float GroundSpeed(float normal, bool onRunningPad) { return onRunningPad ? BeltSpeed : normal; }
}

}
