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
    static constexpr float Sure = 0.5f;     ///< Suspicion enough to accuse somebody.
    static constexpr float Guess = 0.2f;    ///< Enough to name somebody, and to vote.

    /// Without a wall between them, more or less.
    static bool InOneRoom(const Vec3& a, const Vec3& b);

    /// Each frame between meetings.
    void Watch(const BotSight& s);
    /// Somebody else said it at the table. Saying it again there adds nothing. What was typed comes from a person, whose word
    /// weighs more.
    void Hear(int speaker, const Phrase& phrase, int me, bool isTyped);
    /// The meeting is over, and the match goes on: whoever was voted out was innocent. Less counts of what was before.
    void Resume(const MysteryViewNet& v);

    /// Whom it has seen where something happened, so that it can say so.
    std::optional<int> Seen(const MysteryViewNet& v) const;
    /// Whom it suspects most, among those who still play. None below that much suspicion.
    std::optional<int> Suspect(const MysteryViewNet& v, float least) const;
    /// The only one at the table whom it doesn't know to be innocent.
    std::optional<int> LastLeft(const MysteryViewNet& v) const;
    /// Somebody it knows to be innocent, or none.
    std::optional<int> Friend(const MysteryViewNet& v) const;
    /// Any of the others who still play, whom a saboteur may accuse.
    static std::optional<int> Anybody(const MysteryViewNet& v, Random& random);
    /// The room where something happened with that player near it. None when nothing like that speaks against them.
    std::optional<int> SceneOf(int seat) const;

private:
    struct Person
    {
        Vec3 Place = Zero;
        double SeenAt = -1000.0;
        float Seen = 0.0f, Heard = 0.0f;    ///< What speaks against them.
        std::optional<int> Scene;
        bool WasWrong = false;              ///< Has accused an innocent, who was voted out.

        float Suspicion() const { return Seen + Heard; }
    };

    std::optional<int> Worst(const MysteryViewNet& v, float least, auto&& suspicion) const;
    bool IsInnocent(int seat) const;
    void FindStatue(const BotSight& s, const Figure& statue);
    void TakeClue(const BotSight& s, const ClueNet& clue);

    std::map<int, Person> _people;                       ///< By seat.
    std::set<int> _statues;                              ///< Those it has seen, by seat.
    std::map<std::pair<int, int>, PhraseKind> _heard;    ///< Who has spoken of whom at this table, and how.
    float _lastClue = -1.0f;                             ///< Match time.
};

}
