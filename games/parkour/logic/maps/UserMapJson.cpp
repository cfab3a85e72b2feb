/*
 * Turns maps into JSON objects and back. Tables of keys and member pointers drive both directions,
 * so a number is written and read under the same key. Writing keeps just the fields that a part's
 * kind uses, while reading takes whatever fields are there and leaves judgement to
 * `UserMapRules::Check`.
 */
#include "games/parkour/logic/maps/UserMapJson.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>
#include <stdexcept>

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

using boost::json::object;
using boost::json::value;

// Ties a JSON key to a member of `MapPart`. A new number belongs in the table of its kind, and
// `Write` and `Read` both pick it up from there.
struct NumberField
{
    std::string_view Key;
    float MapPart::*Member;
};
constexpr NumberField Place[] = {{"x", &MapPart::X}, {"y", &MapPart::Y}, {"z", &MapPart::Z}};
constexpr NumberField Size[] = {{"w", &MapPart::W}, {"h", &MapPart::H}, {"d", &MapPart::D}};
constexpr NumberField Path[] = {{"dx", &MapPart::Dx}, {"dy", &MapPart::Dy}, {"dz", &MapPart::Dz}, {"period", &MapPart::Period}};
constexpr NumberField Blink[] = {{"period", &MapPart::Period}, {"on", &MapPart::On}};
constexpr NumberField Arm[] = {{"len", &MapPart::Len}, {"speed", &MapPart::Speed}};

/// Kept so small that it fits every type here, and far outside of all rules.
constexpr double Most = 1e9;

// The clamp keeps later casts to `float` and `int` defined, whatever number was sent.
double Number(const object& from, std::string_view key)
{
    const value* member = from.if_contains(key);
    if (!member || !member->is_number())
        return 0.0;
    return std::clamp(member->to_number<double>(), -Most, Most);
}

std::string Text(const object& from, std::string_view key)
{
    const value* member = from.if_contains(key);
    return member && member->is_string() ? std::string(member->get_string()) : std::string();
}

// Accepts integers only: 1 is read as 1, but 1.0 is a double in JSON and gives 0, which `Check`
// then rejects as a version.
int Whole(const object& from, std::string_view key)
{
    const value* member = from.if_contains(key);
    if (!member || !member->is_int64())
        return 0;
    return static_cast<int>(std::clamp<int64_t>(member->get_int64(), std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

/// To a thousandth: 0.3 stays 0.3 on its way through a float.
double Rounded(float v)
{
    // The float 0.3 is about 0.300000012 as a double; times 1000 and rounded it is 300, which
    // gives 0.3 again.
    return std::nearbyint(double(v) * 1000.0) / 1000.0;
}

void Write(object& to, const MapPart& part, std::span<const NumberField> fields)
{
    for (const NumberField& field : fields)
        to[field.Key] = Rounded(part.*field.Member);
}

void Read(const object& from, MapPart& part, std::span<const NumberField> fields)
{
    for (const NumberField& field : fields)
        part.*field.Member = static_cast<float>(Number(from, field.Key));
}

// Values left over from fields that the kind doesn't use are dropped, so such a part may not
// compare equal after a round trip.
object WritePart(const MapPart& part)
{
    object written{{"t", part.T}};
    Write(written, part, Place);
    if (PartKind::IsSolid(part.T))
    {
        Write(written, part, Size);
        written["r"] = part.R;
    }
    if (part.T == PartKind::Mover)
        Write(written, part, Path);
    else if (part.T == PartKind::Blinker)
        Write(written, part, Blink);
    else if (part.T == PartKind::Sweeper)
        Write(written, part, Arm);
    return written;
}

MapPart ReadPart(const object& from)
{
    MapPart part{.T = Text(from, "t")};
    for (const std::span<const NumberField> fields : {std::span(Place), std::span(Size)})
        Read(from, part, fields);
    // The path and blink tables share the key "period" and the same member, so the second read
    // just stores the same value again.
    Read(from, part, Path);
    Read(from, part, Blink);
    Read(from, part, Arm);
    // Fractions are rounded, so 1.4 becomes 1. Turns outside 0 to 3 are kept for `Check` to
    // report.
    part.R = static_cast<int>(std::nearbyint(Number(from, "r")));
    return part;
}

}

object UserMapJson::ToJson(const UserMap& map)
{
    boost::json::array parts;
    for (const MapPart& part : map.Parts)
        parts.push_back(WritePart(part));
    return {{"v", map.V}, {"name", map.Name}, {"parts", std::move(parts)}};
}

UserMap UserMapJson::Parse(const value& data)
{
    const object* from = data.if_object();
    if (!from)
        throw std::invalid_argument("a map is an object");
    UserMap map{Whole(*from, "v"), Text(*from, "name"), {}};
    // Entries that aren't objects are skipped, which moves later parts up in the list. An object
    // without "t" stays, as a part of empty kind. If "parts" is no array, the list stays empty.
    if (const value* parts = from->if_contains("parts"); parts && parts->is_array())
        for (const value& part : parts->get_array())
            if (const object* one = part.if_object())
                map.Parts.push_back(ReadPart(*one));
    return map;
}

}
