#pragma once

#include <cstdint>

namespace Zuvo::Games::Quillnap::Logic
{

/// What can happen in a room. The numbers travel to the clients: append, never reorder.
enum class SimEventKind : uint8_t
{
    // Eggs, farms, guardians
    Grabbed, Caught, Snatched, FarmAlarm, Hatched, RareEgg, Trapped, Reborn, Fused, GatePassed, IncubatorsFull,
    NotEnoughMoney, Locked, Alerted, Deposited, Returned, Stolen, Bought, Sold, TrapPlaced, ChaseOver, FlewHome,
    // Great bloom, frog
    BloomStarted, BloomEnded, CrystalTaken, FrogFed, ChestOpened, ParasiteFound, NotEnoughCrystals,
    // Rifts and what they pay for
    RiftWarned, RiftOpened, RiftPhase, PartBroken, SlingShot, Slammed, RiftWon, RiftFailed, TokensWon, MasteryUp,
    HillForm, AltarOffered, ShrineFused, LuminousUsed, CharmOn, CharmOff, BossBought, NotEnoughTokens, RiftEggGiven,
    // Drone raids, vault, crates
    RaidWarned, RaidStarted, DroneDown, Zapped, DronePart, LostPart, RaidEnded, VaultOpened, CrateOpened, ChompyEgg,
    // Laboratory and mech
    LabOffered, PityTop, MechWon, MechFailed, SamplesWon, MechPoint, DivineDrop, BoosterOn, BoosterOff, StockSoldOut,
    ExperimentBought, NotEnoughSamples, LabEggGiven, OwedGiftPlaced,
    // Forest, butterflies, mushrooms, lute
    WispSeen, WispMoved, WispBack, ForestOpened, TreeEgg, TreeBloomed, ButterfliesStarted, ButterfliesEnded,
    ButterflyCaught, EssenceMade, PetEnchanted, MushroomStarted, MushroomShow, MushroomStep, MushroomRound,
    MushroomMistake, MushroomWon, SecretEgg, LuteFound, LutePlayed,
    // Stars, mounts, race
    StarsComing, StarLanded, StarTaken, MountMade, Mounted, Dismounted, Unseated, RaceCalled, RaceJoined, RaceStarted,
    RaceRing, Nitro, RaceFinished, RaceLeft, RaceOver,
    // Dimension
    PortalIn, PortalHome, PortalRefused, CandyEarned, HeadLunge, HeadStunned, HeadDown, BloodMoonRose, BloodMoonSet,
    PumpkinsStarted, PumpkinsEnded, PumpkinTaken, TicketBought, NotEnoughCandy, TrainBoarding, TrainDeparted,
    TrainArrived, Boarded, LeftTrain, PumpkinEggBought, MemoryFound, EchoEgg, PortalStation,
};
inline constexpr int SimEventKinds = static_cast<int>(SimEventKind::PortalStation) + 1;
static_assert(SimEventKinds == 130);

/// What threw a rider off, as `Unseated` reports it.
enum class UnseatCause : uint8_t { Catch, Strike, Zap, Arena, Gone, Lunge };

/// What candy was paid for, as `CandyEarned` reports it.
enum class CandySource : uint8_t { Egg, Head, Pumpkin };

/// The answer to a player's request, sent back as this number. Whatever is not `Ok` has changed nothing.
enum class ActionResult : uint8_t
{
    Ok, TooFar, NotCarrying, Busy, Locked, NoMoney, Full, NotReady, NotOwner, Stunned, Gate, Max, Empty, Immune,
    Cooldown, Unknown, LastPet, NoMatch, NotHere, NotAllowed, NoTraps, TrapsOut, LeftForPeople, Self, Unsaved,
    NoCrystals, NoParasites, NoChest, NoIncubator, NotInArena, HandsFull, Reloading, NoTokens, TooCommon, SamePet,
    NoItem, AlreadyLuminous, NoDivines, FarmLoading, NoSamples, SoldOut, NoParts, SameEgg, NoNet, NoButterflies,
    NoEssence, AlreadyEnchanted, NoStar, MountsFull, NoMount, NotMounted, InArena, MountCooldown, RaceOn,
    RaceCooldown, NotJoining, Racing, NoLute, LuteCooldown, ShrineShut, NoBloom, TooSlow, NoCandy, NoTicket,
    NotBoarding, NoSeat, OnTrain, BoostResting,
};
static_assert(static_cast<int>(ActionResult::BoostResting) == 67);

}
