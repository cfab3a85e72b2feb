/*
 * Answers which farm a point belongs to, turns visitors back from a locked one and finds the
 * training pad underfoot. Plot numbers are checked before they index the layout; an invalid one
 * gives false or leaves the position as it was.
 */
#include "games/quillnap/logic/map/Plots.h"

#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{
bool IsPlot(int plot) { return plot >= 0 && plot < ValleyLayout::PlotCount; }
}

int Plots::At(const Vec3& p) { return ValleyLayout::PlotAt(p); }

bool Plots::NearFarm(const Vec3& p, int plot)
{
    if (!IsPlot(plot))
        return false;
    // Ground that belongs to a plot counts for that plot alone, so a neighbour's farm isn't near
    // this one even within range of the gate.
    const int at = At(p);
    if (at >= 0)
        return at == plot;
    return Platform::Logic::Flat::DistanceXZ(p, ValleyLayout::Plot(plot).Gate) <= SnatchBackRange;
}

bool Plots::PutsOut(const PlotSpec& plot, const Vec3& p, float margin)
{
    const auto [depth, x] = plot.ToLocal(p);
    return plot.Contains(p) || (depth > -margin && depth <= 0.0f && std::abs(x) < PlotSpec::GateWidth / 2.0f);
}

Vec3 Plots::LockClamp(const Vec3& position, int plot, bool isOwner, bool locked)
{
    if (!IsPlot(plot) || !locked || isOwner || !PutsOut(ValleyLayout::Plot(plot), position, LockMargin))
        return position;
    constexpr float Aside = PlotSpec::GateWidth / 2.0f - LockMargin;
    const PlotSpec& spec = ValleyLayout::Plot(plot);
    // PutsOut wants a depth above -0.4, so a visitor set at exactly -0.4 isn't meant to be moved
    // again. The height stays.
    Vec3 outside = spec.Local(-LockMargin, std::clamp(spec.ToLocal(position).X, -Aside, Aside));
    outside.y = position.y;
    return outside;
}

int Treadmill::PadAt(const Vec3& p)
{
    const float x = std::abs(p.x);
    if (x < 22.49f || x > 29.51f)
        return -1;
    // Plots 0 to 3 have their pads at negative x, 4 to 7 at positive x.
    const int first = p.x < 0.0f ? 0 : 4;
    for (int plot = first; plot < first + 4; ++plot)
        if (ValleyLayout::Plot(plot).OnPad(p))
            return plot;
    return -1;
}

Vec3 Treadmill::Belt(const Vec3& p)
{
    const int plot = PadAt(p);
    return plot < 0 ? Zero : ValleyLayout::Plot(plot).BeltDirection;
}

bool Treadmill::PushesIn(int plot, const Vec2& move)
{
    const float length = std::sqrt(move.x * move.x + move.y * move.y);
    // The length test also keeps a stick at rest from dividing by zero below.
    if (!IsPlot(plot) || length < MinPush)
        return false;
    const Vec3& inward = ValleyLayout::Plot(plot).Inward;
    return (move.x * inward.x + move.y * inward.z) / length >= PushCos;
}

}
