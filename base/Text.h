#pragma once

#include <charconv>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

// Text is UTF-8 in std::string. Where a rule counts, cuts or hashes 16-bit units or code points, it converts here.
namespace Zuvo
{

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);
/// Code points; a malformed byte becomes U+FFFD.
std::u32string ToUtf32(std::string_view text);
std::string FromUtf32(std::u32string_view text);
void AppendUtf8(std::string& out, char32_t codePoint);
bool IsValidUtf8(std::string_view text);

size_t Utf16Length(std::string_view text);
size_t CodePointCount(std::string_view text);
/// The longest start of the text that fits the bytes without half a character.
std::string_view CutUtf8(std::string_view text, size_t maxBytes);

/// For names and other texts from outside, put between words that may run the other way: neither turns the other round.
inline std::string Isolate(std::string_view text) { return "\u2068" + std::string(text) + "\u2069"; }

/// Without white space at both ends, Unicode's kinds included.
std::string_view Trim(std::string_view text);
bool IsWhiteSpace(char32_t c);
/// A to Z only: for keys, codes and names of options.
std::string ToLowerAscii(std::string_view text);
std::string ToUpperAscii(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
/// The parts between separators, empty ones too.
std::vector<std::string_view> Split(std::string_view text, char separator);

/// A whole number or none: the complete text, decimal point and culture never depend on the machine.
template <typename T>
std::optional<T> ParseNumber(std::string_view text)
{
    T value{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    return error == std::errc() && stop == end && !text.empty() ? std::optional<T>(value) : std::nullopt;
}

/// One value put into a composite format.
class FormatValue
{
public:
    FormatValue(const char* text) : _value(std::string_view(text)) {}
    FormatValue(std::string_view text) : _value(text) {}
    FormatValue(const std::string& text) : _value(std::string_view(text)) {}
    template <typename T, typename = std::enable_if_t<std::is_arithmetic_v<T>>>
    FormatValue(T number)
    {
        if constexpr (std::is_floating_point_v<T>)
            _value = static_cast<double>(number);
        else
            _value = static_cast<int64_t>(number);
    }

    /// With a format of zeros such as 00 or 0.0, or without one.
    std::string ToText(std::string_view format) const;

private:
    std::variant<std::string_view, int64_t, double> _value;
};

/// Fills {0}, {1,width} and {2:0.0}; {{ and }} are braces. None when the format is broken or names a missing value.
std::optional<std::string> ComposeText(std::string_view format, const FormatValue* values, size_t count);
inline std::optional<std::string> ComposeText(std::string_view format, std::initializer_list<FormatValue> values)
{
    return ComposeText(format, values.begin(), values.size());
}

}
