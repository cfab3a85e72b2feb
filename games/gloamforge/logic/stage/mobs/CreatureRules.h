#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// How creatures come to be, whose turn it is, and what all hunters share. What is special about a kind stands in mobs/.
class CreatureRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    Mob& New(MobKind kind, const Vec3& feet);
    Mob& Make(MobKind kind, const Vec3& feet, std::optional<Cell> spawner = {});
    Mob& SpawnForTest(MobKind kind, const Vec3& feet, CraftPlayer* target = nullptr);
    void Tick(float dt);
    bool StandsStunned(Mob& m, float dt);
    float InFog(float sight) const;
    /// The nearest player whom it sees or who is close, else the one it was after if they aren't far.
    CraftPlayer* Seek(Mob& m, float sight, float eye);
    /// Whether a blow fell now.
    bool WalkUpAndStrike(Mob& m, CraftPlayer& prey, const Blow& blow, const VoxelPath::Options& route, float dt);

private:
    bool Think(Mob& m, float dt);

    int _nextMob = 1;
};

}
