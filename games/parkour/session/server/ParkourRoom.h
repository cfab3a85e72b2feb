#pragma once

#include <string>

#include "games/parkour/logic/course/CourseLayout.h"
#include "games/parkour/logic/race/RaceRound.h"
#include "games/parkour/logic/race/RaceTracker.h"
#include "platform/net/GameRoom.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Games::Parkour
{

using namespace Logic;

class ParkourRunner;
class RunnerAgent;

/// The race as its server runs it: lobby, countdown, referee, results. Twenty times a second it shows the rules where everybody is, and
/// does what they say.
class ParkourRoom final : public Platform::GameRoom
{
public:
    static constexpr double RefereeStep = 0.05;       ///< Seconds between two looks of the referee.
    static constexpr double MaxCatchUp = 1.0;    ///< Seconds of a stall that are made up for. More looks at where runners are now find nothing new.
    static constexpr double AfkSeconds = 30.0;        ///< Seconds: a player who does nothing for this long keeps nobody waiting.
    static constexpr uint32_t ReadyInputs = 45;       ///< Steps of 1/30 s: a client sends them once its course stands.

    /// The session has its course already.
    ParkourRoom(ParkourRunner& session, const Platform::SessionAssignment& assignment);

    ParkourRunner& Session;

    /// Each frame.
    void Tick() override;

    // Players
    bool HasSeat() const override;
    void PlayerJoined(const Platform::PlayerIdentity& player) override;
    void PlayerDisconnected(const Platform::PlayerIdentity& player) override;
    void PlayerLeft(const Platform::PlayerIdentity& player) override;
    void CheatSpeed(const Platform::PlayerIdentity& player, bool on) override;
    /// Somebody's hands were on the controls for `dt` seconds.
    void NoteInput(const std::string& userId, float dt);

private:
    void Referee();
    /// How many of those in the lobby could start to run.
    int ReadyRunners();
    bool EveryoneDone(double now) const;
    /// False when the race is over.
    bool EnterPhase(double now);
    /// `passed`: seconds since the last time.
    void Judge(RunnerAgent& agent, const std::string& userId, double now, double passed);
    /// There, or beside those who stand there already.
    Vec3 FreePlace(const Vec3& wanted, const RunnerAgent& comer) const;
    void PressSwitches(const std::string& userId, const Vec3& position, double now);
    void PublishStandings();
    void LineUpFinishers();
    void FinishRace();
    void AbortRace();
    const Vec3& SpawnPoint(int index) const;

    const Course _layout;
    RaceTracker _tracker;
    RaceRound _round;
    Platform::Logic::LobbyGate _gate;
    int _capacity;
    Platform::Roster<RunnerAgent> _runners;
    int _spawned = 0;    ///< Runners so far: their index, and where they start.
    Platform::FixedStep _steps{RefereeStep, MaxCatchUp};
    int64_t _tick = 0;
    double _judgedAt = 0.0;
    bool _over = false;
};

}
