#pragma once

#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The nitro race: whoever is mounted at the gate calls it, others join, then it goes through ten rings. A racer is judged by
/// the whole way of a step, so that nobody is too fast for a ring, and several who finish in one step come in fairly.
class RaceFeature final : public RoomFeature, public NitroRace
{
public:
    explicit RaceFeature(EggSim& room) : RoomFeature(room) { _crossings.reserve(RaceRules::MaxRacers); }

    ActionResult Start(SimPlayer& p);
    ActionResult Join(SimPlayer& p);
    bool CanFinish(const SimPlayer& p) const;
    void Drop(Racer& racer, RaceOut why);
    void Tick();

private:
    struct FinishCrossing
    {
        Logic::Racer* Racer;
        float Fraction;    ///< of the step at which the line was crossed
        double At;
    };

    ActionResult MayEnter(const SimPlayer& p) const;
    void Enter(SimPlayer& p);
    SimPlayer* StillIn(Racer& racer);
    void Begin();
    void Run();
    void Judge(SimPlayer& p, Racer& racer);
    void TakePads(SimPlayer& p, const Vec3& from);
    void FinishInOrder();
    void Finish(SimPlayer& p, Racer& racer, double crossedAt);
    void End();

    std::vector<FinishCrossing> _crossings;
};

}
