#pragma once

#include <string_view>

/// Why a game server turns a client away or hangs up, as both write it. Others come from the backend: see `Logic::Codes`. What
/// players read about each is in the language tables, under "session.error." and the reason in small letters.
namespace Zuvo::Platform::DisconnectReasons
{

inline constexpr std::string_view LateJoinClosed = "LATE_JOIN_CLOSED";          ///< The match takes no newcomers any more.
inline constexpr std::string_view SignedInElsewhere = "SIGNED_IN_ELSEWHERE";    ///< The player has another connection or another session.
inline constexpr std::string_view NoPeople = "NO_PEOPLE";                       ///< Told to bots when no person is left to play with.
inline constexpr std::string_view Replaced = "REPLACED";                        ///< Told to a bot whose seat a person has taken.
inline constexpr std::string_view Timeout = "TIMEOUT";                          ///< The backend took too long to check the ticket.

}
