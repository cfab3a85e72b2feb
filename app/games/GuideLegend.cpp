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

// The mouse's buttons, by their text keys
constexpr std::string_view Click = "keys.click", HoldClick = "keys.hold_click", RightClick = "keys.right_click", MiddleClick = "keys.middle_click",
                           Wheel = "keys.wheel";

struct Control
{
    IconId Icon;
    std::string_view Word;        ///< Its text key.
    std::string_view Pressed;     ///< On a computer: what is printed on the key, or the text key of a mouse button. Empty: only phones have it.
};
constexpr Control Interact{IconId::Interact, "touch.interact", "E"}, Jump{IconId::Jump, "touch.jump", "Space"},
    Strike{IconId::Strike, "touch.strike", Click}, Tap{IconId::Tap, "touch.tap_legend"}, Run{IconId::Sprint, "touch.sprint", "Shift"};
/// A computer's players have no buttons on the screen for these.
constexpr Control Walk{IconId::None, "keys.walk", "W A S D"}, FreeMouse{IconId::None, "keys.free_mouse", "Esc"}, Chat{IconId::Chat, "chat.title", "Enter"},
    Talk{IconId::None, "keys.talk", "V"};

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
          {IconId::Trap, "quillnap.touch.trap", "T"},
          {IconId::Seal, "quillnap.touch.lock", "L"},
          {IconId::Sling, "quillnap.touch.sling", "F"},
          {IconId::Pen, "quillnap.touch.pen"},
          {IconId::Shop, "quillnap.touch.shop", "B"},
          {IconId::Mount, "quillnap.touch.mount", "R"},
          {IconId::Lute, "quillnap.touch.lute", "G"},
          {IconId::Boost, "quillnap.touch.boost", "Shift"},
          Jump,
          Tap}},
        {GameIds::Gloamforge,
         {{IconId::Dig, "gloamforge.touch.dig", HoldClick},
          Strike,
          {IconId::Shoot, "gloamforge.touch.shoot", Click},
          {IconId::Place, "gloamforge.touch.place", RightClick},
          {IconId::Eat, "gloamforge.touch.eat", RightClick},
          Interact,
          {IconId::Upgrade, "gloamforge.touch.buildup"},
          {IconId::Blink, "gloamforge.touch.throw", RightClick},
          {IconId::NextSlot, "gloamforge.touch.next", Wheel},
          {IconId::Craft, "gloamforge.craft", "Tab"},
          {IconId::Pumpkin, "gloamforge.touch.pumpkin", "P"},
          Jump,
          Tap}},
        {GameIds::Survival,
         {Interact, Strike, {IconId::Shoot, "survival.touch.shoot", RightClick}, {IconId::Ping, "touch.ping", MiddleClick}, Jump, Tap}},
        {GameIds::Creative,
         {{IconId::Place, "creative.touch.place", Click},
          {IconId::Remove, "creative.touch.remove", RightClick},
          {IconId::Rotate, "creative.touch.rotate", "R"},
          {IconId::Undo, "creative.touch.undo", "Z"},
          {IconId::Redo, "creative.touch.redo", "Y"},
          Jump,
          Tap}},
        {GameIds::Vantorbel, {{IconId::Fire, "clash.touch.fire", Click}, {IconId::Build, "clash.touch.build", RightClick}, Jump, Tap}},
        {GameIds::Mystery, {Interact, {IconId::Freeze, "mystery.touch.freeze", Click}, Tap}},
        {GameIds::House, {Interact, Jump, Tap}},
        {GameIds::Hub, {Interact, Jump, Tap}},
        {GameIds::TownLife, {Interact, Jump, Tap}},
        {GameIds::Parkour, {Jump, Run}},
    };
    return table;
}

/// A tool of the anomaly games and its button.
struct Tool
{
    ScpTools Flag;
    IconId Icon;
    std::string_view Key;
    std::string_view Pressed;    ///< As for `Control`.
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

Line LineOf(const Control& control, const Loc& loc)
{
    const std::string pressed(control.Pressed);
    return {control.Icon, Word(loc, control.Word), pressed.starts_with("keys.") ? loc.T(pressed) : pressed};
}

std::vector<Line> ForAnomaly(const ScpGame& game, const Loc& loc)
{
    std::vector<Line> lines{LineOf({IconId::Flashlight, "scp.touch.light", "F"}, loc)};
    for (const Tool& tool : Tools)
        if (game.Offers(tool.Flag))
            lines.push_back(LineOf({tool.Icon, KeyOf(game, tool, loc), tool.Pressed}, loc));
    if (game.Offers(Tapped))
        lines.push_back(LineOf(Tap, loc));
    return lines;
}

std::shared_ptr<Element> Chips(const std::vector<Line>& lines, bool keys)
{
    auto legend = Ui::Row("guide-legend");
    for (const Line& line : lines)
    {
        if (keys && line.Pressed.empty())
            continue;
        Element& chip = legend->Add(Ui::Row("guide-chip"));
        if (keys)
            chip.Add(Ui::Label(line.Pressed, "guide-chip__key"));
        else
            chip.Add(Ui::Column("guide-chip__icon")).Add(std::make_shared<IconView>(line.Icon));
        chip.Add(Ui::Label(line.Word, "guide-chip__word"));
    }
    return legend;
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
            lines.push_back(LineOf(control, loc));
        return lines;
    }
    const ScpGame* anomaly = Games::Scp::Logic::ScpGames::Find(gameId);
    return anomaly ? ForAnomaly(*anomaly, loc) : std::vector<Line>();
}

std::shared_ptr<Element> Build(std::string_view gameId, const Loc& loc, ActiveInput hands)
{
    std::vector<Line> lines = For(gameId, loc);
    if (lines.empty())
        return nullptr;
    const bool keys = hands == ActiveInput::KeyboardMouse;
    if (keys)
    {
        lines.insert(lines.begin(), LineOf(Walk, loc));
        lines.push_back(LineOf(FreeMouse, loc));
    }
    return Chips(lines, keys);
}

std::shared_ptr<Element> BuildKeys(const Loc& loc)
{
    std::vector<Line> lines;
    for (const Control& control : {Walk, Jump, Run, Interact, Chat, Talk, FreeMouse})
        lines.push_back(LineOf(control, loc));
    return Chips(lines, true);
}

}
