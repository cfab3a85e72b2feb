#include "platform/net/server/SessionCheats.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "platform/core/Log.h"
#include "platform/logic/CheatNames.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/net/server/Retry.h"

namespace Zuvo::Platform
{

using Logic::CheatAnswer;
using Logic::CheatFlags;
using Logic::CheatOp;
namespace CheatRules = Logic::CheatRules;

namespace
{

std::string Join(CheatFlags kinds)
{
    return fmt::format("{}", fmt::join(CheatRules::Names(kinds), ","));
}

}

SessionCheats::SessionCheats(HostedSession& session, SessionPlayers& players) : _session(session), _players(players)
{
    _requested = NetPlayer::ServerCheatRequested.Subscribe([this](NetPlayer& player, CheatOp op) { OnCheat(player, op); });
}

void SessionCheats::OnCheat(NetPlayer& player, CheatOp op)
{
    const auto owner = _players.ByClient().find(player.OwnerClientId());
    if (!_session.Runner || owner == _players.ByClient().end() || owner->second->UserId != player.UserIdString())
        return;
    PlayerIdentity& identity = *owner->second;
    Logic::CheatLedger& ledger = identity.Cheats;
    const CheatFlags supported = _session.Runner->SupportedCheats();
    const CheatFlags usable = ledger.Usable(supported);
    if (usable == CheatFlags::None)
        return;

    const CheatFlags before = ledger.Used();
    CheatAnswer answer = ledger.Press(op, supported);
    if (answer == CheatAnswer::Ok && op != CheatOp::State && !CheatRules::IsSwitch(op))
    {
        if (Act(identity, op))
            ledger.MarkUsed(CheatRules::Needs(op));
        else
            answer = CheatAnswer::NotNow;
    }
    ApplyCheats(identity, player);

    if (const CheatFlags newly = ledger.Used() ^ before; newly != CheatFlags::None)
    {
        Log::Info(fmt::format("[cheats] {} ({}) used {} in {}: this session pays them nothing.", identity.DisplayName,
                              Log::Short(identity.UserId), Join(newly), _session.Assignment.GameId));
        try
        {
            _session.Runner->ServerCheatUsed(identity, newly);
        }
        catch (const std::exception& failure)
        {
            Log::Error("[cheats] the game's answer to a first use failed: " + std::string(failure.what()));
        }
        ReportCheats(identity);
    }
    else if (op != CheatOp::State)
        Log::Info(fmt::format("[cheats] {}: {} {}, on {}.", identity.DisplayName, NameOf(op), NameOf(answer), Join(ledger.On())));
    player.CheatStateRpc.ToOwner(usable, usable & ledger.On(), op, answer);
}

bool SessionCheats::Act(const PlayerIdentity& identity, CheatOp op) const
{
    try
    {
        return op == CheatOp::Items ? _session.Runner->ServerCheatItems(identity) : _session.Runner->ServerCheatFinish(identity);
    }
    catch (const std::exception& failure)
    {
        Log::Error(fmt::format("[cheats] {} for {} failed: {}", NameOf(op), identity.DisplayName, failure.what()));
        return false;
    }
}

void SessionCheats::ApplyCheats(const PlayerIdentity& identity, NetPlayer& player) const
{
    const CheatFlags on = identity.Cheats.On() & _session.Runner->SupportedCheats();
    const bool speed = CheatRules::Has(on, CheatFlags::Speed);
    if (player.Motor())
        player.Motor()->SpeedFactor = speed ? CheatRules::SpeedFactor : 1.0f;
    try
    {
        _session.Runner->ServerCheatGod(identity, CheatRules::Has(on, CheatFlags::God));
        _session.Runner->ServerCheatSpeed(identity, speed);
    }
    catch (const std::exception& failure)
    {
        Log::Error("[cheats] setting the switches for " + identity.DisplayName + " failed: " + failure.what());
    }
}

void SessionCheats::ReportCheats(PlayerIdentity& identity)
{
    _reports = SharedTask<>(SendReport(_reports, _session.Backend, _session.Assignment.SessionId, identity));
}

Task<> SessionCheats::SendReport(SharedTask<> before, BackendWorkerClient& backend, std::string sessionId, PlayerIdentity& identity)
{
    if (before.IsValid())
        co_await before.Wait();
    const CheatFlags kinds = identity.Cheats.Unreported();
    if (kinds == CheatFlags::None)
        co_return;
    try
    {
        const auto send = [&] { return backend.Cheated(sessionId, identity.UserId, CheatRules::Names(identity.Cheats.Used())); };
        co_await RetrySome(send, "cheat report", 6);
        identity.Cheats.MarkReported(kinds);
    }
    catch (const std::exception& failure)
    {
        Log::Error("[cheats] the report for " + identity.DisplayName + " failed: " + failure.what());
    }
}

Task<> SessionCheats::CheatReportsDone() const
{
    if (_reports.IsValid())
        co_await _reports.Wait();
}

void SessionCheats::AttachCheats(GameOutcome& outcome) const
{
    for (PlayerOutcome& player : outcome.Players)
        if (const PlayerIdentity* identity = _players.Find(player.UserId); identity && identity->Cheats.Used() != CheatFlags::None)
            player.Cheats = CheatRules::Names(identity->Cheats.Used());
}

}
