/*
 * Registers what the app shows of each anomaly game: its sign, controls, sounds, stages and menu
 * entry. One initialiser at the end walks the list of games and calls a small builder for each of
 * these facts. The entry adds a choice that opens the anomaly's file in a modal, whose button
 * leads back to the game. Texts are looked up when shown, not when registered, so what is stored
 * at start is mostly keys.
 */
#include <algorithm>

#include "games/scp/controls/ToolFacts.h"
#include "games/scp/logic/site/SiteSpec.h"
#include "games/scp/session/ScpPlay.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/ui/GameFacts.h"
#include "platform/ui/UiRoot.h"

// What the rest of the app shows of the anomaly games.
namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

using namespace GuideControls;

std::vector<GuideControl> ControlsOf(const ScpGame& game)
{
    std::vector<GuideControl> controls;
    for (const ToolFacts& tool : AllTools)
        if (tool.IsIn(game))
        {
            const std::string word(tool.WordIn(game));
            // The last field swaps the part of the word before its first dot for the game's id:
            // "tool.use" in scp087 becomes "scp087.use". A word must contain a dot, since substr
            // throws when find gives npos.
            controls.push_back({tool.Icon, word, std::string(tool.Key), std::string(game.Id) + word.substr(word.find('.'))});
        }
    if (game.Offers(ToolsForThings))
        controls.push_back(Tap);
    return controls;
}

/// The last of its tools: the one that it alone has.
IconId SignOf(const ScpGame& game)
{
    // Searching from the back makes the order of AllTools matter: a tool that several games share
    // has to stand before the ones that mark a single game. The result is used without a test, so
    // each game needs at least one tool.
    return std::find_if(std::rbegin(AllTools), std::rend(AllTools), [&](const ToolFacts& tool) { return tool.IsIn(game); })->Icon;
}

AudioDirector::Sounds SoundsOf(const ScpGame& game)
{
    struct Ambience
    {
        std::string_view GameId, Sound;
    };
    constexpr Ambience Own[] = {{"scp3008", "amb.store"}, {"scp860", "amb.mist"},  {"scp087", "amb.stairwell"}, {"scp432", "amb.maze"},
                                {"scp265", "amb.village"}, {"scp244", "amb.frost"}, {"scp125", "amb.glass"}};
    const auto found = std::ranges::find(Own, game.Id, &Ambience::GameId);
    // A game missing from the table gets the facility's ambience; the song's name is always built
    // from the id.
    return {"song." + std::string(game.Id), std::string(found == std::end(Own) ? "amb.facility" : found->Sound)};
}

/// Offers the anomaly's file, which names its author.
class ScpEntry final : public GameEntry
{
public:
    using GameEntry::GameEntry;

    Choices More() override
    {
        return {{_app.Loc.T("scp.file"), [this] { ShowFile(*Logic::ScpGames::Find(_gameId)); }}};
    }

private:
    void ShowFile(const ScpGame& game)
    {
        constexpr const char* Classes[] = {"safe", "euclid", "keter"};
        const Loc& loc = _app.Loc;
        // Classes is indexed by the enum's number, so its words must keep the enum's order.
        const std::string kind = loc.T(std::string("scp.class.") + Classes[static_cast<size_t>(game.Class)]);
        const std::string author = game.Author == Logic::ScpGames::Contributors ? loc.T("scp.credit_contributors") : std::string(game.Author);
        const std::string text = loc.T(_gameId + ".file") + "\n\n" + loc.T("scp.credit", {game.ArticleTitle, author, game.Source});
        Element& modal = UiRoot::Instance()->Modal(loc.T("scp.file_title", {ScpPlay::NumberOf(loc, game), kind}), text,
                                                   {{loc.T("common.back"), [this] { _door.OpenGameFor(_gameId); }, true}});
        _door.AddArt(modal, _gameId);
    }
};

GameStages StagesOf(const ScpGame& game)
{
    // Both lambdas hold the game by reference and run later, so the game must outlive the
    // registered facts. A copy local to the caller would not do; the loop below passes the list's
    // own elements.
    return {.Play = ScpPlay::Of(game),
            .Title = [&game](const Loc& loc) { return loc.T("scp.stages_title", {ScpPlay::NumberOf(loc, game)}); },
            .Mark = [&game](const Loc& loc, int stage)
            {
                const StageFlavor flavor = SiteSpec::FlavorOf(game, stage);
                return flavor == StageFlavor::Emergency ? loc.T("scp.mark.emergency") : flavor == StageFlavor::Long ? loc.T("scp.mark.long") : "";
            }};
}

// The lambda is called on the spot, while statics are initialised. The tables it reads must be
// ready by then.
const bool Shown = []
{
    for (const ScpGame& game : Logic::ScpGames::All)
        GameFacts::Register({.GameId = std::string(game.Id),
                             .Sign = SignOf(game),
                             .Controls = ControlsOf(game),
                             .Sounds = SoundsOf(game),
                             .Stages = StagesOf(game),
                             .Entry = GameFacts::Make<ScpEntry>});
    return true;
}();

}

}
