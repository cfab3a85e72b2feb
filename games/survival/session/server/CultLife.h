#pragma once

#include <memory>
#include <vector>

#include "engine/net/NetList.h"
#include "games/survival/logic/creatures/CultBrain.h"
#include "games/survival/logic/forest/ShrinePlan.h"
#include "games/survival/session/SurvivalNetState.h"
#include "games/survival/session/server/Creature.h"

namespace Zuvo::Games::Survival
{

class SurvivalRoom;

/// A cultist: a guard of the shrine, or one of a night's raid.
struct Keeper
{
    int Id;
    CultKind Kind;
    Vec3 Post;
    int RaidNight;    ///< 0 for guards.
    std::optional<CultBrain> Brain;
    Creature Body;

    Vec3 Place() const { return Body.Position(); }
    bool IsLiving() const { return !Body.IsGone() && !Brain->IsDead(); }
};

/// The Rarezirures: the shrine's guards, and raiders who march on the camp at night, beat on barricades and throw
/// orbs.
class CultLife
{
public:
    static constexpr float OrbRadius = 0.9f;         ///< Metres around where it lands.
    static constexpr float BarricadeReach = 2.4f;
    static constexpr float BarricadeNoise = 10;
    static constexpr int MaxId = 30000;              ///< Then ids begin anew.

    explicit CultLife(SurvivalRoom& room);

    void Tick(float dt);
    void OnMorning();
    void Publish(NetList<CultNetState>& cultists, NetList<OrbNetState>& orbs);

    const std::vector<std::unique_ptr<Keeper>>& Keepers() const { return _keepers; }
    Keeper* InReach(const Vec3& from, const Vec3& forward, float range, float& distance);
    void Hit(Keeper& keeper, const Blow& blow);

    /// For the log.
    struct
    {
        int Raids = 0, OrbsThrown = 0, OrbHits = 0, Blows = 0, Misplaced = 0;
    } Counts;

private:
    struct Orb
    {
        int Id;
        Vec3 From, To;
        float Speed, Damage;
        float Left;    ///< Seconds.
    };

    bool Spawn(CultKind kind, const Vec3& place, int raidNight);
    void StartRaid();
    void WatchRaid();
    void Think(Keeper& keeper, float dt);
    void Obey(Keeper& keeper, const CultCommand& command);
    void FlyOrbs(float dt);
    static int Next(int& id) { return std::exchange(id, id >= MaxId ? 1 : id + 1); }

    SurvivalRoom& _room;
    Ref<Object> _root;
    SimRandom _random;
    const ShrineSpec _shrine;
    std::vector<std::unique_ptr<Keeper>> _keepers;
    std::vector<Orb> _orbs;
    int _nextKeeper = 1, _nextOrb = 1;
    int _raidNight = 0;    ///< The night of the last raid.
    bool _raidIsOpen = false;
};

}
