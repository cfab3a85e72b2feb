#pragma once

#include <limits>
#include <memory>
#include <optional>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/parkour/logic/course/CourseLayout.h"
#include "games/parkour/logic/race/RaceTypes.h"
#include "platform/logic/MapIds.h"
#include "platform/net/GameRunner.h"

namespace Zuvo::Games::Parkour
{

using namespace Logic;

class ParkourRoom;
class ParkourWorld;

/// A line of the results on its way to the clients.
struct StandingNet
{
    uint8_t Place = 0;
    bool Finished = false;
    float Time = 0.0f;             ///< Seconds of the race; 0 for runners who haven't finished.
    uint8_t Checkpoints = 0;
    uint64_t OwnerClientId = 0;
    int32_t RunnerIndex = 0;

    bool operator==(const StandingNet&) const = default;
};
static_assert(sizeof(StandingNet) == 32);

/// One parkour session, as everybody in it sees it. Its server runs the race in a `ParkourRoom` and writes what changes into the values
/// below; each client builds the same course.
///
/// ParkourRunnerCourse.cpp finds the course, on both sides.
class ParkourRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "ParkourMap";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/Runner";
    static constexpr std::string_view LevelMapPrefix = Platform::Logic::MapIds::Level;    ///< Maps of players; their id follows.
    static constexpr double MapWaitSeconds = 2.0;

    /// The session of the scene now loaded, or none.
    static ParkourRunner* Instance() { return dynamic_cast<ParkourRunner*>(Active()); }

    // Written by the server. The order is part of the protocol
    NetVar<RacePhase> Phase{*this, "Phase"};
    NetVar<double> PhaseStartedAt{*this, "PhaseStartedAt"};
    NetVar<double> RaceStartedAt{*this, "RaceStartedAt"};
    NetVar<double> ShortcutOpenUntil{*this, "ShortcutOpenUntil", -std::numeric_limits<double>::infinity()};
    NetVar<FixedText<64>> LevelVersion{*this, "LevelVersion"};    ///< Empty for the game's own courses.
    NetVar<FixedText<128>> LevelName{*this, "LevelName"};         ///< Empty for the game's own courses.
    NetVar<bool> Playtest{*this, "Playtest"};                     ///< The maker tries the level out.
    NetVar<FixedText<64>> MapId{*this, "MapId"};
    NetList<StandingNet> Standings{*this, "Standings"};           ///< Best first; anew with each finisher.

    ClientCall<> ShortcutRpc{*this, "ShortcutRpc", &ParkourRunner::OnShortcut, {.Id = 1428817781}};
    ClientCall<int> FinishedRpc{*this, "FinishedRpc", &ParkourRunner::OnFinished, {.Id = 299852417}};

    // Everywhere
    /// None until it is chosen.
    const Course& Layout() const { return _layout; }
    /// Chooses it, and builds it in the scene.
    void UseLayout(Course layout);
    /// The course as it stands in the scene.
    ParkourWorld* CourseWorld() const { return _world.Get(); }
    bool WorldReady() const;
    /// The start gates are shut at that moment. They open by the clock, the same everywhere.
    bool GateClosed(double time) const;

    /// How a runner stands; none before anybody has finished, and none for runners who have left.
    const StandingNet* StandingOf(int runnerIndex) const;

    // What clients hear of it
    Event<RunnerEventKind, int> LocalEvent;    ///< The local player's events, with the checkpoint each is about.
    Event<int> RunnerFinished;                 ///< By the runner's index. `StandingOf` knows their place by then.
    Event<> ShortcutOpened;
    Event<> CourseChosen;

    /// The race at its server. None on clients, and none before the session begins.
    ParkourRoom* Room() const { return _room.get(); }

    ParkourRunner();
    ~ParkourRunner() override;

    // GameRunner
    std::string GameId() const override;
    Task<> ServerLoad(const Platform::SessionAssignment& assignment) override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    Platform::GameRoom* ServerRoom() const override;
    /// The countdown is for those on their way.
    bool ServerWantsNewPlayers() const override { return Phase == RacePhase::WaitingForPlayers && ServerAcceptsNewPlayers(); }
    bool ClientWorldReady() const override { return WorldReady(); }

    void Spawned() override;
    void Update() override;

private:
    friend class ParkourRoom;

    // The course
    Task<Course> ServerLevel(std::string sessionId, std::string mapId);
    /// On clients, once.
    void FindCourse();
    void UseBuiltin(std::string_view mapId);
    static Task<> LoadForClient(Ref<ParkourRunner> runner, std::string versionId);

    // Calls
    void OnShortcut() { ShortcutOpened.Raise(); }
    void OnFinished(int runnerIndex) { _finishers.push_back(runnerIndex); }
    void TellOfFinishers();

    Course _layout;
    Ref<ParkourWorld> _world;
    std::unique_ptr<ParkourRoom> _room;

    // Client
    bool _loading = false;
    std::vector<int> _finishers;           ///< Not told of yet: calls are faster than the standings.
    std::optional<double> _mapDeadline;    ///< By the world's clock, while no map is known.
    Subscription _mapChanged;
};

}
