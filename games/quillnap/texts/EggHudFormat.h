#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "base/Math.h"
#include "games/quillnap/logic/economy/HillForms.h"
#include "games/quillnap/logic/economy/Mutations.h"
#include "games/quillnap/logic/economy/Shops.h"
#include "games/quillnap/logic/events/RiftFight.h"
#include "platform/core/Loc.h"

/// How the game writes numbers, times and names. `StatusLines.h` makes whole lines of them, `Reckoning.h` answers
/// what things cost and when they come.
namespace Zuvo::Games::Quillnap::EggHudFormat
{

using Platform::Loc;

/// The key of the shorter text, where there is one and `brief` asks for it: phones have little room.
std::string Brief(const Loc& loc, std::string_view key, bool brief);
/// The parts that aren't empty, as one line.
std::string Joined(const Loc& loc, std::initializer_list<std::string> parts);

// Amounts
/// What a player owns: 12 345 is 12.3 k, never more than there is.
std::string Have(const Loc& loc, double v);
/// What something costs: never less than it does.
std::string Price(const Loc& loc, double v);
std::string Compact(const Loc& loc, double v, bool roundUp);
/// With one decimal below a hundred.
std::string Small(const Loc& loc, double v);
/// A factor, with up to two decimals. The "×" stands in the texts.
std::string Times(const Loc& loc, double v);
/// In the language's digits and with its decimal point.
std::string Digits(const Loc& loc, std::string_view ascii);
std::string Metres(const Loc& loc, float metres);
/// In whole tens, since a way along the road is only roughly known.
int RoadMetres(float metres);
/// Without the sign; a share of 1 is 100.
std::string Percent(const Loc& loc, double share);
/// Rounded up, with hours when there are any.
std::string Clock(const Loc& loc, double seconds);
// Prices in something else than money
std::string Tokens(const Loc& loc, double n);
std::string Samples(const Loc& loc, double n);
std::string Candy(const Loc& loc, double n);

// Names. Whatever lies outside a table gets a general word, or none
std::string SpeciesName(const Loc& loc, int species);
std::string SpeciesName(const Loc& loc, const Logic::Species* species);
/// Nobody knows what is in a monster's egg.
std::string EggName(const Loc& loc, int species, bool isMonster);
std::string RarityName(const Loc& loc, Logic::Rarity rarity);
std::string MutationName(const Loc& loc, Logic::Mutation mutation);
std::string BiomeName(const Loc& loc, int biome);
std::string GuardianName(const Loc& loc, int biome);
std::string TrailName(const Loc& loc, int trail);
std::string BannerName(const Loc& loc, int banner);
std::string LabBannerName(const Loc& loc, int banner);
/// What the farm's shop sells; a negative number is the rebirth.
std::string WareName(const Loc& loc, int item);
std::string BossItemName(const Loc& loc, int item);
std::string ExperimentItemName(const Loc& loc, int item);
std::string BoosterName(const Loc& loc, Logic::BoosterKind kind);
std::string HillFormName(const Loc& loc, Logic::HillForm form);
std::string MemoryName(const Loc& loc, int memory);
/// Where it lies.
std::string MemoryHint(const Loc& loc, int memory, bool brief);
std::string BossName(const Loc& loc, Logic::RiftBoss boss);
/// First, second, third…
std::string Ordinal(const Loc& loc, int place);

}
