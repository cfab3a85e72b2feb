#pragma once

#include <array>
#include <list>
#include <vector>

#include "games/quillnap/logic/room/EventTable.h"
#include "games/quillnap/logic/room/GuardianBrain.h"
#include "games/quillnap/logic/room/RoomRecords.h"
#include "games/quillnap/logic/room/RoomTotals.h"
#include "games/quillnap/logic/room/SimPlayer.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// What all features of a room see: its clock, who plays, farms, nests and guardians. What belongs to one feature stands there.
struct RoomState
{
    // Room time is the server's clock. A day of 450 seconds begins with the first step. Every time is a room time unless it
    // says otherwise.
    bool Started = false;
    double RoomStart = 0.0;
    double Now = 0.0;
    double UtcNow = 0.0;    ///< seconds since 1970: what saved farms count in
    double Elapsed() const { return Started ? Now - RoomStart : 0.0; }
    bool Night() const;

    std::list<SimPlayer> Players;    ///< in the order of joining; they keep their addresses
    int PeopleHere = 0;              ///< players that aren't bots
    std::array<PlotState, 8> Plots;
    std::vector<NestState> Nests;            ///< by global index
    std::vector<GuardianBrain> Guardians;    ///< by biome

    std::vector<SimEvent> Events;    ///< since the room server last emptied the list, in order
    RoomTotals Totals;
    // Tell what happened: everybody, or whom it concerns. `EventTable.h` lists what goes with each kind.
    template <SimEventKind Kind>
    void Emit(const EventTable::Of<Kind>& values = {})
    {
        Events.push_back(EventTable::Told<Kind>(values));
    }
    template <SimEventKind Kind>
    void Emit(const std::string& who, const EventTable::Of<Kind>& values = {})
    {
        Events.push_back(EventTable::Told<Kind>(values, who));
    }
    template <SimEventKind Kind>
    void Emit(const std::string& who, const std::string& other, const EventTable::Of<Kind>& values = {})
    {
        Events.push_back(EventTable::Told<Kind>(values, who, other));
    }
};

}
