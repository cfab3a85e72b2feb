#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/net/NetList.h"
#include "games/survival/logic/creatures/AnimalBrain.h"
#include "games/survival/logic/forest/FaunaPlan.h"
#include "games/survival/session/SurvivalNetState.h"
#include "games/survival/session/server/Creature.h"

namespace Zuvo::Games::Survival
{

class SurvivalRoom;

/// An animal. Killed ones come back in the morning.
struct Beast
{
    int Id;
    AnimalSpawn Spawn;
    std::optional<AnimalBrain> Brain;
    Creature Body;

    Vec3 Place() const { return Body.Position(); }
    bool IsLiving() const { return !Body.IsGone() && !Brain->IsDead(); }
};

/// Animals and lost scouts. Minds and rules decide; here they see, walk, bite and fall.
class ForestLife
{
public:
    static constexpr float WatchedWithin = 90;    ///< Metres. Farther from everybody, animals are shown a fifth as often.

    explicit ForestLife(SurvivalRoom& room);

    void Tick(float dt);
    void OnMorning();
    void Publish(NetList<AnimalNetState>& animals, NetList<ScoutNetState>& scouts);

    const std::vector<std::unique_ptr<Beast>>& Beasts() const { return _beasts; }
    Beast* AnimalInReach(const Vec3& from, const Vec3& forward, float range, float& distance);
    void Hit(Beast& beast, const Blow& blow);

    bool HasScout(int scout) const { return scout >= 0 && scout < ScoutPlan::Count && _scouts[static_cast<size_t>(scout)].has_value(); }
    Vec3 ScoutPosition(int scout) const;

    int Misplaced() const { return _misplaced; }    ///< Animals that found no ground.
    int Bites() const { return _bites; }

private:
    void Spawn(const AnimalSpawn& spawn);
    void Think(Beast& beast, float dt);
    void Bite(Beast& beast, int survivorId);
    void LeadScout(int scout);
    Vec3 ScoutStart(int scout) const;
    bool IsWatched(const Vec3& place) const;

    SurvivalRoom& _room;
    Ref<Object> _root;
    SimRandom _random;
    std::vector<std::unique_ptr<Beast>> _beasts;
    std::array<std::optional<Creature>, ScoutPlan::Count> _scouts;
    int _misplaced = 0, _bites = 0;
    int _publications = 0;
};

}
