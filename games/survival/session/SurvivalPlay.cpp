/*
 * Turns the backend's answers about the user's camp and classes into localized lines, and sends
 * the user's choices back. The two lookups go through `Ask`, which makes a refusal an empty
 * optional, and both `Line` functions have a text for that, so a screen can pass on what it got
 * unchecked. The calls that change something let their exceptions through to whoever awaits them.
 * Nothing is kept here between calls, except for the request that `CampPlay::Start` leaves with
 * the matchmaking for another round.
 */
#include "games/survival/session/SurvivalPlay.h"

#include <algorithm>

#include "games/survival/logic/mission/DifficultyRules.h"
#include "games/survival/logic/survivors/Classes.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

// The path is taken by value because the coroutine may still need it after the caller's string is
// gone; `app` is a reference and has to outlive the task. Only an `ApiException` becomes an empty
// answer, other exceptions go on to the caller.
template <typename T>
Task<std::optional<T>> Ask(Platform::App& app, std::string path)
{
    try
    {
        T answer = co_await app.Api.Get<T>(path);
        co_return answer;
    }
    catch (const ApiException&)
    {
        // Whoever asked says that it isn't known.
    }
    co_return std::nullopt;
}

// Holds its own copy of the request until the queueing is done, so the remembered call in `Start`
// can hand over the same one repeatedly.
Task<> Queue(Platform::App& app, QueueRequest request)
{
    co_await Matchmaking::Queue(app, std::move(request));
}

// What is done is capped at what is needed: 14 of 10 reads 10/10. The no-break space keeps the
// numbers on the same line as their words.
std::string Deed(const Loc& loc, const std::string& key, int have, int need)
{
    return loc.T("survival.deed." + key) + "\u00A0" + loc.Number(std::min(have, need)) + "/" + loc.Number(need);
}

}

// The camp

std::string CampPlay::DifficultyKey(int difficulty)
{
    // Indexed by the enum that `DifficultyRules::Of` returns, so the names must stay in its order,
    // and a new difficulty needs one here.
    constexpr const char* Names[] = {"normal", "hard", "nightmare"};
    return std::string("survival.difficulty.") + Names[static_cast<size_t>(Logic::DifficultyRules::Of(difficulty))];
}

std::string CampPlay::DifficultyName(const Loc& loc, int difficulty)
{
    return loc.T(DifficultyKey(difficulty));
}

Task<std::optional<CampSummaryDto>> CampPlay::Summary(Platform::App& app)
{
    return Ask<CampSummaryDto>(app, "/v1/survival/camp");
}

std::string CampPlay::Line(const Loc& loc, const std::optional<CampSummaryDto>& camp)
{
    if (!camp)
        return loc.T("survival.camp.line_unknown");
    const std::string nights = loc.Number(camp->MaxNights);
    // Night 0 stands for a camp not begun, which is told just how many nights there are.
    std::string line = camp->Night != 0 ? loc.T("survival.camp.line", {loc.Number(camp->Night), nights, loc.Number(camp->Level)})
                                        : loc.T("survival.camp.line_new", {nights});
    if (camp->Completions > 0)
        line.append(loc.Sep()).append(loc.T("survival.camp.line_runs", {loc.Number(camp->Completions)}));
    // Difficulty 0 adds nothing to the line; from 1 on its name is appended.
    if (camp->Difficulty >= 1)
        line.append(loc.Sep()).append(DifficultyName(loc, camp->Difficulty));
    return line;
}

Task<> CampPlay::Start(Platform::App& app)
{
    QueueRequest request = Matchmaking::RequestFor(app, Platform::Logic::GameIds::Survival, Matchmaking::Quick);
    // The user's own id as target is what leads to their own camp.
    request.Target = app.Account.UserId();
    co_await Queue(app, request);
    // Reached only when queueing has not thrown, so a failed start isn't remembered. The lambda
    // copies the request but refers to `app`, which must live as long as the remembered call.
    Matchmaking::Remember(request.GameId, [&app, request] { return Queue(app, request); });
}

Task<CampDifficultyDto> CampPlay::SetDifficulty(Platform::App& app, int difficulty, bool restart)
{
    const JsonObject body{{"difficulty", difficulty}, {"restart", restart}};
    return app.Api.Put<CampDifficultyDto>("/v1/survival/camp/difficulty", body);
}

// Classes

Task<std::optional<ClassListDto>> ClassPlay::List(Platform::App& app)
{
    return Ask<ClassListDto>(app, "/v1/survival/classes");
}

std::string ClassPlay::Name(const Loc& loc, std::string_view key)
{
    return loc.T("survival.class." + std::string(key));
}

std::string ClassPlay::Line(const Loc& loc, const std::optional<ClassListDto>& list)
{
    if (!list)
        return loc.T("survival.class.line_unknown");
    const auto picked = std::ranges::find(list->Classes, list->Picked, &ClassEntryDto::Key);
    // A picked key that is missing from the list is treated like no pick, since there is no entry
    // to take a level from.
    if (list->Picked.empty() || picked == list->Classes.end())
        return loc.T("survival.class.line_none", {loc.Number(list->Gems)});
    return loc.T("survival.class.line", {Name(loc, picked->Key), loc.Number(picked->Level), loc.Number(list->Gems)});
}

std::string ClassPlay::Deeds(const Loc& loc, const ClassEntryDto& entry)
{
    // Both deeds are read by index from three lists, so each list needs two entries; a shorter one
    // gives the same text as the top level, 3.
    if (entry.Level > 2 || std::min({entry.Deeds.size(), entry.DeedKeys.size(), entry.Next.size()}) < 2)
        return loc.T("survival.class.top");
    const auto deed = [&](size_t i) { return Deed(loc, entry.DeedKeys[i], entry.Deeds[i], entry.Next[i]); };
    return loc.T("survival.class.deeds", {loc.Number(entry.Level + 1), deed(0), deed(1)});
}

std::string ClassPlay::ProgressLine(const Loc& loc, const ClassProgressDto& progress)
{
    const auto spec = std::ranges::find(Logic::Classes::All, progress.Key, &Logic::ClassSpec::Key);
    if (spec == std::end(Logic::Classes::All) || progress.Deeds.size() < 2)
        return {};
    const std::string name = Name(loc, progress.Key), level = loc.Number(progress.Level);
    // Comes before the check for the top level, so that going from 2 to 3 is told as a level
    // gained.
    if (progress.LevelBefore < progress.Level)
        return loc.T("survival.class.level_up", {name, level});
    if (progress.Level > 2)
        return loc.T("survival.class.result_top", {name});
    // The goals come from this build's own table: at level 2 those for level 3 (`A3`, `B3`), below
    // that those for level 2.
    const bool toTop = progress.Level == 2;
    const std::string a = Deed(loc, Logic::Classes::DeedKey(spec->DeedA), progress.Deeds[0], toTop ? spec->A3 : spec->A2);
    const std::string b = Deed(loc, Logic::Classes::DeedKey(spec->DeedB), progress.Deeds[1], toTop ? spec->B3 : spec->B2);
    return loc.T("survival.class.result", {name, level, a, b});
}

Task<ClassPurchaseDto> ClassPlay::Buy(Platform::App& app, std::string key, std::string requestId)
{
    return app.Api.Post<ClassPurchaseDto>("/v1/survival/classes/purchases", JsonObject{{"classKey", key}, {"requestId", requestId}});
}

Task<ClassPickDto> ClassPlay::Pick(Platform::App& app, std::string key)
{
    // An empty key is sent as JSON null, not as an empty string.
    return app.Api.Put<ClassPickDto>("/v1/survival/classes/pick", JsonObject{{"classKey", key.empty() ? Json(nullptr) : Json(key)}});
}

}
