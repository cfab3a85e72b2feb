#include "games/mystery/bot/MysteryBotPilot.h"

#include <boost/describe/enum_to_string.hpp>
#include <fmt/ranges.h>

#include "base/LogOutput.h"
#include "base/Text.h"
#include "engine/world/World.h"
#include "games/mystery/MysteryAgent.h"
#include "games/mystery/MysteryClient.h"
#include "games/mystery/MysteryLocalControls.h"
#include "games/mystery/MysteryStatue.h"
#include "games/mystery/logic/Station.h"
#include "games/mystery/logic/StationMap.h"
#include "platform/core/LaunchArgs.h"
#include "platform/logic/MapScale.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform::Logic::Flat;
using boost::describe::enum_to_string;

namespace
{

float Option(std::string_view name, float fallback)
{
    return ParseNumber<float>(LaunchArgs::Get(name)).value_or(fallback);
}

struct Temper
{
    float FreezeAfter = Option("-zuvo-bot-freeze-after", 150);    ///< Seconds a saboteur plays innocent.
    float StrollMin = Option("-zuvo-bot-stroll-min", 10);         ///< Between two tasks of the crew.
    float StrollMax = Option("-zuvo-bot-stroll-max", 20);
};
const Temper& MyTemper()
{
    static const Temper temper;
    return temper;
}

constexpr float StatueNoticed = Platform::Logic::MapScale::M(16);
constexpr float PreyWithin = 40.0f;
constexpr float SaboteurStroll = 12.0f;
constexpr float FirstSabotage = 45.0f, SabotageEvery = 70.0f;
constexpr float BellAfter = 70.0f;
constexpr double ChoreEvery = 12.0;

constexpr std::string_view Lines[] = {"من کنار کنسول‌ها بودم.", "چیزی ندیدم.", "کمی مشکوکم...", "رأی سفید می‌دهم."};
constexpr std::string_view SpiritLine = "سرد است این‌جا...";

template <typename List>
auto NearestOf(const List& all, const Vec3& me, float within, const auto& counts)
{
    typename List::value_type nearest = nullptr;
    for (const auto& each : all)
        if (const float distance = DistanceXZ(me, each->Owner().Position()); distance < within && counts(*each))
        {
            nearest = each;
            within = distance;
        }
    return nearest;
}

void Write(const std::string& line)
{
    LogLine(LogLevel::Info, "[mystery-bot] " + line);
}

}

MysteryBotPilot::MysteryBotPilot() : _random(static_cast<uint64_t>(Clock::Real() * 1000.0)), _nextSabotage(FirstSabotage) {}

std::string MysteryBotPilot::Outcome() const
{
    const MysteryClient* client = MysteryClient::Instance();
    if (!client || !client->HasView() || client->View().Phase != MysteryPhase::Ended)
        return {};
    const MysteryViewNet& v = client->View();
    return fmt::format("{}/{}/{}/{}", enum_to_string(v.Outcome, "?"), enum_to_string(v.Reason, "?"), v.Role == MysteryRole::Saboteur ? "saboteur" : "crew",
                       enum_to_string(v.State, "?"));
}

void MysteryBotPilot::Tick(BotHands& hands, float dt)
{
    MysteryClient* client = MysteryClient::Instance();
    MysteryAgent* me = MysteryAgent::Local();
    const MysteryLocalControls* controls = me ? me->Owner().Get<MysteryLocalControls>() : nullptr;
    if (!client || !client->HasView() || !controls)
        return;
    if (!std::exchange(_listens, true))
        _listening = client->ChatReceived.Subscribe([client](ChatChannel channel)
        {
            Write(fmt::format("chat channel={} from={} myState={}", enum_to_string(channel, "?"), client->Chat().back().Seat,
                              enum_to_string(client->View().State, "?")));
        });
    const MysteryViewNet& v = client->View();
    EnterMeetings(v.Phase);
    Moment m{hands, dt, Clock::Time(), v, *me, *controls, me->Owner().Position()};
    if (v.Phase == MysteryPhase::Roam)
        Roam(m);
    else if (v.Phase == MysteryPhase::Discuss)
        Talk(m);
    else if (v.Phase == MysteryPhase::Vote)
        Vote(m);
}

// Meetings

void MysteryBotPilot::EnterMeetings(MysteryPhase phase)
{
    if (std::exchange(_inMeeting, IsMeeting(phase)) || !_inMeeting)
        return;
    ++_meetings;
    _talked = _voted = false;
    _voteAt.reset();
    _goal.reset();
}

void MysteryBotPilot::Talk(const Moment& m)
{
    if (m.View.State == PlayerState::Active && !std::exchange(_talked, true))
        m.Me.ChatRpc(ChatChannel::Meeting, Lines[static_cast<size_t>(_meetings + m.View.You) % std::size(Lines)]);
}

void MysteryBotPilot::Vote(const Moment& m)
{
    if (m.View.State != PlayerState::Active || m.View.YourVote != NoVote || _voted)
        return;
    if (!_voteAt)
        _voteAt = m.Now + 1.0 + 4.0 * _random.NextDouble();
    if (m.Now < *_voteAt)
        return;
    _voted = true;
    int target = SkipVote;
    if (!m.View.IsSaboteur() && _random.NextFloat() < 0.5f)
    {
        std::vector<int> others;
        for (const SeatNet& seat : m.View.Seats)
            if (seat.Seat != m.View.You && seat.State == PlayerState::Active)
                others.push_back(seat.Seat);
        if (!others.empty())
            target = others[static_cast<size_t>(_random.Below(static_cast<int>(others.size())))];
    }
    m.Me.VoteRpc(static_cast<int16_t>(target));
}

// Between meetings

void MysteryBotPilot::Roam(Moment& m)
{
    if (!_startLeft)
        _startLeft = m.View.MatchTimeLeft;
    m.Elapsed = *_startLeft - m.View.MatchTimeLeft;
    if (m.Now >= _nextReport)
    {
        _nextReport = m.Now + 5.0;
        Report(m);
    }
    if (m.View.IsSpirit())
        BeSpirit(m);
    else if (m.View.IsSaboteur())
        BeSaboteur(m);
    else
        BeCrew(m);
}

void MysteryBotPilot::Report(const Moment& m)
{
    std::vector<int> sees, statues;
    for (const MysteryAgent* other : MysteryAgent::All())
        if (other != &m.Me)
            sees.push_back(other->Seat);
    for (const MysteryStatue* statue : MysteryStatue::All())
        statues.push_back(statue->VictimSeat);
    Write(fmt::format("t={:.0f} seat={} pos=({:.1f},{:.1f}) zone={} state={} sabotage={} task={} focusSpot={} working={} sees=[{}] statues=[{}]", m.Elapsed,
                      int(m.View.You), m.Position.x, m.Position.z, StationMap::Current().ZoneAt(m.Position), enum_to_string(m.View.State, "?"),
                      enum_to_string(m.View.Sabotage, "?"), _task, m.Controls.FocusSpot(), m.Controls.Working() ? "True" : "False", fmt::join(sees, ","),
                      fmt::join(statues, ",")));
}

void MysteryBotPilot::BeSpirit(const Moment& m)
{
    if (!std::exchange(_spiritTalked, true))
        m.Me.ChatRpc(ChatChannel::Spirits, SpiritLine);
    if (m.Controls.FocusSpot() >= 0)
    {
        m.Hands.InteractHeld = std::fmod(m.Now, ChoreEvery) > 0.5;    // who lets go may begin the next
        return;
    }
    const Spot* nearest = nullptr;
    for (const Spot& spot : StationMap::Current().Spots)
        if (spot.Kind == SpotKind::Chore && (!nearest || DistanceXZ(m.Position, spot.Position) < DistanceXZ(m.Position, nearest->Position)))
            nearest = &spot;
    Walk(m, nearest->Position, 1.2f);
}

void MysteryBotPilot::BeSaboteur(const Moment& m)
{
    const bool hunts = m.Elapsed > MyTemper().FreezeAfter;
    if (m.Controls.FocusVictim() >= 0 && hunts)
    {
        m.Hands.UsePressed = true;
        return;
    }
    if (m.View.SabotageCooldown <= 0.0f && m.View.Sabotage == SabotageKind::None && m.Elapsed > _nextSabotage)
    {
        _nextSabotage = m.Elapsed + SabotageEvery;
        constexpr SabotageKind kinds[] = {SabotageKind::Lights, SabotageKind::Comms, SabotageKind::Heater};
        m.Me.SabotageRpc(kinds[_random.Below(3)]);
    }
    if (hunts && m.View.FreezeCooldown <= 0.0f)
        if (const MysteryAgent* prey = NearestOf(MysteryAgent::All(), m.Position, PreyWithin,
                                                 [&](const MysteryAgent& a) { return &a != &m.Me && m.View.IsActive(a.Seat); }))
            return Walk(m, prey->Owner().Position(), 1.2f, true);
    DoTasks(m, SaboteurStroll, SaboteurStroll);
}

void MysteryBotPilot::BeCrew(const Moment& m)
{
    if (const MysteryStatue* statue = NearestOf(MysteryStatue::All(), m.Position, StatueNoticed, [](const MysteryStatue&) { return true; }))
    {
        m.Hands.InteractHeld = m.Controls.FocusStatue() >= 0;
        return m.Hands.InteractHeld ? void() : Walk(m, statue->Owner().Position(), 1.5f);
    }
    const StationPlan& plan = StationMap::Current();
    if (const Spot* fix = plan.FixFor(m.View.Sabotage))
        return WorkAt(m, *fix);

    const auto first = std::ranges::find(m.View.Seats, PlayerState::Active, &SeatNet::State);
    const bool isFirst = first != m.View.Seats.end() && first->Seat == m.View.You;
    if (m.Elapsed <= BellAfter || _rangBell || m.View.Emergencies == 0 || !isFirst)
        return DoTasks(m, MyTemper().StrollMin, MyTemper().StrollMax);
    const int focus = m.Controls.FocusSpot();
    if (focus >= 0 && plan.Spots[static_cast<size_t>(focus)].Kind == SpotKind::Bell)
    {
        m.Hands.InteractHeld = true;
        _rangBell |= m.Controls.Working();
        return;
    }
    Walk(m, plan.Table + 3.0f * DirectionXZ(plan.Table, plan.RoomOf(Station::Quarters).Area.Center()), 0.4f);
}

void MysteryBotPilot::DoTasks(const Moment& m, float strollMin, float strollMax)
{
    const auto next = std::ranges::find(m.View.Tasks, false, &TaskNet::Done);
    const std::string_view task = next == m.View.Tasks.end() ? std::string_view() : Station::Tasks[next->Task].Id;
    if (!_task.empty() && _task != task)
    {
        _task = {};
        _idleUntil = m.Now + _random.Range(strollMin, strollMax);
    }
    if (m.Now < _idleUntil || task.empty())
        return Wander(m);
    _task = task;
    WorkAt(m, *StationMap::Current().Find(SpotKind::Console, task));
}

void MysteryBotPilot::WorkAt(const Moment& m, const Spot& spot)
{
    const int focus = m.Controls.FocusSpot();
    if (focus >= 0 && &StationMap::Current().Spots[static_cast<size_t>(focus)] == &spot)
        m.Hands.InteractHeld = true;
    else
        Walk(m, spot.Position, spot.Kind == SpotKind::Bell ? 3.6f : 1.6f);
}

void MysteryBotPilot::Wander(const Moment& m)
{
    if (!_goal || DistanceXZ(m.Position, *_goal) <= 1.2f)
    {
        const StationPlan& plan = StationMap::Current();
        const Area& room = plan.Rooms[static_cast<size_t>(_random.Below(static_cast<int>(plan.Rooms.size())))].Area;
        Vec3 goal{room.MinX + 2 + (room.Width() - 4) * _random.NextFloat(), 0, room.MinZ + 2 + (room.Depth() - 4) * _random.NextFloat()};
        if (DistanceXZ(goal, plan.Table) < 3.5f)
            goal += 3.0f * DirectionXZ(plan.Table, goal);
        _goal = goal;
        _repath = 0.0f;
    }
    Walk(m, *_goal, 1.0f);
}

void MysteryBotPilot::Walk(const Moment& m, const Vec3& target, float stop, bool sprint)
{
    if (DistanceXZ(m.Position, target) <= stop)
        return;
    _repath -= m.Dt;
    if (_repath <= 0.0f || !_goal || DistanceXZ(*_goal, target) > 0.5f)
    {
        _goal = target;
        _repath = 2.0f;
        _route = StationMap::Current().Route(m.Position, target);
        _next = 0;
    }
    while (_next + 1 < _route.size() && DistanceXZ(m.Position, _route[_next]) < 0.8f)
        ++_next;
    Vec3 way = DirectionXZ(m.Position, _route.empty() ? target : _route[_next]);

    // Pressed against something: sideways for a second
    const bool moves = glm::distance(m.Position, _lastPosition) >= 0.02f;
    _lastPosition = m.Position;
    _stuck = moves ? 0.0f : _stuck + m.Dt;
    if (_stuck > 1.5f)
        way = AngleAxis(_random.Below(2) ? 90.0f : -90.0f, Up) * way;
    if (_stuck > 2.5f)
        _stuck = 0.0f;
    m.Hands.Move = way;
    m.Hands.Sprint = sprint;
}

}
