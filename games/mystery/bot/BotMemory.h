#pragma once

#include <map>
#include <optional>
#include <set>

#include "base/Random.h"
#include "games/mystery/bot/BotSight.h"
#include "games/mystery/logic/Phrase.h"

namespace Zuvo::Games::Mystery
{

/// What a bot remembers of the others: where it saw them last, and how far it suspects them.
class BotMemory
{
public:
    // Suspicion enough to accuse somebody, and to vote: early on, and late
    static constexpr float Sure = 0.5f;
    static constexpr float Proof = 1.0f, Guess = 0.2f;

    /// Without a wall between them, more or less.
    static bool InOneRoom(const Vec3& a, const Vec3& b);

    /// Each frame between meetings.
    void Watch(const BotSight& s);
    /// Somebody else said it at the table.
    void Hear(int speaker, const Phrase& phrase, int me);
    /// The meeting is over; what it has led to is known.
    void Resume() { _statues.clear(); }

    /// Whom it suspects most, among those who still play. None below that much suspicion.
    std::optional<int> Suspect(const MysteryViewNet& v, float least) const;
    /// Somebody it knows to be innocent, or none.
    std::optional<int> Friend(const MysteryViewNet& v) const;
    /// Any of the others who still play, whom a saboteur may accuse.
    static std::optional<int> Anybody(const MysteryViewNet& v, Random& random);
    /// Where it has seen somebody last.
    int ZoneOf(int seat) const;

private:
    struct Person
    {
        Vec3 Place = Zero;
        double SeenAt = -1000.0;
        float Suspicion = 0.0f;
    };

    void FindStatue(const BotSight& s, const Figure& statue);
    void TakeClue(const BotSight& s, const ClueNet& clue);

    std::map<int, Person> _people;    ///< By seat.
    std::set<int> _statues;           ///< Those it has seen, by seat.
    float _lastClue = -1.0f;          ///< Match time.
};

}
