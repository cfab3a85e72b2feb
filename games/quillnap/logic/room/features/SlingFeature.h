#pragma once

#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The one ranged weapon. The room decides from place and facing what a shot hits, among everything there is to hit: parts of
/// the boss, drones, the crates (with the blaster) and pumpkin heads.
class SlingFeature final : public RoomFeature
{
public:
    explicit SlingFeature(EggSim& room);

    /// Hint: the target that the phone aimed at, or negative. `now`: its estimate of the server's time.
    ActionResult Fire(SimPlayer& p, int hint, double now);
    ActionResult Fire(SimPlayer& p, int hint);

private:
    struct Blow
    {
        int Target;    ///< its place in `_targets`
        double Damage;
    };

    void BuildTargets(const SimPlayer& p, bool arena);
    void AimAt(int main, double damage, bool splash);
    void WelcomeFighter(const SimPlayer& p);
    double Dealt(const SlingTarget& target, double damage) const;
    bool Hit(SimPlayer& p, const SlingTarget& target, double damage);

    std::vector<SlingTarget> _targets;
    std::vector<Blow> _hits;    ///< of one shot, the aimed one first
};

}
