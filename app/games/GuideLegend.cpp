#include "app/games/GuideLegend.h"

#include "base/Text.h"
#include "platform/core/Loc.h"
#include "platform/ui/GameFacts.h"

namespace Zuvo::Shell::GuideLegend
{

namespace
{

using namespace GuideControls;

/// A computer's players have no buttons on the screen for these.
const GuideControl Walk{IconId::None, "keys.walk", "W A S D"}, FreeMouse{IconId::None, "keys.free_mouse", "Esc"},
    Chat{IconId::Chat, "chat.title", "Enter"}, Talk{IconId::None, "keys.talk", "V"};

Line LineOf(const GuideControl& control, const Loc& loc)
{
    const std::string& word = loc.Has(control.OwnWord) ? control.OwnWord : control.Word;
    return {control.Icon, Word(loc, word), control.Pressed.starts_with("keys.") ? loc.T(control.Pressed) : control.Pressed};
}

std::shared_ptr<Element> Chips(const std::vector<Line>& lines, bool keys)
{
    auto legend = Ui::Row("guide-legend");
    for (const Line& line : lines)
    {
        if (keys ? line.Pressed.empty() : line.Icon == IconId::None)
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
    constexpr std::string_view Count = "{0}";
    for (size_t at; (at = text.find(Count)) != std::string::npos;)
    {
        size_t from = at, to = at + Count.size();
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

std::vector<Line> For(std::string_view gameId, const Loc& loc)
{
    std::vector<Line> lines;
    if (const GameFacts* facts = GameFacts::Of(gameId))
        for (const GuideControl& control : facts->Controls)
            lines.push_back(LineOf(control, loc));
    return lines;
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
    for (const GuideControl& control : {Walk, Jump, Run, Interact, Chat, Talk, FreeMouse})
        lines.push_back(LineOf(control, loc));
    return Chips(lines, true);
}

}
