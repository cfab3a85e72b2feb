#include <algorithm>

#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/logic/match/SiteRules.h"
#include "games/scp/logic/site/SitePath.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "games/scp/site/SiteSolid.h"
#include "platform/logic/Flat.h"

// What a client makes of a session: the site, built from game and stage alone, and answers for whoever draws it or plays in it.
namespace Zuvo::Games::Scp
{

void ScpRunner::Spawned()
{
    if (IsServer())
        return;
    // A player who comes back to a session still has its site.
    if (!_map)
        BuildClientSite();
    for (int door = 0; _solid && door < Doors.Count(); ++door)
        _solid->SetDoor(door, Doors[door]);
    FollowState();
    DarkenSmashed();
}

void ScpRunner::BuildClientSite()
{
    if (const ScpGame* game = ScpGames::At(State->Game))
        _game = game;
    _ownMap = std::make_unique<SiteMap>(SiteGen::Build(SiteSpec::For(*_game, std::max<int>(1, State->Stage))));
    _ownPaths = std::make_unique<SitePath>(*_ownMap);
    UseSite(*_ownMap, *_ownPaths);
    SiteBuilt.Raise();
}

void ScpRunner::OnEvent(const SiteEventNet& event)
{
    EventReceived.Raise(event);
}

void ScpRunner::FollowState()
{
    if (!_ownMap)
        return;
    if (State->Outcome != SiteOutcome::Playing && !_endedAt)
        _endedAt = static_cast<float>(std::max(0.0, Now() - State->StartedAt));
    const int entrance = State->Entrance == SiteStateNet::EntranceShut ? -1 : State->Entrance;
    if (_ownMap->Cabinet() && entrance != _ownMap->ActiveEntrance)
        _ownMap->ActivateEntrance(entrance);
}

void ScpRunner::DarkenSmashed()
{
    if (!_ownMap)
        return;
    for (const uint16_t index : Smashed)
        if (index < _ownMap->Cells.size())
        {
            SiteCell& cell = _ownMap->Cells[index];
            cell.Dark = cell.Glass = true;
            cell.Flicker = false;
        }
}

SiteClockReading ScpRunner::Clock() const
{
    return _map ? SiteClock::Read(_map->Spec, Elapsed(), State->GateChargeAt) : SiteClockReading();
}

DoorState ScpRunner::DoorStateOf(int id) const
{
    return id >= 0 && id < Doors.Count() ? Doors[id] : DoorState::Closed;
}

bool ScpRunner::DoorOpen(int id) const
{
    const DoorState state = DoorStateOf(id);
    return state == DoorState::Open || state == DoorState::Broken;
}

bool ScpRunner::LeadsThrough(int door) const
{
    const auto holds = [door](const AnomalyNet& a) { return a.Kind == AnomalyKind::Doorman && a.Ref == door; };
    const bool isLocked = DoorStateOf(door) == DoorState::Locked && !_map->Doors[static_cast<size_t>(door)].Chamber;
    return !isLocked && std::ranges::none_of(Anomalies, holds);
}

bool ScpRunner::IsWatching(const ScpAgent& player, const Vec3& place) const
{
    return !player.Status->EyesClosed() && IsFacing(player, place);
}

bool ScpRunner::IsFacing(const ScpAgent& player, const Vec3& place) const
{
    constexpr float Farthest = 20.0f, HalfAngle = 30.0f;
    const Vec3 feet = player.Feet();
    return !player.Status->Down() && Platform::Logic::Flat::DistanceXZ(feet, place) <= Farthest &&
           std::abs(DeltaAngle(player.Status->LookDegrees(), HeadingOf(place - feet))) <= HalfAngle &&
           _map->ClearLine(feet + Up * SiteRules::EyeHeight, place, [this](int door) { return DoorOpen(door); });
}

float ScpRunner::FogAt(const Vec3& point) const
{
    const SiteCell* cell = _map ? _map->CellAt({point.x, 0.0f, point.z}) : nullptr;
    return cell && cell->Index < Fog.Count() ? static_cast<float>(Fog[cell->Index]) / 255.0f : 0.0f;
}

bool ScpRunner::MirrorBroken(int id) const
{
    return std::ranges::find(BrokenMirrors, id) != BrokenMirrors.end();
}

}
