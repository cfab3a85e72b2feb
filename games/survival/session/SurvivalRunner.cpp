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

SurvivalRunner::SurvivalRunner() = default;
SurvivalRunner::~SurvivalRunner() = default;

SurvivalRunner* SurvivalRunner::In(const World& world)
{
    return WorldSlot<SurvivalRunner>::In(world);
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
    WorldSlot<SurvivalRunner>::Set(*this);
    FollowServer();
}

const SurvivalConfig& SurvivalRunner::Config() const
{
    return _room ? _room->Sim.Config : _config;
}

SurvivorAgent* SurvivalRunner::AgentBySurvivor(int survivorId) const
{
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
    _room = std::make_unique<SurvivalRoom>(*this, assignment, std::move(_camp));
    BuildForest();
    _room->Populate();
}

void SurvivalRunner::Update()
{
    if (IsSpawned() && _room)
        _room->Tick();
}

bool SurvivalRunner::ServerAcceptsNewPlayers() const
{
    return _room && _room->HasSeat();
}

void SurvivalRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    _room->PlayerJoined(player);
}

void SurvivalRunner::ServerPlayerDisconnected(const PlayerIdentity& player)
{
    if (_room)
        _room->PlayerDisconnected(player);
}

void SurvivalRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    if (_room)
        _room->PlayerLeft(player);
}

Task<> SurvivalRunner::ServerBeforeClose()
{
    if (_room)
        co_await _room->BeforeClose();
}

CheatFlags SurvivalRunner::SupportedCheats() const
{
    return CheatFlags::God | CheatFlags::Speed | CheatFlags::Items;
}

void SurvivalRunner::ServerCheatGod(const PlayerIdentity& player, bool on)
{
    if (_room)
        _room->CheatGod(player, on);
}

bool SurvivalRunner::ServerCheatItems(const PlayerIdentity& player)
{
    return _room && _room->CheatItems(player);
}

void SurvivalRunner::ServerCheatUsed(const PlayerIdentity& player, CheatFlags kinds)
{
    if (_room)
        _room->CheatUsed(player, kinds);
}

}
