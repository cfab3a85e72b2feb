#pragma once

#include <span>

#include "games/mystery/logic/StationPlan.h"
#include "games/mystery/session/MysteryWire.h"

namespace Zuvo::Games::Mystery
{

/// Somebody who is seen, or the statue of somebody.
struct Figure
{
    int Seat;
    Vec3 Position;
};

/// What players could do from where they stand; −1 for nothing.
struct Reach
{
    int Spot = -1;      ///< Its number in the station's plan.
    int Statue = -1;    ///< The seat of the player who was frozen.
    int Victim = -1;    ///< The seat of the player whom this saboteur could freeze now.

    /// For the viewer of that view.
    static Reach From(const Vec3& place, const MysteryViewNet& v, std::span<const Figure> people, std::span<const Figure> statues);

    /// Somebody, whoever it is.
    static bool CanFreeze(const MysteryViewNet& v);
    /// If only they stood near enough.
    static bool CouldFreeze(const MysteryViewNet& v, int seat);
    /// The viewer has something to do there.
    static bool IsOpen(const MysteryViewNet& v, const Logic::Spot& spot);
};

}
