#pragma once

#include <deque>

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// How a bot aims and shoots, whatever the target. Targets are those of `SlingTargets`.
class Slingshot final : public JobFamily
{
public:
    explicit Slingshot(EggBotBrain& brain) : JobFamily(brain) {}

    /// From where it stands: turns to it, and shoots once the server has seen that too.
    void AimAndFire(int target, const Vec3& aim);
    /// While it walks: only what happens to lie ahead and not too far off.
    void FireOnTheWay(int target, const Vec3& aim, float nearest, float farthest);
    /// A new target has to be aimed at anew.
    void Unaim() { _aimedSince.reset(); }

    /// Seconds that it takes to shoot something down.
    double SecondsToDown(double share, double fullHp) const;
    void OnFire(ActionResult result);
    int CrateHits = 0;    ///< Since the crate was chosen.

private:
    /// A shot whose answer is due.
    struct Shot
    {
        int Target;
        int Event;    ///< Number of the rift or raid.
        bool AtMech;
    };

    void Fire(int target);
    /// Seconds between shots. A bot that stands by for people shoots less often, so that something is left when they come.
    double Pace() const;

    std::optional<double> _aimedSince;
    double _nextShot = 0.0;
    std::deque<Shot> _shots;
    int _lastRift = -1, _lastRaid = -1;    ///< That it has shot in.
};

}
