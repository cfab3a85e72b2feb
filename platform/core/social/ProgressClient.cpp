#include "platform/core/social/ProgressClient.h"

#include "base/Math.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Platform
{

namespace
{

/// The one number of its own that a game's line shows.
struct GameStat
{
    std::string_view GameId;
    std::string_view Key;
};
constexpr GameStat GameStats[] = {
    {Logic::GameIds::Survival, "nightsSurvived"},
    {Logic::GameIds::Mystery, "tasksDone"},
    {Logic::GameIds::Creative, "blocksPlaced"},
    {Logic::GameIds::Vantorbel, "captures"},
};

std::string TimeText(const Loc& loc, int milliseconds)
{
    return loc.Duration(static_cast<float>(milliseconds) / 1000.0f);
}

}

Task<> ProgressClient::Load()
{
    ProgressResponse answer;
    try
    {
        answer = co_await _api.Get<ProgressResponse>("/v1/me/progress");
    }
    catch (const ApiException& failure)
    {
        Log::Info("Progress not loaded (" + failure.Code + ").");
        co_return;
    }
    _games.clear();
    for (GameProgressDto& game : answer.Games)
        _games.insert_or_assign(game.GameId, game);
    _loaded = true;
    _stagesOpen = answer.StagesOpen;
    Changed.Raise();
}

void ProgressClient::Received(const std::string& type, const Json&)
{
    if (type == "session.rewards")
        LoadSoon();
}

const GameProgressDto* ProgressClient::For(std::string_view gameId) const
{
    const auto found = _games.find(gameId);
    return found == _games.end() ? nullptr : &found->second;
}

std::string ProgressClient::Line(const Loc& loc, std::string_view gameId, const GameProgressDto* progress)
{
    if (!progress || progress->Plays < 1)
        return loc.T(gameId == Logic::GameIds::Survival ? "record.none_tutorial" : "record.none");

    std::string line = loc.T("record.plays", {loc.Number(progress->Plays), loc.Number(progress->Wins)});
    const auto add = [&](const std::string& text) { line.append(loc.Sep()).append(text); };
    if (const int time = progress->BestTimeMs.value_or(0); time > 0)
        add(loc.T("record.best_time", {TimeText(loc, time)}));
    if (const int stage = progress->BestScore.value_or(0); stage > 0 && Logic::GameIds::IsStaged(gameId))
        add(loc.T("record.best_stage", {loc.Number(stage)}));
    for (const GameStat& stat : GameStats)
        if (stat.GameId == gameId)
            if (const int value = RoundToInt(JsonView(progress->Stats)[stat.Key].Number()); value > 0)
                add(loc.T("record.stat." + std::string(stat.Key), {loc.Number(value)}));
    return line;
}

std::string RewardText::For(const Loc& loc, const RewardDto& reward)
{
    if (reward.Cheated)
        return loc.T("rewards.cheated");
    std::string text = reward.Coins > 0 || reward.Xp > 0 ? loc.T("rewards.summary", {loc.Number(reward.Coins), loc.Number(reward.Xp)})
                                                         : loc.T("rewards.none");
    const auto add = [&](const std::string& line) { text.append("\n").append(line); };
    if (reward.Gems >= 1)
        add(loc.T("rewards.gems", {loc.Number(reward.Gems)}));
    else if (JsonView(reward.Breakdown)["gemsCapReached"].Bool())
        add(loc.T("rewards.gems_cap"));

    if (!reward.Progress)
        return text;
    const GameRecordDto& record = *reward.Progress;
    if (record.NewBestTime && record.BestTimeMs)
        add(loc.T(record.Plays > 1 ? "rewards.new_best" : "rewards.first_finish", {TimeText(loc, *record.BestTimeMs)}));
    if (record.FirstWin)
        add(loc.T("rewards.first_win"));
    return text;
}

}
