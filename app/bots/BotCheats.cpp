#include "app/bots/BotCheats.h"

#include <algorithm>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "base/Text.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/logic/CheatNames.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/UiRoot.h"
#include "platform/ui/session/CheatMenu.h"

namespace Zuvo::Shell
{

using Logic::CheatAnswer;
using Logic::CheatFlags;
using Logic::CheatOp;
namespace CheatRules = Logic::CheatRules;

namespace
{

constexpr double ItemsAfter = 3.0;

constexpr double MenuOpensAfter = 1.0;
constexpr double MenuClosesAfter = 6.0;

}

BotCheats::BotCheats(std::string_view list, double wait, double finishAfter)
    : _wait(std::max(wait, 0.0)), _finishAfter(std::max(finishAfter, 0.0)),
      _menu(LaunchArgs::Has("-zuvo-bot-cheat-menu") ? Menu::Waiting : Menu::Unwanted)
{
    for (const std::string_view word : Split(list, ','))
    {
        const auto& names = Logic::CheatOpNames;
        const auto op = std::find_if(names.begin() + 1, names.end(), [&](std::string_view name) { return EqualsIgnoreCase(name, Trim(word)); });
        if (op != names.end())
            _ops.push_back(static_cast<CheatOp>(op - names.begin()));
    }
}

Task<> BotCheats::WaitForGrant(App& app) const
{
    std::vector<std::string_view> names;
    std::ranges::transform(_ops, std::back_inserter(names), [](CheatOp op) { return NameOf(op); });
    Log::Info(fmt::format("[bot] cheats test: user {}; waiting {:.0f} s for its cheats ({})", app.Account.UserId(), _wait, fmt::join(names, ",")));
    co_await Delay(std::chrono::duration<double>(_wait));
    co_await app.Progress.RefreshAsync();
    Log::Info(fmt::format("[bot] cheats test: stages open {}", app.Progress.StagesOpen() ? "True" : "False"));
}

void BotCheats::Tick(App& app)
{
    NetPlayer* const player = NetPlayer::Local();
    if (!player || !player->IsSpawned() || player->CheatsUsable == CheatFlags::None)
        return;
    const double now = Clock::Real();
    if (!_menuAt)
    {
        _menuAt = now;
        _usable = fmt::format("{}", fmt::join(CheatRules::Names(player->CheatsUsable), "+"));
        Hook();
        Log::Info("[bot] cheat menu here: " + _usable);
    }
    if (player->Motor())
        _speed = std::max(_speed, player->Motor()->SpeedFactor);
    TickMenu(app, now - *_menuAt);
    Press(*player, now - *_menuAt);
}

void BotCheats::TickMenu(App& app, double since)
{
    if (_menu == Menu::Waiting && since >= MenuOpensAfter)
    {
        _menu = Menu::Open;
        CheatMenu::Open(app);
    }
    else if (_menu == Menu::Open && since >= MenuClosesAfter)
    {
        _menu = Menu::Unwanted;
        if (UiRoot* ui = UiRoot::Instance())
            ui->CloseTopModal();
    }
}

void BotCheats::Press(NetPlayer& player, double since)
{
    for (; _next < _ops.size(); ++_next)
    {
        const CheatOp op = _ops[_next];
        if (since < (op == CheatOp::Finish ? _finishAfter : op == CheatOp::Items ? ItemsAfter : 0.0))
            return;
        Log::Info(fmt::format("[bot] cheat pressed: {}", NameOf(op)));
        player.CheatRpc(op);
    }
}

void BotCheats::Hook()
{
    // The cheat menu hears them too.
    NetPlayer::CheatAnswered = [self = Ref(this), menu = NetPlayer::CheatAnswered](NetPlayer& player, CheatOp op, CheatAnswer answer)
    {
        if (menu)
            menu(player, op, answer);
        if (op == CheatOp::State || !self)
            return;
        const std::string_view said = NameOf(answer);
        self->_answers.push_back(fmt::format("{}:{}", NameOf(op), said));
        Log::Info(fmt::format("[bot] cheat {}: {} (on {})", NameOf(op), said, fmt::join(CheatRules::Names(player.CheatsOn), ",")));
    };
}

std::string BotCheats::Summary() const
{
    return fmt::format("{}|{}|speed={:.1f}", _usable, _answers.empty() ? "-" : fmt::format("{}", fmt::join(_answers, ",")), _speed);
}

}
