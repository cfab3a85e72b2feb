#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What each night sends, where it rises, and how the night is cleared.
class NightRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Tick(float dt);
    static MobKind KindFor(const StageSpec& spec, float roll);
    void Clear(bool end);

    void WaitForFirst() { _spawnIn = FirstRiseSeconds; }

private:
    struct Walkers
    {
        int Count;
        float Seconds;    ///< over which they come
    };

    static constexpr float FirstRiseSeconds = 3.0f;

    std::optional<Walkers> WalkersNow() const;
    MobKind RollKind();
    static bool InBudget(const Mob& m);
    void Spawn();
    void SendAway(Mob& m, bool end);

    float _spawnIn = 0.0f;
};

}
