#include "games/mystery/bot/BotMemory.h"

#include "games/mystery/logic/StationMap.h"

namespace Zuvo::Games::Mystery
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

// Anybody who was this near, this recently, may have done it
constexpr float NearStatue = 10.0f;
constexpr double LatelySeconds = 6.0;
/// A victim seen alive this recently was frozen before the bot's own eyes.
constexpr double WitnessSeconds = 1.0;
constexpr float WitnessReach = 4.0f;

// What evidence counts, shared by all it points at
constexpr float Witnessed = 1.2f, NearIt = 0.3f, SameRoom = 0.2f;
constexpr float Elsewhere = 0.4f;     ///< Taken off those who were seen somewhere else.
constexpr float Accused = 0.25f, Hinted = 0.2f, Vouched = 0.3f, AccusedMe = 0.2f, AccusedByPerson = 0.4f;
constexpr float Doubt = 0.4f;         ///< What the word of somebody who had an innocent thrown out counts, or one liar would do so at each table.
constexpr float StillKnown = 0.2f;    ///< Of what was seen before the last meeting.

}

bool BotMemory::InOneRoom(const Vec3& a, const Vec3& b)
{
    return StationMap::Current().ZoneAt(a) == StationMap::Current().ZoneAt(b);
}

/// A client is sent more than a person would see: what is behind walls doesn't count.
void BotMemory::Watch(const BotSight& s)
{
    for (const Figure& statue : s.Statues)
        if (InOneRoom(s.Position, statue.Position) && _statues.insert(statue.Seat).second)
            FindStatue(s, statue);
    for (const Figure& each : s.People)
    {
        if (!InOneRoom(s.Position, each.Position))
            continue;
        Person& person = _people[each.Seat];
        person.Place = each.Position;
        person.SeenAt = s.Now;
    }
    for (const ClueNet& clue : s.View.Clues)
        if (clue.At > _lastClue)
        {
            _lastClue = clue.At;
            TakeClue(s, clue);
        }
}

void BotMemory::FindStatue(const BotSight& s, const Figure& statue)
{
    const bool isWitness = s.Now - _people[statue.Seat].SeenAt < WitnessSeconds;
    const float within = isWitness ? WitnessReach : NearStatue;
    const double since = isWitness ? WitnessSeconds : LatelySeconds;
    std::vector<Person*> near;
    for (auto& [seat, person] : _people)
        if (seat != statue.Seat && s.View.IsActive(seat) && s.Now - person.SeenAt < since && DistanceXZ(person.Place, statue.Position) < within)
            near.push_back(&person);
    for (Person* person : near)
    {
        person->Seen += (isWitness ? Witnessed : NearIt) / static_cast<float>(near.size());
        person->Scene = StationMap::Current().ZoneAt(statue.Position);
    }
}

/// Something was done in that room just now: whoever stands elsewhere didn't do it.
void BotMemory::TakeClue(const BotSight& s, const ClueNet& clue)
{
    const bool isHere = StationMap::Current().ZoneAt(s.Position) == clue.Zone;
    const auto isSeen = [&](const Figure& each) { return InOneRoom(s.Position, each.Position); };
    const auto seen = std::ranges::count_if(s.People, isSeen);
    for (const Figure& each : s.People)
    {
        if (!isSeen(each))
            continue;
        Person& person = _people[each.Seat];
        person.Seen += isHere ? SameRoom / static_cast<float>(seen) : -Elsewhere;
        if (isHere)
            person.Scene = clue.Zone;
    }
}

void BotMemory::Resume(const MysteryViewNet& v)
{
    for (const auto& [who, kind] : _heard)
        if (const SeatNet* accused = v.SeatOf(who.second); kind == PhraseKind::Saw && accused && accused->State == PlayerState::Ejected)
            _people[who.first].WasWrong = true;
    _statues.clear();
    _heard.clear();
    for (auto& [seat, person] : _people)
    {
        person.Heard = 0.0f;
        person.Seen = StillKnown * std::max(0.0f, person.Seen);
    }
}

void BotMemory::Hear(int speaker, const Phrase& phrase, int me, bool isTyped)
{
    if (!_heard.try_emplace({speaker, phrase.Seat}, phrase.Kind).second)
        return;
    if (phrase.Kind == PhraseKind::Saw && phrase.Seat == me)
        _people[speaker].Heard += AccusedMe;
    else if (phrase.Kind == PhraseKind::Unsure && phrase.Seat != me)
        _people[phrase.Seat].Heard += Hinted;
    else if (phrase.Kind == PhraseKind::Saw)
        _people[phrase.Seat].Heard += (isTyped ? AccusedByPerson : Accused) * (_people[speaker].WasWrong ? Doubt : 1.0f);
    else if (phrase.Kind == PhraseKind::With)
        _people[phrase.Seat].Heard -= Vouched;
}

/// Of two alike, whoever sits next after the bot: were it always the last seat, that would be whoever joined the bots last, a person.
std::optional<int> BotMemory::Worst(const MysteryViewNet& v, float least, auto&& suspicion) const
{
    std::optional<int> worst;
    float most = least;
    for (const auto& [seat, person] : _people)
    {
        const float against = std::invoke(suspicion, person);
        const bool isNext = !worst || (*worst < v.You && seat > v.You);
        if (seat != v.You && v.IsActive(seat) && !v.IsPartner(seat) && (against > most || (against == most && isNext)))
        {
            worst = seat;
            most = against;
        }
    }
    return worst;
}

std::optional<int> BotMemory::Seen(const MysteryViewNet& v) const
{
    return Worst(v, Sure, &Person::Seen);
}

std::optional<int> BotMemory::Suspect(const MysteryViewNet& v, float least) const
{
    return Worst(v, least, &Person::Suspicion);
}

std::optional<int> BotMemory::LastLeft(const MysteryViewNet& v) const
{
    std::optional<int> last;
    for (const SeatNet& seat : v.Seats)
    {
        if (seat.Seat == v.You || seat.State != PlayerState::Active || IsInnocent(seat.Seat))
            continue;
        if (last)
            return std::nullopt;
        last = seat.Seat;
    }
    return last;
}

bool BotMemory::IsInnocent(int seat) const
{
    const auto person = _people.find(seat);
    return person != _people.end() && person->second.Suspicion() <= -Elsewhere;
}

std::optional<int> BotMemory::Friend(const MysteryViewNet& v) const
{
    for (const auto& [seat, person] : _people)
        if (seat != v.You && v.IsActive(seat) && IsInnocent(seat))
            return seat;
    return std::nullopt;
}

std::optional<int> BotMemory::Anybody(const MysteryViewNet& v, Random& random)
{
    std::vector<int> others;
    for (const SeatNet& seat : v.Seats)
        if (seat.Seat != v.You && seat.State == PlayerState::Active && !v.IsPartner(seat.Seat))
            others.push_back(seat.Seat);
    return others.empty() ? std::nullopt : std::optional(others[static_cast<size_t>(random.Below(static_cast<int>(others.size())))]);
}

std::optional<int> BotMemory::SceneOf(int seat) const
{
    const auto person = _people.find(seat);
    return person == _people.end() ? std::nullopt : person->second.Scene;
}

}
