#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Animals graze about their home while somebody is near, stare at players in the dark, and run when hurt.
class AnimalRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Come();
    Mob& Add(MobKind kind, const Vec3& feet);
    void Tick(float dt);
    void Strike(CraftPlayer& p, Mob& m, float damage);

    void Blasted(Mob& m, float damage, const Vec3& centre, CraftPlayer* by);
    void Falls(Mob& m, CraftPlayer* by);

private:
    void Graze(Mob& m, float dt);
    bool OffLeash(const Cell& c) const;
    void RunFrom(Mob& m, float dt);
    void StareAbout(Mob& m, float dt);

    Vec3 _leashHome{};    ///< of the animal whose way is being searched
    const CellRule _offLeash = [this](const Cell& c) { return OffLeash(c); };
    const VoxelPath::Options _graze{.Avoid = _offLeash, .MaxNodes = 300, .MaxDrop = 1};
    const VoxelPath::Options _grazeBack{.Avoid = OffLava(), .MaxNodes = 300, .MaxDrop = 1};
};

}
