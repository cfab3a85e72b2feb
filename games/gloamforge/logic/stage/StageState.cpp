#include "games/gloamforge/logic/stage/StageState.h"

#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/world/IslesMap.h"

namespace Zuvo::Games::Gloamforge::Logic
{

StageState::StageState(const StageSpec& spec, StageWorld world, uint64_t rngSeed)
    : Spec(spec), Gen(std::move(world)), Now(CraftClock::Read(Spec, 0.0f)), Rng(rngSeed),
      IslesRng(Spec.Seed ^ 0x22312194FC2BF72Cu)
{
    // What fills up while the stage runs has its room now: steps don't allocate.
    Events.reserve(256);
    Projectiles.reserve(64);
    _anchors.reserve(8);
    World().Changed.Always([this](const Cell&, Block, Block) { ++Edits; });
    if (Gen.Gateways.empty() && World().VoidBelow)
        Gen.Gateways = IslesMap::Read(World(), Gen.Beacon).Gates;
}

CraftPlayer* StageState::Find(std::string_view id)
{
    const auto found = std::find_if(Players.begin(), Players.end(), [&](const CraftPlayer& p) { return p.Id == id; });
    return found == Players.end() ? nullptr : &*found;
}

CraftPlayer* StageState::Acting(std::string_view id)
{
    CraftPlayer* p = Running() ? Find(id) : nullptr;
    return p && p->Alive() ? p : nullptr;
}

Mob* StageState::FindMob(int id)
{
    const auto found = std::find_if(Mobs.begin(), Mobs.end(), [&](const Mob& m) { return m.Id == id; });
    return found == Mobs.end() ? nullptr : &*found;
}

CraftPlayer* StageState::NearestAlive(const Vec3& from)
{
    return Nearest([&](const CraftPlayer& p) { return glm::distance(p.Position, from); });
}

bool StageState::SomeoneWithin(const Vec3& at, float metres) const
{
    return std::any_of(Players.begin(), Players.end(),
                       [&](const CraftPlayer& p) { return p.Alive() && glm::distance(p.Position, at) < metres; });
}

bool StageState::SomeoneIn(const Cell& c) const
{
    return std::any_of(Players.begin(), Players.end(),
                       [&](const CraftPlayer& p) {
                           return p.Alive() && Bodies::Overlaps(c, p.Position, Bodies::PlayerRadius, Bodies::PlayerHeight);
                       }) ||
           std::any_of(Mobs.begin(), Mobs.end(), [&](const Mob& m) {
               return !m.Is(MobState::Crumble) &&
                      Bodies::Overlaps(c, m.Position, MobKinds::BodyRadius(m.Kind), MobKinds::BodyHeight(m.Kind));
           });
}

std::vector<CraftPlayer*>& StageState::Anchors()
{
    _anchors.clear();
    for (CraftPlayer& p : Players)
        if (p.Alive())
            _anchors.push_back(&p);
    return _anchors;
}

void StageState::Emit(CraftEventKind kind, CraftEvent event)
{
    event.Kind = kind;
    Events.push_back(event);
}

void StageState::EmitMob(CraftEventKind kind, const Mob& m, const CraftPlayer* player, int value)
{
    Emit(kind, {.Player = player, .Cell = Cell::Of(m.Position), .Value = value, .Mob = m.Id, .At = m.Position});
}

void StageState::EmitPlayer(CraftEventKind kind, const CraftPlayer& p, int value, int mob)
{
    Emit(kind, {.Player = &p, .Cell = Cell::Of(p.Position), .Value = value, .Mob = mob, .At = p.Position});
}

void StageState::EmitCell(CraftEventKind kind, const Cell& c, const CraftPlayer* player, int value, int mob)
{
    Emit(kind, {.Player = player, .Cell = c, .Value = value, .Mob = mob, .At = c.Center()});
}

void StageState::EmitProjectile(CraftEventKind kind, const Projectile& a, const CraftPlayer* player, int value)
{
    Emit(kind, {.Player = player, .Cell = Cell::Of(a.Position), .Value = value, .Mob = a.Id, .At = a.Position});
}

}
