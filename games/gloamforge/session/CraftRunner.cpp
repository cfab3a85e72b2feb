/*
 * Runs the server's half of a stage session by passing its work on to a CraftRoom. ServerLoad has
 * to finish before ServerBegin, which makes the room out of the stage that was built. Until that
 * room exists, calls from agents and phones are dropped without an answer, and Sim and ServerRoom
 * give null.
 */
#include "games/gloamforge/session/CraftRunner.h"

#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/server/CraftRoom.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

CraftRunner::CraftRunner() = default;
CraftRunner::~CraftRunner() = default;

std::string CraftRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Gloamforge);
}

std::unique_ptr<IBotPilot> CraftRunner::CreateBotPilot()
{
    Piloted = true;
    return GameRunner::CreateBotPilot();
}

// The room, on its server

Task<> CraftRunner::ServerLoad(const SessionAssignment& assignment)
{
    _made = co_await CraftRoom::Build(assignment);
}

void CraftRunner::ServerBegin(const SessionAssignment& assignment)
{
    _room = std::make_unique<CraftRoom>(*this, assignment, std::exchange(_made, nullptr));
    _spec = _room->Sim->Spec;
    // The pointer shares ownership of the whole Sim but points at its Gen, so the server's scene
    // uses the simulation's own world and not a copy.
    if (_island)
        _island->UseWorld({_room->Sim, &_room->Sim->Gen}, *_spec);
}

GameRoom* CraftRunner::ServerRoom() const
{
    return _room.get();
}

CraftStage* CraftRunner::Sim() const
{
    return _room ? _room->Sim.get() : nullptr;
}

void CraftRunner::ServerAnswer(CraftAgent& agent, const PlayerRequest& request)
{
    if (_room)
        _room->Answer(agent, request);
}

void CraftRunner::ServerJumped(const CraftAgent& agent)
{
    if (_room)
        _room->Jumped(agent);
}

void CraftRunner::ServerWorldReady(const CraftAgent& agent, float builtSeconds, float meshedSeconds, bool serversIsland, uint64_t islandHash)
{
    if (_room)
        _room->WorldReady(agent, builtSeconds, meshedSeconds, serversIsland, islandHash);
}

void CraftRunner::OnWorldRequest(uint64_t theirHash, bool plain)
{
    if (_room)
        _room->SendIsland(CallerId(), theirHash, plain);
}

}
