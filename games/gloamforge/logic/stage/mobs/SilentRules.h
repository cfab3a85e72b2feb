#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Which lights a stalker puts out, and how long that takes.
struct SnuffRules
{
    float Reach, Seconds;
    bool Rods;    ///< also puts out light rods
};

/// The Silent appears behind somebody in the dark, stands still while anyone looks at it, and comes closer in jumps when nobody
/// does. Light keeps it off; later ones put the torches out.
class SilentRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    Mob* Out();
    Mob& Add(const Vec3& feet);
    void Tick(float dt);
    void NightFalls() { _cooldown = _nightElapsed = 0.0f; }
    void Vanish(Mob& sh);
    // What it shares with the Elder
    std::optional<Vec3> StalkerSpot(const Vec3& at, int level, const Cell* butNot = nullptr, bool homeLandOnly = false);
    CraftPlayer* PickTarget(const CraftPlayer* except);
    void LeaveLitTarget(Mob& m, float dt);
    void SnuffLight(Mob& m, const Vec3& from, const SnuffRules& rules, float dt);
    void TakePlayer(CraftPlayer& t, const Mob& by);

private:
    void Think(Mob& sh, float dt);
    std::optional<Vec3> Spot(const CraftPlayer& t, float min, float max);
    bool IsWatched(const Mob& sh) const;
    void Take(CraftPlayer& t, Mob& sh);
    void StepToward(Mob& sh, const CraftPlayer& t);

    float _cooldown = 0.0f;
    float _nightElapsed = 0.0f;
};

}
