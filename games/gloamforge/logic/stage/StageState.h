#pragma once

#include <deque>
#include <limits>
#include <list>
#include <string_view>
#include <vector>

#include "games/gloamforge/logic/stage/CraftEvent.h"
#include "games/gloamforge/logic/stage/CraftPlayer.h"
#include "games/gloamforge/logic/stage/Projectile.h"
#include "games/gloamforge/logic/stage/mobs/Mob.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/sky/CraftClock.h"
#include "games/gloamforge/logic/world/StageWorld.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using Platform::Logic::SimRandom;

inline constexpr float Unlimited = std::numeric_limits<float>::max();
inline constexpr float DaylightBelow = 0.5f;    ///< Darkness; less, and night things burn.

/// How a stage stands: its island, the time, who and what is on it, and what has just happened. The stage's features change it;
/// anybody may read it.
class StageState
{
public:
    StageState(const StageSpec& spec, StageWorld world, uint64_t rngSeed);
    StageState(const StageState&) = delete;    // players, creatures and features point at each other
    StageState& operator=(const StageState&) = delete;

    const StageSpec Spec;
    StageWorld Gen;
    VoxelGrid& World() { return Gen.World; }
    const VoxelGrid& World() const { return Gen.World; }
    int Edits = 0;    ///< changes of the island and its light

    float Time = 0.0f;       ///< Seconds since the stage was made. Cooldowns are moments of it.
    float Elapsed = 0.0f;    ///< Seconds since its start, as the day clock reads them.
    ClockReading Now;
    int Needed = 0, Delivered = 0;    ///< crystals
    StageOutcome Outcome = StageOutcome::Playing;
    bool Started = false;
    bool Running() const { return Started && Outcome == StageOutcome::Playing; }

    std::deque<CraftPlayer> Players;    ///< in order of arrival; nobody is ever removed
    std::list<Mob> Mobs;                ///< in order of appearance
    std::vector<Projectile> Projectiles;
    std::vector<CraftEvent> Events;    ///< since the last `ClearEvents`

    /// Chance that several features share. Others have streams of their own, so that a new draw in one never shifts another.
    SimRandom Rng;
    SimRandom IslesRng;

    // The players
    CraftPlayer* Find(std::string_view id);
    /// The player with this id while they can act: alive, on a stage that runs.
    CraftPlayer* Acting(std::string_view id);
    CraftPlayer* NearestAlive(const Vec3& from);
    bool SomeoneWithin(const Vec3& at, float metres) const;
    /// Whether a player or creature is in the cell.
    bool SomeoneIn(const Cell& c) const;
    /// All who are alive. The list is the caller's until the next call.
    std::vector<CraftPlayer*>& Anchors();
    /// The living player at the least distance, within reach. What is costly to ask is asked only of those who are nearer than
    /// the best so far.
    template <typename Distance, typename Fits>
    CraftPlayer* Nearest(const Distance& distance, float reach, const Fits& fits)
    {
        CraftPlayer* nearest = nullptr;
        for (CraftPlayer& p : Players)
        {
            if (!p.Alive())
                continue;
            const float d = distance(p);
            if (d >= reach || !fits(p))
                continue;
            reach = d;
            nearest = &p;
        }
        return nearest;
    }
    template <typename Distance>
    CraftPlayer* Nearest(const Distance& distance, float reach = Unlimited)
    {
        return Nearest(distance, reach, [](const CraftPlayer&) { return true; });
    }
    bool Withering(const CraftPlayer& p) const { return p.Alive() && Time < p.WitherUntil; }
    bool Floating(const CraftPlayer& p) const { return Time < p.FloatUntil; }
    Mob* FindMob(int id);
    static Vec3 MiddleOf(const Mob& m) { return m.Position + Up * (MobKinds::BodyHeight(m.Kind) / 2.0f); }
    /// Whether torches and lamps light a body's middle; a margin makes them reach farther.
    bool LitAt(const Vec3& feet, float margin = 0.0f) const { return Gen.World.InLight(feet + Up, margin); }

    // Telling
    void Emit(CraftEventKind kind, CraftEvent event);
    void EmitMob(CraftEventKind kind, const Mob& m, const CraftPlayer* player = nullptr, int value = 0);
    void EmitPlayer(CraftEventKind kind, const CraftPlayer& p, int value = 0, int mob = 0);
    void EmitCell(CraftEventKind kind, const Cell& c, const CraftPlayer* player = nullptr, int value = 0, int mob = 0);
    void EmitProjectile(CraftEventKind kind, const Projectile& a, const CraftPlayer* player, int value);

private:
    std::vector<CraftPlayer*> _anchors;
};

}
