#pragma once

#include <functional>

#include "games/quillnap/logic/room/EggSim.h"
#include "games/quillnap/session/EggRequests.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

class EggAgent;
class EggRoom;

/// Where the room's server deals with what players ask. Each request is brought up to where its player stands now, given to one
/// action of the simulation, and answered; then everybody sees what has changed. What clients send is their claim: numbers out
/// of range are answered `Unknown`.
class RequestDesk
{
public:
    explicit RequestDesk(EggRoom& room) : _room(room) {}

    void Serve(EggAgent& a, EggRequest request, const RequestNumbers& with);
    void ServerInteract(EggAgent& a, EggInteract kind, int arg, uint32_t seq);
    /// `waited`: seconds until the thief's steps had been played.
    void ServerSnatch(EggAgent& a, int arg, double waited);
    void ServerBoost(EggAgent& a, double pressedAt, uint32_t fromSeq);

    /// Tells the player, and shows everybody what it has changed.
    void Answer(EggAgent& a, EggRequest request, ActionResult result);

    // Snatches that waited, for the room's log
    int SnatchesWaited = 0;
    int SnatchesWaitedTaken = 0;
    double SnatchWaitLongest = 0.0;

private:
    /// The player, placed where the body is at this moment. Null when there is none, or the farm still loads: that is answered.
    SimPlayer* Ready(EggAgent& a, EggRequest request);
    using Action = std::function<ActionResult(EggSim&, SimPlayer&)>;
    void Serve(EggAgent& a, EggRequest request, const Action& action);
    void ServerFire(EggAgent& a, int targetHint);
    void ServerOpenVault(EggAgent& a);
    void ServerFuseShrine(EggAgent& a);
    ActionResult Snatch(SimPlayer& thief, int arg, double waited);

    EggRoom& _room;
};

}
