#pragma once

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// Parkour courses that players make: a draft, a run to prove that it can be done, a look by somebody else, and out it goes.
namespace Levels
{

/// `{data, versionId, kind, levelId, number}`
JsonObject VersionRecord(Database& db, const std::string& version);
/// A match on this version is over; `finishers` came to its end.
void Played(Core& core, const std::string& version, bool isPublic, const std::vector<std::string>& finishers);
/// What was frozen for tests that are over.
void DropOld(Core& core);

JsonObject Create(Call& call);
JsonObject Mine(Call& call);
JsonObject Published(Call& call);
JsonObject Get(Call& call);
JsonObject SaveDraft(Call& call);
JsonObject Playtest(Call& call);
JsonObject Submit(Call& call);
JsonObject Review(Call& call);
JsonObject ChangeListing(Call& call);
JsonObject Remove(Call& call);
JsonObject Play(Call& call);
JsonObject Version(Call& call);

}

}
