#include "platform/ui/GameFacts.h"

#include <map>

#include "base/Math.h"
#include "platform/core/Loc.h"

namespace Zuvo::Platform
{

namespace
{

/// Made by the first who registers: games do so in no fixed order.
std::map<std::string, GameFacts, std::less<>>& Known()
{
    static std::map<std::string, GameFacts, std::less<>> known;
    return known;
}

}

bool GameFacts::Register(GameFacts facts)
{
    AudioDirector::SetSounds(facts.GameId, facts.Sounds);
    std::string id = facts.GameId;
    Known().insert_or_assign(std::move(id), std::move(facts));
    return true;
}

const GameFacts* GameFacts::Of(std::string_view gameId)
{
    const auto found = Known().find(gameId);
    return found == Known().end() ? nullptr : &found->second;
}

std::vector<const GameFacts*> GameFacts::All()
{
    std::vector<const GameFacts*> all;
    for (const auto& [id, facts] : Known())
        all.push_back(&facts);
    return all;
}

std::string RecordText::For(const Loc& loc, std::string_view gameId, const GameProgressDto* progress)
{
    const GameFacts* facts = GameFacts::Of(gameId);
    if (!progress || progress->Plays < 1)
        return loc.T(facts ? facts->NeverPlayed : "record.none");

    std::string line = loc.T("record.plays", {loc.Number(progress->Plays), loc.Number(progress->Wins)});
    const auto add = [&](const std::string& text) { line.append(loc.Sep()).append(text); };
    if (const int time = progress->BestTimeMs.value_or(0); time > 0)
        add(loc.T("record.best_time", {loc.Duration(static_cast<float>(time) / 1000.0f)}));
    if (const int stage = progress->BestScore.value_or(0); stage > 0 && facts && facts->Stages)
        add(loc.T("record.best_stage", {loc.Number(stage)}));
    if (facts && !facts->Stat.empty())
        if (const int value = RoundToInt(JsonView(progress->Stats)[facts->Stat].Number()); value > 0)
            add(loc.T("record.stat." + std::string(facts->Stat), {loc.Number(value)}));
    return line;
}

}
