#pragma once

#include <string>

#include "app/Names.h"
#include "base/Task.h"

/// What a bot does before it goes to a survival camp.
namespace Zuvo::Shell::BotPreparation
{

/// Waits for the gems when it has too few: somebody may grant them. Returns how it went, for the summary; empty when no such class exists.
Task<std::string> BuyAndPickClass(App& app, std::string key);
/// Begins the camp anew where that is needed.
Task<> SetCampDifficulty(App& app, int difficulty);

}
