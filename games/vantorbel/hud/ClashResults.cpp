#include "games/vantorbel/hud/ClashResults.h"

#include "base/Text.h"
#include "games/vantorbel/hud/CoreMeter.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/logic/TextKey.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;

namespace
{

struct Verdict
{
    const char* Stinger;
    const char* Title;
};

Verdict VerdictFor(ClashOutcome outcome, int team)
{
    if (outcome == ClashOutcome::Draw)
        return {"fanfare", "clash.result.draw"};
    if (outcome == ClashOutcome::Aborted)
        return {"powerdown", "clash.result.aborted"};
    const bool won = outcome == (team == 0 ? ClashOutcome::TeamAWins : ClashOutcome::TeamBWins);
    return won ? Verdict{"win", "clash.result.won"} : Verdict{"lose", "clash.result.lost"};
}

}

ClashResults::ClashResults(App& app, const ClashRunner& session, Element& hud, const ClashAgent& me) : _panel(app, hud, 4)
{
    const Loc& loc = app.Loc;
    const Verdict verdict = VerdictFor(session.Outcome, me.Team);
    AudioDirector::Stinger(verdict.Stinger, 0.8f);

    Element& panel = _panel.Root();
    panel.Style().Width(720);    // phones are wide and low
    panel.Add(Ui::Label(loc.T(verdict.Title), "title"));
    panel.Add(Ui::Label(loc.T(Platform::Logic::TextKey("clash.reason.", session.EndReason.Value())), "subtitle"));
    for (const int team : {0, 1})
        CoreMeter(panel, loc, team).Set(session.CoreFraction(team), team == me.Team);

    for (const ClashAgent* fighter : session.Fighters())
        _panel.AddPlayer(
            loc.T("clash.result_line", {Isolate(fighter->Player()->NameWithTag()), TeamName(loc, fighter->Team), loc.Number(fighter->Kills)}),
            fighter == &me);
    panel.Add(Ui::Paragraph(loc.T("clash.result_note"), "muted"));    // below what scrolls, or rewards of many lines would hide it
    _panel.AddRewards();
    _panel.AddButtons({}, true, session.Outcome != ClashOutcome::Aborted);
}

}
