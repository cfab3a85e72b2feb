#pragma once

#include "platform/core/Arrows.h"

namespace Zuvo::Games::Quillnap
{

struct HudMoment;

using Platform::Way;

/// As one walks: out of a farm, or into one, through its gate, and round the plaza's stalls.
Way WayTo(const HudMoment& m, const Vec3& point);

/// Everything that the HUD points at. What the player can't reach yet is left out: nobody is sent before a closed gate.
struct Ways
{
    Way Home;                       ///< While carrying an egg: to the player's farm, or out of the dimension first.
    Way In;                         ///< From there, as long as they stand outside its gate with the egg.
    Way NextEgg;                    ///< To an egg that is ready to hatch; else, while there is room for one, to a nest in EggBiome.
    int EggBiome = -1;              ///< The farthest one that is open and has eggs: the farther, the better they are. -1: ready at home.
    bool NextIsRare = false;        ///< NextEgg leads to the special egg, as Rare does: it is the better one.
    Way Treadmill;                  ///< To the end where one steps on: for players who haven't got going on it yet, or wait for eggs to hatch.
    Way Belt;                       ///< From there, the way to run: towards its screen.
    Way Road;                       ///< Back to the road, for a player who is lost at the valley's sides.
    Way Rare, Crystal, Rift, Drone, Wisp, Butterfly, Star;
    Way Race;                       ///< The next ring, or the gate before the start.
    Way Pumpkin, TrainDoor;
    Way Portal;                     ///< Out of the space the player is in.
    int StarSeconds = 0;            ///< Until that star has faded.

    /// `before`: those of the last frame.
    static Ways Find(const HudMoment& m, const Ways& before);

    bool operator==(const Ways&) const = default;
};

}
