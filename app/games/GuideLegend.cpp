#include "app/games/GuideLegend.h"

#include <algorithm>

#include "base/Text.h"
#include "games/scp/logic/ScpGames.h"
#include "platform/core/Loc.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/Ui.h"

namespace Zuvo::App::GuideLegend
{

namespace
{

namespace GameIds = Logic::GameIds;
using Games::Scp::Logic::AnomalyKind;
using Games::Scp::Logic::ScpGame;
using Games::Scp::Logic::ScpTools;

struct Control
{
    IconId Icon;
    std::string_view Key;
};
constexpr Control Interact{IconId::Interact, "touch.interact"}, Jump{IconId::Jump, "touch.jump"}, Strike{IconId::Strike, "touch.strike"},
    Tap{IconId::Tap, "touch.tap_legend"};

struct Game
{
    std::string_view Id;
    std::vector<Control> Controls;
};
const std::vector<Game>& Table()
{
    static const std::vector<Game> table{
        {GameIds::Quillnap,
         {Interact,
          {IconId::Trap, "quillnap.touch.trap"},
          {IconId::Seal, "quillnap.touch.lock"},
          {IconId::Sling, "quillnap.touch.sling"},
          {IconId::Pen, "quillnap.touch.pen"},
          {IconId::Shop, "quillnap.touch.shop"},
          {IconId::Mount, "quillnap.touch.mount"},
          {IconId::Lute, "quillnap.touch.lute"},
          {IconId::Boost, "quillnap.touch.boost"},
          Jump,
          Tap}},
        {GameIds::Gloamforge,
         {{IconId::Dig, "gloamforge.touch.dig"},
          Strike,
          {IconId::Shoot, "gloamforge.touch.shoot"},
          {IconId::Place, "gloamforge.touch.place"},
          {IconId::Eat, "gloamforge.touch.eat"},
          Interact,
          {IconId::Upgrade, "gloamforge.touch.buildup"},
          {IconId::Blink, "gloamforge.touch.throw"},
          {IconId::NextSlot, "gloamforge.touch.next"},
          {IconId::Craft, "gloamforge.craft"},
          {IconId::Pumpkin, "gloamforge.touch.pumpkin"},
          Jump,
          Tap}},
        {GameIds::Survival,
         {Interact, Strike, {IconId::Shoot, "survival.touch.shoot"}, {IconId::Ping, "touch.ping"}, Jump, Tap}},
        {GameIds::Creative,
         {{IconId::Place, "creative.touch.place"},
          {IconId::Remove, "creative.touch.remove"},
          {IconId::Rotate, "creative.touch.rotate"},
          {IconId::Undo, "creative.touch.undo"},
          {IconId::Redo, "creative.touch.redo"},
          Jump,
          Tap}},
        {GameIds::Vantorbel, {{IconId::Fire, "clash.touch.fire"}, {IconId::Build, "clash.touch.build"}, Jump, Tap}},
        {GameIds::Mystery, {Interact, {IconId::Freeze, "mystery.touch.freeze"}, Tap}},
        {GameIds::House, {Interact, Jump, Tap}},
        {GameIds::Hub, {Interact, Jump, Tap}},
        {GameIds::TownLife, {Interact, Jump, Tap}},
        {GameIds::Parkour, {Jump, {IconId::Sprint, "touch.sprint"}}},
    };
    return table;
}

/// A tool of the anomaly games and its button.
struct Tool
{
    ScpTools Flag;
    IconId Icon;
    std::string_view Key;
};
constexpr Tool Tools[] = {
    {ScpTools::Blink, IconId::Blink, "scp.touch.blink"},
    {ScpTools::NightVision, IconId::Goggles, "scp.touch.nvg"},
    {ScpTools::Extinguisher, IconId::Spray, "scp.touch.spray"},
    {ScpTools::Specs, IconId::Glasses, "scp.touch.specs"},
    {ScpTools::Scream, IconId::Scream, "scp.touch.scream"},
    {ScpTools::Acid, IconId::Acid, "scp.touch.acid"},
    {ScpTools::Smash, IconId::Smash, "scp.touch.smash"},
    {ScpTools::Hide, IconId::Hide, "scp.touch.hide"},
    {ScpTools::Case, IconId::Seal, "scp035.touch.seal"},
    {ScpTools::Leds, IconId::Led, "scp087.touch.led"},
    {ScpTools::Phone, IconId::Phone, "scp1471.touch.phone_on"},
    {ScpTools::Answer, IconId::Answer, "scp066.touch.answer"},
    {ScpTools::Chalk, IconId::Chalk, "scp432.touch.chalk"},
    {ScpTools::Flare, IconId::Flare, "scp244.touch.flare"},
};
/// Those used on something in the world.
constexpr ScpTools Tapped = ScpTools::Smash | ScpTools::Hide | ScpTools::Case | ScpTools::Acid | ScpTools::Answer;

/// Some anomalies call a tool by a word of their own.
std::string KeyOf(const ScpGame& game, const Tool& tool, const Loc& loc)
{
    if (tool.Flag == ScpTools::Smash && game.Offers(ScpTools::Extinguisher))
        return "scp3199.touch.crush";
    if (tool.Flag == ScpTools::Smash && game.Kind == AnomalyKind::Vase)
        return "scp019.touch.swat";
    const std::string general(tool.Key);
    const std::string own = std::string(game.Id) + general.substr(general.find('.'));
    return (tool.Flag == ScpTools::Smash || tool.Flag == ScpTools::Scream) && loc.Has(own) ? own : general;
}

std::vector<Line> ForAnomaly(const ScpGame& game, const Loc& loc)
{
    std::vector<Line> lines{{IconId::Flashlight, Word(loc, "scp.touch.light")}};
    for (const Tool& tool : Tools)
        if (game.Offers(tool.Flag))
            lines.push_back({tool.Icon, Word(loc, KeyOf(game, tool, loc))});
    if (game.Offers(Tapped))
        lines.push_back({Tap.Icon, Word(loc, Tap.Key)});
    return lines;
}

}

std::string Word(const Loc& loc, std::string_view key)
{
    std::string text = Replace(loc.T(key), "\n", " ");
    constexpr std::string_view count = "{0}";
    for (size_t at; (at = text.find(count)) != std::string::npos;)
    {
        size_t from = at, to = at + count.size();
        if (from > 0 && text[from - 1] == '(')
            --from;
        if (to < text.size() && text[to] == ')')
            ++to;
        while (from > 0 && text[from - 1] == ' ')
            --from;
        text.erase(from, to - from);
    }
    return std::string(Trim(text));
}

IconId SignOf(std::string_view gameId)
{
    const ScpGame* game = Games::Scp::Logic::ScpGames::Find(gameId);
    if (!game)
        return IconId::None;
    const auto tool = std::find_if(std::rbegin(Tools), std::rend(Tools), [&](const Tool& at) { return game->Offers(at.Flag); });
    return tool == std::rend(Tools) ? IconId::Flashlight : tool->Icon;
}

std::vector<Line> For(std::string_view gameId, const Loc& loc)
{
    const auto game = std::ranges::find(Table(), gameId, &Game::Id);
    if (game != Table().end())
    {
        std::vector<Line> lines;
        for (const Control& control : game->Controls)
            lines.push_back({control.Icon, Word(loc, control.Key)});
        return lines;
    }
    const ScpGame* anomaly = Games::Scp::Logic::ScpGames::Find(gameId);
    return anomaly ? ForAnomaly(*anomaly, loc) : std::vector<Line>();
}

std::shared_ptr<Element> Build(std::string_view gameId, const Loc& loc)
{
    const std::vector<Line> lines = For(gameId, loc);
    if (lines.empty())
        return nullptr;
    auto legend = Ui::Row("guide-legend");
    for (const Line& line : lines)
    {
        Element& chip = legend->Add(Ui::Row("guide-chip"));
        chip.Add(Ui::Column("guide-chip__icon")).Add(std::make_shared<IconView>(line.Icon));
        chip.Add(Ui::Label(line.Word, "guide-chip__word"));
    }
    return legend;
}

}
