#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/Task.h"
#include "platform/records/CampRecords.h"
#include "platform/records/ProgressRecords.h"

namespace Zuvo::Platform
{
class App;
class Loc;
}

// The game between two sessions, for the app and the HUD: everything here asks the backend, or puts its answers into words.
namespace Zuvo::Games::Survival
{

/// The user's own camp in the forest, which goes on from night to night.
namespace CampPlay
{

/// The key of its name; ".about" behind it tells what it changes.
std::string DifficultyKey(int difficulty);
std::string DifficultyName(const Platform::Loc& loc, int difficulty);

/// None when the backend refuses.
Task<std::optional<Platform::CampSummaryDto>> Summary(Platform::App& app);
std::string Line(const Platform::Loc& loc, const std::optional<Platform::CampSummaryDto>& camp);
/// Queues for a night there, and remembers it for playing again.
Task<> Start(Platform::App& app);
Task<Platform::CampDifficultyDto> SetDifficulty(Platform::App& app, int difficulty, bool restart);

}

/// What survivors are good at: classes that gems buy.
namespace ClassPlay
{

/// None when the backend refuses.
Task<std::optional<Platform::ClassListDto>> List(Platform::App& app);
std::string Name(const Platform::Loc& loc, std::string_view key);
std::string Line(const Platform::Loc& loc, const std::optional<Platform::ClassListDto>& list);
/// What the class still has to do for its next level.
std::string Deeds(const Platform::Loc& loc, const Platform::ClassEntryDto& entry);
/// What a session has done for the player's class; empty for none that this build knows.
std::string ProgressLine(const Platform::Loc& loc, const Platform::ClassProgressDto& progress);
/// One request id for each purchase: the backend knows a repeat by it.
Task<Platform::ClassPurchaseDto> Buy(Platform::App& app, std::string key, std::string requestId);
/// An empty key plays without a class.
Task<Platform::ClassPickDto> Pick(Platform::App& app, std::string key);

}

}
