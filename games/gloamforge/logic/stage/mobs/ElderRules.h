#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The Elder of the last night. Nothing hurts it. A near look holds it, a far one slows it; unseen it steps through the dark,
/// puts lights out and carries off whoever it reaches. Each broken heart makes it bolder, the last one fells it.
class ElderRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    Mob* Out();
    void Made(Mob& m);
    void Think(Mob& e, float dt);
    bool Rise();
    void End(Mob& e, MobState how);

    void Tick(float dt);
    void NightEnds();
    void Forget() { _id = 0; }
    /// Nothing else moves in the moment when it rises.
    bool JustRose() const;

private:
    enum class Seen
    {
        Not,
        Far,
        Held
    };
    struct RoundWalk
    {
        int Side = 0;    ///< 0: it goes round nothing
        int Elder = 0;
        const CraftPlayer* Quarry = nullptr;
    };

    void Leave(Mob& e);
    float StepEvery() const;
    bool Takes(Mob& e);
    void Step(Mob& e, const CraftPlayer& t);
    void GoRound(Mob& e, const CraftPlayer& t, const Vec3& direction, float step);
    std::optional<Vec3> StepTo(const Mob& e, const Vec3& direction, float step, bool* whole = nullptr);
    void MoveTo(Mob& e, const Vec3& feet);
    std::optional<Vec3> RimSpot(const CraftPlayer* quarry);
    void FindRim();
    bool DarkWay(const Vec3& from, const Vec3& to);
    Seen GazeAt(const Mob& e) const;

    int _id = 0;    ///< of the one that is out
    float _roseAt = 0.0f, _retryAt = 0.0f;
    std::vector<Int2> _rim;
    RoundWalk _round;
};

}
