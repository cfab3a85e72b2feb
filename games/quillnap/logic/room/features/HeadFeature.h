#pragma once

#include "games/quillnap/logic/events/PumpkinHead.h"
#include "games/quillnap/logic/map/Sight.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Pumpkin heads: they roam the dimension, crouch when a player comes near, and jump at where the player stood.
class HeadFeature final : public RoomFeature
{
public:
    explicit HeadFeature(EggSim& room);

    void Tick(float dt);
    void ShotDown(SimPlayer& p, PumpkinHead& head);
    int Alive() const;
    /// In the dimension and free to move: can collect pumpkins and be hit by heads.
    bool RoamsDimension(const SimPlayer& p) const;
    bool PersonNear(const Vec3& at, float range) const;

    std::array<PumpkinHead, 16> All;

private:
    void Move(PumpkinHead& head, int open, float dt);
    void Spawn(PumpkinHead& head, int open);
    void Amble(PumpkinHead& head, float dt);
    SimPlayer* Quarry(const PumpkinHead& head);
    Vec3 LandingFor(const PumpkinHead& head, const Vec3& target) const;
    void Land(PumpkinHead& head);

    SimRandom _rng = Stream(23);
    const DimensionSight _sight;
    std::vector<Vec3> _bodies;    ///< where players stand in the dimension
};

}
