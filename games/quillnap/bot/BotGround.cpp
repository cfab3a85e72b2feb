/*
 * Tells bots how long a walk is and where they can stand. Obstacles are circles from two sources:
 * gates, stalls and the vault are gathered once per map into fixed lists, while other props are
 * looked up around a point on each call. StandBlocked tests a place against both, and StandNear
 * uses it to try places around a target. Some buffers are static and reused between calls, so
 * these functions expect a single calling thread.
 */
#include "games/quillnap/bot/BotGround.h"

#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::BotGround
{

using namespace Platform::Logic::Flat;

namespace
{

// Numbers for what is in no map's list, so that each obstacle keeps its own
constexpr int FirstOwn = 100'000, Portal = 300'000, FirstLandform = 500'000;

constexpr float PillarRadius = 0.9f, PortalRadius = 2.7f, VaultRadius = 1.12f;
constexpr float FrogRadius = 1.5f, PumpkinRadius = 3.2f;    ///< Their stalls are wider than they are.

constexpr SpaceBounds Strip{-ValleyLayout::StripBoundX, ValleyLayout::StripBoundX, ValleyLayout::BoundMinZ, ValleyLayout::BoundMaxZ};

// The circle that stands for a stall. A walk-in stall gets the portal's radius; an ordinary one
// gets the circle through its corners plus 0.2, so 6 by 8 metres gives 10 / 2 + 0.2 = 5.2. Frog
// and pumpkin use their own radius, but no more than half the stall's narrower side.
float RadiusOf(const Stall& stall)
{
    const float half = std::min(stall.Width, stall.Depth) / 2.0f;
    switch (stall.Kind)
    {
    case StallKind::Frog: return std::min(FrogRadius, half) + 0.1f;
    case StallKind::GiantPumpkin: return std::min(PumpkinRadius, half) + 0.1f;
    default: return stall.WalkIn() ? PortalRadius : std::hypot(stall.Width, stall.Depth) / 2.0f + 0.2f;
    }
}

std::vector<Blocker> Standing(std::span<const BiomeSpec> biomes, std::span<const Stall> stalls)
{
    std::vector<Blocker> all;
    const auto add = [&all](const Vec3& at, float radius, bool isPortal = false)
    {
        // Walk-in stalls all share the number Portal, which is how IsPortal knows them. Others are
        // numbered by their place in the list, so the third entry gets 100,002.
        all.push_back({isPortal ? Portal : FirstOwn + static_cast<int>(all.size()), at.x, at.z, radius, false});
    };
    for (const BiomeSpec& biome : biomes)
        for (const float side : {-0.5f, 0.5f})
            add(biome.GateCentre() + Vec3(side * ValleyLayout::GateArchWidth, 0.0f, 0.0f), PillarRadius);
    for (const Stall& stall : stalls)
        add(stall.Position, RadiusOf(stall), stall.WalkIn());
    // The first stall tells which map this list is for. The check for an empty list has to come
    // first, as front() needs an element.
    if (!stalls.empty() && Spaces::Of(stalls.front().Position) == EggSpace::Main)
        add(ValleyLayout::Current().VaultSpot, VaultRadius);
    return all;
}

/// In the valley's sides each hill, ruin or lake is walked around as one.
void MergeLandforms(const Vec3& p, float range, std::vector<Blocker>& into)
{
    const ValleyLayout& valley = ValleyLayout::Current();
    const ValleySides& sides = valley.Sides;
    if (sides.Landforms.empty() || std::abs(p.x) + range < ValleySides::LandformInnerX)
        return;
    // Found once, on the first call that gets this far. The check for empty landforms above must
    // stay ahead of it, because the iterator is dereferenced straight away.
    static const float widest = std::ranges::max_element(sides.Landforms, {}, &Landform::Radius)->Radius;
    const int firstPart = valley.SideBlockersFrom + sides.BlockingCount, end = firstPart + static_cast<int>(sides.Parts.size());
    // The single parts of the landforms go out first, since the whole landform's circle takes
    // their place.
    std::erase_if(into, [=](const Blocker& b) { return b.Index >= firstPart && b.Index < end; });

    // A landform can reach into the range while its centre lies far outside, so the search box
    // grows by the widest radius. With range 2 and widest 10, a centre 11 metres away is still
    // found; the exact test then keeps it if its radius is 10 and drops it if it is 4.
    const float reach = range + widest;
    static std::vector<int> near;
    near.clear();
    sides.LandformsIn(p.x - reach, p.z - reach, p.x + reach, p.z + reach, near);
    for (const int i : near)
        if (const Landform& form = sides.Landforms[i]; DistanceXZ(p, form.Centre) <= range + form.Radius)
            into.push_back({FirstLandform + i, form.Centre.x, form.Centre.z, form.Radius, false});
}

/// Within the valley's own plane: the line north of the farms is crossed on the road.
float MainTrip(const Vec3& a, const Vec3& b)
{
    if (North(a) == North(b))
        return DistanceXZ(a, b);
    // The crossing point takes its x from the southern end, clamped to the road. From (33, 38) to
    // (3, 108), in x and z, it is (3, 78), and the trip is 50 + 30 = 80 metres.
    const Vec3 spine(std::clamp((North(a) ? b : a).x, -SpineHalf, SpineHalf), 0.0f, SpineZ);
    return DistanceXZ(a, spine) + DistanceXZ(spine, b);
}

}

float TripLength(const Vec3& a, const Vec3& b)
{
    const EggSpace from = Spaces::Of(a), to = Spaces::Of(b);
    if (from == to)
        return from == EggSpace::Main ? MainTrip(a, b) : DistanceXZ(a, b);
    // Only the destination is tested: a trip that starts in the hollow still gets a length,
    // through its portal.
    if (to == EggSpace::Hollow)
        return NoWay;
    // The rest of the way is measured from the portal's exit by the same function, so a trip may
    // pass through more than one space.
    const Vec3& portal = PortalRules::PortalOf(from);
    return (from == EggSpace::Main ? MainTrip(a, portal) : DistanceXZ(a, portal)) + TripLength(PortalRules::ExitOf(from), b);
}

void PropsNear(const Vec3& p, float range, std::vector<Blocker>& into)
{
    into.clear();
    switch (Spaces::Of(p))
    {
    case EggSpace::Main:
        ValleyLayout::Current().BlockersNear(p, range, into);
        return MergeLandforms(p, range, into);
    case EggSpace::Dimension: return DimensionLayout::Current().BlockersNear(p, range, into);
    case EggSpace::Hollow: return;
    }
}

const std::vector<Blocker>& StallsAndGates(const Vec3& p)
{
    static const std::vector<Blocker> valley = Standing(ValleyLayout::Biomes, ValleyLayout::Stalls);
    static const std::vector<Blocker> dimension = Standing(DimensionLayout::Biomes, DimensionLayout::Stalls);
    return Spaces::Of(p) == EggSpace::Main ? valley : dimension;
}

bool IsPortal(const Blocker& b)
{
    return b.Index == Portal;
}

bool StandBlocked(const Vec3& p, float margin)
{
    const float range = std::max(0.0f, margin) + Body;
    static std::vector<Blocker> near;
    PropsNear(p, range, near);
    // PropsNear has already limited its list to the range, so one entry is enough. The fixed list
    // covers a whole map and needs the distance test; portals count as blocking here too.
    return !near.empty() ||
           std::ranges::any_of(StallsAndGates(p), [&](const Blocker& b) { return DistanceXZ(p, b.Centre()) <= range + b.Radius; });
}

Vec3 StandNear(const Vec3& target, float distance, const Vec3& from)
{
    const EggSpace space = Spaces::Of(target);
    // If the bot is still in another space, the place where it will arrive stands in for its
    // position.
    const Vec3 comes = Spaces::Of(from) == space       ? from
                       : space == EggSpace::Dimension ? PortalRules::IntoDimension
                       : space == EggSpace::Hollow    ? TrainRules::SetDownAt(TrainRules::HollowStation, 0)
                                                       : PortalRules::IntoMain;
    const SpaceBounds bounds = space == EggSpace::Main ? Strip : Spaces::Bounds(space);
    const float inset = space == EggSpace::Main ? 0.0f : 1.0f;
    const SpaceBounds inner{bounds.MinX + inset, bounds.MaxX - inset, bounds.MinZ + inset, bounds.MaxZ - inset};
    const float towards = HeadingOf(comes - target);
    // Directions fan out from the side the bot comes from, 30 degrees at a time to either hand, so
    // the first free place is also the one with the smallest detour.
    for (const float turn : {0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180})
    {
        const Vec3 p = OnGround(target + HeadingVector(towards + turn) * distance);
        if (Spaces::Of(p) == space && inner.Contains(p) && ValleyLayout::PlotAt(p) < 0 && !StandBlocked(p, 0.15f))
            return p;
    }
    // With all twelve directions taken, the direct one is returned unchecked, so a caller can't
    // count on it being free.
    return OnGround(target + HeadingVector(towards) * distance);
}

bool InStripBounds(const Vec3& p)
{
    return Spaces::Of(p) != EggSpace::Main || Strip.Contains(p);
}

}
