#pragma once

#include <memory>
#include <optional>
#include <unordered_map>

#include "base/Task.h"
#include "games/gloamforge/logic/stage/CraftStartGate.h"
#include "games/gloamforge/logic/stage/ServerStage.h"
#include "games/gloamforge/session/PlayerRequest.h"
#include "games/gloamforge/session/server/IslandCopies.h"
#include "games/gloamforge/session/server/StageTally.h"
#include "platform/net/GameRoom.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Games::Gloamforge
{

class CraftAgent;
class CraftRunner;

/// The stage as its server runs it. Ten times a second it tells the rules where everybody is, steps them, and shows the players
/// through the runner what has become of it.
///
/// `CraftRoom.cpp` is that loop and who comes and goes, `CraftRoomRequests.cpp` answers players, `CraftRoomTelling.cpp` tells them.
class CraftRoom final : public Platform::GameRoom
{
public:
    static constexpr float SimStep = 0.1f;

    /// Builds the assignment's stage off the main thread. An exception when that takes too long.
    static Task<std::shared_ptr<Logic::ServerStage>> Build(const Platform::SessionAssignment& assignment);

    /// Without a stage that was built before, it builds one here and now.
    CraftRoom(CraftRunner& runner, const Platform::SessionAssignment& assignment, std::shared_ptr<Logic::ServerStage> made);

    CraftRunner& Runner;
    std::shared_ptr<Logic::CraftStage> Sim;

    /// Each frame.
    void Tick() override;

    // Players
    bool HasSeat() const override;
    void PlayerJoined(const Platform::PlayerIdentity& player) override;
    void PlayerDisconnected(const Platform::PlayerIdentity& player) override;
    void PlayerLeft(const Platform::PlayerIdentity& player) override;

    // What they ask for
    void Answer(CraftAgent& agent, const PlayerRequest& request);
    void Jumped(const CraftAgent& agent);
    /// Their island stands.
    void WorldReady(const CraftAgent& agent, float builtSeconds, float meshedSeconds, bool serversIsland, uint64_t islandHash);
    /// The island in parts, for a client whose own came out otherwise.
    void SendIsland(uint64_t client, uint64_t theirHash, bool plain);

    // Cheats
    void CheatGod(const Platform::PlayerIdentity& player, bool on) override;
    bool CheatItems(const Platform::PlayerIdentity& player) override;
    bool CheatFinish(const Platform::PlayerIdentity& player) override;

private:
    // The session
    void StartWhenReady();
    void Step();
    void WritePose(const CraftAgent& agent, bool active, float seconds);
    void OnEdit(const Logic::Cell& cell, Logic::Block now);

    // Requests
    Logic::ActionResult Act(CraftAgent& agent, const PlayerRequest& request);
    void Debug(CraftAgent& agent, DebugCommand what);
    void DebugListener(const CraftAgent& agent);
    std::optional<Vec3> RoomNear(const Vec3& feet) const;
    /// After anything out of turn: whoever asked sees what came of it together with the answer.
    void Flush();

    // Telling
    void TellEvents();
    void Tell(const Logic::CraftEvent& event);
    void TellLaunch(int projectile);
    void Affect(CraftAgent& agent, const Logic::CraftEvent& event);
    std::optional<Logic::MobKind> KindOf(int mob) const;
    void Mirror();
    void Mirror(CraftAgent& agent, const Logic::CraftPlayer& player);
    void SyncMobs();
    void ReportWhenOver();

    double Now() const;    ///< World time.

    int _capacity;
    Logic::CraftStartGate _start;
    Platform::Roster<CraftAgent> _agents;
    std::unordered_map<int, int> _editIndex;    ///< A cell's place in the runner's `Edits`, by its index in the grid.
    Subscription _edited;
    Platform::FixedStep _steps{SimStep};        ///< Phones count the same seconds, so none is left out.
    double _startedAt = 0.0;
    size_t _eventsTold = 0;
    bool _reported = false;
    bool _debugged = false;                     ///< Somebody has used a debug command.
    StageTally _tally;
    IslandCopies _copies;
};

}
