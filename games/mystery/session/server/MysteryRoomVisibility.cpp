/*
 * Decides which agents and statues each client is shown. CanSee and CanSeeStatue judge one client
 * and one object by phase, state, role and distance; they are the checks set on the network
 * objects and also what RefreshVisibility goes by. That walks through all connected clients and
 * seats, on a timer and at once after a phase change, a freeze or a sabotage.
 */
#include "engine/net/NetManager.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryRunner.h"
#include "games/mystery/session/MysteryStatue.h"
#include "games/mystery/session/server/MysteryRoom.h"
#include "platform/logic/Flat.h"

// Whom a client may see. A client holds nobody else's object, so there is nothing in it to find out.
namespace Zuvo::Games::Mystery
{

int MysteryRoom::SeatOfClient(uint64_t client) const
{
    // Seats without an agent are passed over, so the client of somebody who has left for good
    // counts as having no seat.
    const auto found = std::ranges::find_if(_seats, [&](const auto& entry) { return entry.second.Agent && entry.second.Who->ClientId == client; });
    return found == _seats.end() ? 0 : found->first;
}

float MysteryRoom::SightFor(const MysteryPlayer& observer) const
{
    // Saboteurs and spirits keep their full sight when the lights are out.
    const bool isInTheDark = Match.ActiveSabotage() == SabotageKind::Lights && observer.Role == MysteryRole::Crew && !observer.IsSpirit();
    return isInTheDark ? DarkSightRange : SightRange;
}

bool MysteryRoom::InSight(const MysteryPlayer& observer, const Vec3& place) const
{
    // The observer must have an entry in _seats, or at() throws. Without an agent they see
    // nothing.
    const MysteryAgent* me = _seats.at(observer.Id).Agent.Get();
    return me && Platform::Logic::Flat::DistanceXZ(me->Owner().Position(), place) <= SightFor(observer);
}

bool MysteryRoom::CanSee(uint64_t client, const MysteryAgent& target) const
{
    if (Match.Phase() == MysteryPhase::Lobby || Match.Phase() == MysteryPhase::Ended)
        return true;
    const MysteryPlayer *observer = Match.Find(SeatOfClient(client)), *player = Match.Find(target.Seat);
    if (!observer || !player)
        return false;
    if (observer == player)
        return true;
    if (player->State == PlayerState::Left)
        return false;
    // Spirits see everyone at any distance, and nobody else sees a spirit, not even at the table.
    if (observer->IsSpirit() || player->IsSpirit())
        return observer->IsSpirit();
    return Match.Phase() != MysteryPhase::Roam || InSight(*observer, target.Owner().Position());
}

bool MysteryRoom::CanSeeStatue(uint64_t client, const MysteryStatue& statue) const
{
    const MysteryPlayer* observer = Match.Find(SeatOfClient(client));
    // Once the match has ended everybody sees the statues, even a client without a seat; before
    // that, such a client sees none.
    if (!observer || Match.Phase() == MysteryPhase::Ended)
        return Match.Phase() == MysteryPhase::Ended;
    return observer->IsSpirit() || observer->Role == MysteryRole::Saboteur || InSight(*observer, statue.Owner().Position());
}

void MysteryRoom::RefreshVisibility() const
{
    const auto apply = [](NetObject& object, uint64_t client, bool isVisible)
    {
        // Only differences are acted on, so an object that is already shown or hidden as it should
        // be is left alone.
        if (object.IsSpawned() && object.IsVisibleTo(client) != isVisible)
            isVisible ? object.Show(client) : object.Hide(client);
    };
    for (const uint64_t client : NetManager::In(Runner.InWorld())->ConnectedClients())
        for (const auto& [number, seat] : _seats)
        {
            if (seat.Agent && seat.Agent->OwnerClientId() != client)
                apply(seat.Agent->Net(), client, CanSee(client, *seat.Agent));
            if (seat.Statue)
                apply(seat.Statue->Net(), client, CanSeeStatue(client, *seat.Statue));
        }
}

}
