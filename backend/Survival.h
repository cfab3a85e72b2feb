#pragma once

#include <optional>

#include "backend/Core.h"
#include "platform/records/CampRecords.h"
#include "platform/records/ProgressRecords.h"
#include "platform/records/WorkerRecords.h"

namespace Zuvo::Backend
{

/// The forest game's lasting parts: each player's camp, and the classes that gems buy.
namespace Survival
{

int DifficultyOf(Database& db, const std::string& user);
/// The picked class.
std::optional<RedeemedKit> KitOf(Core& core, const std::string& user);
/// What came of them; none for a class that the user doesn't own.
std::optional<ClassProgressDto> AddDeeds(Core& core, const std::string& user, int classId, int a, int b);
/// The camp as its room gets it: the saved document and what only the backend knows.
JsonObject CampFor(Core& core, const std::string& owner);
void SaveCamp(Core& core, const std::string& owner, JsonObject document);

CampSummaryDto CampSummary(Call& call);
CampDifficultyDto SetDifficulty(Call& call);
ClassListDto Classes(Call& call);
ClassPurchaseDto BuyClass(Call& call);
ClassPickDto PickClass(Call& call);
}

}
