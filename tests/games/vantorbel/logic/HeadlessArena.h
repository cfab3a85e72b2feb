#pragma once

#include <algorithm>
#include <cmath>
#include <deque>
#include <vector>

#include "games/vantorbel/logic/ClashArenas.h"
#include "games/vantorbel/logic/ClashMatch.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Vantorbel::Logic
{

/// The ways from everywhere in an arena to one goal, around all that stands there.
class Ways
{
public:
    Ways(const ClashArena& arena, const Vec3& goal)
        : _halfX(arena.HalfX), _halfZ(arena.HalfZ), _width(static_cast<int>(2 * _halfX)), _depth(static_cast<int>(2 * _halfZ)),
          _next(static_cast<size_t>(_width * _depth), Unknown)
    {
        std::vector<ArenaBox> solid = arena.AllCover();
        for (const int team : {0, 1})
            if (arena.Core(team) != goal)
                solid.push_back({arena.Core(team), Vec3(2 * ClashArenas::CoreRadius)});
        std::deque<int> open{CellAt(goal)};
        _next[static_cast<size_t>(open[0])] = open[0];
        for (; !open.empty(); open.pop_front())
            for (const Int2 side : {Int2(1, 0), Int2(-1, 0), Int2(0, 1), Int2(0, -1)})
            {
                const int x = open[0] % _width + side.x, z = open[0] / _width + side.y;
                if (x < 0 || z < 0 || x >= _width || z >= _depth || _next[static_cast<size_t>(z * _width + x)] != Unknown)
                    continue;
                const int cell = z * _width + x;
                const auto isNear = [&](const ArenaBox& box) { return box.FlatDistance(Middle(cell)) < FighterRadius; };
                if (std::ranges::any_of(solid, isNear))
                    continue;
                _next[static_cast<size_t>(cell)] = open[0];
                open.push_back(cell);
            }
    }

    bool LeadFrom(const Vec3& p) const { return _next[static_cast<size_t>(CellAt(p))] != Unknown; }
    Vec3 Walk(const Vec3& from, float metres) const
    {
        const Vec3 to = Middle(_next[static_cast<size_t>(CellAt(from))]);
        const float left = Platform::Logic::Flat::DistanceXZ(from, to);
        return left <= metres ? to : from + (to - from) * (metres / left);
    }

private:
    static constexpr int Unknown = -1;
    static constexpr float FighterRadius = 0.45f;

    int CellAt(const Vec3& p) const
    {
        const int x = std::clamp(static_cast<int>(p.x + _halfX), 0, _width - 1);
        const int z = std::clamp(static_cast<int>(p.z + _halfZ), 0, _depth - 1);
        return z * _width + x;
    }
    Vec3 Middle(int cell) const
    {
        return {static_cast<float>(cell % _width) + 0.5f - _halfX, 0.0f, static_cast<float>(cell / _width) + 0.5f - _halfZ};
    }

    float _halfX, _halfZ;
    int _width, _depth;
    std::vector<int> _next;    ///< By cell of a metre.
};

enum class Duty
{
    Stand,     ///< And be shot at.
    Gather,    ///< Energy, for upgrades and then barriers.
    Raid,      ///< The enemy's core.
    Hold       ///< The well while it is open, else raid.
};

/// A server without engine or network: fighters walk an arena, fire at what they see, and do their duty.
class HeadlessArena
{
public:
    struct Fighter
    {
        std::string Id;
        Logic::Duty Duty;
        Vec3 At;
    };
    struct Barrier
    {
        int Team;
        ArenaBox Box;
        float Hp;
    };
    static constexpr float Dt = 0.1f;

    explicit HeadlessArena(const ClashArena& arena) : Arena(arena), Match(true), _cover(arena.AllCover()) {}

    void Join(const std::string& id, Logic::Duty duty)
    {
        const int team = Match.AddPlayer(id, "", 8);
        Fighters.push_back({id, duty, Arena.Spawn(team, static_cast<int>(Fighters.size()) / 2)});
    }
    void Leave(const std::string& id)
    {
        Match.SetPresent(id, false);
        std::erase_if(Fighters, [&](const Fighter& f) { return f.Id == id; });
    }

    void Step()
    {
        Now += Dt;
        for (Fighter& fighter : Fighters)
            if (!Match.Get(fighter.Id)->Down)
            {
                Act(fighter);
                Fire(fighter);
            }
        for (const ClashEvent& event : Match.Tick(Now, Dt, [this](const std::string& id) { return ZoneOf(id); }))
        {
            Events.push_back(event);
            if (event.Kind == ClashEvent::Respawn)
                Find(event.Player).At = Arena.Spawn(event.Team, 0);
        }
    }

    Zone ZoneOf(const std::string& id) { return Arena.ZoneAt(Find(id).At, Match.Get(id)->Team); }
    int Count(std::string_view kind) const { return static_cast<int>(std::ranges::count(Events, kind, &ClashEvent::Kind)); }

    const ClashArena& Arena;
    ClashMatch Match;
    std::deque<Fighter> Fighters;
    std::vector<Barrier> Barriers;
    std::vector<ClashEvent> Events;
    double Now = 0.0;
    int BarriersBroken = 0;

private:
    Fighter& Find(const std::string& id) { return *std::ranges::find(Fighters, id, &Fighter::Id); }

    void Act(Fighter& fighter)
    {
        const int team = Match.Get(fighter.Id)->Team;
        if (fighter.Duty == Duty::Gather)
        {
            for (const Upgrade u : {Upgrade::Sparks, Upgrade::Boots, Upgrade::Ward})
                Match.Buy(fighter.Id, u);
            if (Match.Level(team, Upgrade::Ward) > 0)
                Build(fighter, team);
            Walk(fighter, Arena.Shard(team, 0));
        }
        else if (fighter.Duty == Duty::Hold && Match.WellOpen())
            Walk(fighter, ClashArena::Well);
        else if (fighter.Duty != Duty::Stand && Match.CoreStanding(1 - team))
            Walk(fighter, Arena.Standoff(team, Arena.Shard(team, 1)));
        else if (fighter.Duty != Duty::Stand)
            Walk(fighter, Arena.Core(1 - team));    // After those who are left
    }

    void Walk(Fighter& fighter, const Vec3& goal)
    {
        auto ways = std::ranges::find(_ways, goal, &std::pair<Vec3, Ways>::first);
        if (ways == _ways.end())
            ways = _ways.emplace(ways, goal, Ways(Arena, goal));
        fighter.At = ways->second.Walk(fighter.At, 5.0f * Dt * Match.SpeedMultiplier(Match.Get(fighter.Id)->Team));
    }

    /// A row of barriers between the team's core and the enemy.
    void Build(const Fighter& fighter, int team)
    {
        const Vec3 spot = Arena.BarrierSpot(team) + Vec3(0.0f, 0.8f, -1.5f * static_cast<float>(Match.Team(team).Barriers));
        const float toEnemyCore = Platform::Logic::Flat::DistanceXZ(spot, Arena.Core(1 - team));
        if (Match.CanBuild(fighter.Id, toEnemyCore, false, false) != BuildResult::Ok)
            return;
        Match.Built(fighter.Id);
        Barriers.push_back({team, {spot, {0.5f, 1.6f, 2.4f}}, ClashRules::BarrierHp});
    }

    bool IsSeen(const Vec3& from, const Vec3& to) const
    {
        return Platform::Logic::Flat::DistanceXZ(from, to) <= ClashRules::Range &&
               std::ranges::none_of(_cover, [&](const ArenaBox& box) { return box.Crosses(from, to); });
    }

    /// Raiders prefer the core, all others who defends it.
    void Fire(const Fighter& by)
    {
        if (by.Duty == Duty::Stand)
            return;
        const int enemies = 1 - Match.Get(by.Id)->Team;
        const bool seesCore = Match.CoreStanding(enemies) && IsSeen(by.At, Arena.Core(enemies));
        const auto isTarget = [&](const Fighter& f)
        {
            const ClashPlayer& player = *Match.Get(f.Id);
            return player.Team == enemies && !player.Down && IsSeen(by.At, f.At);
        };
        const auto target = seesCore && by.Duty == Duty::Raid ? Fighters.end() : std::ranges::find_if(Fighters, isTarget);
        if ((target == Fighters.end() && !seesCore) || !Match.TryShoot(by.Id, Now))
            return;
        const Vec3 at = target != Fighters.end() ? target->At : Arena.Core(enemies);
        const auto shield = std::ranges::find_if(Barriers, [&](const Barrier& b) { return b.Box.Crosses(by.At, at); });
        if (shield != Barriers.end())
            Damage(shield, by);
        else if (target != Fighters.end())
            Match.HitPlayer(by.Id, target->Id, Now);
        else
            Match.HitCore(by.Id, enemies, Now);
    }

    void Damage(std::vector<Barrier>::iterator barrier, const Fighter& by)
    {
        barrier->Hp -= Match.BarrierDamage(by.Id, barrier->Team);
        if (barrier->Hp > 0.0f)
            return;
        Match.BarrierGone(barrier->Team);
        Barriers.erase(barrier);
        ++BarriersBroken;
    }

    std::vector<ArenaBox> _cover;
    std::vector<std::pair<Vec3, Ways>> _ways;
};

}
