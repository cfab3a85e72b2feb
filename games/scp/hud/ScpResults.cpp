#include "games/scp/hud/ScpResults.h"

#include "games/scp/session/ScpPlay.h"
#include "platform/core/App.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/session/ResultButtons.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

std::string_view TitleOf(SiteOutcome outcome)
{
    return outcome == SiteOutcome::Victory  ? "scp.result_title.victory"
           : outcome == SiteOutcome::Defeat ? "scp.result_title.defeat"
                                            : "scp.result_title.aborted";
}

}

ScpResults::ScpResults(Platform::App& app, Element& hud, const ScpMoment& m) : _app(app), _panel(app, hud, 4)
{
    const ScpWords& say = m.Say;
    const bool isWon = m.State.Outcome == SiteOutcome::Victory;
    const int stage = m.Spec.Stage, last = m.Spec.MaxStage();
    Element& panel = _panel.Root();
    panel.Style().Width(800);    // phones are wide and low: all the buttons fit into one row
    panel.Add(Ui::Label(say.T(TitleOf(m.State.Outcome)), "title"));
    panel.Add(Ui::Paragraph(say.T(say.Own("scp.result_line"), {ScpPlay::NumberOf(say.L, say.Game), say.N(stage), say.N(m.State.Delivered),
                                                               say.N(m.State.Needed)}), "subtitle"));
    AddTeam(m);
    const char* note = !isWon ? "scp.result_note.retry" : stage < last ? "scp.result_note.next" : "scp.result_note.all_done";
    panel.Add(Ui::Paragraph(say.T(note, {say.N(std::min(last, stage + 1))}), "muted"));
    _panel.AddRewards();
    AddButtons(m);
}

void ScpResults::AddTeam(const ScpMoment& m)
{
    for (const ScpAgent* player : m.Session.Players())
    {
        const char* fate = player->Status->Escaped() ? "scp.result_player.escaped" : "scp.result_player.left";
        if (player->Player())
            _panel.AddPlayer(m.Say.T(fate, {ScpWords::NameOf(player)}), player == m.Me);
    }
}

void ScpResults::AddButtons(const ScpMoment& m)
{
    const int stage = m.Spec.Stage;
    const bool isWon = m.State.Outcome == SiteOutcome::Victory, hasNext = isWon && stage < m.Spec.MaxStage();
    const auto play = [&](std::string text, int which, bool isFirst)
    { return Ui::Choice{std::move(text), ResultButtons::ToStage(_app, ScpPlay::Of(m.Session.Game()), which), isFirst}; };
    std::vector<Ui::Choice> ways;
    if (hasNext)
        ways.push_back(play(m.Say.T("scp.next_stage", {m.Say.N(stage + 1)}), stage + 1, true));
    ways.push_back(play(m.Say.T(isWon ? "scp.replay" : "scp.retry"), stage, !hasNext));
    _panel.AddButtons(ways);
}

}
