#include "app/bots/BotLevelFlow.h"

#include <algorithm>
#include <random>

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "games/parkour/logic/maps/UserMapJson.h"
#include "games/parkour/logic/maps/UserMapRules.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/Log.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/BackendWords.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Shell
{

using Games::Parkour::Logic::UserMap;
namespace UserMapJson = Games::Parkour::Logic::UserMapJson;
namespace UserMapRules = Games::Parkour::Logic::UserMapRules;
namespace PartKind = Games::Parkour::Logic::PartKind;

namespace
{

constexpr std::string_view Playtest = "playtest", Playing = "playing", Published = "published";

/// The party comes home a moment after its members.
constexpr std::string_view BusyCodes[] = {Logic::Codes::InSession, Logic::Codes::AlreadyQueued, Logic::Codes::MembersNotReady};
constexpr int BusyTries = 20;
constexpr std::chrono::seconds BusyPause(2);

JsonObject PlayRequest(std::string_view mode = {})
{
    JsonObject request{{"protocolVersion", Logic::ProtocolVersions::Parkour}, {"platform", "test"}, {"inputType", "none"}};
    if (!mode.empty())
        request["mode"] = mode;
    return request;
}

/// As the backend spelled it, empty when it is missing.
std::string Written(const JsonObject& answer, std::string_view name)
{
    const Json* found = answer.if_contains(name);
    return !found || found->is_null() ? "" : found->is_string() ? std::string(std::string_view(found->get_string())) : WriteJson(*found);
}

}

UserMap BotLevelFlow::Course(std::string name)
{
    UserMap map = UserMapRules::Starter(std::move(name));
    map.Parts.push_back({.T = std::string(PartKind::Checkpoint), .X = 0, .Y = 10.5f, .Z = 27.5f});
    map.Parts.push_back({.T = std::string(PartKind::Platform), .X = 6, .Y = 10, .Z = 14, .W = 4, .H = 1, .D = 6});
    return map;
}

std::string BotLevelFlow::Result() const
{
    return _stage + ":" + Log::Short(_levelId) + ":" + Log::Short(_versionPlayed);
}

Task<> BotLevelFlow::Start()
{
    const std::string name = fmt::format("Bot course {}", 100 + std::random_device{}() % 899);
    const JsonObject level{{"name", name}};
    const JsonObject created = co_await _app.Api.Post("/v1/levels", level);
    _levelId = Written(created, "levelId");
    _stage = "created";

    const UserMap course = Course(name);
    if (const auto problem = UserMapRules::Check(course))
        throw std::runtime_error("bot course breaks " + std::string(problem->Code));
    const JsonObject draft{{"baseRevision", JsonView(Json(created))["draftRevision"].Int()}, {"map", UserMapJson::ToJson(course)}};
    const JsonObject saved = co_await _app.Api.Put(Path("/draft"), draft);
    _stage = "saved";
    Log::Info(fmt::format("[bot-level] {} saved at revision {}", Log::Short(_levelId), Written(saved, "draftRevision")));

    const JsonObject queued = co_await _app.Api.Post(Path("/playtest"), PlayRequest());
    _versionPlayed = Written(queued, "versionId");
    _stage = Playtest;
    Log::Info("[bot-level] playtest of version " + Log::Short(_versionPlayed) + " queued");
}

Task<bool> BotLevelFlow::Next()
{
    if (_stage == Playtest)
        return Publish();
    if (_stage == Playing)
        return CountPlays();
    constexpr auto nothing = []() -> Task<bool> { co_return false; };
    return nothing();
}

Task<bool> BotLevelFlow::Publish()
{
    const JsonObject level = co_await _app.Api.Get(Path());
    if (const Json* may = level.if_contains("canSubmit"); !may || *may != true)
    {
        _stage = "not_beaten";
        Log::Warn(fmt::format("[bot-level] playtest not finished (beaten {}, draft {})", Written(level, "beatenRevision"),
                              Written(level, "draftRevision")));
        co_return false;
    }
    co_await _app.Api.Post<void>(Path("/submit"));
    _stage = "submitted";

    const JsonObject approval{{"approve", true}, {"note", "bot test"}};
    const JsonObject review = co_await _app.Api.Post(Path("/review"), approval);
    const std::string status = Written(review, "status");
    _stage = status == "PUBLISHED" ? std::string(Published) : "review_" + status;
    if (_stage != Published)
        co_return false;

    const Json all = co_await _app.Api.Get("/v1/levels?limit=50");
    const JsonArray* levels = JsonView(all)["levels"].Array();
    const bool listed = levels && std::ranges::any_of(*levels, [&](const Json& one) { return JsonView(one)["levelId"].Text() == _levelId; });
    Log::Info(fmt::format("[bot-level] published as {}; in the public list: {}", Written(review, "publishedName"), listed ? "True" : "False"));

    co_await AskToPlay();
    co_return true;
}

Task<> BotLevelFlow::AskToPlay()
{
    for (int tries = 0;; ++tries)
    {
        std::string busy;
        try
        {
            const JsonObject queued = co_await _app.Api.Post(Path("/play"), PlayRequest(Matchmaking::Quick));
            _versionPlayed = Written(queued, "versionId");
            _stage = Playing;
            co_return;
        }
        catch (const ApiException& refusal)
        {
            if (tries >= BusyTries || std::ranges::find(BusyCodes, refusal.Code) == std::end(BusyCodes))
                throw;
            busy = refusal.Code;
        }
        Log::Info("[bot-level] party not free yet (" + busy + "); trying again");
        co_await Delay(BusyPause);
    }
}

Task<bool> BotLevelFlow::CountPlays()
{
    const JsonObject level = co_await _app.Api.Get(Path());
    _stage = "played(plays=" + Written(level, "plays") + ")";
    co_return false;
}

}
