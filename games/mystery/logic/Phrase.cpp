#include "games/mystery/logic/Phrase.h"

#include <fmt/format.h>

#include "base/Text.h"
#include "games/mystery/logic/Station.h"
#include "platform/logic/Letters.h"
#include "platform/logic/TextKey.h"

namespace Zuvo::Games::Mystery::Logic
{

namespace
{

/// Letters that sound alike when a name changes from one script to the other. The first of each stands for all.
constexpr std::u32string_view Alike[] = {U"aاآأ", U"bب", U"cکكkqق", U"dد", U"fف", U"gگ", U"hهحۀ", U"iیيىye", U"jج", U"lل", U"mم", U"nن",
                                         U"oوؤuvw", U"pپ", U"rر", U"sسصث", U"tتط", U"zزذضظ", U"0۰٠", U"1۱١", U"2۲٢", U"3۳٣", U"4۴٤",
                                         U"5۵٥", U"6۶٦", U"7۷٧", U"8۸٨", U"9۹٩"};

char32_t SoundOf(char32_t letter)
{
    for (const std::u32string_view group : Alike)
        if (group.find(letter) != group.npos)
            return group[0];
    return letter > 0xFFFF || Platform::Logic::IsLetterOrDigit(static_cast<char16_t>(letter)) ? letter : U' ';
}

/// A blank before, between and after its words.
std::u32string SoundOf(std::string_view text)
{
    std::u32string sounds = U" ";
    for (const char32_t letter : ToUtf32(ToLowerAscii(text) + " "))
        if (const char32_t sound = SoundOf(letter); sound != U' ' || sounds.back() != U' ')
            sounds.push_back(sound);
    return sounds;
}

}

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

bool SpeaksOf(std::string_view line, std::string_view name)
{
    const std::u32string wanted = SoundOf(name);
    return wanted.size() > 1 && SoundOf(line).find(wanted) != std::u32string::npos;
}

}
