/*
 * Writes and reads the packed look and holds the limits of its fields. Write and Read both send
 * each value through Keep, so neither lets one out of range pass. Keep in turn asks the table of
 * rules for the size and kind of the field.
 */
#include "platform/logic/AvatarPack.h"

#include <algorithm>
#include <stdexcept>

#include "base/Text.h"

namespace Zuvo::Platform::Logic
{

namespace
{

struct FieldRule
{
    size_t Size;
    bool IsList;
};

// In the order of AvatarPack::Field. A row left out would shift those after it and leave the last
// with size 0, without an error from the compiler.
constexpr FieldRule Rules[AvatarPack::Fields] = {
    {AvatarIds::SkinTones, false},
    {std::size(AvatarIds::Hair), true},
    {AvatarIds::HairColors, false},
    {std::size(AvatarIds::Top), true},
    {AvatarIds::ClothColors, false},
    {std::size(AvatarIds::Bottom), true},
    {AvatarIds::ClothColors, false},
    {std::size(AvatarIds::Hat), true},
    {std::size(AvatarIds::Accessory), true},
    {std::size(AvatarIds::Eyes), true},
    {std::size(AvatarIds::Costume), true},
};

const FieldRule& RuleOf(int field)
{
    if (field < 0 || field >= AvatarPack::Fields)
        throw std::out_of_range("no such avatar field");
    return Rules[field];
}

/// Blanks around it and a plus sign are fine.
std::optional<int> ReadNumber(std::string_view part)
{
    constexpr std::string_view Blanks = " \t\n\v\f\r";
    // For a part of mere blanks the search finds nothing, and the smaller value keeps the cut
    // within the text.
    part.remove_prefix(std::min(part.find_first_not_of(Blanks), part.size()));
    part = part.substr(0, part.find_last_not_of(Blanks) + 1);
    // "+7" is read as 7, but "+-7" keeps its plus, so it doesn't turn into -7.
    if (part.starts_with('+') && !part.starts_with("+-"))
        part.remove_prefix(1);
    return ParseNumber<int>(part);
}

}

int AvatarPack::Size(int field)
{
    return static_cast<int>(RuleOf(field).Size);
}

bool AvatarPack::IsList(int field)
{
    return RuleOf(field).IsList;
}

int AvatarPack::Keep(int field, int value)
{
    const int last = Size(field) - 1;
    // There are 7 hats, so hat 7 becomes -1, while skin 9 of 8 tones becomes 7: a wrong item is
    // dropped, a colour always remains.
    if (IsList(field))
        return value >= 0 && value <= last ? value : -1;
    return std::clamp(value, 0, last);
}

std::string AvatarPack::Write(const Values& values)
{
    std::string packed;
    // Enough for the longest text: 20 characters of numbers and 10 commas.
    packed.reserve(32);
    for (int field = 0; field < Fields; ++field)
    {
        if (field > 0)
            packed += ',';
        packed += std::to_string(Keep(field, values[static_cast<size_t>(field)]));
    }
    return packed;
}

std::optional<AvatarPack::Values> AvatarPack::Read(std::string_view packed)
{
    Values values{};
    // A look of ten parts has no costume, and 0 would put on the first in the list.
    values[Costume] = -1;
    int parts = 0;
    // An end equal to the size still counts, so a comma at the end is followed by one more, empty
    // part. Parts after the eleventh are ignored.
    for (size_t from = 0; parts < Fields && from <= packed.size(); ++parts)
    {
        const size_t to = std::min(packed.find(',', from), packed.size());
        if (const auto number = ReadNumber(packed.substr(from, to - from)))
            values[static_cast<size_t>(parts)] = *number;
        from = to + 1;
    }
    if (parts < PartFields)
        return std::nullopt;
    // Comes last, so that the zeros of unread parts are checked as well.
    for (int field = 0; field < Fields; ++field)
        values[static_cast<size_t>(field)] = Keep(field, values[static_cast<size_t>(field)]);
    return values;
}

}
