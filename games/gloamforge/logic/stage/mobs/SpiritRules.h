#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The flame spirit hovers about its cage, rises as it takes aim, and throws three bolts of fire.
class SpiritRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Made(Mob& m);
    void Think(Mob& m, float dt);

private:
    void Volley(Mob& m, const CraftPlayer* quarry, float dt);
    CraftPlayer* Quarry(Mob& m);
    bool Fits(const Vec3& feet) const;
    std::optional<Vec3> HoverAt(const Cell& c, float height) const;
    void HoverTo(Mob& m, const Vec3& feet);
    void NewHover(Mob& m);
    void Drift(Mob& m, float dt);
    void Lift(Mob& m, float dt);
};

}
