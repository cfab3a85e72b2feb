#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

struct Blast
{
    float Radius = 0.0f;
    float Damage = 0.0f;    ///< in the middle; none at one and a half radii
};

/// Explosions, what they leave standing, and the blocks that fall when their hold is gone.
class BlastRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Burst(const Vec3& centre, const Blast& blast, CraftPlayer* by, int mob);
    bool InClearing(const Cell& c) const;
    void LoseBed(const Cell& bed);
    bool Loose(const Cell& c, Block b) const;

private:
    bool Takes(Block b) const;
    void BlowAway(const Cell& c, CraftPlayer* by);
    bool Keeps(const Cell& c) const;
    bool IslesKeeps(const Cell& c, const Vec3& centre);
    void DropLoose(const Cell& around, int reach);
    void HurtAround(const Vec3& centre, float reach, float damage, CraftPlayer* by, int mob);
};

}
