/*
 * Holds the solid side of a course: `Build` makes the colliders once, and `PlaceSolids` then sets
 * the changing ones for a given time and place. Their lists follow the order of the course's
 * lists, as the logic is looked up by the same index. Both the colliders and the view ask the
 * course for its state at a time, rather than keeping motion of their own.
 */
#include "games/parkour/world/ParkourWorld.h"

#include "engine/net/NetManager.h"
#include "games/parkour/world/CourseView.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Parkour
{

namespace
{

/// Metres: further than anybody gets in a step.
constexpr float Near = 3.0f;

}

void ParkourWorld::Build(Course course)
{
    // A second course is ignored, as is a null one, so the colliders are never made twice.
    if (_course || !course)
        return;
    _course = std::move(course);
    for (const StaticBlock& block : _course->Blocks)
        AddSolid(block.Decor ? "Decor" : "Deck", block.Center, block.Size);
    for (const MovingPlatform& mover : _course->Movers)
        _movers.push_back(AddMoving("Mover", mover.A, mover.Size, mover.B - mover.A));
    for (const TimedPlatform& blinker : _course->Blinkers)
        _blinkers.push_back(AddMoving("Blink", blinker.Center, blinker.Size));
    for (const StaticBlock& gate : _course->StartGates)
        _gates.push_back(AddMoving("StartGate", gate.Center, gate.Size));
    if (_course->HasShortcut)
        for (const StaticBlock& plank : {_course->ShortcutBridge, _course->ShortcutBridgeEnd})
            _bridge.push_back(AddMoving("Plank", plank.Center, plank.Size));
    // Without a display the colliders are all that is needed. The view comes last and shares the
    // course stored above.
    if (!Platform::Build::Headless())
        Owner().Add<CourseView>(*this, _course);
}

BoxCollider& ParkourWorld::AddSolid(const char* name, const Vec3& center, const Vec3& size)
{
    Object& object = Owner().AddChild(name);
    object.SetLayer(Platform::ZuvoLayers::World());
    object.SetLocalPosition(center);
    return object.Add<BoxCollider>(size);
}

ParkourWorld::Moving ParkourWorld::AddMoving(const char* name, const Vec3& center, const Vec3& size, const Vec3& way)
{
    // The margin is `Near` on each side, at both ends of the way. A platform 4 m wide that travels
    // 10 m along x from 0 gets a reach from -5 to 15.
    Bounds reach = Bounds::FromCenter(center, size + 2.0f * Near);
    reach.Grow(Bounds::FromCenter(center + way, size + 2.0f * Near));
    return {&AddSolid(name, center, size), reach};
}

// Updates just the solids whose reach contains `around`; the others keep the state of an earlier
// call. So it has to be called again for another place or time before anything there is tested
// against them.
void ParkourWorld::PlaceSolids(double time, const Vec3& around)
{
    if (!_course)
        return;
    const auto place = [&](std::vector<Moving>& all, const auto& isThere)
    {
        for (size_t i = 0; i < all.size(); ++i)
            if (all[i].Reach.Contains(around))
                all[i].Solid->SetEnabled(isThere(i));
    };
    // Movers are always solid and change place, whereas the three groups below stay put and are
    // switched on or off.
    for (size_t i = 0; i < _movers.size(); ++i)
        if (_movers[i].Reach.Contains(around))
            _movers[i].Solid->Owner().SetLocalPosition(_course->Movers[i].At(time));
    place(_blinkers, [&](size_t i) { return _course->Blinkers[i].Solid(time); });
    place(_gates, [&](size_t) { return GateClosed(time); });
    place(_bridge, [&](size_t) { return time < ShortcutOpenUntil(); });
}

double ParkourWorld::ShownTime() const
{
    // The local player's render time comes first, so that platforms are drawn for the same moment
    // as the runner on them. Without a motor the network's clock serves, and without a running
    // network the world's own.
    if (const Platform::NetPlayer* player = Platform::NetPlayer::Local(); player && player->Motor())
        return player->Motor()->RenderTime();
    const NetManager* net = NetManager::In(InWorld());
    return net && net->IsListening() ? net->LocalTime() : InWorld().Time();
}

}
