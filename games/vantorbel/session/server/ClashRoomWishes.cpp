#include <algorithm>

#include <fmt/format.h>

#include "engine/physics/Physics.h"
#include "games/vantorbel/logic/OpenGround.h"
#include "games/vantorbel/session/ClashAgent.h"
#include "games/vantorbel/session/ClashRunner.h"
#include "games/vantorbel/session/server/ClashRoom.h"
#include "games/vantorbel/world/ClashWorld.h"
#include "platform/core/Log.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/Flat.h"

// What fighters ask for: bolts, barriers, upgrades. The server alone decides, by where it sees everybody.
namespace Zuvo::Games::Vantorbel
{

using namespace Platform;
using Platform::Logic::FlatBox;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float BuildAhead = 2.2f;        ///< Metres from the builder's feet to the barrier's middle.
constexpr float WallClearance = 1.0f;     ///< Metres that a barrier's middle keeps from the arena's edge.
constexpr float Slack = 0.02f;            ///< Metres: barriers may touch.

/// To the nearest half metre.
float Snap(float v)
{
    return std::nearbyint(v * 2.0f) / 2.0f;
}

bool Overlap(const FlatBox& a, const FlatBox& b)
{
    return a.MinX + Slack < b.MaxX && b.MinX + Slack < a.MaxX && a.MinZ + Slack < b.MaxZ && b.MinZ + Slack < a.MaxZ;
}

}

// Bolts

void ClashRoom::Fire(ClashAgent& shooter, const Vec3& direction)
{
    const double now = Runner.ServerTime();
    const Vec3 way = Normalize(direction);
    if (!Match.TryShoot(shooter.UserId(), now) || way == Zero || !std::isfinite(way.x + way.y + way.z))
        return;
    const Vec3 from = shooter.Head();
    const LayerMask mask = Layers::Only(ZuvoLayers::World()) | Layers::Only(ZuvoLayers::Player());
    Physics::In(Runner.InWorld()).RayAll(from, way, ClashRules::Range, mask, _hits);
    std::ranges::sort(_hits, {}, &RayHit::Distance);
    const auto end = std::ranges::find_if(_hits, [&](const RayHit& hit) { return Strike(shooter, hit, now); });
    Runner.BoltRpc.ToAll(from, end == _hits.end() ? from + way * ClashRules::Range : end->Point, shooter.Team);
}

bool ClashRoom::Strike(const ClashAgent& shooter, const RayHit& hit, double now)
{
    if (ClashAgent* fighter = hit.Target->Owner().Get<ClashAgent>())
    {
        if (fighter->Team == shooter.Team)
            return false;
        if (Match.HitPlayer(shooter.UserId(), fighter->UserId(), now) == HitResult::Down)
            fighter->ServerNote(ClashNote::Downed);
        return true;
    }
    const std::optional<ArenaPiece> piece = Runner.ArenaWorld() ? Runner.ArenaWorld()->PartOf(hit.Target) : std::nullopt;
    if (!piece || piece->Team == shooter.Team)
        return true;
    if (piece->Part == ArenaPart::Barrier)
        DamageBarrier(piece->Id, piece->Team, Match.BarrierDamage(shooter.UserId(), piece->Team));
    if (piece->Part != ArenaPart::Core || Match.HitCore(shooter.UserId(), piece->Team, now) != HitResult::CoreDestroyed)
        return true;
    Log::Info(fmt::format("Core of team {} destroyed.", piece->Team));
    for (const auto& [userId, fighter] : _fighters.All())
        fighter.ServerNote(fighter.Team == piece->Team ? ClashNote::CoreLost : ClashNote::CoreDestroyed);
    return true;
}

void ClashRoom::DamageBarrier(int id, int team, float damage)
{
    const auto hp = _barrierHp.find(id);
    const auto barrier = std::ranges::find(Runner.Barriers, id, &BarrierNet::Id);
    if (damage <= 0.0f || hp == _barrierHp.end() || barrier == Runner.Barriers.end())
        return;
    const int index = static_cast<int>(barrier - Runner.Barriers.begin());
    hp->second -= damage;
    if (hp->second > 0.0f)
    {
        BarrierNet left = *barrier;
        left.Hp = static_cast<uint8_t>(std::ceil(hp->second));
        return Runner.Barriers.Set(index, left);
    }
    _barrierHp.erase(hp);
    Runner.Barriers.RemoveAt(index);
    Match.BarrierGone(team);
}

// Barriers

void ClashRoom::Build(ClashAgent& builder)
{
    const int team = builder.Team;
    BarrierNet spot{.Id = _nextBarrier, .Team = builder.Team, .Hp = static_cast<uint8_t>(ClashRules::BarrierHp)};
    spot.Rot = static_cast<uint8_t>(RoundToInt(builder.Motor()->Facing() / 90.0f) & 3);
    const Vec3 ahead = builder.Owner().Position() + HeadingVector(spot.Heading()) * BuildAhead;
    spot.X = static_cast<int16_t>(RoundToInt(Snap(ahead.x) * 10.0f));
    spot.Z = static_cast<int16_t>(RoundToInt(Snap(ahead.z) * 10.0f));

    const Vec3 place = spot.Position();
    const bool inSpawn = _arena.InSpawn(place, 0) || _arena.InSpawn(place, 1);
    BuildResult result = Match.CanBuild(builder.UserId(), DistanceXZ(place, _arena.Core(1 - team)), inSpawn, IsBlocked(spot));
    if (result == BuildResult::Ok && LocksIn(spot))
        result = BuildResult::Blocked;
    if (result == BuildResult::Ok)
    {
        ++_nextBarrier;
        Match.Built(builder.UserId());
        _barrierHp[spot.Id] = ClashRules::BarrierHp;
        Runner.Barriers.Add(spot);
    }
    builder.ServerNote(static_cast<ClashNote>(result));
}

bool ClashRoom::IsBlocked(const BarrierNet& spot) const
{
    const Vec3 place = spot.Position();
    const FlatBox floor = spot.Footprint();
    if (std::abs(place.x) > _arena.HalfX - WallClearance || std::abs(place.z) > _arena.HalfZ - WallClearance)
        return true;
    if (std::max(-floor.MinX, floor.MaxX) - Slack > _arena.HalfX || std::max(-floor.MinZ, floor.MaxZ) - Slack > _arena.HalfZ)
        return true;
    const auto holds = [&](const Vec3& round, float radius) { return floor.DistanceTo(round) + Slack < radius; };
    for (const auto& [userId, fighter] : _fighters.All())
        if (const Vec3 feet = fighter.Owner().Position(); feet.y < ClashMap::BarrierSize.y && holds(feet, CharacterBody().Radius))
            return true;
    return std::ranges::any_of(_arena.AllCover(), [&](const ArenaBox& box) { return Overlap(floor, box.Footprint()); }) ||
           std::ranges::any_of(Runner.Barriers, [&](const BarrierNet& other) { return Overlap(floor, other.Footprint()); }) ||
           holds(_arena.Core(0), ClashArenas::CoreRadius) || holds(_arena.Core(1), ClashArenas::CoreRadius);
}

/// Nobody can shoot down a barrier of their own team: behind it, a team mate must keep a way out, and so must the next to arrive.
bool ClashRoom::LocksIn(const BarrierNet& spot) const
{
    std::vector<FlatBox> barriers{spot.Footprint()};
    for (const BarrierNet& other : Runner.Barriers)
        if (other.Team == spot.Team)
            barriers.push_back(other.Footprint());
    const OpenGround open(_arena, barriers, CharacterBody().Radius, _arena.SpawnCenter(1 - spot.Team));
    const auto isLockedIn = [&](const auto& seat)
    { return seat.second.Team == spot.Team && !seat.second.Down && !open.Reaches(seat.second.Owner().Position()); };
    return !open.Reaches(_arena.SpawnCenter(spot.Team)) || std::ranges::any_of(_fighters.All(), isLockedIn);
}

// Upgrades

void ClashRoom::Buy(ClashAgent& buyer, Upgrade u)
{
    const bool bought = Match.Buy(buyer.UserId(), u);
    buyer.ServerNote(bought ? ClashNote::Bought : ClashNote::CannotBuy, static_cast<int>(u));
    Mirror();
}

}
