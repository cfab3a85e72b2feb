#pragma once

#include <initializer_list>
#include <string_view>

/// What the leader of a clan chooses among. Players read each in the language tables, under "clan.emblem." and "clan.policy.".
namespace Zuvo::Platform::Logic::ClanWords
{

inline constexpr std::initializer_list<std::string_view> Emblems = {"lantern", "moon", "raven", "pumpkin", "ghost", "owl", "candle", "compass"};
inline constexpr std::initializer_list<std::string_view> JoinPolicies = {"OPEN", "REQUEST", "INVITE_ONLY"};

}
