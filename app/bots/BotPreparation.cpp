#include "app/bots/BotPreparation.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "games/survival/session/SurvivalPlay.h"
#include "platform/core/ApiException.h"
#include "platform/core/App.h"
#include "platform/core/Log.h"
#include "platform/core/NewId.h"
#include "platform/core/account/AccountService.h"
#include "platform/logic/BackendWords.h"

namespace Zuvo::Shell
{

namespace
{

namespace CampPlay = Games::Survival::CampPlay;
namespace ClassPlay = Games::Survival::ClassPlay;

constexpr double GemsPatience = 120.0;

Task<std::optional<ClassEntryDto>> FindClass(App& app, std::string key)
{
    const std::optional<ClassListDto> list = co_await ClassPlay::List(app);
    if (list)
        if (const auto found = std::ranges::find(list->Classes, key, &ClassEntryDto::Key); found != list->Classes.end())
            co_return *found;
    co_return std::nullopt;
}

}

Task<std::string> BotPreparation::BuyAndPickClass(App& app, std::string key)
{
    const double until = Clock::Real() + GemsPatience;
    const std::string request = NewId();    // one purchase, however often it is tried
    std::optional<ClassEntryDto> entry;
    for (bool told = false;; co_await Delay(std::chrono::seconds(3)))
    {
        entry = co_await FindClass(app, key);
        if (!entry)
        {
            Log::Warn("[bot] class " + key + ": not in the list");
            co_return "";
        }
        if (entry->Owned)
            break;
        try
        {
            const ClassPurchaseDto bought = co_await ClassPlay::Buy(app, key, request);
            Log::Info(
                fmt::format("[bot] class {}: bought for {} gems, {} left{}", key, entry->Price, bought.Gems, bought.Duplicate ? " (a retry)" : ""));
            break;
        }
        catch (const ApiException& refusal)
        {
            if (refusal.Code != Logic::Codes::InsufficientGems || Clock::Real() >= until)
                throw;
        }
        if (!std::exchange(told, true))
            Log::Info(fmt::format("[bot] class {}: waiting for {} gems (user {})", key, entry->Price, app.Account.UserId()));
    }
    const ClassPickDto pick = co_await ClassPlay::Pick(app, key);
    Log::Info(fmt::format("[bot] class {}: picked ({}), level {}", key, pick.Picked.empty() ? "?" : pick.Picked, std::max(entry->Level, 1)));
    co_return key + ":picked";
}

Task<> BotPreparation::SetCampDifficulty(App& app, int difficulty)
{
    const CampDifficultyDto camp = co_await CampPlay::SetDifficulty(app, difficulty, true);
    Log::Info(fmt::format("[bot] camp difficulty {} at night {}{}", camp.Difficulty, camp.Night, camp.Restarted ? " (started over)" : ""));
}

}
