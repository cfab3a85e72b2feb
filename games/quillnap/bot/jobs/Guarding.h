#pragma once

#include <map>

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// A bot among other thieves: it locks its farm, runs after whoever robs it, and, if it is a thief itself, robs them.
class Guarding final : public JobFamily
{
public:
    explicit Guarding(EggBotBrain& brain) : JobFamily(brain) {}

    /// Somebody carries off one of its eggs.
    bool DefendNow();
    bool LockNow();
    bool LockStill() const;
    /// For thieves.
    bool SnatchNow();
    bool SnatchStill() const { return ChaseTarget() != nullptr; }
    bool TheftNow();
    bool TheftStill() const;

    /// At the post of its own farm: locks it, or begins anew.
    void PostAct(EggRequest request);
    void ChaseAct();
    void TheftAct();

    void OnPost(EggRequest request, ActionResult result);
    void OnSnatch(ActionResult result);
    void OnTakeEgg(ActionResult result);

private:
    bool Threatened() const;
    bool LockReady() const;
    /// Whom it runs after, while that makes sense; null otherwise.
    const EggAgent* ChaseTarget() const;
    bool RobsUs(const EggAgent& other) const;
    bool IsLeftAlone(const EggAgent& other) const;
    void AvoidFarm(int plot) { _avoidFarm[plot] = _self.Clock + 60.0; }

    std::optional<double> _threatSince;
    uint64_t _chased = 0;                          ///< Client id.
    double _nextSnatch = 0.0;
    std::map<uint64_t, double> _leaveAloneUntil;    ///< By client id.

    double _nextMischief = 0.0, _nextTheftLook = 0.0;
    int _theftAt = -1;                             ///< Plot × 8 + incubator.
    std::array<double, ValleyLayout::PlotCount> _avoidFarm{};
};

}
