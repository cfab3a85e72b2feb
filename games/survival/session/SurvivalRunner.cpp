/*
 * Ties a survival session to its world and, on the server, to the room that runs the mission.
 * `ServerLoad` has to finish before `ServerBegin`, because the camp it fetches waits in `_camp`
 * until the room takes it over. Once the room exists, it is also where the rules are read from.
 */
#include "games/survival/session/SurvivalRunner.h"

#include <algorithm>

#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "platform/logic/GameIds.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using Platform::Logic::CheatFlags;

// Defined here because the header only declares the types that the `unique_ptr` members own, and
// destroying them needs the full types.
SurvivalRunner::SurvivalRunner() = default;
SurvivalRunner::~SurvivalRunner() = default;

SurvivalRunner* SurvivalRunner::In(const World& world)
{
    // Null as well when the world runs another game.
    return dynamic_cast<SurvivalRunner*>(WorldSlot<GameRunner>::In(world));
}

SurvivalRunner* SurvivalRunner::Instance()
{
    return In(World::Current());
}

std::string SurvivalRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Survival);
}

void SurvivalRunner::Created()
{
    GameRunner::Created();
    FollowServer();
}

const SurvivalConfig& SurvivalRunner::Config() const
{
    return _room ? _room->Sim.Config : _config;
}

SurvivorAgent* SurvivalRunner::AgentBySurvivor(int survivorId) const
{
    // Null when nobody enrolled has this id.
    const auto found = std::ranges::find_if(_agents, [&](const SurvivorAgent* agent) { return agent->SurvivorId == survivorId; });
    return found == _agents.end() ? nullptr : *found;
}

// The room, on its server

Task<> SurvivalRunner::ServerLoad(const SessionAssignment& assignment)
{
    _camp = co_await SurvivalRoom::LoadCamp(*this, assignment);
}

void SurvivalRunner::ServerBegin(const SessionAssignment& assignment)
{
    // The room comes first: from here on `Config()` answers with its rules, also while the forest
    // is built.
    _room = std::make_unique<SurvivalRoom>(*this, assignment, std::move(_camp));
    BuildForest();
    _room->Populate();
}

GameRoom* SurvivalRunner::ServerRoom() const
{
    return _room.get();
}

CheatFlags SurvivalRunner::SupportedCheats() const
{
    return CheatFlags::God | CheatFlags::Speed | CheatFlags::Items;
}

}
