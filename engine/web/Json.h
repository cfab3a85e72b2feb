#pragma once

#include <array>
#include <chrono>
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include <boost/describe/class.hpp>
#include <boost/describe/members.hpp>
#include <boost/json/array.hpp>
#include <boost/json/object.hpp>
#include <boost/json/string.hpp>
#include <boost/json/value.hpp>
#include <boost/mp11/algorithm.hpp>

// Two ways to read and write JSON: documents (`Json`, for what is passed on as it came) and records (a struct that lists its
// members once with BOOST_DESCRIBE_STRUCT).
namespace Zuvo
{

/// Objects keep the order of their members; a number keeps its kind, so 1.0 stays 1.0.
using Json = boost::json::value;
using JsonObject = boost::json::object;
using JsonArray = boost::json::array;

/// A text that is not JSON, or JSON that doesn't fit the record. The message says where.
struct JsonError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

/// Reads a document. The last of repeated keys counts; `repeatsKeys` tells callers that must refuse such a text.
Json ParseJson(std::string_view text, bool* repeatsKeys = nullptr);
/// Without blanks. Numbers as short as they can be read back exactly.
std::string WriteJson(const Json& document);

/// Looks into a document without tests on the way: what is missing or of another kind gives the fallback.
/// `JsonView(answer)["error"]["code"].Text("INTERNAL")`. The document must outlive it.
class JsonView
{
public:
    JsonView() = default;
    JsonView(const Json& document) : _value(&document) {}

    JsonView operator[](std::string_view key) const;
    JsonView At(size_t index) const;
    /// Elements of an array, members of an object, else 0.
    size_t Size() const;

    /// There, though perhaps null.
    bool Exists() const { return _value != nullptr; }
    bool IsNull() const { return _value && _value->is_null(); }
    /// None when it is something else.
    const JsonObject* Object() const { return _value ? _value->if_object() : nullptr; }
    const JsonArray* Array() const { return _value ? _value->if_array() : nullptr; }

    std::string Text(std::string_view fallback = {}) const;
    bool Bool(bool fallback = false) const;
    double Number(double fallback = 0.0) const;
    /// 6.0 counts as 6; "6" and 6.5 don't.
    int64_t Int64(int64_t fallback = 0) const;
    int Int(int fallback = 0) const;
    /// A copy; null when missing.
    Json Copy() const { return _value ? *_value : Json(); }

private:
    const Json* _value = nullptr;
};

/// A moment, always UTC. Texts may carry any offset; they are written with "Z".
using UtcTime = std::chrono::sys_time<std::chrono::milliseconds>;
UtcTime UtcNow();
std::string ToText(UtcTime time);
std::optional<UtcTime> ParseTime(std::string_view text);

/// A text that a record leaves out while it is empty.
struct OptionalText : std::string
{
    using std::string::string;
    OptionalText(std::string text = {}) : std::string(std::move(text)) {}
};

/// How a record's members are called in the text.
enum class JsonNames
{
    /// The backend's: `DisplayName` is "displayName". Members that are null are left out; a record with a member `WritesNulls` names
    /// them last.
    CamelCase,
    Exact         ///< Files of our own: `MasterVolume` stays as it is; null is written.
};

/// A described record, a list or map of them, or a plain value. Members come in the order of their description.
template <typename T>
std::string ToJson(const T& record, JsonNames names = JsonNames::CamelCase);

/// Members that the text lacks keep their value, unknown ones are ignored; null empties a text, list or optional and leaves
/// the rest alone. Throws JsonError.
template <typename T>
void ReadJson(const Json& document, T& record, JsonNames names = JsonNames::CamelCase);

template <typename T>
T FromJson(const Json& document, JsonNames names = JsonNames::CamelCase)
{
    T record{};
    ReadJson(document, record, names);
    return record;
}

template <typename T>
T FromJson(std::string_view text, JsonNames names = JsonNames::CamelCase)
{
    return FromJson<T>(ParseJson(text), names);
}

template <typename T>
T FromJson(const char* text, JsonNames names = JsonNames::CamelCase)
{
    return FromJson<T>(std::string_view(text), names);
}

namespace JsonDetail
{

/// Where in the document a reader stands, for the message of a failure.
struct Place
{
    const Place* Above = nullptr;
    std::string_view Name = {};
    size_t Index = 0;

    [[noreturn]] void Fail(std::string_view wanted) const;
};

void Write(std::string& out, std::string_view text);
void Write(std::string& out, int64_t number);
void Write(std::string& out, uint64_t number);
void Write(std::string& out, double number);
void Write(std::string& out, float number);
void Write(std::string& out, const Json& document);
void Write(std::string& out, const JsonObject& object);
void Write(std::string& out, const JsonArray& array);
/// Writes `"name":`.
void WriteName(std::string& out, std::string_view name, JsonNames names);
/// The member by its name in the text, or none.
const Json* Find(const JsonObject& object, std::string_view name, JsonNames names);
int64_t ReadInteger(const Json& from, int64_t least, int64_t most, const Place& place);
double ReadNumber(const Json& from, const Place& place);

template <typename T>
concept Described = boost::describe::has_describe_members<T>::value;
template <typename T>
concept Document = std::same_as<T, Json> || std::same_as<T, JsonObject> || std::same_as<T, JsonArray>;
template <typename T>
concept Map = requires { typename T::mapped_type; };
template <typename T>
concept List = requires(T list, typename T::value_type one) { list.push_back(std::move(one)); };

template <typename T>
inline constexpr bool IsOptional = false;
template <typename T>
inline constexpr bool IsOptional<std::optional<T>> = true;

template <typename T>
using Members = boost::describe::describe_members<T, boost::describe::mod_public | boost::describe::mod_inherited>;

template <typename T>
bool IsNull(const T& value)
{
    if constexpr (IsOptional<T>)
        return !value.has_value();
    else if constexpr (std::same_as<T, Json>)
        return value.is_null();
    else if constexpr (std::same_as<T, OptionalText>)
        return value.empty();
    else
        return false;
}

template <typename T>
void WriteValue(std::string& out, const T& value, JsonNames names)
{
    if constexpr (Document<T>)
        Write(out, value);
    else if constexpr (IsOptional<T>)
        value ? WriteValue(out, *value, names) : void(out.append("null"));
    else if constexpr (std::same_as<T, bool>)
        out.append(value ? "true" : "false");
    else if constexpr (std::is_enum_v<T>)
        Write(out, static_cast<int64_t>(value));
    else if constexpr (std::is_integral_v<T>)
        Write(out, static_cast<std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>>(value));
    else if constexpr (std::is_floating_point_v<T>)
        Write(out, value);
    else if constexpr (std::same_as<T, UtcTime>)
        Write(out, std::string_view(ToText(value)));
    else if constexpr (std::is_convertible_v<const T&, std::string_view>)
        Write(out, std::string_view(value));
    else if constexpr (Map<T>)
    {
        char before = '{';
        for (const auto& [key, one] : value)
        {
            out.push_back(std::exchange(before, ','));
            WriteName(out, key, names);
            WriteValue(out, one, names);
        }
        out.append(before == '{' ? "{}" : "}");
    }
    else if constexpr (Described<T>)
    {
        char before = '{';
        const auto write = [&](bool nulls)
        {
            boost::mp11::mp_for_each<Members<T>>([&](auto member)
            {
                const auto& one = value.*member.pointer;
                if (names == JsonNames::CamelCase && IsNull(one) != nulls)
                    return;
                out.push_back(std::exchange(before, ','));
                WriteName(out, member.name, names);
                WriteValue(out, one, names);
            });
        };
        write(false);
        if constexpr (requires { T::WritesNulls; })
            if (names == JsonNames::CamelCase)
                write(true);
        out.append(before == '{' ? "{}" : "}");
    }
    else
    {
        char before = '[';
        for (const auto& one : value)
        {
            out.push_back(std::exchange(before, ','));
            WriteValue(out, one, names);
        }
        out.append(before == '[' ? "[]" : "]");
    }
}

template <typename T>
void ReadValue(const Json& from, T& into, JsonNames names, const Place& place)
{
    if constexpr (std::same_as<T, Json>)
        into = from;
    else if constexpr (IsOptional<T>)
    {
        into.reset();
        if (!from.is_null())
            ReadValue(from, into.emplace(), names, place);
    }
    else if constexpr (std::same_as<T, JsonObject>)
    {
        if (!from.is_object() && !from.is_null())
            place.Fail("an object");
        into = from.is_null() ? JsonObject() : from.get_object();
    }
    else if constexpr (std::same_as<T, JsonArray>)
    {
        if (!from.is_array() && !from.is_null())
            place.Fail("a list");
        into = from.is_null() ? JsonArray() : from.get_array();
    }
    else if constexpr (std::derived_from<T, std::string>)
    {
        if (!from.is_string() && !from.is_null())
            place.Fail("a text");
        into = from.is_null() ? std::string() : std::string(std::string_view(from.get_string()));
    }
    else if constexpr (Map<T>)
    {
        if (!from.is_object() && !from.is_null())
            place.Fail("an object");
        into.clear();
        if (from.is_object())
            for (const auto& member : from.get_object())
                ReadValue(member.value(), into[std::string(std::string_view(member.key()))], names, {&place, member.key()});
    }
    else if constexpr (List<T>)
    {
        if (!from.is_array() && !from.is_null())
            place.Fail("a list");
        into.clear();
        if (!from.is_array())
            return;
        into.reserve(from.get_array().size());
        for (const Json& one : from.get_array())
        {
            typename T::value_type value{};
            ReadValue(one, value, names, {&place, {}, into.size()});
            into.push_back(std::move(value));
        }
    }
    else if (from.is_null())
        return;
    else if constexpr (std::same_as<T, bool>)
    {
        if (!from.is_bool())
            place.Fail("true or false");
        into = from.get_bool();
    }
    else if constexpr (std::is_enum_v<T>)
    {
        using Number = std::underlying_type_t<T>;
        Number number{};
        ReadValue(from, number, names, place);
        into = static_cast<T>(number);
    }
    else if constexpr (std::same_as<T, uint64_t>)
        into = from.is_uint64() ? from.get_uint64()
                                : static_cast<uint64_t>(ReadInteger(from, 0, std::numeric_limits<int64_t>::max(), place));
    else if constexpr (std::is_integral_v<T>)
        into = static_cast<T>(ReadInteger(from, std::numeric_limits<T>::min(), std::numeric_limits<T>::max(), place));
    else if constexpr (std::is_floating_point_v<T>)
        into = static_cast<T>(ReadNumber(from, place));
    else if constexpr (std::same_as<T, UtcTime>)
    {
        const auto time = from.is_string() ? ParseTime(from.get_string()) : std::nullopt;
        if (!time)
            place.Fail("a time");
        into = *time;
    }
    else if constexpr (Described<T>)
    {
        if (!from.is_object())
            place.Fail("an object");
        boost::mp11::mp_for_each<Members<T>>(
            [&](auto member)
            {
                if (const Json* one = Find(from.get_object(), member.name, names))
                    ReadValue(*one, into.*member.pointer, names, {&place, member.name});
            });
    }
    else
    {
        // A fixed number of elements: what the text lacks keeps its value.
        if (!from.is_array())
            place.Fail("a list");
        for (size_t i = 0; i < std::tuple_size_v<T> && i < from.get_array().size(); ++i)
            ReadValue(from.get_array()[i], into[i], names, {&place, {}, i});
    }
}

}

template <typename T>
std::string ToJson(const T& record, JsonNames names)
{
    std::string out;
    JsonDetail::WriteValue(out, record, names);
    return out;
}

template <typename T>
void ReadJson(const Json& document, T& record, JsonNames names)
{
    JsonDetail::ReadValue(document, record, names, {});
}

}
