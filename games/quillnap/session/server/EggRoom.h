#pragma once

#include <map>
#include <string>

#include "games/quillnap/logic/room/EggSim.h"
#include "games/quillnap/session/EggRequests.h"
#include "games/quillnap/session/farm/FarmKeeper.h"
#include "games/quillnap/session/server/ActivityPay.h"
#include "games/quillnap/session/server/Holds.h"
#include "games/quillnap/session/server/RequestDesk.h"
#include "games/quillnap/session/server/RoomMirror.h"
#include "platform/net/GameRoom.h"
#include "platform/net/PlayerIdentity.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Games::Quillnap
{

class EggAgent;
class EggRunner;

/// Somebody who has a seat in the room.
struct Guest
{
    const Platform::PlayerIdentity* Identity = nullptr;
    bool Joined = false;       ///< Until then they are on their way.
    double SpawnedAt = 0.0;    ///< World time.
    Reach InReach;
};

/// The room as its server runs it. Ten times a second it tells the simulation where everybody is, steps it, moves those it has
/// moved, and shows the rest to the clients through the runner.
///
/// `EggRoom.cpp` is that loop, `EggRoomGuests.cpp` who comes and goes.
class EggRoom final : public Platform::GameRoom
{
public:
    static constexpr float SimStep = 0.1f;

    /// `assignment` stays until the process ends.
    EggRoom(EggRunner& runner, const Platform::SessionAssignment& assignment);

    EggRunner& Runner;
    const Platform::SessionAssignment& Assignment;
    EggSim Sim;
    std::map<std::string, Guest, std::less<>> Guests;    ///< By user id.
    Platform::Roster<EggAgent> Thieves;    ///< Those with a body: guests who have joined, unless another room has their farm.

    FarmKeeper Farms{*this};    ///< Loads and saves them.
    RequestDesk Desk{*this};
    Holds Waiting{*this};
    RoomMirror Mirror{*this};
    ActivityPay Payments{*this};

    // Clocks, in seconds: of the server, of the simulation at this moment, and UTC as the backend has it
    double ServerNow() const;
    double RoomNow() const { return Sim.Now + std::max(0.0, ServerNow() - _steppedAt); }
    double UtcNow() const;
    /// The backend's clock counts, if this machine's is off. Taken once.
    void TakeBackendClock(double utc);

    /// Each frame.
    void Tick() override;

    // Guests
    int Capacity() const { return std::clamp(Assignment.Capacity, 1, ValleyLayout::PlotCount); }
    bool HasSeat() const override { return static_cast<int>(Guests.size()) < Capacity(); }
    void PlayerApproved(const Platform::PlayerIdentity& player) override;
    void PlayerJoined(const Platform::PlayerIdentity& player) override;
    void PlayerDisconnected(const Platform::PlayerIdentity& player) override;
    void PlayerLeft(const Platform::PlayerIdentity& player) override;
    Task<> PlayerSaved(std::string userId) override { return Farms.Saved(std::move(userId)); }
    /// Another room has the farm of somebody who is away: their plot becomes free.
    void Evict(const std::string& userId);
    bool CanHear(std::string_view speaker, std::string_view listener) const override;
    Task<> BeforeClose() override;

    /// Null for players who aren't there, or not at the moment.
    EggAgent* AgentOf(std::string_view userId) const;
    /// 0 for players who aren't there, or not at the moment.
    uint64_t AgentId(std::string_view userId) const;
    /// World time since the player's body has come; 0 without one.
    double SecondsHere(std::string_view userId) const;
    std::string_view NameOf(std::string_view userId) const;
    void Tell(std::string_view userId, EggMessage message, int value = 0);

    // Cheats
    void CheatGod(const Platform::PlayerIdentity& player, bool on) override;
    bool CheatItems(const Platform::PlayerIdentity& player) override;
    /// Nothing of this visit reaches the player's saved farm.
    void CheatUsed(const Platform::PlayerIdentity& player, Platform::Logic::CheatFlags kinds) override;

    // What requests and steps end with
    /// Puts players where the simulation wants them.
    void ApplyMoves();
    /// Tells what has happened.
    void DrainEvents();
    void Tell(const SimEvent& e);

private:
    void LogBeginning() const;
    void Step(float dt);
    void FeedPlayers();
    void ApplyKnocks();
    void PlacePlayer(SimPlayer& p, EggAgent& agent, const SimPlayer::Move& move);
    void Spawn(Guest& guest, const SimPlayer& p);
    void TakeOut(const std::string& userId, const char* why);
    void LogRoomLines(const std::string& head) const;

    bool _started = false;
    Platform::FixedStep _steps{SimStep, 1.0};
    double _steppedAt = 0.0;
    std::optional<double> _utcOffset;

    // For the log
    int _joins = 0, _evicted = 0, _moves = 0, _rideCorrections = 0;
};

}
