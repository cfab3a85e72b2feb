/*
 * Prepares farms at different stages of the game and sends eight bots into a valley with them, so
 * that jobs which normally take long to reach can begin at once. The farms build on one another:
 * Runner changes a fresh farm, Champion changes Runner, and several others start from Champion, so
 * a change to either reaches many bots. The user ids given in Invite matter, because the Director
 * finds some of the players by them.
 */
#pragma once

#include <ctime>

#include <gtest/gtest.h>

#include "games/quillnap/bot/BotValley.h"
#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"

namespace Zuvo::Games::Quillnap::Testing
{

// Farms that have come to where certain jobs begin

inline FarmState Runner(double speed)
{
    FarmState farm = FarmState::Fresh();
    farm.Speed = speed;
    return farm;
}

inline void AddPets(FarmState& farm, const Species& species, int biome, int count)
{
    for (int i = 0; i < count; ++i)
        farm.Pets.push_back({.Id = farm.NextPetId++, .S = std::string(species.Id), .B = biome});
}

/// Fast enough for the whole valley.
inline FarmState Champion()
{
    FarmState farm = Runner(1e11);
    farm.Money = 1e9;
    farm.Treadmill = Economy::MaxTreadmill;
    // Sets one bit for each trail: three trails would give (1 << 3) - 1 = 7.
    farm.Trails = (1 << Economy::TrailCount) - 1;
    farm.Pen = 3;
    farm.Incubators = 4;
    return farm;
}

/// Somebody who can afford to begin anew, but for the biome that they still have to see.
inline FarmState Restless()
{
    FarmState farm = Runner(60'000);
    farm.Money = 3e6;
    farm.BestBiome = 1;
    return farm;
}

/// Stays on the treadmill, and has eggs that are worth stealing.
inline FarmState Athlete()
{
    FarmState farm = Champion();
    farm.Speed = ValleyLayout::GateOf(6);
    farm.Incubators = Economy::MaxIncubators;
    // One egg in each incubator, due 20 minutes after the farm is made.
    for (int slot = 0; slot < farm.Incubators; ++slot)
        farm.Eggs.push_back({.Slot = slot, .S = std::string(SpeciesCatalog::Slot(5, 5).Id), .B = 5, .Ready = std::time(nullptr) + 1200});
    return farm;
}

inline FarmState Burglar()
{
    FarmState farm = Runner(20'000);
    farm.Incubators = Economy::MaxIncubators;
    return farm;
}

inline FarmState Trader()
{
    FarmState farm = Runner(20'000);
    farm.Items.Tokens = 300;
    farm.Items.Samples = 1000;
    farm.Items.Parasites = Economy::FrogFeed;
    // Twelve pets of one species, in the biome whose number also picks the species.
    AddPets(farm, SpeciesCatalog::Slot(1, 4), 1, 12);
    return farm;
}

/// All incubators hold common eggs, which take for ever.
inline FarmState Chemist()
{
    FarmState farm = Runner(300);
    farm.Incubators = LabRules::EggsOffered;
    // Ready counts Unix seconds, and four billion lies in the year 2096, so no egg gets ready and
    // every slot stays taken.
    for (int slot = 0; slot < farm.Incubators; ++slot)
        farm.Eggs.push_back({.Slot = slot, .S = std::string(SpeciesCatalog::Slot(0, 0).Id), .Ready = 4'000'000'000});
    return farm;
}

/// Has brought the tree its eggs.
inline FarmState Forester()
{
    FarmState farm = Champion();
    farm.Forest = farm.Blaster = true;
    farm.Tree = EnchantedTree::EggsNeeded;
    return farm;
}

inline FarmState Collector()
{
    FarmState farm = Champion();
    farm.Forest = farm.Net = true;
    farm.Tree = EnchantedTree::Bloomed;
    farm.LostParts = VaultRules::AllLostParts;
    farm.Items.DroneParts = VaultRules::DronePartsNeeded;
    // Enough for two essences.
    farm.Items.Butterflies = 2 * EnchantRules::ButterfliesPerEssence;
    AddPets(farm, SpeciesCatalog::Archon, ValleyLayout::HillBiome, 1);
    AddPets(farm, SpeciesCatalog::Burner, ValleyLayout::HillBiome, 1);
    return farm;
}

inline FarmState Traveller()
{
    FarmState farm = Champion();
    farm.Items.Stars = 1;
    farm.Items.Candy = 2 * GiantPumpkin::Price;
    AddPets(farm, SpeciesCatalog::Slot(0, 0), 0, 3);
    return farm;
}

/// Eight bots, for each job one who is ready for it.
inline void Invite(BotValley& valley, std::optional<NetConditions> network = {})
{
    valley.AddBot("traveller", Traveller(), {}, network);
    valley.AddBot("thief", Burglar(), {"-zuvo-bot-thief"}, network);
    valley.AddBot("restless", Restless(), {"-zuvo-bot-rebirth", "-zuvo-bot-thief"}, network);
    valley.AddBot("trader", Trader(), {}, network);
    valley.AddBot("chemist", Chemist(), {}, network);
    valley.AddBot("forester", Forester(), {"-zuvo-bot-vault"}, network);
    valley.AddBot("collector", Collector(), {}, network);
    valley.AddBot("athlete", Athlete(), {}, network);
    // Waits up to 60 simulated seconds until every bot has a brain, because callers read Self
    // afterwards.
    ASSERT_TRUE(valley.Until([&] { return std::ranges::all_of(valley.Bots, &BotPlayer::IsHere); }, 60));
}

}
