/*
 * Puts an arena's colliders into the scene as child objects and notes in `_parts` what each one
 * stands for, so that a collider can be traced back to a wall, a core or a barrier. Build comes
 * first and makes the fixed pieces; SyncBarriers then brings the barriers in line with the list it
 * is given. A barrier is held both by its id and by its collider, and the two maps have to change
 * together.
 */
#include "games/vantorbel/world/ClashWorld.h"

#include <algorithm>

#include <fmt/format.h>

#include "games/vantorbel/world/ArenaEffects.h"
#include "games/vantorbel/world/ArenaView.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Vantorbel
{

void ClashWorld::Build(const ClashArena& arena)
{
    // Later calls change nothing, even with another arena. Only the address is kept, so the arena
    // has to outlive this component.
    if (_arena)
        return;
    _arena = &arena;
    AddSolid("Ground", arena.Ground());
    for (const ArenaBox& box : arena.Walls())
        AddSolid("Wall", box);
    for (const ArenaBox& box : arena.AllCover())
        AddSolid("Cover", box);
    for (const int team : {0, 1})
        AddCore(team);
    // The colliders above are made in every process. A headless one stops here and keeps both
    // pointers null, which the methods for showing things test.
    if (Platform::Build::Headless())
        return;
    _view = &Owner().Add<ArenaView>(arena);
    _effects = &Owner().Add<ArenaEffects>(arena);
}

void ClashWorld::AddSolid(const char* name, const ArenaBox& box)
{
    Object& object = Owner().AddChild(name);
    object.SetLayer(Platform::ZuvoLayers::World());
    object.SetLocalPosition(box.Center);
    _parts[&object.Add<BoxCollider>(box.Size)] = {};
}

void ClashWorld::AddCore(int team)
{
    Object& core = Owner().AddChild(fmt::format("Core{}", team));
    core.SetLayer(Platform::ZuvoLayers::World());
    core.SetLocalPosition(_arena->Core(team));
    constexpr float Height = ClashArenas::CoreHeight;
    // The capsule's middle is raised by half its height, so that it stands on the core's position
    // instead of being sunk halfway into it.
    _parts[&core.Add<CapsuleCollider>(ClashArenas::CoreRadius, Height, Up * (Height / 2))] = {ArenaPart::Core, team};
}

std::optional<ArenaPiece> ClashWorld::PartOf(const Collider* collider) const
{
    const auto found = _parts.find(collider);
    return found == _parts.end() ? std::nullopt : std::optional(found->second);
}

// Barriers

const BarrierNet* ClashWorld::Barrier(int id) const
{
    const auto found = _barriers.find(id);
    return found == _barriers.end() ? nullptr : &found->second.Net;
}

void ClashWorld::SyncBarriers(std::span<const BarrierNet> standing)
{
    for (auto shown = _barriers.begin(); shown != _barriers.end();)
    {
        const auto still = std::ranges::find(standing, shown->first, &BarrierNet::Id);
        // The same id at another place counts as a new barrier: the old object goes, and the loop
        // below builds it again.
        const bool stays = still != standing.end() && still->IsAtPlaceOf(shown->second.Net);
        if (stays)
            shown->second.Net = *still;
        shown = stays ? std::next(shown) : RemoveBarrier(shown);
    }
    for (const BarrierNet& barrier : standing)
        if (!_barriers.contains(barrier.Id))
            AddBarrier(barrier);
}

void ClashWorld::AddBarrier(const BarrierNet& barrier)
{
    Object& object = Owner().AddChild(fmt::format("Barrier {}", barrier.Id));
    object.SetLayer(Platform::ZuvoLayers::World());
    object.SetLocalPose(barrier.Position(), AngleAxis(barrier.Heading(), Up));
    const Collider& solid = object.Add<BoxCollider>(ClashMap::BarrierSize);
    _parts[&solid] = {ArenaPart::Barrier, barrier.Team, barrier.Id};
    _barriers[barrier.Id] = {barrier, &object, &solid};
    if (_view)
        _view->ShowBarrier(object, barrier.Team);
}

std::map<int, ClashWorld::Standing>::iterator ClashWorld::RemoveBarrier(std::map<int, Standing>::iterator barrier)
{
    // Goes while the entry still knows its collider. A key left behind could match a later
    // collider at the same address.
    _parts.erase(barrier->second.Solid);
    barrier->second.Place->SetActive(false);    // solid no more, at once
    barrier->second.Place->Destroy();
    return _barriers.erase(barrier);
}

// What changes in play

void ClashWorld::ShowState(float coreA, float coreB, bool wellOpen)
{
    // Build makes view and effects together, so one test serves for both.
    if (!_view)
        return;
    _view->ShowState({coreA, coreB}, wellOpen);
    _effects->ShowCores({coreA, coreB});
}

void ClashWorld::Bolt(const Vec3& from, const Vec3& to, int team, bool hasHit)
{
    if (_effects)
        _effects->ShowBolt(from, to, team, hasHit);
}

void ClashWorld::Energy(const Vec3& fighter)
{
    if (_effects)
        _effects->ShowEnergy(fighter);
}

}
