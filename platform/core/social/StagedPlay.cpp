/*
 * Works out from the loaded progress which stage a player may begin, says so in a line of text,
 * and queues for a stage. The best score is read as the number of the last stage cleared. Start
 * builds the request once and hands it to a loop that tries again while the backend calls the
 * stage locked.
 */
#include "platform/core/social/StagedPlay.h"

#include <algorithm>

#include "engine/world/Tasks.h"
#include "platform/core/App.h"
#include "platform/core/ApiException.h"
#include "platform/core/Loc.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/logic/BackendWords.h"
#include "platform/logic/MapIds.h"

namespace Zuvo::Platform
{

namespace
{

constexpr int LockedRetries = 4;
constexpr auto LockedPause = std::chrono::milliseconds(1500);

// No progress, no best score and a negative one all count as 0.
int BestOf(const GameProgressDto* progress)
{
    return progress ? std::max(progress->BestScore.value_or(0), 0) : 0;
}

// The task holds app by reference across its waits, so app must outlive it; the request is its own
// copy.
Task<> QueueForStage(App& app, QueueRequest request)
{
    for (int attempt = 0;; ++attempt)
    {
        try
        {
            co_await Matchmaking::Queue(app, request);
            co_return;
        }
        catch (const ApiException& refusal)
        {
            // Attempts 0 to 4 make five requests with four pauses, 6 seconds in all, before the
            // refusal reaches the caller.
            if (refusal.Code != Logic::Codes::StageLocked || attempt >= LockedRetries)
                throw;
        }
        // Stands outside the handler because co_await isn't allowed inside one.
        co_await Delay(LockedPause);
        co_await app.Progress.RefreshAsync();
    }
}

}

int StagedPlay::OpenStage(const App& app) const
{
    // With 10 stages, a best of 3 opens stage 4, and a best of 10 stays at 10.
    return std::min(BestOf(app.Progress.For(GameId)) + 1, Stages);
}

int StagedPlay::ReachableStage(const App& app) const
{
    return app.Progress.StagesOpen() ? Stages : OpenStage(app);
}

std::string StagedPlay::Line(const Loc& loc, const GameProgressDto* progress) const
{
    const int best = BestOf(progress);
    const std::string key = std::string(Texts) + ".line", all = loc.Number(Stages);
    return best < 1 ? loc.T(key + "_new", {all}) : best >= Stages ? loc.T(key + "_all", {all}) : loc.T(key, {loc.Number(best), all});
}

QueueRequest StagedPlay::Request(const App& app, int stage, std::string_view mode) const
{
    // Held to the stages that exist, not to those the player has opened. std::clamp needs Stages
    // to be at least 1.
    return Matchmaking::RequestFor(app, GameId, mode, Logic::MapIds::Stage(GameId, std::clamp(stage, 1, Stages)));
}

Task<> StagedPlay::Start(App& app, int stage, std::string_view mode) const
{
    return QueueForStage(app, Request(app, stage, mode));
}

}
