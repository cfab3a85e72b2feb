#pragma once

#include <unordered_set>

#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// What the clock wakes: crystals, hearts and cages. It also says how far torches reach tonight.
class Sleepers final : public IslandDetail
{
public:
    explicit Sleepers(IslandView& view);

    int AwakeCrystals() const { return static_cast<int>(_awake.size()); }
    /// On the ground, whatever their height.
    int AwakeCrystalsWithin(const Vec3& at, float reach) const;

    void Removed(const Logic::Cell& cell, Logic::Block block) override;
    void Update() override;

private:
    bool IsAsleep(const Logic::Cell& cell) const;
    void WakeCrystals(const Logic::ClockReading& clock);
    void WakeHearts(bool awake);

    std::unordered_set<Logic::Cell> _awake;    ///< crystals
    Every _check;
};

}
