#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/Task.h"
#include "platform/core/records/CampRecords.h"
#include "platform/core/records/ProgressRecords.h"

namespace Zuvo::Platform
{
class App;
class Loc;
}

// The game between two sessions, for the app and the HUD: everything here asks the backend, or puts its answers into words.
namespace Zuvo::Games::Survival
{

using namespace Platform;

/// The user's own camp in the forest, which goes on from night to night.
namespace CampPlay
{

/// The key of its name; ".about" behind it tells what it changes.
std::string DifficultyKey(int difficulty);
std::string DifficultyName(const Loc& loc, int difficulty);

/// None when the backend refuses.
Task<std::optional<CampSummaryDto>> Summary(Platform::App& app);
std::string Line(const Loc& loc, const std::optional<CampSummaryDto>& camp);
/// Queues for a night there, and remembers it for playing again.
Task<> Start(Platform::App& app);
Task<CampDifficultyDto> SetDifficulty(Platform::App& app, int difficulty, bool restart);

}

/// What survivors are good at: classes that gems buy.
namespace ClassPlay
{

/// None when the backend refuses.
Task<std::optional<ClassListDto>> List(Platform::App& app);
std::string Name(const Loc& loc, std::string_view key);
std::string Line(const Loc& loc, const std::optional<ClassListDto>& list);
/// What the class still has to do for its next level.
std::string Deeds(const Loc& loc, const ClassEntryDto& entry);
/// What a session has done for the player's class; empty for none that this build knows.
std::string ProgressLine(const Loc& loc, const ClassProgressDto& progress);
/// One request id for each purchase: the backend knows a repeat by it.
Task<ClassPurchaseDto> Buy(Platform::App& app, std::string key, std::string requestId);
/// An empty key plays without a class.
Task<ClassPickDto> Pick(Platform::App& app, std::string key);

}

}
