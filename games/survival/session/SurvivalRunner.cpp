#include "games/survival/session/SurvivalRunner.h"

#include <algorithm>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/world/World.h"
#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/session/CampKeeper.h"
#include "games/survival/session/CultLife.h"
#include "games/survival/session/Dangers.h"
#include "games/survival/session/ForestLife.h"
#include "games/survival/session/Horde.h"
#include "games/survival/session/Sight.h"
#include "games/survival/session/SurvivorAgent.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using Platform::Logic::CheatFlags;

SurvivalRunner::SurvivalRunner() = default;
SurvivalRunner::~SurvivalRunner() = default;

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

// Its beginning

Task<> SurvivalRunner::ServerLoad(const SessionAssignment& assignment)
{
    if (!SurvivalCamp::IsCampMap(assignment.MapId))
        co_return;
    const auto tell = [runner = Ref<SurvivalRunner>(this)](FeedbackKind kind, int value)
    {
        if (runner && runner->IsSpawned())
            runner->Tell(kind, value);
    };
    _camp = std::make_unique<CampKeeper>(Backend, assignment.SessionId, tell);
    co_await _camp->Load();
}

/// A camp keeps its forest.
uint64_t SurvivalRunner::ChooseSeed(const std::string& sessionId)
{
    const uint64_t seed = SimRandom::SeedFrom(sessionId);
    if (!_camp)
        return seed;
    const int kept = _camp->Camp()->Seed;
    return kept >= 1 ? static_cast<uint64_t>(kept) : (seed & 0x7FFFFFFE) | 1;
}

void SurvivalRunner::ServerBegin(const SessionAssignment& assignment)
{
    _gate = assignment.Gate();
    _capacity = std::max(1, assignment.Capacity);
    const bool tutorial = assignment.MapId == SurvivalTutorial::MapId;
    FastMission = !tutorial && LaunchArgs::Has("-zuvo-fast");
    const SurvivalConfig config = RulesFor(tutorial, _camp ? _camp->Camp() : nullptr, FastMission);
    const uint64_t seed = ChooseSeed(assignment.SessionId);

    std::optional<CampSave> camp;
    if (_camp)
    {
        camp = *_camp->Camp();
        camp->Seed = static_cast<int>(seed);
    }
    const auto ground = tutorial ? std::vector<GroundSpot>() : SurvivalLayout::GroundStart(seed);
    _sim = std::make_unique<SurvivalMission>(config, SurvivalLayout::Nodes(seed), SurvivalLayout::BarricadeSockets(), seed, camp ? &*camp : nullptr,
                                             ground);
    if (!_sim->Resources.MissingParts.empty())
        Log::Error("[survival] Layout is missing radio parts; mission unwinnable");
    if (tutorial)
    {
        _tutorial = std::make_unique<SurvivalTutorial>(*_sim);
        TutorialStep = static_cast<uint8_t>(_tutorial->Step);
    }
    Seed = seed;
    FireLevel = static_cast<uint8_t>(_sim->FireLevel());
    if (_camp)
    {
        CampStart = static_cast<uint8_t>(config.FirstCycle);
        CampNights = static_cast<uint8_t>(_sim->CampNightsDone);
        CampCompletions = static_cast<int16_t>(std::min(_sim->CampCompletions, 32767));
        CampOwnerName = _camp->OwnerName();
    }
    _sim->Events.Always([this](const MissionEvent& event) { OnEvent(event); });

    BuildForest();
    _life = std::make_unique<ForestLife>(*this, seed);
    _cult = std::make_unique<CultLife>(*this, seed);
    _dangers = std::make_unique<Dangers>(*this, seed);
    _horde = std::make_unique<Horde>(*this);
    Publish();
}

// Players

SurvivorAgent* SurvivalRunner::AgentBySurvivor(int survivorId) const
{
    const auto found = std::ranges::find_if(_agents, [&](const SurvivorAgent* agent) { return agent->SurvivorId == survivorId; });
    return found == _agents.end() ? nullptr : *found;
}

bool SurvivalRunner::ServerAcceptsNewPlayers() const
{
    return !_finished && _players.Count() < _capacity;
}

void SurvivalRunner::CountPeople()
{
    PeopleHere = static_cast<uint8_t>(std::ranges::count_if(_agents, [](const SurvivorAgent* agent) { return !agent->Survivor().IsBot; }));
}

void SurvivalRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    if (!_firstJoin)
        _firstJoin = InWorld().Time();
    if (SurvivorAgent* back = _players.Return(player))
        return back->ServerReconnected();
    const auto& places = SurvivalLayout::PlayerSpawns;
    const ClassKit kit = IsTutorial()   ? ClassKit()
                         : player.IsBot ? Classes::ForBot(player.UserId)
                                        : ClassKit(static_cast<ClassId>(player.ClassId), player.ClassLevel);
    _players.Join(InWorld(), player, {PlayerTemplate, places[static_cast<size_t>(_spawned++) % places.size()]}, [&](SurvivorAgent& agent)
    {
        agent.ServerInit(*this, _sim->AddSurvivor(player.UserId, kit, player.IsBot));
    });
    CountPeople();
}

void SurvivalRunner::ServerPlayerDisconnected(const PlayerIdentity& player)
{
    if (SurvivorAgent* agent = _players.Find(player.UserId))
        agent->ServerDisconnected();
}

void SurvivalRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    const SurvivorAgent* agent = _players.Find(player.UserId);
    if (!agent)
        return;
    const int survivor = agent->SurvivorId;
    _players.Leave(player.UserId);
    _sim->RemoveSurvivor(survivor);
    CountPeople();
    if (_players.Count() == 0 && _startedAt && !_finished)
        _sim->Abandon();
}

// Cheats

CheatFlags SurvivalRunner::SupportedCheats() const
{
    return CheatFlags::God | CheatFlags::Speed | CheatFlags::Items;
}

void SurvivalRunner::ServerCheatGod(const PlayerIdentity& player, bool on)
{
    if (SurvivorAgent* agent = _players.Find(player.UserId))
        agent->Survivor().Vitals.SetInvulnerable(on);
}

bool SurvivalRunner::ServerCheatItems(const PlayerIdentity& player)
{
    constexpr ItemStack kit[] = {{ItemId::StrongAxe, 1}, {ItemId::Crossbow, 1}, {ItemId::Arrows, 30},
                                 {ItemId::Lantern, 1},   {ItemId::Bandage, 3},  {ItemId::CookedMeat, 4}};
    constexpr ItemStack store[] = {{ItemId::Wood, 120}, {ItemId::Scrap, 60}, {ItemId::Cloth, 30}, {ItemId::Coal, 40}};
    SurvivorAgent* agent = _players.Find(player.UserId);
    if (!agent || _finished)
        return false;
    agent->Survivor().Inventory.UpgradeSack(ItemRules::SackSize(ItemId::BigSack));
    for (const ItemStack& item : kit)
        agent->Survivor().Inventory.TryAdd(item.Item, item.Count);
    for (const ItemStack& item : store)
        _sim->Stock.Add(item.Item, item.Count);
    return true;
}

void SurvivalRunner::ServerCheatUsed(const PlayerIdentity& player, CheatFlags kinds)
{
    if (!_camp || _camp->IsTainted())
        return;
    _camp->Taint();
    Log::Info(fmt::format("[survival] the camp is not saved again this session: {} used cheats ({}).", player.DisplayName,
                          fmt::join(Platform::Logic::CheatRules::Names(kinds), ",")));
    Tell(FeedbackKind::CampNotSaved);
}

// Steps

void SurvivalRunner::Update()
{
    if (!IsSpawned() || !IsServer() || !_sim)
        return;
    if (!_startedAt)
        return WaitInLobby();
    for (_steps.Add(InWorld().FrameSeconds()); _steps.Take();)
        Tick();
}

void SurvivalRunner::WaitInLobby()
{
    if (!_firstJoin)
        return;
    const double now = InWorld().Time(), left = *_firstJoin + LobbyWait - now;
    LobbyRemaining = static_cast<float>(std::max(0.0, left));
    if (left > 0 && _gate.Missing([this](const std::string& userId) { return _players.Find(userId) != nullptr; }, now) > 0)
        return;
    _startedAt = now;
    LobbyRemaining = -1;
    MarkStarted();
}

/// Survivors first, then what befalls them; at the end everybody is shown how it stands.
void SurvivalRunner::Tick()
{
    constexpr float dt = TickSeconds;
    for (SurvivorAgent* agent : _agents)
    {
        agent->ServerTick(dt);
        _sim->HealByFire(agent->Survivor(), DistanceXZ(agent->Position(), SurvivalLayout::Fire), dt);
    }
    _sim->Tick(dt, static_cast<int>(_zombies.size()));
    _life->Tick(dt);
    _cult->Tick(dt);
    _dangers->Tick(dt);
    if (_tutorial)
    {
        _tutorial->Tick();
        TutorialStep = static_cast<uint8_t>(_tutorial->Step);
    }
    if (!_finished)
        _horde->Tick(dt);
    for (size_t i = 0; i < _zombies.size();)
        if (ZombieAgent* zombie = _zombies[i]; zombie->ServerThink(dt))
            ++i;
        else
            zombie->Net().Despawn();
    _noises.clear();
    Publish();
    if (_sim->Outcome != MissionOutcome::Running && !_finished)
        FinishMission();
}

ZombieAgent* SurvivalRunner::ZombieInReach(const Vec3& from, const Vec3& forward, float range, float& distance) const
{
    constexpr float margin = 0.4f;
    const auto reach = [&](const ZombieAgent& zombie) { return zombie.Brain().IsDead() ? -1 : range + margin; };
    return NearestInReach<ZombieAgent>(_zombies, from, forward, reach, distance);
}

bool SurvivalRunner::HurtSurvivor(int survivorId, const Vec3& from, float reach, float damage)
{
    constexpr float margin = 0.5f;    // metres that the victim may have moved on
    const SurvivorAgent* victim = AgentBySurvivor(survivorId);
    if (!victim || !victim->IsAlive() || glm::distance(victim->Position(), from) > reach + margin)
        return false;
    _sim->DamageSurvivor(victim->Survivor(), damage);
    return true;
}

std::optional<Vec3> SurvivalRunner::TargetPosition(const InteractTarget& target) const
{
    const auto within = [&](const auto& places) -> std::optional<Vec3>
    {
        if (target.Id < 0 || target.Id >= static_cast<int>(std::size(places)))
            return std::nullopt;
        return places[static_cast<size_t>(target.Id)];
    };
    switch (target.Kind)
    {
    case InteractKind::Node:
        if (const ResourceNode* node = _sim->Resources.Get(target.Id))
            return node->Spec.Position;
        return std::nullopt;
    case InteractKind::Ground:
        if (const GroundItem* item = _sim->Ground.Get(target.Id))
            return item->Position;
        return std::nullopt;
    case InteractKind::Survivor:
        if (const SurvivorAgent* agent = AgentBySurvivor(target.Id))
            return agent->Position();
        return std::nullopt;
    case InteractKind::Barricade:
        if (const auto socket = std::ranges::find(_sim->Sockets, target.Id, &BarricadeSocket::Id); socket != _sim->Sockets.end())
            return socket->Position;
        return std::nullopt;
    case InteractKind::Scout: return _life->HasScout(target.Id) ? std::optional(_life->ScoutPosition(target.Id)) : std::nullopt;
    case InteractKind::Peddler: return _sim->PeddlerHere() ? std::optional(Peddler::Spot) : std::nullopt;
    case InteractKind::Bed: return _sim->Dens.empty() ? std::nullopt : within(ScoutPlan::BedSpots);
    case InteractKind::Plot: return within(Farming::PlotSpots);
    case InteractKind::Workbench: return SurvivalLayout::Workbench;
    case InteractKind::Fire: return SurvivalLayout::Fire;
    case InteractKind::Radio: return SurvivalLayout::RadioTower;
    case InteractKind::Stash: return SurvivalLayout::Stash;
    case InteractKind::Grinder: return SurvivalLayout::Grinder;
    case InteractKind::None:
    case InteractKind::Pond: break;
    }
    return std::nullopt;
}

}
