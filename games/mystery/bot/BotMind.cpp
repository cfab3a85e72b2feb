/*
 * Plays one bot: each call of Think turns what the bot sees into movement and held keys in
 * BotHands, or into requests to speak, vote or sabotage. EnterMeetings comes first and resets the
 * plans when a meeting begins or ends; then the phase leads to Roam, Talk or Vote. Roam keeps the
 * match clock and the alibi before it acts as spirit, saboteur or crew, all of whom move through
 * Walk. Hear passes on what others say to the memory, from which Words and Choice later draw.
 */
#include "games/mystery/bot/BotMind.h"

#include <limits>

#include "base/Text.h"
#include "games/mystery/logic/Station.h"
#include "games/mystery/logic/StationMap.h"
#include "platform/core/LaunchArgs.h"
#include "platform/logic/MapScale.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

float Option(std::string_view name, float fallback)
{
    // A missing or unreadable number gives the fallback.
    return ParseNumber<float>(LaunchArgs::Get(name)).value_or(fallback);
}

struct Temper
{
    float FreezeAfter = Option("-zuvo-bot-freeze-after", 150);    ///< Seconds a saboteur plays innocent.
    float StrollMin = Option("-zuvo-bot-stroll-min", 125);         ///< Seconds between two tasks.
    float StrollMax = Option("-zuvo-bot-stroll-max", 180);
};
const Temper& MyTemper()
{
    // Built at the first call, so the launch arguments are read once and all bots of the process
    // share them.
    static const Temper temper;
    return temper;
}

constexpr float StatueNoticed = Platform::Logic::MapScale::M(16);
constexpr float PreyWithin = 40.0f;
constexpr double CalmForEachFewer = 12.0;    // seconds between two freezes, for each player fewer than eight at the start
constexpr double MostPatience = 45.0;        // then a saboteur freezes, or breaks things, in front of others
constexpr float FirstSabotage = 45.0f, SabotageEvery = 70.0f;
constexpr float BellAfter = 70.0f;
// A sensor went off and nobody found a statue: the first player rings the bell, or the next a little later
constexpr float AlarmAfter = 40.0f, AlarmForNext = 15.0f;
constexpr float ShortestRest = 1.0f, LongestRest = 6.0f;    // seconds, wherever a stroll has led
constexpr double ChoreEvery = 12.0;

// When they speak, as shares of the time to talk. Whoever has called the others begins.
constexpr float CallerTalksAt = 0.03f, FirstTalkAt = 0.1f, LastTalkAt = 0.5f;
constexpr float Belief = 0.9f;         // how often a word of others counts
constexpr float TypedBelief = 0.5f;    // not every name that people type accuses somebody, and nobody decides the vote alone
constexpr float BoldAt = 400.0f;       // seconds of the match: then it is enough that nobody else is left
constexpr int LastStand = 3;           // players: one more frozen, and all is lost. So everybody names somebody
constexpr PhraseKind SmallTalk[] = {PhraseKind::AtWork, PhraseKind::Nothing, PhraseKind::Skipping};

std::optional<int> NewestScene(const MysteryViewNet& v)
{
    return v.Clues.empty() ? std::nullopt : std::optional<int>(v.Clues.back().Zone);
}

auto StillIn(const MysteryViewNet& v)
{
    return std::ranges::count(v.Seats, PlayerState::Active, &SeatNet::State);
}

// The radius shrinks to each match found, so the last one kept is the nearest, and of two equally
// near the first. The pointer leads into the caller's span and is good only as long as that is.
const Figure* NearestOf(std::span<const Figure> all, const Vec3& place, float within, const auto& counts)
{
    const Figure* nearest = nullptr;
    for (const Figure& each : all)
        if (const float distance = DistanceXZ(place, each.Position); distance < within && counts(each))
        {
            nearest = &each;
            within = distance;
        }
    return nearest;
}

}

BotMind::BotMind(IBotRequests& requests, uint64_t seed) : _requests(requests), _random(seed), _nextSabotage(FirstSabotage) {}

void BotMind::Think(const BotSight& s, BotHands& hands)
{
    // Hear gets no view and needs this to know whether a phrase is about the bot itself.
    _me = s.View.You;
    EnterMeetings(s);
    if (_inMeeting)
        _idleUntil += s.Dt;    // or the tasks would get done at the table: the more meetings, the sooner
    if (s.View.Phase == MysteryPhase::Roam)
        Roam(s, hands);
    else if (s.View.Phase == MysteryPhase::Discuss)
        Talk(s);
    else if (s.View.Phase == MysteryPhase::Vote)
        Vote(s);
}

// Meetings

void BotMind::EnterMeetings(const BotSight& s)
{
    if (std::exchange(_inMeeting, IsMeeting(s.View.Phase)) == _inMeeting)
        return;
    if (!_inMeeting)
    {
        // Only Roam moves _elapsed, so this is still the moment before the meeting. Clues up to
        // then no longer make the bot ring the bell.
        _metAt = _elapsed;
        return _memory.Resume(s.View);
    }
    ++_meetings;
    _isAccused = false;
    _said.reset();
    // Shares of the time left: with 60 seconds to talk, the caller speaks after 1.8 and the others
    // somewhere between 6 and 30.
    _talkAt = s.Now + s.View.PhaseTimeLeft * (s.View.CalledBy == s.View.You ? CallerTalksAt : _random.Range(FirstTalkAt, LastTalkAt));
    _voteAt.reset();
    _voted = false;
    // Without a goal the next Walk has to find a new route, and a stroll picks a new place.
    _goal.reset();
}

void BotMind::Hear(int speaker, const Phrase& phrase, bool isTyped)
{
    // The dice decide only what enters the memory. An accusation against the bot itself is always
    // noticed below, so that Words can answer it.
    if (_random.NextFloat() < (isTyped ? TypedBelief : Belief))
        _memory.Hear(speaker, phrase, _me, isTyped);
    _isAccused |= phrase.Kind == PhraseKind::Saw && phrase.Seat == _me;
}

void BotMind::Talk(const BotSight& s)
{
    if (s.View.State != PlayerState::Active || !_talkAt || s.Now < *_talkAt)
        return;
    // Cleared before speaking, so the bot speaks once in each meeting.
    _talkAt.reset();
    _said = Words(s.View);
    _requests.Say(ChatChannel::Meeting, *_said);
}

/// The crew says what it saw. A saboteur never votes, so it sows doubt at most.
Phrase BotMind::Words(const MysteryViewNet& v)
{
    if (_isAccused)
        return {PhraseKind::AtWork, 0, Alibi(v)};
    // Only what the bot saw for itself leads to a plain accusation, and only from BotMemory::Sure
    // upwards. If no scene is known, it names the room it was in last.
    if (const std::optional<int> suspect = v.IsSaboteur() ? std::nullopt : _memory.Seen(v))
        return {PhraseKind::Saw, *suspect, _memory.SceneOf(*suspect).value_or(_zone)};
    const bool isCaller = v.CalledBy == v.You;
    // The caller doesn't vouch for anybody, as it has to say why it called.
    if (const std::optional<int> innocent = isCaller ? std::nullopt : _memory.Friend(v))
        return {PhraseKind::With, *innocent};
    // A saboteur picks somebody at random in half of its meetings and otherwise names nobody.
    const std::optional<int> hunch = !v.IsSaboteur() ? Hunch(v) : _random.Below(2) ? _memory.Anybody(v, _random) : std::nullopt;
    // A doubt needs a room to go with it. A crew member's hunch without one ends up as a mere
    // feeling further down.
    if (const std::optional<int> scene = hunch ? SceneOf(*hunch, v) : std::nullopt)
        return {PhraseKind::Unsure, *hunch, *scene};
    if (isCaller)
        return {PhraseKind::Called, 0, v.CalledFor == MeetingReason::Emergency ? NewestScene(v).value_or(_zone) : _statueIn};
    if (hunch && !v.IsSaboteur())
        return {PhraseKind::Feeling, *hunch};
    // Meeting and seat together choose the phrase, so neighbours differ and each bot changes from
    // one meeting to the next. In the first meeting, seat 2 gets (1 + 2) % 3 = 0, AtWork, and seat
    // 4 gets Skipping, which also makes it skip the vote.
    return {SmallTalk[static_cast<size_t>(_meetings + v.You) % std::size(SmallTalk)], 0, Alibi(v)};
}

int BotMind::Alibi(const MysteryViewNet& v) const
{
    // A saboteur claims the room of one of its tasks, starting from another one each meeting, but
    // not the room of the newest clue. If all its tasks are there, it tells where it really was.
    if (v.IsSaboteur())
        for (size_t i = 0; i < v.Tasks.size(); ++i)
            if (const int zone = v.Tasks[(static_cast<size_t>(_meetings) + i) % v.Tasks.size()].What().Zone; zone != NewestScene(v))
                return zone;
    return _alibi;
}

std::optional<int> BotMind::SceneOf(int seat, const MysteryViewNet& v) const
{
    return v.IsSaboteur() ? NewestScene(v) : _memory.SceneOf(seat);
}

void BotMind::Vote(const BotSight& s)
{
    if (s.View.State != PlayerState::Active || s.View.YourVote != NoVote || _voted)
        return;
    // Drawn at the first frame of the vote: between 1 and 5 seconds from now.
    if (!_voteAt)
        _voteAt = s.Now + 1.0 + 4.0 * _random.NextDouble();
    if (s.Now < *_voteAt)
        return;
    // The view may take a while to show the vote; until then this keeps the bot from sending it
    // again.
    _voted = true;
    _requests.Vote(Choice(s.View).value_or(SkipVote));
}

/// Votes follow words. A bot that has named nobody may join in with others.
std::optional<int> BotMind::Choice(const MysteryViewNet& v) const
{
    const PhraseKind said = _said ? _said->Kind : PhraseKind::Nothing;
    // No choice becomes SkipVote in Vote.
    if (v.IsSaboteur() || said == PhraseKind::Skipping)
        return std::nullopt;
    const bool hasNamed = said == PhraseKind::Saw || said == PhraseKind::Unsure || said == PhraseKind::Feeling;
    // If the one it named is no longer active, the bot falls back on its hunch.
    return hasNamed && v.IsActive(_said->Seat) ? _said->Seat : Hunch(v);
}

std::optional<int> BotMind::Hunch(const MysteryViewNet& v) const
{
    // With three or fewer left, the lowest possible threshold lets even somebody with negative
    // suspicion be named. Before that it takes at least Guess.
    const std::optional<int> suspect = _memory.Suspect(v, StillIn(v) <= LastStand ? std::numeric_limits<float>::lowest() : BotMemory::Guess);
    // Reads as (suspect || early) ? suspect : LastLeft: elimination counts only from BoldAt on,
    // and only when there is no suspect.
    return suspect || _elapsed < BoldAt ? suspect : _memory.LastLeft(v);
}

// Between meetings

void BotMind::Roam(const BotSight& s, BotHands& hands)
{
    // The view only counts down. The time left at the first frame of roaming is kept, so that
    // _elapsed counts up and can be compared with the times of clues.
    if (!_startLeft)
        _startLeft = s.View.MatchTimeLeft;
    _elapsed = *_startLeft - s.View.MatchTimeLeft;
    _zone = std::max(0, StationMap::Current().ZoneAt(s.Position));
    const float newest = s.View.Clues.empty() ? 0.0f : s.View.Clues.back().At;
    // The alibi follows the bot until a clue arrives, then stays at the room it was in at that
    // moment, until the next clue or meeting.
    if (std::exchange(_clueAt, newest) != newest || newest <= _metAt)    // without news: where it is now
        _alibi = _zone;
    _memory.Watch(s);
    if (s.View.IsSpirit())
        BeSpirit(s, hands);
    else if (s.View.IsSaboteur())
        BeSaboteur(s, hands);
    else
        BeCrew(s, hands);
}

void BotMind::BeSpirit(const BotSight& s, BotHands& hands)
{
    if (!std::exchange(_spiritTalked, true))
        _requests.Say(ChatChannel::Spirits, {PhraseKind::Cold});
    if (s.InReach.Spot >= 0)
    {
        // Released for the first half second of every 12.
        hands.InteractHeld = std::fmod(s.Now, ChoreEvery) > 0.5;    // letting go allows it to begin the next
        return;
    }
    const Spot* nearest = nullptr;
    for (const Spot& spot : StationMap::Current().Spots)
        if (spot.Kind == SpotKind::Chore && (!nearest || DistanceXZ(s.Position, spot.Position) < DistanceXZ(s.Position, nearest->Position)))
            nearest = &spot;
    Walk(s, hands, nearest->Position, 1.2f);
}

void BotMind::BeSaboteur(const BotSight& s, BotHands& hands)
{
    const bool canSabotage = s.View.SabotageCooldown <= 0.0f && s.View.Sabotage == SabotageKind::None && _elapsed > _nextSabotage;
    // The first sabotage may come after 45 seconds if nobody is in the room, and after 90 in any
    // case, as far as the cooldown allows.
    if (canSabotage && (IsUnseen(s) || _elapsed > _nextSabotage + MostPatience))
    {
        _nextSabotage = _elapsed + SabotageEvery;
        constexpr SabotageKind Kinds[] = {SabotageKind::Lights, SabotageKind::Comms, SabotageKind::Heater};
        _requests.Sabotage(Kinds[_random.Below(3)]);
    }
    if (_elapsed <= MyTemper().FreezeAfter || s.View.FreezeCooldown > 0.0f)
    {
        // Moved along as long as freezing is ruled out, so the hunt is timed from the first moment
        // it is allowed.
        _huntsSince = s.Now;
        return DoTasks(s, hands);
    }
    // Small matches get a longer calm: with five seats of eight, 3 * 12 = 36 seconds pass before
    // this reaches zero. Then come 45 seconds of looking for somebody alone, and after that
    // anybody active will do.
    const double hunting = s.Now - _huntsSince - CalmForEachFewer * static_cast<double>(MysteryViewNet::MaxSeats - std::ssize(s.View.Seats));
    if (hunting < 0.0)
        return DoTasks(s, hands);
    const bool isPatient = hunting < MostPatience;
    const Figure* prey = NearestOf(s.People, s.Position, PreyWithin,
                                   [&](const Figure& each) { return s.View.IsActive(each.Seat) && (!isPatient || IsAlone(s, each)); });
    if (!prey)
        return DoTasks(s, hands);
    // Pressed only when the one in reach is the chosen prey, not somebody else who happens to
    // stand nearer.
    hands.UsePressed = s.InReach.Victim == prey->Seat;
    Walk(s, hands, prey->Position, 1.2f, true);
}

bool BotMind::IsAlone(const BotSight& s, const Figure& prey) const
{
    // Rooms decide, not distance. Another saboteur beside the prey counts as company too.
    return std::ranges::none_of(s.People, [&](const Figure& each)
    { return each.Seat != prey.Seat && s.View.IsActive(each.Seat) && BotMemory::InOneRoom(each.Position, prey.Position); });
}

void BotMind::BeCrew(const BotSight& s, BotHands& hands)
{
    // The order is the priority: a statue to report, then a sabotage to repair, then the bell, and
    // tasks last.
    if (const Figure* statue = NearestOf(s.Statues, s.Position, StatueNoticed, [](const Figure&) { return true; }))
    {
        // Kept for Words, which names this room if the bot called the meeting.
        _statueIn = std::max(0, StationMap::Current().ZoneAt(statue->Position));
        hands.InteractHeld = s.InReach.Statue >= 0;
        return hands.InteractHeld ? void() : Walk(s, hands, statue->Position, 1.5f);
    }
    const StationPlan& plan = StationMap::Current();
    if (const Spot* fix = plan.FixFor(s.View.Sabotage))
        return WorkAt(s, hands, *fix);

    if (!WantsMeeting(s))
        return DoTasks(s, hands);
    const int focus = s.InReach.Spot;
    if (focus >= 0 && plan.Spots[static_cast<size_t>(focus)].Kind == SpotKind::Bell)
    {
        hands.InteractHeld = true;
        return;
    }
    // Heads for a point 3 metres from the middle of the table, on the side of the Quarters.
    Walk(s, hands, plan.Table + 3.0f * DirectionXZ(plan.Table, plan.RoomOf(Station::Quarters).Area.Center()), 0.4f);
}

bool BotMind::IsUnseen(const BotSight& s) const
{
    return std::ranges::none_of(s.People, [&](const Figure& each)
    { return s.View.IsActive(each.Seat) && BotMemory::InOneRoom(each.Position, s.Position); });
}

bool BotMind::WantsMeeting(const BotSight& s) const
{
    if (s.View.Emergencies == 0)
        return false;
    const auto before =
        std::ranges::count_if(s.View.Seats, [&](const SeatNet& seat) { return seat.Seat < s.View.You && seat.State == PlayerState::Active; });
    // The first active seat rings once early in the match if there is any clue at all, even
    // without a sensor.
    if (before == 0 && _meetings == 0 && _elapsed > BellAfter && !s.View.Clues.empty())
        return true;
    // Each active seat with a lower number adds 15 seconds, so they don't all set off at once: the
    // third in line waits 40 + 2 * 15 = 70.
    const float patience = AlarmAfter + AlarmForNext * static_cast<float>(before);
    return std::ranges::any_of(s.View.Clues, [&](const ClueNet& clue)
                               { return clue.Kind == ClueKind::SensorTripped && clue.At > _metAt && _elapsed - clue.At > patience; });
}

void BotMind::DoTasks(const BotSight& s, BotHands& hands)
{
    const auto next = std::ranges::find(s.View.Tasks, false, &TaskNet::Done);
    const std::string_view task = next == s.View.Tasks.end() ? std::string_view() : next->What().Id;
    // Beside somebody frozen nobody can work: only a saboteur comes here then, and strolls on before others find it there.
    if (!_task.empty() && (_task != task || s.InReach.Statue >= 0))
    {
        // Reached when the task is done or a statue is in reach. With _task empty, the next frames
        // don't draw the pause again.
        _task = {};
        _idleUntil = s.Now + _random.Range(MyTemper().StrollMin, MyTemper().StrollMax);
    }
    if (s.Now < _idleUntil || task.empty())
        return Wander(s, hands);
    _task = task;
    WorkAt(s, hands, *StationMap::Current().Find(SpotKind::Console, task));
}

void BotMind::WorkAt(const BotSight& s, BotHands& hands, const Spot& spot)
{
    const int focus = s.InReach.Spot;
    // Compares addresses, so the spot must be the station's own and not a copy.
    if (focus >= 0 && &StationMap::Current().Spots[static_cast<size_t>(focus)] == &spot)
        hands.InteractHeld = true;
    else
        Walk(s, hands, spot.Position, spot.Kind == SpotKind::Bell ? 3.6f : 1.6f);
}

void BotMind::Wander(const BotSight& s, BotHands& hands)
{
    if (s.Now < _restUntil)
        return;
    if (!_goal || DistanceXZ(s.Position, *_goal) <= 1.2f)
    {
        // The rest comes before the walk to the new goal, which is chosen now and kept meanwhile.
        _restUntil = s.Now + _random.Range(ShortestRest, LongestRest);
        const StationPlan& plan = StationMap::Current();
        const Area& room = plan.Rooms[static_cast<size_t>(_random.Below(static_cast<int>(plan.Rooms.size())))].Area;
        // Keeps 2 metres from the walls: in a room from 0 to 10, x lies between 2 and 8.
        Vec3 goal{room.MinX + 2 + (room.Width() - 4) * _random.NextFloat(), 0, room.MinZ + 2 + (room.Depth() - 4) * _random.NextFloat()};
        if (DistanceXZ(goal, plan.Table) < 3.5f)
            goal += 3.0f * DirectionXZ(plan.Table, goal);
        _goal = goal;
        // Walk is handed _goal itself and would see no change of target, so only this makes it
        // drop the old route.
        _repath = 0.0f;
    }
    // Must stop closer than the 1.2 tested above, or the bot would stand short of its goal and
    // never pick another.
    Walk(s, hands, *_goal, 1.0f);
}

void BotMind::Walk(const BotSight& s, BotHands& hands, const Vec3& target, float stop, bool sprint)
{
    if (DistanceXZ(s.Position, target) <= stop)
        return;
    _repath -= s.Dt;
    // A new route every 2 seconds, or at once when the target has moved more than half a metre, as
    // prey does. Any walk overwrites _goal, so a later stroll first heads for the place last
    // walked to.
    if (_repath <= 0.0f || !_goal || DistanceXZ(*_goal, target) > 0.5f)
    {
        _goal = target;
        _repath = 2.0f;
        _route = StationMap::Current().Route(s.Position, target);
        _next = 0;
    }
    // Passes the corners already reached but keeps the last point, so there is always one to head
    // for.
    while (_next + 1 < _route.size() && DistanceXZ(s.Position, _route[_next]) < 0.8f)
        ++_next;
    Vec3 way = DirectionXZ(s.Position, _route.empty() ? target : _route[_next]);

    // Pressed against something: sideways for a second
    const bool moves = glm::distance(s.Position, _lastPosition) >= 0.02f;
    _lastPosition = s.Position;
    // Any real movement starts the count again.
    _stuck = moves ? 0.0f : _stuck + s.Dt;
    if (_stuck > 1.5f)
        way = AngleAxis(_random.Below(2) ? 90.0f : -90.0f, Up) * way;
    // Straight ahead again for another second and a half before the next try sideways.
    if (_stuck > 2.5f)
        _stuck = 0.0f;
    hands.Move = way;
    hands.Sprint = sprint;
}

}
