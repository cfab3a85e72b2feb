/*
 * Keeps a copy of the user's progress in each game and words the result panel of a finished match.
 * Load replaces the whole copy and raises Changed, and news of session rewards asks for another
 * load through LoadSoon. The reward text is built from the reward alone, so it doesn't depend on a
 * load having finished.
 */
#include "platform/core/social/ProgressClient.h"

#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/logic/BackendWords.h"

namespace Zuvo::Platform
{

namespace
{

std::string TimeText(const Loc& loc, int milliseconds)
{
    // Duration gets seconds: 83500 ms go in as 83.5.
    return loc.Duration(static_cast<float>(milliseconds) / 1000.0f);
}

}

Task<> ProgressClient::Load()
{
    ProgressResponse answer;
    try
    {
        answer = co_await Get<ProgressResponse>("/v1/me/progress");
    }
    catch (const ApiException& failure)
    {
        // What an earlier load brought stays in place, and Changed isn't raised.
        Log::Info("Progress not loaded (" + failure.Code + ").");
        co_return;
    }
    // Emptied only once the answer is here, so the old copy can be read while the request runs.
    // Pointers given out by For dangle from here on.
    _games.clear();
    for (GameProgressDto& game : answer.Games)
        _games.insert_or_assign(game.GameId, game);
    _loaded = true;
    _stagesOpen = answer.StagesOpen;
    Changed.Raise();
}

void ProgressClient::Clear()
{
    _games.clear();
    _loaded = false;
    _stagesOpen = false;
}

void ProgressClient::Received(const std::string& type, const Json&)
{
    if (type == Logic::EventNames::SessionRewards)
        LoadSoon();
}

const GameProgressDto* ProgressClient::For(std::string_view gameId) const
{
    const auto found = _games.find(gameId);
    return found == _games.end() ? nullptr : &found->second;
}

namespace
{

/// What the coins are for. Players wonder otherwise: the first match of a day may pay more when lost than the next one when won.
std::string Deeds(const Loc& loc, const RewardDto& reward)
{
    // The order of the deeds is fixed, and one that paid nothing is left out: played 10 and
    // firstOfDay 20 give two parts with one separator.
    std::string line;
    for (const char* deed : {"played", "completed", "placement", "firstOfDay"})
        if (const int coins = RoundToInt(JsonView(reward.Breakdown)[deed].Number()); coins > 0)
            line.append(line.empty() ? "" : loc.Sep()).append(loc.T(std::string("rewards.for.") + deed, {loc.Number(coins)}));
    return line;
}

}

std::string RewardText::For(const Loc& loc, const RewardDto& reward)
{
    if (reward.Cheated)
        return loc.T("rewards.cheated");
    // One of the two is enough for the summary: 0 coins and 5 XP still show both numbers.
    std::string text = reward.Coins > 0 || reward.Xp > 0 ? loc.T("rewards.summary", {loc.Number(reward.Coins), loc.Number(reward.Xp)})
                                                         : loc.T("rewards.none");
    const auto add = [&](const std::string& line) { text.append("\n").append(line); };
    if (const std::string deeds = Deeds(loc, reward); !deeds.empty())
        add(deeds);
    if (reward.Gems >= 1)
        add(loc.T("rewards.gems", {loc.Number(reward.Gems)}));
    else if (JsonView(reward.Breakdown)["gemsCapReached"].Bool())
        add(loc.T("rewards.gems_cap"));

    if (!reward.Progress)
        return text;
    const GameRecordDto& record = *reward.Progress;
    // A first finish is a best time too, so the count of plays picks the words.
    if (record.NewBestTime && record.BestTimeMs)
        add(loc.T(record.Plays > 1 ? "rewards.new_best" : "rewards.first_finish", {TimeText(loc, *record.BestTimeMs)}));
    if (record.FirstWin)
        add(loc.T("rewards.first_win"));
    return text;
}

}
