#pragma once

#include <cstdint>
#include <string>

#include "base/Math.h"

namespace Zuvo::Games::Scp::Logic
{

/// What happened, in the order of its values on the wire: new kinds go to the end. The player, the anomaly and the place
/// speak for themselves; the value is told where there is one.
enum class SiteEventKind : uint8_t
{
    Breach,          ///< at the anomaly's start
    BlackoutStarts,  ///< value: seconds of it left
    BlackoutEnds,    ///< value: seconds left, as it ends
    PhaseUp,         ///< value: the phase
    DoorOpened,      ///< value: door
    DoorClosed,      ///< value: door
    Picked,          ///< value: `ItemKind`
    FuseIn,          ///< value: fuses delivered
    GateOpens,       ///< value: door
    PlayerTaken,     ///< value: lives left
    PlayerBack,
    PlayerEscaped,
    AnomalyMoved,  ///< value: a cue of the anomaly, or the door it forces
    Victory,       ///< value: players who escaped
    Defeat,        ///< value: 0 time ran out, 1 nobody is left
    Flicker,       ///< value: the phase
    BatteryLow,
    GateCharging,  ///< value: seconds
    Found,         ///< value: `ItemKind`
    DoorBroken,    ///< value: door
    Voice,         ///< value: a random player number
    PlayerPulled,  ///< value: the pocket exit that leads back
    PlayerReturned,
    Repelled,  ///< by a flashlight, or value: doses of acid so far
    Enraged,
    Spawned,   ///< value: `AnomalyKind`
    Infected,  ///< value: seconds until the player turns
    Cured,
    Extinguished,
    Vanished,
    Rang,  ///< value: players who heard the bells
    Haunted,
    Transformed,  ///< value: the `AnomalyKind` it imitates
    Startled,     ///< value: tenths of a second
    Pleased,
    AcidAlarm,  ///< value: acid room
    AcidFlood,  ///< value: acid room
    Submerged,  ///< value: seconds
    Emerged,
    Angered,
    Screamed,
    Glimpsed,   ///< value: how well it is seen
    Wheezing,   ///< value: door
    Paralyzed,  ///< value: door
    Stolen,
    Freed,          ///< value: door
    AiSpoke,        ///< value: line, three to a group
    TeslaCharging,  ///< value: tesla gate
    TeslaFired,     ///< value: tesla gate
    CameraSmashed,  ///< value: camera
    DoorLocked,     ///< value: door
    DoorUnlocked,   ///< value: door
    Rebooted,       ///< value: seconds
    CameraSpotted,  ///< value: camera
    Hid,            ///< value: hide spot; anomaly: who saw it
    Unhid,          ///< value: 1 when forced out
    StaffCall,      ///< value: line
    Sealed,         ///< value: seconds
    Unsealed,
    MaskWhisper,  ///< value: line
    Possessed,
    Collapsed,
    EggLaid,
    EggFrozen,
    EggCrushed,
    Hatched,
    Scorched,
    Footstep,  ///< value: the player's `Stalk`
    Murmur,
    Roused,  ///< value: 1 by a player
    Dormant,
    Leap,  ///< value: a number of its shadow test
    Held,
    Loosed,
    FaceSeen,  ///< value: 0 or 1
    Lunge,
    Fell,
    LedPlaced,  ///< value: landing
    LedGone,    ///< value: landing
    Flood,      ///< value: how many were let loose
    Clung,      ///< value: how many cling to the player
    Swatted,    ///< value: 1 when it was clinging
    Crumbled,
    Photo,  ///< value: 0..2
    Visions,
    Asked,
    Note,      ///< value: note
    Effect,    ///< value: effect
    Answered,  ///< value: 1 for the first answer
    Stung,
    Blasted,  ///< value: tenths of a second
    Spooked,  ///< value: the player's `Nerve`
    Warned,
    Roared,
    BulbsSmashed,   ///< value: cell
    EntranceShut,   ///< value: entrance
    EntranceMoved,  ///< value: entrance
    ChalkDrawn,     ///< value: direction, as `ChalkMark::Dir`
    PreyChanged,
    VolgaFollows,
    VolgaCharges,
    VolgaIdles,  ///< value: house
    VolgaGone,   ///< value: how it vanished
    VolgaBack,
    VolgaDoor,    ///< value: 1 opens, 0 closes
    ChillFormed,  ///< value: cell
    Dispersed,
    Froze,            ///< value: 1 by a chill, 0 by the jar
    FlareLit,         ///< value: flares the player has left
    DotInEye,         ///< value: mirror
    DotJumped,        ///< value: mirror
    MirrorShattered,  ///< value: mirror; anomaly: who lived in it
    Spread,           ///< value: mirror
    DotFled,          ///< value: mirror
    Blinded,
};

/// Something of this step that clients show or play. The host forwards a step's events in their order.
struct SiteEvent
{
    SiteEventKind Kind = SiteEventKind::Breach;
    std::string Player;  ///< empty when it concerns none
    int Value = 0;
    int Anomaly = 0;  ///< 0: none
    Vec3 At{};
};

}
