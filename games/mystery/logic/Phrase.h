#pragma once

#include <optional>
#include <string>
#include <string_view>

#include <boost/describe/enum.hpp>

namespace Zuvo::Games::Mystery::Logic
{

/// What bots say at the table. Their names are parts of text keys.
enum class PhraseKind : uint8_t
{
    Saw,        ///< Accuses somebody who was where it happened.
    With,       ///< Vouches for somebody.
    AtWork,     ///< Says where the speaker was.
    Nothing,    ///< Says where the speaker was.
    Unsure,     ///< Has a hunch about somebody who was where it happened.
    Feeling,    ///< Has a hunch, and no reason that would convince others.
    Skipping,
    Called,     ///< Says where something happened, for which the speaker has called the others.
    Cold        ///< Among spirits.
};
BOOST_DESCRIBE_ENUM(PhraseKind, Saw, With, AtWork, Nothing, Unsure, Feeling, Skipping, Called, Cold)

/// A line of the chat that every reader gets in their own language. It travels as "@saw 3 1".
struct Phrase
{
    PhraseKind Kind;
    int Seat = 0;    ///< The player it speaks of; 0 for nobody.
    int Zone = 0;    ///< Where that player was seen, or where the speaker was.

    bool operator==(const Phrase&) const = default;

    std::string Pack() const;
    /// None for what somebody typed.
    static std::optional<Phrase> Unpack(std::string_view line);
};

/// Whether somebody typed that name: as a word of its own, in any case, and in Latin or Persian letters whichever the name has.
bool SpeaksOf(std::string_view line, std::string_view name);

}
