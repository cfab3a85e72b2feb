#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "games/vantorbel/logic/ClashArena.h"

/// The five arenas, and what has the same size in all of them. Metres.
namespace Zuvo::Games::Vantorbel::Logic::ClashArenas
{

inline constexpr float CoreRadius = 1.4f;
inline constexpr float CoreHeight = 3.2f;
inline constexpr float SpawnRadius = 4.5f;
inline constexpr float ShardRadius = 2.6f;        ///< How near to a shard fighters gain energy.
inline constexpr float WellRadius = 4.0f;
inline constexpr float CoreClearance = 6.0f;      ///< How far barriers keep from the enemy's core.
inline constexpr float BotCoreStandoff = 14.0f;

inline constexpr std::string_view GraveyardId = "vantorbel.graveyard";
inline constexpr std::string_view HarborYardId = "vantorbel.harbor-yard";
inline constexpr std::string_view FoundryId = "vantorbel.foundry";
inline constexpr std::string_view IceFortId = "vantorbel.ice-fort";
inline constexpr std::string_view RooftopsId = "vantorbel.rooftops";

/// The graveyard first: players for whom there is no other arena play there.
const std::vector<ClashArena>& All();
/// None for an unknown id.
const ClashArena* ById(std::string_view id);

/// The sound id of its music; empty for an arena without any.
std::string Song(const ClashArena& arena);

}
