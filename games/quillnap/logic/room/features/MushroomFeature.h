#pragma once

#include "games/quillnap/logic/events/MushroomGame.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The memory game at the mushroom ring: watch the mushrooms light up, then step on them in the same order.
class MushroomFeature final : public RoomFeature, public MushroomGame
{
public:
    using RoomFeature::RoomFeature;

    void Tick();

private:
    bool MayStart(const SimPlayer& p) const;
    void Start(SimPlayer& p);
    void ShowRound(double lead);
    void StepOn(SimPlayer& p, const Vec3& at);
    void Lose(SimPlayer& p, int wrong);
    void Win(SimPlayer& p);

    SimRandom _rng = Stream(20);
};

}
