#include "games/parkour/session/ParkourRunner.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/session/server/ParkourRoom.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

ParkourRunner::ParkourRunner() = default;
ParkourRunner::~ParkourRunner() = default;

std::string ParkourRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Parkour);
}

bool ParkourRunner::GateClosed(double time) const
{
    if (Phase == RacePhase::Countdown && _layout)
        return time < PhaseStartedAt + _layout->Definition.CountdownSeconds;
    return Phase < RacePhase::Racing;
}

const StandingNet* ParkourRunner::StandingOf(int runnerIndex) const
{
    const auto found = std::ranges::find(Standings, runnerIndex, &StandingNet::RunnerIndex);
    return found == Standings.end() ? nullptr : &*found;
}

void ParkourRunner::Update()
{
    if (!IsSpawned())
        return;
    TellOfFinishers();
    GameRunner::Update();
    if (_mapDeadline && InWorld().Time() >= *_mapDeadline)
        UseBuiltin(MapId->View());
}

void ParkourRunner::TellOfFinishers()
{
    std::erase_if(_finishers, [this](int runnerIndex)
    {
        const StandingNet* standing = StandingOf(runnerIndex);
        if (!standing || !standing->Finished)
            return false;
        RunnerFinished.Raise(runnerIndex);
        return true;
    });
}

// The race, on its server

void ParkourRunner::ServerBegin(const SessionAssignment& assignment)
{
    if (!_layout)
        UseLayout(BuiltinCourses::Default());
    _room = std::make_unique<ParkourRoom>(*this, assignment);
}

GameRoom* ParkourRunner::ServerRoom() const
{
    return _room.get();
}

}
