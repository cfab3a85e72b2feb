#include "platform/ui/session/CheatMenu.h"

#include "platform/audio/voice/VoiceBar.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

using Logic::CheatAnswer;
using Logic::CheatFlags;
using Logic::CheatOp;
namespace CheatRules = Logic::CheatRules;

namespace
{

constexpr float ToastSeconds = 3.5f;

/// One button. What isn't a switch has the same text either way.
struct Entry
{
    CheatFlags Kind;
    CheatOp Op;
    std::string_view OnKey, OffKey;
    std::string_view DoneOnKey, DoneOffKey;
};

constexpr Entry Entries[] = {
    {CheatFlags::God, CheatOp::God, "cheat.god_on", "cheat.god_off", "cheat.done.god_on", "cheat.done.god_off"},
    {CheatFlags::Speed, CheatOp::Speed, "cheat.speed_on", "cheat.speed_off", "cheat.done.speed_on", "cheat.done.speed_off"},
    {CheatFlags::Items, CheatOp::Items, "cheat.items", "cheat.items", "cheat.done.items", "cheat.done.items"},
    {CheatFlags::Stages, CheatOp::Finish, "cheat.finish", "cheat.finish", "cheat.done.finish", "cheat.done.finish"},
};

void Press(CheatOp op)
{
    if (NetPlayer* player = NetPlayer::Local(); player && player->IsSpawned())
        player->CheatRpc(op);
}

/// Once in each session the player is told that it no longer counts.
bool RemindsNow()
{
    static std::string remindedFor;
    const SessionCoordinator* session = SessionCoordinator::Instance();
    const SessionJoinDto* current = session ? session->Current() : nullptr;
    if (!current || current->SessionId.empty() || current->SessionId == remindedFor)
        return false;
    remindedFor = current->SessionId;
    return true;
}

void OnAnswer(const App& app, const NetPlayer& player, CheatOp op, CheatAnswer answer)
{
    UiRoot* const ui = UiRoot::Instance();
    if (!ui || op == CheatOp::State)
        return;
    if (answer != CheatAnswer::Ok)
        return ui->Toast(app.Loc.T(answer == CheatAnswer::NotNow ? "cheat.not_now" : "cheat.not_allowed"), true, ToastSeconds);
    for (const Entry& entry : Entries)
        if (entry.Op == op)
        {
            std::string text = app.Loc.T(CheatRules::Has(player.CheatsOn, entry.Kind) ? entry.DoneOnKey : entry.DoneOffKey);
            if (RemindsNow())
                text += "\n" + app.Loc.T("cheat.not_counted");
            ui->Toast(text, false, ToastSeconds);
        }
}

}

void CheatMenu::Install(App& app)
{
    VoiceBar::CheatAvailable = [] { return NetPlayer::Local() && NetPlayer::Local()->CheatsUsable != CheatFlags::None; };
    VoiceBar::CheatActive = [] { return NetPlayer::Local() && NetPlayer::Local()->CheatsOn != CheatFlags::None; };
    VoiceBar::CheatPressed = [&app] { Open(app); };
    NetPlayer::CheatAnswered = [&app](NetPlayer& player, CheatOp op, CheatAnswer answer) { OnAnswer(app, player, op, answer); };
}

void CheatMenu::Open(App& app)
{
    const NetPlayer* player = NetPlayer::Local();
    UiRoot* const ui = UiRoot::Instance();
    if (!player || !ui || player->CheatsUsable == CheatFlags::None)
        return;
    std::vector<Ui::Choice> choices;
    for (const Entry& entry : Entries)
        if (CheatRules::Has(player->CheatsUsable, entry.Kind))
            choices.push_back({app.Loc.T(CheatRules::Has(player->CheatsOn, entry.Kind) ? entry.OnKey : entry.OffKey),
                               [op = entry.Op] { Press(op); }});
    choices.push_back({app.Loc.T("cheat.close"), nullptr});
    ui->Modal(app.Loc.T("cheat.title"), app.Loc.T("cheat.body"), std::move(choices));
}

}
