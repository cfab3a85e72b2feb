#pragma once

#include <cstdint>

namespace Zuvo::Games::Quillnap
{

struct EggEvent;

/// What a bot has achieved: each number is counted when the room says so, by its answer to a request or by what it tells everybody.
struct EggBotTally
{
    // Eggs and the farm
    int Eggs = 0;              ///< Brought home.
    int Stolen = 0;            ///< Eggs among them that came out of other players' farms.
    int Grabs = 0, Hatched = 0, Snatched = 0;
    int Caught = 0;            ///< By guardians.
    int Bought = 0, SakuraBought = 0, Sold = 0, Fused = 0, Reborn = 0, Locks = 0, TrapsPlaced = 0;
    double TrainedSeconds = 0.0;

    // Stalls and what they sell
    int Fed = 0, ChestsOpened = 0, Offered = 0, LabOffered = 0, BossBought = 0, ShopBought = 0;
    int LuminousUsed = 0, CharmsUsed = 0, BoostersUsed = 0;

    // Fights
    int Shots = 0, Dodges = 0;
    int Rifts = 0, MechFought = 0;     ///< In which it hit the boss.
    int MechWon = 0, TokensWon = 0, SamplesWon = 0, Struck = 0;
    int RaidsShot = 0, DroneShots = 0, DronesDowned = 0, DronePartsGot = 0, Zapped = 0;
    int HeadShots = 0, HeadsDowned = 0, Lunged = 0;

    // Things found
    int CrystalsTaken = 0, StarsTaken = 0, ButterfliesCaught = 0, PumpkinsTaken = 0;
    int LostPartsFound = 0, VaultOpened = 0, CratesOpened = 0, MemoriesFound = 0, LuteFound = 0, LutePlays = 0;
    int ShrineFused = 0, EssencesMade = 0, PetsEnchanted = 0;

    // Forest, mounts and race
    int WispReached = 0, TreeEggs = 0, TreeBloomed = 0, MushroomGames = 0, MushroomWins = 0;
    int MountsMade = 0, Rides = 0, Unseated = 0, RacesRun = 0;
    int BestPlace = 0;         ///< In a race; 0 for none.
    int Boosts = 0, BoostsCut = 0;

    // Dimension
    int DimensionTrips = 0, DimensionEggs = 0, CandyWon = 0, TicketsBought = 0, TrainRides = 0, PumpkinEggs = 0;
    int HollowWalks = 0;       ///< Home from there on foot.

    /// Something has happened to the bot.
    void Hear(const EggEvent& e);
};

}
