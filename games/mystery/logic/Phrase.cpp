#include "games/mystery/logic/Phrase.h"

#include <fmt/format.h>

#include "base/Text.h"
#include "games/mystery/logic/Station.h"
#include "platform/logic/TextKey.h"

namespace Zuvo::Games::Mystery::Logic
{

std::string Phrase::Pack() const
{
    return fmt::format("{} {} {}", Platform::Logic::TextKey("@", Kind), Seat, Zone);
}

std::optional<Phrase> Phrase::Unpack(std::string_view line)
{
    const auto words = Split(line, ' ');
    if (words.size() != 3)
        return std::nullopt;
    const auto seat = ParseNumber<int>(words[1]), zone = ParseNumber<int>(words[2]);
    if (!seat || !zone || *zone < 0 || *zone >= Station::ZoneCount)
        return std::nullopt;
    for (int kind = 0; kind <= static_cast<int>(PhraseKind::Cold); ++kind)
        if (const auto each = static_cast<PhraseKind>(kind); words[0] == Platform::Logic::TextKey("@", each))
            return Phrase{each, *seat, *zone};
    return std::nullopt;
}

}
