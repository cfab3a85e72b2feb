/*
 * Works out for each client which players' and statues' objects may exist there, and shows or
 * hides them to match. RefreshVisibility pairs the connected clients with the seats and asks
 * CanSee and CanSeeStatue. Those look up the asking player through Observer and, where role and
 * phase don't settle it, measure the distance in InSight. Nothing is remembered here: each answer
 * comes from the match and the seats as they are now.
 */
#include "engine/net/NetManager.h"
#include "games/mystery/MysteryAgent.h"
#include "games/mystery/MysteryRunner.h"
#include "games/mystery/MysteryStatue.h"
#include "platform/logic/Flat.h"

// Whom a client may see, on the server. A client holds nobody else's object, so there is nothing in it to find out.
namespace Zuvo::Games::Mystery
{

// A seat without an agent is skipped, so whoever has left for good gets 0, which is no seat's
// number, as those start at 1.
int MysteryRunner::SeatOfClient(uint64_t client) const
{
    const auto found = std::ranges::find_if(_seats, [&](const auto& entry) { return entry.second.Agent && entry.second.Who->ClientId == client; });
    return found == _seats.end() ? 0 : found->first;
}

const MysteryPlayer* MysteryRunner::Observer(uint64_t client) const
{
    return _match ? std::as_const(*_match).Find(SeatOfClient(client)) : nullptr;
}

float MysteryRunner::SightFor(const MysteryPlayer& observer) const
{
    // Saboteurs and spirits keep the full range when the lights fail.
    const bool isInTheDark = _match->ActiveSabotage() == SabotageKind::Lights && observer.Role == MysteryRole::Crew && !observer.IsSpirit();
    return isInTheDark ? DarkSightRange : SightRange;
}

bool MysteryRunner::InSight(const MysteryPlayer& observer, const Vec3& place) const
{
    // The observer has to come from Observer, which finds seated players only: at() throws for an
    // unknown seat.
    const MysteryAgent* me = _seats.at(observer.Id).Agent.Get();
    return me && Platform::Logic::Flat::DistanceXZ(me->Owner().Position(), place) <= SightFor(observer);
}

bool MysteryRunner::CanSee(uint64_t client, const MysteryAgent& target) const
{
    if (!_match)
        return false;
    if (_match->Phase() == MysteryPhase::Lobby || _match->Phase() == MysteryPhase::Ended)
        return true;
    const MysteryPlayer *observer = Observer(client), *player = std::as_const(*_match).Find(target.Seat);
    if (!observer || !player)
        return false;
    if (observer == player)
        return true;
    if (player->State == PlayerState::Left)
        return false;
    // Spirits see everybody who hasn't left, at any distance. The living don't see spirits, not
    // even in a meeting.
    if (observer->IsSpirit() || player->IsSpirit())
        return observer->IsSpirit();
    // Distance counts only while roaming; at the table the living all see one another.
    return _match->Phase() != MysteryPhase::Roam || InSight(*observer, target.Owner().Position());
}

bool MysteryRunner::CanSeeStatue(uint64_t client, const MysteryStatue& statue) const
{
    if (!_match)
        return false;
    const MysteryPlayer* observer = Observer(client);
    // Once the match has ended, even a client without a player sees the statues. Before that it
    // sees none.
    if (!observer || _match->Phase() == MysteryPhase::Ended)
        return _match->Phase() == MysteryPhase::Ended;
    return observer->IsSpirit() || observer->Role == MysteryRole::Saboteur || InSight(*observer, statue.Owner().Position());
}

void MysteryRunner::RefreshVisibility() const
{
    const auto apply = [](NetObject& object, uint64_t client, bool isVisible)
    {
        if (object.IsSpawned() && object.IsVisibleTo(client) != isVisible)
            isVisible ? object.Show(client) : object.Hide(client);
    };
    for (const uint64_t client : NetManager::In(InWorld())->ConnectedClients())
        for (const auto& [seat, entry] : _seats)
        {
            // A client's own object is left out, so it is never hidden from its owner.
            if (entry.Agent && entry.Agent->OwnerClientId() != client)
                apply(entry.Agent->Net(), client, CanSee(client, *entry.Agent));
            if (entry.Statue)
                apply(entry.Statue->Net(), client, CanSeeStatue(client, *entry.Statue));
        }
}

}
