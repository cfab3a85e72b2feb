/*
 * Gathers the teammates who are down or taken into one pinned line. Names are joined first, and a
 * plain count replaces them if they don't fit.
 */
#include "games/gloamforge/hud/panels/TeamPin.h"

namespace Zuvo::Games::Gloamforge::TeamPin
{

using namespace Platform;

namespace
{

/// Measured in the line itself. Before there is one, everything fits: a line that wraps for a moment does no harm.
bool FitsOneLine(const std::string& text, const HudColumn& column)
{
    Label* const line = column.PinsArea.Find<Label>("hud-col__pin--danger");
    return !line || line->ContentRect().Width < 1.0f || line->MeasureText(text).x <= line->ContentRect().Width;
}

}

void Refresh(const CraftMoment& m, HudColumn& column)
{
    const CraftWords& say = m.Say;
    std::string text;
    int inTrouble = 0, taken = 0;
    for (const CraftAgent* mate : m.Session.Agents())
    {
        // Skips the player and agents without a player behind them.
        if (mate == m.Me || !mate->Player() || (!mate->Down && !mate->Taken))
            continue;
        ++inTrouble;
        // Whoever is both down and taken counts as taken.
        taken += mate->Taken;
        const std::string what = CraftWords::Glued(say.T(mate->Taken ? "gloamforge.team.taken" : "gloamforge.team.down"));
        say.Join(text, say.T("gloamforge.team.issue", {CraftWords::NameOf(mate), what}));
    }
    // A single name stays, however long. With three in trouble and one of them taken, the mixed
    // wording is used.
    if (inTrouble > 1 && !FitsOneLine(text, column))
        text = say.T(taken == inTrouble ? "gloamforge.team.count_taken" : taken > 0 ? "gloamforge.team.count_mixed" : "gloamforge.team.count_down",
                     {say.N(inTrouble)});
    column.Pin(Key, text, true);
}

}
