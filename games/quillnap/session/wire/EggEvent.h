#pragma once

#include "games/quillnap/logic/room/RoomEvent.h"
#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap
{

using EggEventKind = Logic::SimEventKind;

/// An event of the room as its clients hear of it: they know players by their agents.
struct EggEvent : Logic::RoomEvent
{
    /// The numbers as they travel.
    EggEvent(EggEventKind kind, uint64_t who = 0, uint64_t other = 0, int32_t first = 0, int32_t second = 0, int32_t third = 0);
    static EggEvent Of(const Logic::SimEvent& event, const Wire::AgentOf& agentOf);
    /// Calls `send` with the kind and the numbers, in the constructor's order.
    template <typename Send>
    void Travel(const Send& send) const
    {
        send(Kind, _who, _other, Numbers[0], Numbers[1], Numbers[2]);
    }

    // Players, by their agent; 0 for nobody, and for one who has left
    uint64_t Who() const { return _who; }    ///< The player whom it concerns.
    uint64_t Other() const;                  ///< The victim or the thief, where there are two players.

    /// For logs.
    std::string ToString() const;

private:
    uint64_t _who, _other;
};

}
