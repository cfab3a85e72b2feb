#pragma once

#include <map>
#include <optional>

#include "games/scp/logic/match/SiteMatch.h"
#include "games/scp/session/ScpRequest.h"
#include "games/scp/session/server/ScpMirror.h"
#include "platform/net/GameRoom.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Games::Scp
{

class ScpAgent;
class ScpRunner;

/// A match as its server plays it. Ten times a second it tells the rules where everybody is, steps them, and shows players through
/// the runner what has become of it.
///
/// `ScpRoom.cpp` is that loop, who comes and goes, and what players ask for. `ScpRoomTelling.cpp` tells what happens and how it went.
class ScpRoom final : public Platform::GameRoom
{
public:
    static constexpr float SimStep = 0.1f;
    static constexpr double StartAfterFirst = 6.0;    ///< Seconds for which the first player waits for those who are late.
    static constexpr double ActiveSeconds = 3.0;      ///< Seconds for which an input counts as being there.
    static constexpr float SpawnHeight = 0.05f;       ///< Metres above the floor: players put right onto it could sink in.

    /// Plays the runner's game at the stage of the assignment.
    ScpRoom(ScpRunner& runner, const Platform::SessionAssignment& assignment);

    ScpRunner& Runner;
    SiteMatch Match;

    /// Each frame.
    void Tick() override;

    // Players
    bool HasSeat() const override;
    void PlayerJoined(const Platform::PlayerIdentity& player) override;
    void PlayerLeft(const Platform::PlayerIdentity& player) override;
    /// What a player asks for. Everybody sees the outcome at once, without waiting for the next step.
    void Answer(ScpAgent& agent, ScpRequest request, bool on);

    // Cheats
    void CheatGod(const Platform::PlayerIdentity& player, bool on) override;
    bool CheatItems(const Platform::PlayerIdentity& player) override { return Match.CheatSupplies(player.UserId); }
    bool CheatFinish(const Platform::PlayerIdentity& player) override;

private:
    // The session
    void StartWhenReady();
    void Step();
    void Publish();
    SiteResult Act(ScpRequest request, const std::string& userId, bool on);

    // Telling
    void Tell(const SiteEvent& event);
    /// What an event means for the session itself.
    void Affect(const SiteEvent& event, ScpAgent* who) const;
    void Report();
    /// "SCP scp173 stage 4", for the log.
    std::string Name() const;

    ScpMirror _mirror;
    Platform::Logic::LobbyGate _gate;
    const int _capacity;
    Platform::Roster<ScpAgent> _agents;
    Platform::FixedStep _steps{SimStep};    ///< Clients count the same seconds, so none is left out.
    std::optional<double> _firstJoinAt;     ///< By the world's clock.
    double _startedAt = 0.0;                ///< By the server's clock; 0 before.
    bool _reported = false;
    std::map<SiteEventKind, int> _counts;
};

}
