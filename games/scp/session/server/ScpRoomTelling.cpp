#include <algorithm>

#include <fmt/format.h>

#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "games/scp/session/server/EventNames.h"
#include "games/scp/session/server/ScpRoom.h"
#include "platform/core/Log.h"
#include "platform/net/player/PredictedMotor.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

std::string_view NameOf(SiteOutcome outcome)
{
    return outcome == SiteOutcome::Victory ? "victory" : outcome == SiteOutcome::Defeat ? "defeat" : "aborted";
}

PlayerOutcome OutcomeOf(const SitePlayer& p, const SiteMatch& match)
{
    PlayerOutcome player{.UserId = p.Id,
                         .Completed = match.Outcome == SiteOutcome::Victory && (p.Present || p.Escaped),
                         .ActiveSeconds = std::min(p.ActiveSeconds, match.Elapsed)};
    if (player.Completed)
        player.Score = match.Spec.Stage;
    player.Stats = {{"fusesFound", p.FusesFound},
                    {"fusesDelivered", p.FusesDelivered},
                    {"timesTaken", p.TimesTaken},
                    {"escaped", p.Escaped},
                    {"timesPulled", p.TimesPulled}};
    return player;
}

}

std::string ScpRoom::Name() const
{
    return fmt::format("SCP {} stage {}", Runner.Game().Id, Match.Spec.Stage);
}

void ScpRoom::Tell(const SiteEvent& event)
{
    ScpAgent* const who = _agents.Find(event.Player);
    if (event.Kind >= SiteEventKind::DoorBroken)
        ++_counts[event.Kind];
    Affect(event, who);
    Runner.EventRpc.ToAll({.Kind = event.Kind,
                           .Who = who ? who->ObjectId() : 0,
                           .At = event.At,
                           .Value = event.Value,
                           .Anomaly = static_cast<uint16_t>(std::clamp(event.Anomaly, 0, 65535))});
}

void ScpRoom::Affect(const SiteEvent& event, ScpAgent* who) const
{
    const std::string_view game = Runner.Game().Id;
    switch (event.Kind)
    {
    case SiteEventKind::PlayerBack:
    case SiteEventKind::PlayerPulled:
    case SiteEventKind::PlayerReturned:
        if (who)
            who->Motor()->ServerTeleport({event.At.x, SpawnHeight, event.At.z}, who->Motor()->Facing());
        break;
    case SiteEventKind::PlayerTaken: Log::Info(fmt::format("SCP {}: a player was taken ({} lives left).", game, event.Value.Lives())); break;
    case SiteEventKind::Froze:
        Log::Info(fmt::format("SCP {}: a player froze {} (fog there {:.2f}).", game, event.Value.ByChill() ? "in a cloud" : "in the fog",
                              Match.FogAt(event.At)));
        break;
    case SiteEventKind::Victory: Log::Info(fmt::format("{}: {} player(s) rode the lift out.", Name(), event.Value.Players())); break;
    case SiteEventKind::Defeat:
        Log::Info(fmt::format("{}: lost ({}).", Name(), event.Value.NobodyLeft() ? "nobody left" : "the sector was sealed"));
        break;
    default: break;
    }
}

void ScpRoom::Report()
{
    GameOutcome outcome{std::string(NameOf(Match.Outcome)), Match.Elapsed, {}};
    int taken = 0;
    for (const SitePlayer& p : Match.Players)
    {
        outcome.Players.push_back(OutcomeOf(p, Match));
        taken += p.TimesTaken;
    }
    Log::Info(fmt::format("{} over: {} after {:.0f} s, {}/{} fuses, {} lives left, {} taken ({} players, {} bots).", Name(), outcome.Outcome,
                          Match.Elapsed, Match.Delivered, Match.Needed, Match.Lives, taken, Match.Players.size(),
                          std::ranges::count(Match.Players, true, &SitePlayer::Bot)));
    std::string counts;
    for (const auto& [kind, count] : _counts)
        counts += fmt::format("{}{} {}", counts.empty() ? "" : ", ", Scp::NameOf(kind), count);
    if (!counts.empty())
        Log::Info(fmt::format("{} events: {}.", Name(), counts));
    Runner.Finish(outcome);
}

}
