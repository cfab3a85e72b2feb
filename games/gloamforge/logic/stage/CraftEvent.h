#pragma once

#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/stage/Projectile.h"
#include "games/gloamforge/logic/world/Block.h"

namespace Zuvo::Games::Gloamforge::Logic
{

struct CraftPlayer;

enum class StageOutcome : uint8_t { Playing, Victory, Defeat, Aborted };

/// What players can see happen. The numbers travel: append, never reorder. Behind each: whom it concerns, what `Value` says.
/// A creature's event stands where the creature does.
enum class CraftEventKind : uint8_t
{
    Broken,           ///<  0 breaker or none; the block
    Placed,           ///<    placer or none; the block
    Deposited,        ///<    player; crystals
    BeaconLit,        ///<    crystals delivered
    NightFalls,       ///<    the night
    DawnBreaks,       ///<  5 the night
    ZombieRises,
    ZombieHit,         ///<    striker; the creature's kind
    ZombieCrumbles,    ///<    striker or none; the creature's kind
    ZombieAttacks,     ///<    victim; the creature's kind
    PlayerHurt,        ///< 10 victim; health lost
    PlayerDown,
    PlayerTaken,      ///<    victim; crystals lost
    PlayerBack,
    SilentAppears,    ///<    its prey
    SilentGone,       ///< 15
    TorchSnuffed,     ///<    the block, when the Elder did it
    CrystalHidden,
    Victory,          ///<    crystals delivered
    Defeat,           ///<    crystals delivered
    Ate,              ///< 20 eater; the item
    Smelted,          ///<    owner of the job; the recipe
    Crafted,          ///<    crafter; the recipe
    AnimalHurt,       ///<    striker or none; the animal's kind
    AnimalDies,       ///<    striker or none; the animal's kind
    BedSet,           ///< 25 owner
    Starving,         ///<    player; health lost
    Exploded,         ///<    who lit it or none; the radius in tenths of a metre
    Fuse,             ///<    the hisser's prey
    ArrowStruck,      ///<    0 a block, 1 that player, 2 lost, 3 a creature
    WatcherAngry,     ///< 30 its prey
    WatcherBlink,     ///<    where it was
    ChestOpened,      ///<    opener; items that found room
    TntLit,           ///<    who lit it
    SpawnerBroken,    ///<    breaker or none; the kind that it made
    Swoop,            ///< 35 the flyer's prey
    MobBurns,         ///<    the creature's kind
    ArrowShot,        ///<    archer; for a creature's, its id
    LavaBurn,         ///<    victim; health lost
    IcicleCrack,      ///<    who stands below
    IcicleFell,       ///< 40 who was hit; 1 when somebody was
    EarHeard,         ///<    whose sound it was
    Shriek,           ///<    whose sound it was; how many there have been
    ListenerEmerges,
    ListenerRoar,     ///<    its prey
    SonicBoom,        ///< 45 who was struck
    ListenerGone,
    HeartBroken,      ///<    breaker; hearts left
    Lightning,        ///<    who was struck
    WailerWails,
    WailerAims,          ///< 50 its prey
    FireballShot,        ///<    the projectile's kind
    FireballReturned,    ///<    striker; the projectile's kind
    FireballBurst,       ///<    striker; the projectile's kind
    Withered,            ///<    victim
    BoarRush,            ///< 55 its prey
    VoidTook,            ///<    victim; crystals lost
    MobFell,             ///<    the creature's kind
    GatewayUsed,         ///<    traveller; the cell is the gate, the point where they came out
    EchoBlink,           ///<    eater; the cell is the new place, the point the old one
    EyeThrown,           ///< 60 thrower; the cell is the target
    EyeLanded,           ///<    thrower; 0 carried them, 1 lost
    ShellOpens,          ///<    its prey; 1 to shoot, 0 to peek
    OrbSteered,          ///<    the projectile's kind
    Floated,             ///<    victim; tenths of a second
    OrbBroken,           ///< 65 striker; the projectile's kind
    ElderRises,          ///<    its prey
    ElderRoars,          ///<    who broke a heart; hearts left
    ElderFalls,          ///<    who broke the last heart
    ElderGone,
    BeaconWaits,      ///< 70 who brought the last crystal; hearts left
};
static_assert(static_cast<int>(CraftEventKind::BeaconWaits) == 70);

/// What an arrow has met.
enum class ArrowEnd : uint8_t { Block, Player, Nothing, Creature };

/// What an event's `Value` says, by the kinds above. Written by whoever tells the event, it is read here alone.
class EventDetail
{
public:
    constexpr explicit EventDetail(int value) : _value(value) {}

    Logic::Block Block() const { return static_cast<Logic::Block>(_value); }
    MobKind Creature() const { return static_cast<MobKind>(_value); }
    ProjectileKind Missile() const { return static_cast<ProjectileKind>(_value); }
    ArrowEnd Struck() const { return static_cast<ArrowEnd>(_value); }
    int Crystals() const { return _value; }
    int HeartsLeft() const { return _value; }
    int Night() const { return _value; }
    int Shrieks() const { return _value; }
    int ItemsTaken() const { return _value; }
    float BlastRadius() const { return static_cast<float>(_value) / 10.0f; }    ///< metres
    bool NoCrystals() const { return Crystals() == 0; }
    bool EyeArrived() const { return _value == 0; }                           ///< With its thrower.
    bool EyeLost() const { return !EyeArrived(); }
    bool OpensToShoot() const { return _value == 1; }
    /// For texts that show it whatever it counts.
    int Number() const { return _value; }

private:
    int _value;
};

struct CraftEvent
{
    CraftEventKind Kind{};
    const CraftPlayer* Player = nullptr;
    Logic::Cell Cell;
    int Value = 0;
    int Mob = 0;    ///< the creature's or projectile's id
    Vec3 At{};      ///< (0, 0, 0) when the cell says it all

    EventDetail Detail() const { return EventDetail(Value); }
};

}
