#pragma once

#include <cstdint>
#include <string>

#include "base/Math.h"
#include "games/scp/logic/AnomalyKind.h"
#include "games/scp/logic/match/SiteRecords.h"

namespace Zuvo::Games::Scp::Logic
{

/// What happened, in the order of its values on the wire: new kinds go to the end. The player, the anomaly and the place
/// speak for themselves; the value is told where there is one.
enum class SiteEventKind : uint8_t
{
    Breach,            ///< at the anomaly's start
    BlackoutStarts,    ///< value: seconds of it left
    BlackoutEnds,      ///< value: seconds left, as it ends
    PhaseUp,           ///< value: the phase
    DoorOpened,        ///< value: door
    DoorClosed,        ///< value: door
    Picked,            ///< value: `ItemKind`
    FuseIn,            ///< value: fuses delivered
    GateOpens,         ///< value: door
    PlayerTaken,       ///< value: lives left
    PlayerBack,
    PlayerEscaped,
    AnomalyMoved,    ///< value: a cue of the anomaly, or the door it forces
    Victory,         ///< value: players who escaped
    Defeat,          ///< value: 0 time ran out, 1 nobody is left
    Flicker,         ///< value: the phase
    BatteryLow,
    GateCharging,    ///< value: seconds
    Found,           ///< value: `ItemKind`
    DoorBroken,      ///< value: door
    Voice,           ///< value: a random player number
    PlayerPulled,    ///< value: the pocket exit that leads back
    PlayerReturned,
    Repelled,    ///< by a flashlight, or value: doses of acid so far
    Enraged,
    Spawned,     ///< value: `AnomalyKind`
    Infected,    ///< value: seconds until the player turns
    Cured,
    Extinguished,
    Vanished,
    Rang,    ///< value: players who heard the bells
    Haunted,
    Transformed,    ///< value: the `AnomalyKind` it imitates
    Startled,       ///< value: tenths of a second
    Pleased,
    AcidAlarm,    ///< value: acid room
    AcidFlood,    ///< value: acid room
    Submerged,    ///< value: seconds
    Emerged,
    Angered,
    Screamed,
    Glimpsed,     ///< value: 1 by a straight look
    Wheezing,     ///< value: door
    Paralyzed,    ///< value: door
    Stolen,
    Freed,            ///< value: door
    AiSpoke,          ///< value: line, three to a group
    TeslaCharging,    ///< value: tesla gate
    TeslaFired,       ///< value: tesla gate
    CameraSmashed,    ///< value: camera
    DoorLocked,       ///< value: door
    DoorUnlocked,     ///< value: door
    Rebooted,         ///< value: seconds
    CameraSpotted,    ///< value: camera
    Hid,              ///< value: hide spot; anomaly: who saw it
    Unhid,            ///< value: 1 when forced out
    StaffCall,        ///< value: line
    Sealed,           ///< value: seconds
    Unsealed,
    MaskWhisper,    ///< value: line
    Possessed,
    Collapsed,
    EggLaid,
    EggFrozen,
    EggCrushed,
    Hatched,
    Scorched,
    Footstep,    ///< value: the player's `Stalk`
    Murmur,
    Roused,    ///< value: 1 by a player
    Dormant,
    Leap,    ///< value: 0, or one more than the number of the player whose flashlight threw the shadow
    Held,
    Loosed,
    FaceSeen,    ///< value: 1 behind the player, 0 below
    Lunge,
    Fell,
    LedPlaced,    ///< value: landing
    LedGone,      ///< value: landing
    Flood,        ///< value: how many were let loose
    Clung,        ///< value: how many cling to the player
    Swatted,      ///< value: 1 when it was clinging
    Crumbled,
    Photo,    ///< value: 0..2
    Visions,
    Asked,
    Note,        ///< value: note
    Effect,      ///< value: effect
    Answered,    ///< value: 1 for the first answer
    Stung,
    Blasted,    ///< value: tenths of a metre that it reaches
    Spooked,    ///< value: the player's `Nerve`
    Warned,
    Roared,
    BulbsSmashed,     ///< value: cell
    EntranceShut,     ///< value: entrance
    EntranceMoved,    ///< value: entrance
    ChalkDrawn,       ///< value: direction, as `ChalkMark::Dir`
    PreyChanged,
    VolgaFollows,
    VolgaCharges,
    VolgaIdles,    ///< value: house
    VolgaGone,     ///< value: 1 into the lake, 0 into the forest
    VolgaBack,
    VolgaDoor,      ///< value: 1 opens, 0 closes
    ChillFormed,    ///< value: cell
    Dispersed,
    Froze,              ///< value: 1 by a chill, 0 by the jar
    FlareLit,           ///< value: flares the player has left
    DotInEye,           ///< value: mirror
    DotJumped,          ///< value: mirror
    MirrorShattered,    ///< value: mirror; anomaly: who lived in it
    Spread,             ///< value: mirror
    DotFled,            ///< value: mirror
    Blinded,
};

/// The number that comes with an event, read by what it means. `SiteEventKind` tells which meaning each kind gives it.
class SiteEventValue
{
public:
    constexpr SiteEventValue(int number = 0) : _number(number) {}
    /// The bare number, for the wire and for texts that show it whatever it means.
    constexpr int Number() const { return _number; }

    // Which one
    ItemKind Item() const { return static_cast<ItemKind>(_number); }
    AnomalyKind Shape() const { return static_cast<AnomalyKind>(_number); }
    int House() const { return _number; }
    int Landing() const { return _number; }
    int Line() const { return _number; }      ///< The text that somebody says.
    int Note() const { return _number; }      ///< The note that the yarn plays.
    int Effect() const { return _number; }    ///< What follows the yarn's tune: a `YarnTraits::Effect`.
    int Photo() const { return _number; }     ///< What the photo shows: a `MaloTraits::Photo`.

    // How much
    int Seconds() const { return _number; }
    float ReactSeconds() const { return static_cast<float>(_number) / 10.0f; }    ///< Seconds that a startled player has to scream.
    float Reach() const { return static_cast<float>(_number) / 10.0f; }           ///< Metres that a blast reaches.
    int Phase() const { return _number; }
    int Lives() const { return _number; }      ///< Lives that the team has left.
    int Players() const { return _number; }    ///< How many players escaped, or heard the bells.
    int Steps() const { return _number; }      ///< Steps by which the woods have closed in on the player.

    // Whether
    bool ByPlayer() const { return _number == 1; }       ///< A player woke it, not the light.
    bool ByChill() const { return _number == 1; }        ///< A cloud froze the player, not the fog.
    bool ByFlashlight() const { return _number > 0; }    ///< A player's flashlight threw the shadow, not a lamp.
    bool Straight() const { return _number == 1; }       ///< The player looked straight at it.
    bool Forced() const { return _number == 1; }         ///< The player couldn't hide any longer.
    bool Behind() const { return _number == 1; }         ///< The face is behind the player, not below.
    bool Clinging() const { return _number == 1; }       ///< The potling clung to a player.
    bool First() const { return _number == 1; }          ///< It is the player's first answer; any other is a lie.
    bool Opens() const { return _number == 1; }          ///< The car's door opens; otherwise it shuts.
    bool IntoLake() const { return _number == 1; }       ///< The car sank in the lake.
    bool NobodyLeft() const { return _number == 1; }     ///< Nobody was left; otherwise time ran out.

private:
    int _number;
};

/// Something of this step that clients show or play. The host forwards a step's events in their order.
struct SiteEvent
{
    SiteEventKind Kind = SiteEventKind::Breach;
    std::string Player;    ///< empty when it concerns none
    SiteEventValue Value;
    int Anomaly = 0;    ///< 0: none
    Vec3 At{};
};

}
