#pragma once

#include <optional>

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// The forest game's lasting parts: each player's camp, and the classes that gems buy.
namespace Survival
{

int DifficultyOf(Database& db, const std::string& user);
/// `{classId, level}` of the picked class.
std::optional<JsonObject> KitOf(Core& core, const std::string& user);
/// Returns `{key, level, levelBefore, deeds}`; none for a class that the user doesn't own.
std::optional<JsonObject> AddDeeds(Core& core, const std::string& user, int classId, int a, int b);
/// The camp as its room gets it: the saved document and what only the backend knows.
JsonObject CampFor(Core& core, const std::string& owner);
void SaveCamp(Core& core, const std::string& owner, JsonObject document);

JsonObject CampSummary(Call& call);
JsonObject SetDifficulty(Call& call);
JsonObject Classes(Call& call);
JsonObject BuyClass(Call& call);
JsonObject PickClass(Call& call);

}

}
