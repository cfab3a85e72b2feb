#include "games/mystery/session/MysteryWire.h"

#include "games/mystery/logic/MysteryView.h"
#include "games/mystery/logic/Station.h"

namespace Zuvo::Games::Mystery
{

namespace
{

uint8_t Byte(int value)
{
    return static_cast<uint8_t>(std::clamp(value, 0, 255));
}

template <typename T>
void List(NetStream& s, std::vector<T>& list, int32_t most)
{
    auto count = static_cast<int32_t>(list.size());
    s.Fields(count);
    if (s.IsReading())
        list.resize(static_cast<size_t>(std::clamp(count, 0, most)));
    for (T& entry : list)
        s.Value(entry);
}

uint8_t TaskIndex(std::string_view taskId)
{
    const Station::StationTask* task = Station::Find(taskId);
    return task ? static_cast<uint8_t>(task - Station::Tasks.data()) : 0;
}

}

MysteryViewNet MysteryViewNet::From(const MysteryView& v, float lobbyTimeLeft, int lobbyPlayers)
{
    MysteryViewNet net{
        .You = Byte(v.You),
        .Role = v.YourRole,
        .State = v.YourState,
        .Phase = v.Phase,
        .Sabotage = v.ActiveSabotage,
        .Outcome = v.Outcome,
        .Reason = v.Reason,
        .Emergencies = Byte(v.EmergenciesLeft),
        .LobbyPlayers = Byte(lobbyPlayers),
        .LobbyTimeLeft = lobbyTimeLeft,
        .FreezeCooldown = v.FreezeCooldown,
        .SabotageCooldown = v.SabotageCooldown,
        .PhaseTimeLeft = v.PhaseTimeLeft,
        .MatchTimeLeft = v.MatchTimeLeft,
        .SabotageTimeLeft = v.SabotageTimeLeft,
        .TaskProgress = v.TaskProgress,
    };
    if (v.Meeting)
    {
        net.InMeeting = true;
        net.CalledFor = v.Meeting->Reason;
        net.CalledBy = static_cast<int16_t>(v.Meeting->CalledBy);
        net.ReportedVictim = static_cast<int16_t>(v.Meeting->ReportedVictim);
        net.YourVote = static_cast<int16_t>(v.Meeting->YourVote);
        net.Ejected = static_cast<int16_t>(v.Meeting->Ejected);
        net.VotesCast = Byte(v.Meeting->VotesCast);
        net.Skips = Byte(v.Meeting->Skips);
    }
    for (const PlayerView& p : v.Players)
    {
        if (net.Seats.size() == MaxSeats)
            break;
        int votes = 0;
        if (v.Meeting && v.Meeting->Tally)
            if (const auto counted = v.Meeting->Tally->find(p.Id); counted != v.Meeting->Tally->end())
                votes = counted->second;
        net.Seats.push_back({Byte(p.Id), p.State, p.Role ? static_cast<uint8_t>(*p.Role) : UnknownRole, p.Connected, p.HasVoted, Byte(votes)});
    }
    for (const TaskSlot& slot : v.YourTasks)
        if (net.Tasks.size() < MaxTasks)
            net.Tasks.push_back({TaskIndex(slot.TaskId), slot.Done});
    for (size_t i = v.Clues.size() > MaxClues ? v.Clues.size() - MaxClues : 0; i < v.Clues.size(); ++i)
        net.Clues.push_back({v.Clues[i].Kind, Byte(v.Clues[i].Zone), 0, v.Clues[i].At});
    for (const int id : v.FellowSaboteurs)
        if (net.Partners.size() < MaxSeats)
            net.Partners.push_back(Byte(id));
    return net;
}

void MysteryViewNet::Serialize(NetStream& s)
{
    s.Fields(You, Role, State, Phase, Sabotage, Outcome, Reason, Emergencies, LobbyPlayers, LobbyTimeLeft, FreezeCooldown, SabotageCooldown,
             PhaseTimeLeft, MatchTimeLeft, SabotageTimeLeft, TaskProgress, InMeeting, CalledFor, CalledBy, ReportedVictim, YourVote, Ejected,
             VotesCast, Skips);
    List(s, Seats, MaxSeats);
    List(s, Tasks, MaxTasks);
    List(s, Clues, MaxClues);
    List(s, Partners, MaxSeats);
}

}
