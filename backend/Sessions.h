#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/Core.h"
#include "platform/records/AccountRecords.h"
#include "platform/records/SessionRecords.h"

namespace Zuvo::Backend
{

/// Matches and social spaces, from the moment a worker is chosen until it closes, and who has a seat in them.
///
/// ALLOCATING (the worker loads) → LOBBY (it is ready, tickets are out) → RUNNING → ENDING → CLOSED.
/// A seat: EXPECTED (has a ticket) → CONNECTED ⇄ DISCONNECTED → LEFT.
namespace Sessions
{

struct Seat
{
    std::string Session, Game, Map, Status, Privacy, State;
    std::optional<std::string> RoomCode;
    std::optional<int64_t> Deadline;
    bool Came = false;    ///< Was in before, so joining is coming back.
};

/// Somebody on the way into a match.
struct Guest
{
    std::string User;
    std::optional<std::string> Party;
    std::string Platform, Input;
    bool IsBot = false;
};

/// Where the user is, or is going. While a new match still loads, a social space comes first.
std::optional<Seat> SeatOf(Database& db, const std::string& user);
ActivityDto Activity(Core& core, const std::string& user);
bool HasSeat(Database& db, const std::string& session, const std::string& user);
/// For people: bots make room. 0 when nobody may join any more. A seat that `comer` has there already doesn't count as taken.
int FreeSeats(Database& db, const std::string& session, const std::string& comer = {});
inline bool IsOpen(Database& db, const std::string& session, const std::string& comer = {}) { return FreeSeats(db, session, comer) > 0; }
/// In somebody's own place one seat stays free for the owner. Whoever asks is the last of the guests.
bool HasRoomFor(Database& db, const std::string& session, const std::vector<Guest>& guests);
int PeopleAmong(const std::vector<Guest>& guests);
/// How many are there, bots included, or should come, or come back, any moment.
int PresentPlayers(Core& core, const std::string& session);

/// Whose house, island or camp the map is; empty for all others.
std::string OwnerOf(std::string_view map);
/// There is only one of these places: whoever goes there meets whoever is there.
inline bool IsUnique(std::string_view map) { return !OwnerOf(map).empty(); }

/// How long a seat waits for somebody whose line dropped.
inline int64_t ReconnectLimit(const Game& game) { return std::max(5, game.ReconnectSeconds) * Second; }

/// The last seat is taken, or one is free again: it decides whether others of a player's party may follow into the match.
void TellParties(Core& core, const std::string& session);
/// Gives them seats. Once the worker is ready they also get their tickets.
void Admit(Core& core, const std::string& session, const std::vector<Guest>& guests);
/// The worker is ready: tickets for everybody who has a seat.
void Open(Core& core, const std::string& session);
/// Whether another match's server still has the user inside, though they have left that match here. Spaces don't count.
bool IsInsideAnother(Core& core, const std::string& session, const std::string& user);
/// The seat is free at once. An unknown or free one is fine.
void Free(Core& core, const std::string& session, const std::string& user);
/// Ends it for everybody. `event` tells those who still had a seat: session.failed, session.released or none.
void Close(Core& core, const std::string& session, std::string_view event = {}, std::string_view reason = {});
/// Frees seats that nobody took or came back to.
void Tick(Core& core);
/// Some of the matches that were over long ago, but not those whose result somebody posted. True when there are more.
bool DropOld(Core& core);

CurrentSessionResponse Current(Call& call);
SessionJoinDto Ticket(Call& call);
OkResponse Leave(Call& call);
}

}
