#pragma once

#include <string>

#include "backend/Core.h"
#include "backend/Sessions.h"
#include "platform/records/SessionRecords.h"

namespace Zuvo::Backend
{

/// From somebody's wish to play to a place in the queue, or to a seat where others are already: who comes along, and where they may go.
///
/// A party's leader takes along everybody, and waits for those who are there but not ready. Where somebody of the party is already,
/// nobody waits: members may follow alone, and the leader takes along whoever is ready.
namespace Travel
{

/// Why somebody may not go to that house, island or camp; empty when they may, by its owner's settings, or since `host`, who asked them, is
/// the owner.
std::string_view ClosedTo(Database& db, const std::string& map, const std::string& host, const Sessions::Guest& guest);

QueueStatusDto Queue(Call& call);
SessionFound JoinRoom(Call& call);
SessionFound JoinPost(Call& call);
/// A match on a published course of some player's. `mode` is QUICK or PRIVATE.
void PlayLevel(Call& call, const std::string& map, const std::string& version, const std::string& mode);
/// The caller tries their own course, alone or with whoever of the party is ready.
void TestLevel(Call& call, const std::string& map, const std::string& version);

}

}
