#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What hurts under ground: lava, soul flame, icicles, and the cages of the dungeons.
class UndergroundRules final : public StageFeature
{
public:
    explicit UndergroundRules(CraftStage& stage);

    void TickLava();
    void TickFlames();
    void TickDungeons(float dt);
    void BreakCage(const CraftPlayer* by, const Cell& c);

private:
    struct CrackedIcicle
    {
        Logic::Cell Cell;
        float FallsAt;
    };
    struct Cage
    {
        Logic::Cell Cell;
        MobKind Kind;
        float SpawnIn;
        bool Broken;
    };

    void Burn(CraftPlayer& p, float& burnsAt, float damage);
    void LavaTakesCreatures();
    void TickIcicles();
    const CraftPlayer* Beneath(const Cell& icicle) const;
    void IcicleFalls(const Cell& c);
    void TickCage(Cage& cage, float dt);
    bool CageAwake(const Cage& cage) const;
    std::optional<Cell> CageSpot(const Cage& cage);

    SimRandom _cageRng = Stream(0x9B05688C2B3E6C1Fu);
    std::vector<CrackedIcicle> _cracked;
    std::vector<Cage> _cages;
};

}
