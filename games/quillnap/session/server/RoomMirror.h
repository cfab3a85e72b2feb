#pragma once

#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap::Logic
{
struct FarmState;
struct PlotState;
struct SimPlayer;
}

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

class EggAgent;
class EggRoom;

/// Copies the simulation into what clients see: the runner's values, and those of each player. Only what differs is sent, so the
/// whole of it may run after every step and every request.
class RoomMirror
{
public:
    explicit RoomMirror(EggRoom& room);

    /// Makes the lists that always have the same length.
    void Begin();
    void All();

    // Parts of it, for what happens more often
    void Rift();
    void Raid();
    void Monsters();

private:
    void Clocks();
    void Nests();
    void Guardians();
    void Lying();
    void Seasons();
    void Plot(const PlotState& plot);
    void Incubators(const PlotState& plot, bool loaded);
    void Pen(int plot, const SimPlayer* owner);
    void Agent(EggAgent& a, const SimPlayer& p);

    EggRoom& _room;
    const Wire::AgentOf _agentOf;
    const Wire::PlayerOf _playerOf;
};

}
