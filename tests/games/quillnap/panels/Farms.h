#pragma once

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/room/SimPlayer.h"

namespace Zuvo::Games::Quillnap::Testing
{

inline int AddPet(FarmState& farm, const Species& species, int star = 0, Mutation mutation = Mutation::None, bool inPen = false)
{
    farm.Pets.push_back({.Id = farm.NextPetId++, .S = std::string(species.Id), .B = species.Special() ? 7 : species.Biome,
                         .M = static_cast<int>(mutation), .Z = star > 1 ? 1.6 : 1.0, .St = star, .Eq = inPen});
    return farm.Pets.back().Id;
}

inline void AddEgg(FarmState& farm, int slot, const Species& species, double readyAt, EggKind kind = EggKind::Nest, bool luminous = false)
{
    farm.Eggs.push_back({.Slot = slot, .S = std::string(species.Id), .B = species.Special() ? 0 : species.Biome,
                         .Ready = static_cast<int64_t>(readyAt), .K = static_cast<int>(kind), .Lum = luminous});
}

/// Somebody who has played for weeks: some of everything.
inline void MakeRich(SimPlayer& p)
{
    FarmState& farm = p.Farm;
    farm.Money = 4.56e12;
    farm.Speed = 8e11;
    farm.Treadmill = 9;
    farm.Trails = 0x3FF;
    farm.Pen = 8;
    farm.Incubators = 8;
    farm.Lock = 1;
    farm.Traps = 7;
    farm.Rebirths = 3;
    farm.BestBiome = 9;
    farm.Sakura = farm.Forest = farm.Net = farm.Lute = farm.Blaster = true;
    farm.Tree = 4;
    farm.Mastery = 12;
    farm.MechPoints = 7;
    farm.LabPity = 24;
    farm.Chompy = 7;
    farm.Echo = 7;
    farm.Items = {.Crystals = 214, .Parasites = 9, .Chests = 2, .Tokens = 1312, .Potions = 3, .Charms = 2, .Luminous = 1, .RiftEggs = 1,
                  .Samples = 2875, .SpeedBoosts = 4, .LuckBoosts = 2, .Serums = 1, .LabTickets = 1, .Butterflies = 31, .Essences = 2,
                  .Stars = 1, .Candy = 2310, .Tickets = 2};
    farm.Owed = {std::string(SpeciesCatalog::WhiskEternal.Id), std::string(SpeciesCatalog::GlimmerCricket.Id)};

    for (int i = 0; i < 11; ++i)
        AddPet(farm, SpeciesCatalog::Slot(9 - i / 3, 7 - i % 3), i % 4, static_cast<Mutation>(i), true);
    for (int i = 0; i < 3; ++i)
        AddPet(farm, SpeciesCatalog::Slot(4, 5));
    AddPet(farm, SpeciesCatalog::Aetheron);
    for (const Species* mount : {&SpeciesCatalog::StormGolem, &SpeciesCatalog::Slot(6, 4)})
        farm.Mounts.push_back({.Id = farm.NextPetId++, .S = std::string(mount->Id), .B = 6, .St = 1});
    for (int i = 0; i < SpeciesCatalog::Count; ++i)
        if (i < 40 || i % 3 != 0)
            farm.Index.emplace_back(SpeciesCatalog::All[i].Id);
    p.Recount();
}

}
