/*
 * Carries a townsperson's requests to the server's TownRoom, and the results back. A use arrives
 * in OnUse and goes to the room; job changes come back through the replicated fields and answers
 * through MessageRpc. On devices that draw, Update compares those fields with what the hands show
 * and rebuilds the carried thing when they differ.
 */
#include "games/townlife/session/TownAgent.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/social/session/SocialAgent.h"
#include "games/townlife/session/TownRunner.h"
#include "games/townlife/session/server/TownRoom.h"
#include "games/townlife/world/CarriedThings.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::TownLife
{

using namespace Platform;

namespace
{

const bool Registered = Templates::Register(std::string(TownRunner::TownspersonTemplate), [](Object& character)
{
    Social::SocialAgent::Build(character);
    character.Add<TownAgent>();
});

}

void TownAgent::Spawned()
{
    WorldList<TownAgent>::Add(*this);
}

void TownAgent::Despawned()
{
    WorldList<TownAgent>::Remove(*this);
}

// On the server

void TownAgent::OnUse(int station)
{
    // Without a town no allowance is spent; once it is used up, requests are dropped without an
    // answer.
    if (const TownRunner* town = TownRunner::Town(); town && _requests.Take(Clock::Real()))
        town->Room()->Use(*this, station);
}

// A default NewJob clears the job: no kind, and −1 for door and recipe.
void TownAgent::ServerSetJob(const NewJob& job)
{
    Job = job.Kind;
    Door = static_cast<int8_t>(job.Door);
    Recipe = static_cast<int8_t>(job.Recipe);
    Step = 0;
    JobEndsAt = job.EndsAt;
}

void TownAgent::ServerMessage(TownMessage message, int value)
{
    if (IsSpawned())
        MessageRpc.ToOwner(message, value);
}

// On clients

void TownAgent::OnMessage(TownMessage message, int value)
{
    // The value indexes _counts, so an unknown one must stop here.
    if (static_cast<size_t>(message) >= _counts.size())
        return;
    // Counted before the event, so listeners already see the new number in CountOf.
    ++_counts[static_cast<size_t>(message)];
    MessageReceived.Raise(message, value);
}

void TownAgent::Update()
{
    if (!Build::Headless() && (_heldFor != Job || _heldLantern != CarryingLantern))
        ShowHeld();
}

/// The figure's own pose lets the arms hang. A cup takes one hand.
void TownAgent::LateUpdate()
{
    const AvatarRig* const rig = _held ? _player->Rig() : nullptr;
    if (!rig || !rig->HasBones())
        return;
    const Quat raised = Euler(-80, 0, 0);
    rig->ForearmR->SetLocalRotation(raised);
    if (_heldFor != JobKind::Cafe || _heldLantern)
        rig->ForearmL->SetLocalRotation(raised);
}

void TownAgent::ShowHeld()
{
    // Noted first, or Update would rebuild the thing each frame.
    _heldFor = Job;
    _heldLantern = CarryingLantern;
    if (_held)
        _held->DestroyNow();
    Object& hands = _player->Shown();
    // A lantern hides the job's cup or parcel.
    if (CarryingLantern)
        _held = MakeLantern(hands, {0, 1, 0.45f}, 0.5f, true);
    else if (Job == JobKind::Cafe)
        _held = MakeCup(hands, {0.22f, 1.05f, 0.4f});
    else if (Job == JobKind::Delivery)
        _held = MakeParcel(hands, {0, 1.05f, 0.42f});
}

}
