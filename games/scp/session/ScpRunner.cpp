/*
 * Holds what both sides of a session share, and the server's part of it. `ServerBegin` makes the
 * room, whose match then supplies map and paths, and `UseSite` builds the solid site from them.
 * From then on door changes go straight to the solid, and requests go to the room.
 */
#include "games/scp/session/ScpRunner.h"

#include "games/scp/logic/site/SitePath.h"
#include "games/scp/session/server/ScpRoom.h"
#include "games/scp/site/SiteSolid.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

// Defined here, where `ScpRoom`, `SiteMap` and `SitePath` are complete: the header only declares
// some of them, and a `unique_ptr` needs the whole type to delete it.
ScpRunner::ScpRunner() = default;
ScpRunner::~ScpRunner() = default;

ScpRunner* ScpRunner::In(const World& world)
{
    // Null if the world's runner belongs to another kind of game.
    return dynamic_cast<ScpRunner*>(WorldSlot<GameRunner>::In(world));
}

ScpRunner* ScpRunner::Instance()
{
    return In(World::Current());
}

void ScpRunner::Created()
{
    GameRunner::Created();
    Doors.Changed.Always([this](const ListChange<DoorState>& change)
    {
        // A cleared list names no door to set. Changes that come before the solid is known are
        // skipped here and made up for by the loop in `UseSite`.
        if (_solid && change.What != ListChange<DoorState>::Kind::Clear)
            _solid->SetDoor(change.Index, change.Value);
    });
    State.Changed.Always([this](const SiteStateNet&, const SiteStateNet&) { FollowState(); });
    Smashed.Changed.Always([this](const ListChange<uint16_t>&) { DarkenSmashed(); });
}

void ScpRunner::UseSite(const SiteMap& map, SitePath& paths)
{
    _map = &map;
    _paths = &paths;
    _solid = InWorld().FindFirst<SiteSolid>();
    if (!_solid)
        return;
    _solid->Build(map);
    for (int door = 0; door < Doors.Count(); ++door)
        _solid->SetDoor(door, Doors[door]);
}

float ScpRunner::Elapsed() const
{
    // With a room, the match's own clock counts. Otherwise time is derived from the replicated
    // start, never below 0, until `_endedAt` holds it still.
    if (_room)
        return _room->Match.Elapsed;
    if (!State->Started)
        return 0.0f;
    return _endedAt.value_or(static_cast<float>(std::max(0.0, Now() - State->StartedAt)));
}

// The room, on its server

void ScpRunner::ServerBegin(const SessionAssignment& assignment)
{
    // An unknown id leaves `_game` as it was, so it is never null.
    if (const ScpGame* game = ScpGames::Find(assignment.GameId))
        _game = game;
    _room = std::make_unique<ScpRoom>(*this, assignment);
    // Map and paths belong to the room's match, and the runner only points at them: the room must
    // exist first and outlive their use.
    UseSite(_room->Match.Map, _room->Match.Paths);
}

GameRoom* ScpRunner::ServerRoom() const
{
    return _room.get();
}

SiteMatch* ScpRunner::Sim() const
{
    return _room ? &_room->Match : nullptr;
}

void ScpRunner::ServerAnswer(ScpAgent& agent, ScpRequest request, bool on)
{
    if (_room)
        _room->Answer(agent, request, on);
}

Platform::Logic::CheatFlags ScpRunner::SupportedCheats() const
{
    using enum Platform::Logic::CheatFlags;
    return God | Speed | Items | Stages;
}

}
