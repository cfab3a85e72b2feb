#pragma once

namespace Zuvo::Games::Quillnap::Logic
{

/// How often each thing has happened since the room was built, for the log at its end. They only grow.
struct RoomTotals
{
    // Nests, thieves, guardians
    int Grabs = 0, Deposits = 0, Snatches = 0, Thefts = 0, FlownHome = 0, RareEggs = 0, InfestedLaid = 0;
    int Catches = 0, TrapsSprung = 0;
    // Hatching
    int Hatches = 0, MonsterHatches = 0, SakuraHatches = 0, LuminousHatches = 0, FracturedHatches = 0, ScrambledHatches = 0,
        ExtinctHatches = 0, SkeletalHatches = 0, SpectralHatches = 0, ZombifiedHatches = 0;
    // The frog and its chests
    int ParasitesFound = 0, FrogFeeds = 0, ChestsOpened = 0;
    // Gifts that wait for an incubator
    int GiftsOwed = 0, OwedPlaced = 0, GiftTickets = 0;
    // Great bloom, butterflies, stars
    int Blooms = 0, CrystalsPlaced = 0, CrystalsTaken = 0;
    int ButterflyBlooms = 0, ButterfliesPlaced = 0, ButterfliesCaught = 0, EssencesMade = 0, PetsEnchanted = 0;
    int StarNights = 0, StarsPlaced = 0, StarsTaken = 0, HillNights = 0;
    // Rifts
    int Rifts = 0, RiftsWon = 0, RiftsFailed = 0, RiftRescales = 0, RiftPaysHeld = 0, PartsBroken = 0, Slams = 0, Sweeps = 0,
        Stuns = 0, TokensGiven = 0, MasteryGifts = 0, RiftEggsMade = 0;
    int MechsWon = 0, MechsFailed = 0, MechPaysHeld = 0, Rockets = 0, Beams = 0, MechSamples = 0, MechPointsGiven = 0,
        DivineDrops = 0;
    int SlingShots = 0, SlingHits = 0, Splashes = 0;
    // Shops, altar, shrine, laboratory
    int AltarOffers = 0, BossBuys = 0, CharmsUsed = 0, ShrineFusions = 0;
    int LabOffers = 0, LabEggsMade = 0, PityTops = 0, ExperimentBuys = 0, BoostersUsed = 0;
    // Drone raids, vault, crates
    int Raids = 0, DronesOut = 0, DronesDowned = 0, Zaps = 0, DronePartsGiven = 0, DroneSamples = 0;
    int LostPartsFound = 0, VaultsOpened = 0, CratesOpened = 0, ChompyEggs = 0;
    // Forest
    int WispSightings = 0, WispMoves = 0, WispBacks = 0, ForestsOpened = 0, TreeEggs = 0, TreesBloomed = 0;
    int MushroomGames = 0, MushroomWins = 0, MushroomMistakes = 0, SecretEggs = 0;
    int LutesFound = 0, LutesPlayed = 0, GuardiansLulled = 0;
    // Mounts, races, boosts
    int MountsMade = 0, MountRides = 0, Unseats = 0;
    int Races = 0, RaceFinishes = 0, RaceOuts = 0, Nitros = 0;
    int Boosts = 0, BoostsEndedByEgg = 0, BoostsEndedByRace = 0, BoostsEndedByTrain = 0, BoostsRefused = 0,
        BoostsRefusedResting = 0;
    // Dimension
    int PortalsIn = 0, PortalsHome = 0, PortalsStation = 0, PortalRefusals = 0, BloodMoons = 0;
    int TicketsSold = 0, Boardings = 0, TrainCarriesDropped = 0, TrainShifts = 0;
    int HeadsSpawned = 0, HeadLunges = 0, HeadStuns = 0, HeadsDowned = 0, CandyGiven = 0;
    int PumpkinCollections = 0, PumpkinsPlaced = 0, PumpkinsTaken = 0, PumpkinEggs = 0, MemoriesFound = 0, EchoEggs = 0;
};

}
