#include <algorithm>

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
using Logic::AnomalyKind;
using Logic::ScpGame;
using Logic::ScpTools;
using Logic::SiteSpec;
using Logic::StageFlavor;

/// A tool of the anomaly games and its button.
struct Tool
{
    ScpTools Flag;
    IconId Icon;
    std::string_view Key;
    std::string_view Pressed;    ///< As for `GuideControl`.
};
constexpr Tool Tools[] = {
    {ScpTools::Blink, IconId::Blink, "scp.touch.blink", "B"},
    {ScpTools::NightVision, IconId::Goggles, "scp.touch.nvg", "N"},
    {ScpTools::Extinguisher, IconId::Spray, "scp.touch.spray", HoldClick},
    {ScpTools::Specs, IconId::Glasses, "scp.touch.specs", "N"},
    {ScpTools::Scream, IconId::Scream, "scp.touch.scream", "Q"},
    {ScpTools::Acid, IconId::Acid, "scp.touch.acid", "E"},
    {ScpTools::Smash, IconId::Smash, "scp.touch.smash", "E"},
    {ScpTools::Hide, IconId::Hide, "scp.touch.hide", "E"},
    {ScpTools::Case, IconId::Seal, "scp035.touch.seal", "E"},
    {ScpTools::Leds, IconId::Led, "scp087.touch.led", "L"},
    {ScpTools::Phone, IconId::Phone, "scp1471.touch.phone_on", "P"},
    {ScpTools::Answer, IconId::Answer, "scp066.touch.answer", "E"},
    {ScpTools::Chalk, IconId::Chalk, "scp432.touch.chalk", "C"},
    {ScpTools::Flare, IconId::Flare, "scp244.touch.flare", "G"},
};
/// Those used on something in the world.
constexpr ScpTools Tapped = ScpTools::Smash | ScpTools::Hide | ScpTools::Case | ScpTools::Acid | ScpTools::Answer;

/// Some anomalies call a tool by a word of their own.
GuideControl ControlOf(const ScpGame& game, const Tool& tool)
{
    const std::string key(tool.Key);
    GuideControl control{tool.Icon, key, std::string(tool.Pressed)};
    if (tool.Flag == ScpTools::Smash && game.Offers(ScpTools::Extinguisher))
        control.Word = "scp3199.touch.crush";
    else if (tool.Flag == ScpTools::Smash && game.Kind == AnomalyKind::Vase)
        control.Word = "scp019.touch.swat";
    else if (tool.Flag == ScpTools::Smash || tool.Flag == ScpTools::Scream)
        control.OwnWord = std::string(game.Id) + key.substr(key.find('.'));
    return control;
}

std::vector<GuideControl> ControlsOf(const ScpGame& game)
{
    std::vector<GuideControl> controls{{IconId::Flashlight, "scp.touch.light", "F"}};
    for (const Tool& tool : Tools)
        if (game.Offers(tool.Flag))
            controls.push_back(ControlOf(game, tool));
    if (game.Offers(Tapped))
        controls.push_back(Tap);
    return controls;
}

/// The last of its tools: the one that it alone has.
IconId SignOf(const ScpGame& game)
{
    const auto tool = std::find_if(std::rbegin(Tools), std::rend(Tools), [&](const Tool& at) { return game.Offers(at.Flag); });
    return tool == std::rend(Tools) ? IconId::Flashlight : tool->Icon;
}

AudioDirector::Sounds SoundsOf(const ScpGame& game)
{
    struct Ambience
    {
        std::string_view GameId, Sound;
    };
    constexpr Ambience own[] = {{"scp3008", "amb.store"}, {"scp860", "amb.mist"},  {"scp087", "amb.stairwell"}, {"scp432", "amb.maze"},
                                {"scp265", "amb.village"}, {"scp244", "amb.frost"}, {"scp125", "amb.glass"}};
    const auto found = std::ranges::find(own, game.Id, &Ambience::GameId);
    return {"song." + std::string(game.Id), std::string(found == std::end(own) ? "amb.facility" : found->Sound)};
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
        constexpr const char* classes[] = {"safe", "euclid", "keter"};
        const Loc& loc = _app.Loc;
        const std::string kind = loc.T(std::string("scp.class.") + classes[static_cast<size_t>(game.Class)]);
        const std::string author = game.Author == Logic::ScpGames::Contributors ? loc.T("scp.credit_contributors") : std::string(game.Author);
        const std::string text = loc.T(_gameId + ".file") + "\n\n" + loc.T("scp.credit", {game.ArticleTitle, author, game.Source});
        Element& modal = UiRoot::Instance()->Modal(loc.T("scp.file_title", {ScpPlay::NumberOf(loc, game), kind}), text,
                                                   {{loc.T("common.back"), [this] { _door.OpenGameFor(_gameId); }, true}});
        _door.AddArt(modal, _gameId);
    }
};

GameStages StagesOf(const ScpGame& game)
{
    return {.Play = ScpPlay::Of(game),
            .Title = [&game](const Loc& loc) { return loc.T("scp.stages_title", {ScpPlay::NumberOf(loc, game)}); },
            .Mark = [&game](const Loc& loc, int stage)
            {
                const StageFlavor flavor = SiteSpec::FlavorOf(game, stage);
                return flavor == StageFlavor::Emergency ? loc.T("scp.mark.emergency") : flavor == StageFlavor::Long ? loc.T("scp.mark.long") : "";
            }};
}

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
