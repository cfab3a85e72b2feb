// Where a bot's route leads: by gates, lanes and portals, as the map has them. Points of a farm are given as depth, in from its
// fence, and across, from the gate's middle.

#include "games/quillnap/bot/EggBotNav.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;
using BotGround::North;

namespace
{

constexpr float PassReach = 2.5f;          ///< For points that only give the direction.

// A farm
constexpr float GateOut = -3.2f, GateIn = 1.2f, GateHalf = 2.2f;
constexpr float EntryLane = 2.0f;          ///< Keeps bots that come in to one side, or two would block the gate.
constexpr float PadNear = 2.2f, PadFar = 9.8f, PadHalf = 1.95f;    ///< The treadmill carries whoever steps on it.
constexpr float PadLane = 2.0f, PastPad = 10.8f;

// Between the farms and the valley
constexpr float FarmsNorthZ = 18.0f, CorridorZ = 21.0f, CorridorHalf = 16.0f;
constexpr float AvenueHalf = 19.0f;        ///< Whatever lies before it is reached straight up the avenue.
constexpr float FarmsOuterX = 110.5f, AroundFarmsX = 114.0f;

constexpr float PortalFront = 1.6f;        ///< Portals are entered head on, from this far away.

/// Past the treadmill on the side where x lies, or `tie` when that is its middle.
float LaneBesidePad(float x, float tie)
{
    const float side = std::abs(x - PlotSpec::PadX) > 0.05f ? x : tie;
    return side >= PlotSpec::PadX ? PlotSpec::PadX + PadLane : PlotSpec::PadX - PadLane;
}

bool OnPadDepth(float depth)
{
    return depth >= PadNear && depth <= PadFar;
}

bool CrossesPad(const PlotPoint& from, const PlotPoint& to)
{
    for (float share = 0.1f; share < 1.05f; share += 0.1f)
        if (OnPadDepth(Lerp(from.Depth, to.Depth, share)) && std::abs(Lerp(from.X, to.X, share) - PlotSpec::PadX) < PadHalf)
            return true;
    return false;
}

float LaneFor(const PlotSpec& farm, const Vec3& goal)
{
    return farm.ToLocal(goal).X >= 0.0f ? EntryLane : -EntryLane;
}

}

const Vec3& EggBotNav::Add(const Vec3& at, float reach, bool exact)
{
    return _route.emplace_back(Point{OnGround(at), reach, exact}).At;
}

void EggBotNav::Lay(const Vec3& from, const Vec3& goal, float arrive, const BotWay& way)
{
    _route.clear();
    _step = 0;
    _endsInPortal = _noRoute = false;
    const EggSpace here = Spaces::Of(from), there = Spaces::Of(goal);
    if (here != there)
    {
        _noRoute = there == EggSpace::Hollow;    // only the train goes there
        if (!_noRoute)
            LayThroughPortal(from, way.First);
        return;
    }
    if (here == EggSpace::Main && !way.Direct)
        return LayInValley(from, goal, arrive, way.First);
    if (const int farm = ValleyLayout::PlotAt(from); here == EggSpace::Main && farm >= 0 && farm != ValleyLayout::PlotAt(goal))
        LeaveFarm(ValleyLayout::Plot(farm), from);
    else if (here != EggSpace::Main && way.First)
        Add(*way.First, PassReach);
    Add(goal, arrive);
}

/// Whoever walks into one stands in another space, and gets a new route there.
void EggBotNav::LayThroughPortal(const Vec3& from, const std::optional<Vec3>& first)
{
    const EggSpace space = Spaces::Of(from);
    const Vec3& portal = PortalRules::PortalOf(space);
    const Vec3 front = portal + HeadingVector(PortalRules::FacingOf(space)) * PortalFront;
    _endsInPortal = true;
    if (space == EggSpace::Main)
        LayInValley(from, front, 0.6f, first);
    else
    {
        if (first)
            Add(*first, PassReach);
        Add(front, 0.6f);
    }
    Add(portal, 0.3f, true);
}

void EggBotNav::LayInValley(const Vec3& from, const Vec3& goal, float arrive, const std::optional<Vec3>& first)
{
    const int leaves = ValleyLayout::PlotAt(from), enters = ValleyLayout::PlotAt(goal);
    if (leaves >= 0 && leaves == enters)
    {
        PassTreadmill(ValleyLayout::Plot(leaves), from, goal);
        Add(goal, arrive);
        return;
    }

    Vec3 at = from;
    if (leaves >= 0)
        at = LeaveFarm(ValleyLayout::Plot(leaves), from);
    else if (from.z < FarmsNorthZ && std::abs(from.x) > FarmsOuterX)
        at = Add({std::copysign(AroundFarmsX, from.x), 0.0f, CorridorZ}, 1.5f);
    if (first && leaves < 0)
        at = Add(*first, PassReach);

    const Vec3 to = enters < 0 ? goal : ValleyLayout::Plot(enters).Local(GateOut, LaneFor(ValleyLayout::Plot(enters), goal));
    if (North(at) != North(to))
    {
        const float x = (North(at) ? to : at).x;
        at = Add({std::clamp(x, -BotGround::SpineHalf, BotGround::SpineHalf), 0.0f, BotGround::SpineZ}, PassReach);
    }
    PassFarms(at, to);
    if (enters >= 0)
        EnterFarm(ValleyLayout::Plot(enters), _route.empty() ? from : _route.back().At, goal);
    Add(goal, arrive);
}

/// Out by the gate. Gives the point in front of it.
Vec3 EggBotNav::LeaveFarm(const PlotSpec& farm, const Vec3& from)
{
    const PlotPoint at = farm.ToLocal(from);
    const float across = std::clamp(at.X, -GateHalf, GateHalf);
    if (at.Depth > 1.5f)
        Add(farm.Local(GateIn, across), 0.5f);
    return Add(farm.Local(GateOut, across), 0.7f);
}

void EggBotNav::EnterFarm(const PlotSpec& farm, const Vec3& from, const Vec3& goal)
{
    const float lane = LaneFor(farm, goal);
    const PlotPoint at = farm.ToLocal(from);
    const bool isInGate = at.Depth > -1.6f && at.Depth <= 0.2f && std::abs(at.X) < 2.6f;
    if (!isInGate)
        Add(farm.Local(GateOut, lane), 0.6f);
    const Vec3 in = Add(farm.Local(GateIn, lane), 0.5f);
    PassTreadmill(farm, in, goal);
}

/// Deeper into a farm, around the belt that would carry the bot back.
void EggBotNav::PassTreadmill(const PlotSpec& farm, const Vec3& from, const Vec3& goal)
{
    const PlotPoint at = farm.ToLocal(from), to = farm.ToLocal(goal);
    if (to.Depth <= at.Depth + 0.3f || !CrossesPad(at, to))
        return;
    const bool isBeside = OnPadDepth(at.Depth) && std::abs(at.X - PlotSpec::PadX) >= PadHalf;
    const float lane = LaneBesidePad(isBeside ? at.X : to.X, at.X);
    if (!isBeside)
        Add(farm.Local(std::max(at.Depth, GateIn), lane), 0.45f);
    Add(farm.Local(PastPad, lane), 0.6f);
}

/// Between the rows of farms and what lies north of them, but beside the avenue.
void EggBotNav::PassFarms(const Vec3& a, const Vec3& b)
{
    const bool isAmongFarms = a.z < FarmsNorthZ;
    if (North(a) || North(b) || isAmongFarms == (b.z < FarmsNorthZ))
        return;
    if (std::abs((isAmongFarms ? b : a).x) > AvenueHalf)
        Add({std::clamp((isAmongFarms ? a : b).x, -CorridorHalf, CorridorHalf), 0.0f, CorridorZ}, 1.5f);
}

}
