#pragma once

#include "games/quillnap/logic/economy/Mutations.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct HatchRoll
{
    Logic::Mutation Mutation;
    double Size;

    bool Huge() const { return Size >= 1.3; }
};

/// What an egg holds and what hatches from it. Each roll takes the same number of draws whatever comes out, so that a room's
/// streams stay in step.
namespace EggRolls
{

using Platform::Logic::SimRandom;

inline constexpr double NestWeights[] = {30, 30, 14, 14, 7, 3, 1.5, 0.5};
inline constexpr int FirstRareSlot = 4;
inline constexpr double NightRareFactor = 1.5;
inline constexpr int MonsterPools[] = {7, 5, 4};    ///< biomes
inline constexpr double InfestedChance = 0.06;
inline constexpr double RareLegendary = 0.55, RareMythic = 0.39, RareDivine = 0.055, RareSecret = 0.005;
inline constexpr double HugeChance = 0.02;
inline constexpr double SizeMin = 0.85, SizeMax = 1.15, HugeMin = 1.3, HugeMax = 1.6;

// The eight slots of a nest
double Weight(int slot, bool night);
double Chance(int slot, bool night);
int NestSlot(double u, bool night);

/// One draw. The form matters on the hill only.
const Species& NestEgg(SimRandom& rng, int biome, bool night, HillForm form = HillForm::Light);
/// One draw: whether a parasite sits in a nest egg.
bool Infested(SimRandom& rng);
/// Two draws.
const Species& MonsterEgg(SimRandom& rng);
/// The cycle's rare egg, for a biome of the valley. Two draws.
const Species& RareEgg(SimRandom& rng, int biome, HillForm form = HillForm::Light);

// One draw each
const Species& RiftEgg(SimRandom& rng, int banner);
const Species& LabEgg(SimRandom& rng, int banner, int pity);
const Species& ExtinctEgg(SimRandom& rng);
const Species& PumpkinEgg(SimRandom& rng);

/// Ordinary mutation and size. Three draws.
HatchRoll Hatch(SimRandom& rng, bool night, double luck = 1.0);
/// The mutation that an egg's origin may give. Three draws.
Mutation Special(SimRandom& rng, const Mutations::Origin& origin, double luck = 1.0);
/// Both, each from its own stream; a special mutation takes the place of the ordinary one.
HatchRoll Hatch(SimRandom& rng, SimRandom& special, bool night, const Mutations::Origin& origin, double luck = 1.0);
double RoundSize(double size);

// One draw each, taken whether or not it can win
bool Skeletal(SimRandom& rng, double luck = 1.0);
bool Spectral(SimRandom& rng, bool night, double luck = 1.0);
bool Zombified(SimRandom& rng, double luck = 1.0);

}

}
