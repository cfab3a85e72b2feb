#pragma once

#include "backend/Core.h"
#include "platform/records/LevelRecords.h"

namespace Zuvo::Backend
{

/// Parkour courses that players make: a draft, a run to prove that it can be done, a look by somebody else, and out it goes.
namespace Levels
{

LevelVersionDto VersionRecord(Database& db, const std::string& version);
/// A match on this version is over; `finishers` came to its end.
void Played(Core& core, const std::string& version, bool isPublic, const std::vector<std::string>& finishers);
/// Some of what was frozen for tests that are over. True when there is more.
bool DropOld(Core& core);

LevelDto Create(Call& call);
MyLevelsPage Mine(Call& call);
/// Those that wait for a look, the oldest first.
PublishedLevelsPage Submitted(Call& call);
PublishedLevelsPage Published(Call& call);
LevelDto Get(Call& call);
LevelDto SaveDraft(Call& call);
LevelPlayDto Playtest(Call& call);
LevelDto Submit(Call& call);
LevelDto Review(Call& call);
LevelDto ChangeListing(Call& call);
OkResponse Remove(Call& call);
LevelPlayDto Play(Call& call);
LevelVersionDto Version(Call& call);
}

}
