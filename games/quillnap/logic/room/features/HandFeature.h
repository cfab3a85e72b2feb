#pragma once

#include "games/quillnap/logic/room/HandRules.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Eggs in players' hands: taken from nests, brought home, snatched on the way, stolen out of farms, and sent back. The rules
/// keep it fair: bots never rob people, a farm that can't be saved can't be robbed, and only its owner takes a stolen egg back.
class HandFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    ActionResult Grab(SimPlayer& p, int nest);
    ActionResult TakeEgg(SimPlayer& thief, int plot, int slot);
    // The first reason against it, or Ok. `fromAfar` leaves out where the player stands: they may be on their way
    ActionResult MayGrab(const SimPlayer& p, int nest, double now, bool fromAfar) const;
    ActionResult MayTakeEgg(const SimPlayer& thief, int plot, int slot, double now, bool fromAfar) const;
    /// `extraLag`: seconds that the request waited; its target has moved on meanwhile.
    ActionResult Snatch(SimPlayer& thief, SimPlayer& victim, double extraLag = 0.0);
    /// Into an incubator at home.
    void Deposit(SimPlayer& p);
    void Drop(SimPlayer& p);
    /// Stolen eggs fly home when they take too long.
    void Tick();

private:
    static constexpr double SnatchWaitMax = 0.5;      ///< longest delay of a request that still helps the thief

    void Take(SimPlayer& p, CarriedEgg egg);
    bool ReachedLately(const Vec3& from, const SimPlayer& victim, int nearFarmOf, double extraLag) const;
    template <SimEventKind News>
    void HomeAgain(SimPlayer& carrier);
    void ReturnToSlot(SimPlayer& owner, const CarriedEgg& egg);
};

}
