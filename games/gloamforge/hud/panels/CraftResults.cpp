#include "games/gloamforge/hud/panels/CraftResults.h"

#include "games/gloamforge/hud/effects/StageEnding.h"
#include "platform/core/social/StagedPlay.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/session/ResultButtons.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

const StagedPlay Play{std::string(Platform::Logic::GameIds::Gloamforge), StageSpec::MaxStage, "gloamforge"};

bool IsWon(const CraftMoment& m) { return m.State.Outcome == StageOutcome::Victory; }

}

CraftResults::CraftResults(Platform::App& app, Element& hud, const CraftMoment& m) : _app(app), _panel(app, hud, 12)
{
    const CraftWords& say = m.Say;
    Element& panel = _panel.Root();
    panel.Style().Width(800);    // phones are wide and low: all the buttons fit into one row
    panel.Add(Ui::Paragraph(TitleOf(m), "title"));
    panel.Add(Ui::Paragraph(say.T("gloamforge.result_line", {say.N(m.Spec.Stage), say.N(m.State.Delivered), say.N(m.State.Needed)}), "subtitle"));
    for (const CraftAgent* player : m.Session.Agents())
        if (player->Player())
            _panel.AddPlayer(say.T("gloamforge.result_player", {CraftWords::NameOf(player), say.N(player->Delivered)}), player == m.Me);
    panel.Add(Ui::Paragraph(NoteOf(m), "muted"));
    _panel.AddRewards();
    AddButtons(m);
}

std::string CraftResults::TitleOf(const CraftMoment& m)
{
    return m.Say.T(IsWon(m)                                  ? (m.IsFinale() ? "gloamforge.result_title.finale" : "gloamforge.result_title.victory")
                   : m.State.Outcome == StageOutcome::Defeat ? "gloamforge.result_title.defeat"
                                                             : "gloamforge.result_title.aborted");
}

/// A harder crystal is what players must know first.
std::string CraftResults::NoteOf(const CraftMoment& m)
{
    const CraftWords& say = m.Say;
    const int stage = m.Spec.Stage, next = stage + 1;
    if (!IsWon(m) || stage >= StageSpec::MaxStage)
        return say.T(IsWon(m) ? "gloamforge.result_note.all_done" : "gloamforge.result_note.retry");
    const ToolTier tier = StageSpec::CrystalTierOf(next);
    const Realm realm = StageSpec::RealmOf(next);
    if (tier != m.Spec.CrystalTier)
        return say.T("gloamforge.result_note.next_tier", {say.N(next), say.NameOf(tier)});
    if (next == StageSpec::FinaleStage)
        return say.T("gloamforge.result_note.next_finale", {say.N(next)});
    if (realm != Realm::Overworld && realm != m.Spec.Realm)
        return say.T("gloamforge.result_note.next_realm", {say.N(next), say.T(TextKey("gloamforge.realm.", realm))});
    return say.T("gloamforge.result_note.next", {say.N(next)});
}

void CraftResults::AddButtons(const CraftMoment& m)
{
    const int stage = m.Spec.Stage;
    const bool hasNext = IsWon(m) && stage < StageSpec::MaxStage;
    const auto play = [&](std::string text, int which, bool isFirst)
    { return Ui::Choice{std::move(text), ResultButtons::ToStage(_app, Play, which), isFirst}; };
    std::vector<Ui::Choice> ways;
    if (hasNext)
        ways.push_back(play(m.Say.T("gloamforge.next_stage", {m.Say.N(stage + 1)}), stage + 1, true));
    ways.push_back(play(m.Say.T(IsWon(m) ? "gloamforge.replay" : "gloamforge.retry"), stage, !hasNext));
    if (IsWon(m) && m.IsFinale())
        ways.push_back({m.Say.T("gloamforge.endpoem.title"), [&say = m.Say] { StageEnding::ShowPoem(say); }});
    _panel.AddButtons(ways);
}

}
