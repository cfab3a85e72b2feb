/*
 * Loads a session's camp from the backend once and then sends saves back in a strict chain. Load
 * has to finish before Queue does anything, since Queue drops a request while no camp is held.
 * Each queued save turns the camp into JSON at once and waits for the save before it, so the
 * backend gets the states in the order they were asked for. The outcome goes back through the
 * teller.
 */
#include "games/survival/session/server/CampKeeper.h"

#include <fmt/format.h>

#include "base/Text.h"
#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/logic/mission/DifficultyRules.h"
#include "games/survival/session/server/CampJson.h"
#include "platform/core/Log.h"
#include "platform/net/server/BackendWorkerClient.h"
#include "platform/net/server/Retry.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr int LoadTries = 6, SaveTries = 4;
constexpr size_t OwnerNameBytes = 60;

/// A camp that nobody has lived in yet comes without a night: it has what every new camp has.
CampSave Read(const JsonObject& document)
{
    CampSave camp = CampJson::Parse(document);
    if (document.contains("night"))
        return camp;
    // Night and level come from a new camp; finished runs and difficulty are carried over, because
    // the backend may have set them already.
    CampSave fresh = SurvivalCamp::NewCamp();
    fresh.Completions = camp.Completions;
    fresh.Difficulty = camp.Difficulty;
    return fresh;
}

}

CampKeeper::CampKeeper(BackendWorkerClient* backend, std::string sessionId, Teller tell)
    : _backend(backend), _sessionId(std::move(sessionId)), _tell(std::move(tell))
{
}

Task<> CampKeeper::Load()
{
    if (!_backend)
    {
        _camp = SurvivalCamp::NewCamp();
        co_return;
    }
    const auto ask = [this] { return _backend->Camp(_sessionId); };
    const JsonObject document = co_await RetryContent(ask, "Camp load", LoadTries);
    _camp = Read(document);
    const Json copy(document);
    _ownerName = CutUtf8(JsonView(copy)["owner"]["displayName"].Text(), OwnerNameBytes);
    Log::Info(fmt::format("Camp loaded: {} night(s) survived, level {}, {} finished run(s), difficulty {}.", _camp->Night, _camp->Level,
                          _camp->Completions, DifficultyRules::Name(DifficultyRules::Of(_camp->Difficulty))));
}

void CampKeeper::Queue(const CampSave& camp, std::string why)
{
    // Taint stops later requests; saves already in the chain still run.
    if (_camp && _backend && !_isTainted)
        _saves = SharedTask<>(Save(_saves, _backend, _sessionId, CampJson::ToJson(camp), std::move(why), _tell));
}

// It is static and takes its values by copy, so a running save doesn't need the keeper; the
// backend client has to outlive it.
Task<> CampKeeper::Save(SharedTask<> before, BackendWorkerClient* backend, std::string sessionId, JsonObject state, std::string why, Teller tell)
{
    co_await before.Wait();
    const int night = static_cast<int>(state.at("night").as_int64()), level = static_cast<int>(state.at("level").as_int64());
    const auto send = [&] { return backend->SaveCamp(sessionId, state); };
    const std::string what = "Camp save (" + why + ")";
    // The first pass makes a bounded number of tries. The second goes on until an answer settles
    // it, and the saves queued behind it wait that long.
    for (const bool isLate : {false, true})
    {
        std::string failure;
        bool mayPass = false;
        try
        {
            if (isLate)
                co_await RetryForever(send, what);
            else
                co_await RetryContent(send, what, SaveTries);
        }
        catch (const ApiException& refusal)
        {
            failure = refusal.what();
            mayPass = Retry::MayPass(refusal);
        }
        catch (const std::exception& problem)
        {
            failure = problem.what();
        }
        if (failure.empty())
        {
            Log::Info(fmt::format("Camp saved ({}): night {}, level {}.", why, night, level));
            if (why == "dawn")
                tell(FeedbackKind::CampSaved, night);
            co_return;
        }
        Log::Error(what + " failed: " + failure);
        // The players hear of it, and the camp is offered until the backend takes it or refuses.
        if (!isLate)
            tell(FeedbackKind::CampSaveFailed, 0);
        // Errors other than an ApiException leave this false, so they end the save after the first
        // pass.
        if (!mayPass)
            co_return;
    }
}

}
