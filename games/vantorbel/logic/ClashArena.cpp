#include "games/vantorbel/logic/ClashArena.h"

#include <fmt/format.h>

#include "games/vantorbel/logic/ClashArenas.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Vantorbel::Logic
{

using namespace Platform::Logic;

std::string ArenaBox::ToString() const
{
    return fmt::format("box at ({}, {}) size ({} x {})", Center.x, Center.z, Size.x, Size.z);
}

std::string ArenaLane::ToString() const
{
    return fmt::format("{}: ({}, {}) -> ({}, {})", Name, From.x, From.z, To.x, To.z);
}

Vec3 ClashArena::Spawn(int team, int index) const
{
    return SpawnCenter(team) + Vec3(0.0f, 0.05f, (static_cast<float>(index % 4) - 1.5f) * 1.4f);
}

Vec3 ClashArena::Standoff(int team, const Vec3& from) const
{
    const Vec3 core = Core(1 - team);
    if (Flat::DistanceXZ(core, from) < 0.001f)
        return core;
    return core + Flat::DirectionXZ(core, from) * ClashArenas::BotCoreStandoff;
}

bool ClashArena::InSpawn(const Vec3& p, int team) const
{
    return Flat::DistanceXZ(p, SpawnCenter(team)) <= ClashArenas::SpawnRadius;
}

Zone ClashArena::ZoneAt(const Vec3& p, int team) const
{
    const auto isWithin = [&](const Vec3& place, float radius) { return Flat::DistanceXZ(p, place) <= radius; };
    Zone zone = Zone::None;
    if (isWithin(Shard(team, 0), ClashArenas::ShardRadius) || isWithin(Shard(team, 1), ClashArenas::ShardRadius))
        zone = zone | Zone::NearShard;
    if (isWithin(Well, ClashArenas::WellRadius))
        zone = zone | Zone::InWell;
    if (InSpawn(p, 1 - team))
        zone = zone | Zone::InEnemySpawn;
    return zone;
}

ArenaBox ClashArena::Ground() const
{
    return {{0, -0.1f, 0}, {2 * HalfX + 4, 0.2f, 2 * HalfZ + 4}};
}

std::array<ArenaBox, 4> ClashArena::Walls() const
{
    constexpr float Height = 5.0f, Thick = 1.0f;
    const ArenaBox side{{0, Height / 2, HalfZ + Thick / 2}, {2 * HalfX + 2 * Thick, Height, Thick}};
    const ArenaBox end{{HalfX + Thick / 2, Height / 2, 0}, {Thick, Height, 2 * HalfZ}};
    return {side, {side.Center * Vec3(1, 1, -1), side.Size}, end, end.Mirrored()};
}

std::vector<ArenaBox> ClashArena::AllCover() const
{
    std::vector<ArenaBox> all = Cover;
    for (const ArenaBox& box : Cover)
        all.push_back(box.Mirrored());
    all.insert(all.end(), CenterCover.begin(), CenterCover.end());
    return all;
}

std::vector<ArenaLane> ClashArena::BotLanes(int team) const
{
    const Vec3 spawn = SpawnCenter(team), barrier = BarrierSpot(team);
    return {
        {"spawn to shard 0", spawn, Shard(team, 0)},
        {"shard 0 to well", Shard(team, 0), Well},
        {"spawn to shard 1", spawn, Shard(team, 1)},
        {"shard 1 to well", Shard(team, 1), Well},
        {"well to enemy core", Well, Core(1 - team)},
        {"core to barrier spot", Core(team), barrier},
        {"shard 0 to barrier spot", Shard(team, 0), barrier},
        {"barrier spot to enemy core standoff", barrier, Standoff(team, barrier)},
        {"spawn to well", spawn, Well},
        {"spawn to enemy core standoff", spawn, Standoff(team, spawn)},
    };
}

}
