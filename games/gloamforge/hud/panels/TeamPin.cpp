#include "games/gloamforge/hud/panels/TeamPin.h"

namespace Zuvo::Games::Gloamforge::TeamPin
{

using namespace Platform;

namespace
{

/// Without measuring: names are short, and a line that wraps once does no harm.
bool FitsOneLine(const std::string& text, float width)
{
    constexpr float LetterWidth = 9.0f, Padding = 25.0f, Usual = 250.0f;
    return static_cast<float>(CodePointCount(text)) * LetterWidth <= (width > 0.0f ? width : Usual) - Padding;
}

}

void Refresh(const CraftMoment& m, HudColumn& column)
{
    const CraftWords& say = m.Say;
    std::string text;
    int inTrouble = 0, taken = 0;
    for (const CraftAgent* mate : m.Session.Agents())
    {
        if (mate == m.Me || !mate->Player() || (!mate->Down && !mate->Taken))
            continue;
        ++inTrouble;
        taken += mate->Taken;
        const std::string what = CraftWords::Glued(say.T(mate->Taken ? "gloamforge.team.taken" : "gloamforge.team.down"));
        say.Join(text, say.T("gloamforge.team.issue", {CraftWords::NameOf(mate), what}));
    }
    if (inTrouble > 1 && !FitsOneLine(text, column.Box.Layout().Width))
        text = say.T(taken == inTrouble ? "gloamforge.team.count_taken" : taken > 0 ? "gloamforge.team.count_mixed" : "gloamforge.team.count_down",
                     {say.N(inTrouble)});
    column.Pin(Key, text, true);
}

}
