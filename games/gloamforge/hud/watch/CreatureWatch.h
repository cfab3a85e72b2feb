#pragma once

#include <bitset>

#include "games/gloamforge/hud/CraftMoment.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"

namespace Zuvo::Games::Gloamforge
{

/// What the creatures around mean for the player: who is about to blow up, who must not be stared at, who comes.
class CreatureWatch
{
public:
    enum class Stare : uint8_t { None, InView, Staring };

    std::optional<Vec3> HisserFusing;    ///< Where it stands.
    bool FlyersOut = false, ListenerOut = false, ListenerNear = false, BlackBoneNear = false;
    Stare Watcher = Stare::None;
    int WatchersNear = 0;             ///< Counted on the far isles only, where they stand everywhere.

    struct Elder
    {
        float Distance;               ///< Over ground.
        bool IsHeldByMe, IsSeenByMe, IsHeld;
        bool IsLoose() const { return !IsHeldByMe && !IsHeld; }
    };
    std::optional<Elder> TheElder;

    /// By `MobKind`: kinds that were met and not yet told of.
    std::bitset<Logic::MobKinds::Count> News;

    /// Five times a second.
    void Look(const CraftMoment& m, CraftMemory& memory);

    static bool IsToldOf(Logic::MobKind kind);

private:
    void See(const CraftMoment& m, const MobNet& mob, const CraftMemory& memory);
    static Stare StareAt(const CraftMoment& m, const Vec3& feet);
    static Elder LookAtElder(const CraftMoment& m, const MobNet& mob);

    struct Seen
    {
        bool Watcher, Wailer, Boar, Roar;
    };
    Seen _seen{};                                        ///< The creatures that the memory speaks of, still at it.
    std::bitset<Logic::MobKinds::Count> _met;
};

}
