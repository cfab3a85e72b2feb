#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "games/survival/logic/mission/SurvivalMission.h"
#include "games/survival/logic/mission/SurvivalTutorial.h"
#include "games/survival/session/Feedback.h"
#include "games/survival/session/SurvivalNetState.h"
#include "games/survival/session/server/CampKeeper.h"
#include "games/survival/session/server/CultLife.h"
#include "games/survival/session/server/Dangers.h"
#include "games/survival/session/server/ForestLife.h"
#include "games/survival/session/server/Horde.h"
#include "platform/logic/Cheats.h"
#include "platform/net/GameOutcome.h"
#include "platform/net/GameRoom.h"
#include "platform/net/PlayerIdentity.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Games::Survival
{

class SurvivalRunner;
class SurvivorAgent;

/// Something that zombies hear, for one step.
struct Noise
{
    Vec3 Position;
    float Radius;
};

/// The mission as its server runs it: who comes and goes, ten steps a second, and everything that lives in the forest. It shows
/// the players through the runner what has become of it.
///
/// `SurvivalRoom.cpp` is players and steps, `SurvivalRoomPublication.cpp` what everybody sees, `SurvivalRoomTelling.cpp` what
/// players are told of, `SurvivalRoomEnd.cpp` how it ends.
class SurvivalRoom final : public Platform::GameRoom
{
public:
    static constexpr float SimStep = 0.1f;
    static constexpr double MaxCatchUp = 1;    ///< Seconds. Nobody is torn to pieces while the server stood still.

    /// The camp that the session goes on with; none for other missions.
    static Task<std::unique_ptr<CampKeeper>> LoadCamp(SurvivalRunner& runner, const Platform::SessionAssignment& assignment);

    /// The mission, in a forest that is still empty.
    SurvivalRoom(SurvivalRunner& runner, const Platform::SessionAssignment& assignment, std::unique_ptr<CampKeeper> camp);
    /// The forest stands: all that lives there moves in.
    void Populate();

    SurvivalRunner& Runner;
    const uint64_t Seed;    ///< The forest's.
    SurvivalMission Sim;

    // From `Populate` on
    std::optional<ForestLife> Life;
    std::optional<CultLife> Cult;
    std::optional<Horde> Zombies;

    /// Each frame.
    void Tick() override;

    // Players
    bool HasSeat() const override;
    void PlayerJoined(const Platform::PlayerIdentity& player) override;
    void PlayerDisconnected(const Platform::PlayerIdentity& player) override;
    void PlayerLeft(const Platform::PlayerIdentity& player) override;
    Task<> BeforeClose() override;

    // Cheats
    void CheatGod(const Platform::PlayerIdentity& player, bool on) override;
    bool CheatItems(const Platform::PlayerIdentity& player) override;
    void CheatUsed(const Platform::PlayerIdentity& player, Platform::Logic::CheatFlags kinds) override;

    // What happens there
    /// Where something to work on is; none when there is no such thing now.
    std::optional<Vec3> TargetPosition(const InteractTarget& target);
    /// A creature's blow. False when its victim has fallen or got away.
    bool HurtSurvivor(int survivorId, const Vec3& from, float reach, float damage);
    /// Heard by the next zombies that think.
    void AddNoise(const Vec3& position, float radius) { _noises.push_back({position, radius}); }
    const std::vector<Noise>& CurrentNoises() const { return _noises; }
    void Tell(FeedbackKind kind, int number = 0);
    void CountFreezing(float seconds) { _frozenSeconds += seconds; }

private:
    bool IsHorde(int night) const;
    void LureToFire();
    void CountPeople();
    void WaitInLobby();
    void Step();

    // What everybody sees
    void Publish();
    void PublishMission();
    void PublishNodes();
    void PublishBuildings();
    void PublishGround();
    void PublishPlots();

    // What players are told of
    void OnEvent(const MissionEvent& event);
    void OnPhase(int cycle, DayPhase phase);
    void SaveCamp(std::string why);

    // The end
    void FinishMission();
    void LogTotals() const;
    Platform::GameOutcome Results() const;

    double Now() const;    ///< World time.

    std::unique_ptr<CampKeeper> _camp;
    std::optional<SurvivalTutorial> _tutorial;
    std::optional<Dangers> _dangers;
    std::vector<Noise> _noises;
    Platform::Roster<SurvivorAgent> _players;
    Platform::Logic::LobbyGate _gate;
    int _capacity;
    int _spawned = 0;                       ///< Survivors so far: the next one's place.
    std::optional<double> _firstJoin;       ///< World time.
    std::optional<double> _startedAt;       ///< World time.
    Platform::FixedStep _steps{SimStep, MaxCatchUp};
    bool _finished = false;

    // As they were published last
    FogState _fogBefore = FogState::Clear;
    bool _peddlerWasHere = false;
    int _groundVersion = -1, _plotsVersion = -1;

    // For the log
    float _frozenSeconds = 0;
    int _weatherChanges = 0;
};

}
