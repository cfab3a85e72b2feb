#include "base/Text.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace Zuvo
{

namespace
{

constexpr char32_t Replacement = 0xFFFD;

/// Reads one code point and moves on; a malformed byte is skipped alone.
char32_t Next(std::string_view text, size_t& at)
{
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[i]); };
    const uint8_t first = byte(at++);
    if (first < 0x80)
        return first;
    const int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    if (more == 0 || first >= 0xF5 || at + more > text.size())
        return Replacement;
    char32_t c = first & (0x3F >> more);
    for (int i = 0; i < more; ++i)
    {
        if ((byte(at + i) & 0xC0) != 0x80)
            return Replacement;
        c = c << 6 | (byte(at + i) & 0x3F);
    }
    const bool tooLong = (more == 2 && c < 0x800) || (more == 3 && c < 0x10000);
    if (tooLong || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000))
        return Replacement;
    at += more;
    return c;
}

char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
char Upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }

}

void AppendUtf8(std::string& out, char32_t c)
{
    const auto put = [&](char32_t byte) { out.push_back(static_cast<char>(byte)); };
    if (c < 0x80)
        put(c);
    else if (c < 0x800)
    {
        put(0xC0 | c >> 6);
        put(0x80 | (c & 0x3F));
    }
    else if (c < 0x10000)
    {
        put(0xE0 | c >> 12);
        put(0x80 | (c >> 6 & 0x3F));
        put(0x80 | (c & 0x3F));
    }
    else
    {
        put(0xF0 | c >> 18);
        put(0x80 | (c >> 12 & 0x3F));
        put(0x80 | (c >> 6 & 0x3F));
        put(0x80 | (c & 0x3F));
    }
}

std::u32string ToUtf32(std::string_view text)
{
    std::u32string out;
    out.reserve(text.size());
    for (size_t at = 0; at < text.size();)
        out.push_back(Next(text, at));
    return out;
}

std::string FromUtf32(std::u32string_view text)
{
    std::string out;
    out.reserve(text.size());
    for (char32_t c : text)
        AppendUtf8(out, c);
    return out;
}

std::u16string ToUtf16(std::string_view text)
{
    std::u16string out;
    out.reserve(text.size());
    for (size_t at = 0; at < text.size();)
    {
        const char32_t c = Next(text, at);
        if (c < 0x10000)
            out.push_back(static_cast<char16_t>(c));
        else
        {
            out.push_back(static_cast<char16_t>(0xD7C0 + (c >> 10)));
            out.push_back(static_cast<char16_t>(0xDC00 + (c & 0x3FF)));
        }
    }
    return out;
}

std::string FromUtf16(std::u16string_view text)
{
    std::string out;
    out.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i)
    {
        char32_t c = text[i];
        const bool high = c >= 0xD800 && c < 0xDC00;
        if (high && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000)
            c = 0x10000 + ((c - 0xD800) << 10) + (text[++i] - 0xDC00);
        else if (c >= 0xD800 && c < 0xE000)
            c = Replacement;
        AppendUtf8(out, c);
    }
    return out;
}

bool IsValidUtf8(std::string_view text)
{
    for (size_t at = 0; at < text.size();)
    {
        const size_t start = at;
        if (Next(text, at) == Replacement && text.substr(start, at - start) != "\xEF\xBF\xBD")
            return false;
    }
    return true;
}

size_t Utf16Length(std::string_view text)
{
    size_t units = 0;
    for (size_t at = 0; at < text.size();)
        units += Next(text, at) < 0x10000 ? 1 : 2;
    return units;
}

size_t CodePointCount(std::string_view text)
{
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count)
        Next(text, at);
    return count;
}

std::string_view CutUtf8(std::string_view text, size_t maxBytes)
{
    if (text.size() <= maxBytes)
        return text;
    size_t end = maxBytes;
    while (end > 0 && (static_cast<uint8_t>(text[end]) & 0xC0) == 0x80)
        --end;
    return text.substr(0, end);
}

bool IsWhiteSpace(char32_t c)
{
    return (c >= 9 && c <= 13) || c == 32 || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 ||
           c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

std::string_view Trim(std::string_view text)
{
    size_t from = text.size(), to = 0;
    for (size_t at = 0; at < text.size();)
    {
        const size_t start = at;
        if (IsWhiteSpace(Next(text, at)))
            continue;
        from = std::min(from, start);
        to = at;
    }
    return from < to ? text.substr(from, to - from) : std::string_view();
}

std::string ToLowerAscii(std::string_view text)
{
    std::string out(text);
    std::transform(out.begin(), out.end(), out.begin(), Lower);
    return out;
}

std::string ToUpperAscii(std::string_view text)
{
    std::string out(text);
    std::transform(out.begin(), out.end(), out.begin(), Upper);
    return out;
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with)
{
    std::string out;
    size_t at = 0;
    for (size_t hit; !what.empty() && (hit = text.find(what, at)) != std::string_view::npos; at = hit + what.size())
        out.append(text.substr(at, hit - at)).append(with);
    return out.append(text.substr(at));
}

std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    size_t at = 0;
    for (size_t hit; (hit = text.find(separator, at)) != std::string_view::npos; at = hit + 1)
        parts.push_back(text.substr(at, hit - at));
    parts.push_back(text.substr(at));
    return parts;
}

std::string FormatValue::ToText(std::string_view format) const
{
    if (const auto* text = std::get_if<std::string_view>(&_value))
        return std::string(*text);

    const size_t point = format.find('.');
    const int whole = static_cast<int>(format.substr(0, point).size());
    const int decimals = point == std::string_view::npos ? 0 : static_cast<int>(format.size() - point - 1);
    const auto* integer = std::get_if<int64_t>(&_value);
    if (integer && decimals == 0)
    {
        std::string digits = std::to_string(*integer);
        const size_t sign = *integer < 0 ? 1 : 0;
        if (static_cast<int>(digits.size() - sign) < whole)
            digits.insert(sign, whole - (digits.size() - sign), '0');
        return digits;
    }

    const double number = integer ? static_cast<double>(*integer) : std::get<double>(_value);
    char buffer[400];
    if (format.empty())
        return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
    const int width = whole + (decimals > 0 ? decimals + 1 : 0) + (std::signbit(number) ? 1 : 0);
    const int length = std::snprintf(buffer, sizeof buffer, "%0*.*f", width, decimals, number);
    return std::string(buffer, length);
}

std::optional<std::string> ComposeText(std::string_view format, const FormatValue* values, size_t count)
{
    std::string out;
    for (size_t at = 0; at < format.size(); ++at)
    {
        const char c = format[at];
        const bool doubled = at + 1 < format.size() && format[at + 1] == c;
        if ((c == '{' || c == '}') && doubled)
        {
            out.push_back(c);
            ++at;
            continue;
        }
        if (c == '}')
            return std::nullopt;
        if (c != '{')
        {
            out.push_back(c);
            continue;
        }

        const size_t end = format.find('}', at);
        if (end == std::string_view::npos)
            return std::nullopt;
        std::string_view item = format.substr(at + 1, end - at - 1), pattern, width;
        if (const size_t colon = item.find(':'); colon != std::string_view::npos)
        {
            pattern = item.substr(colon + 1);
            item = item.substr(0, colon);
        }
        if (const size_t comma = item.find(','); comma != std::string_view::npos)
        {
            width = Trim(item.substr(comma + 1));
            item = item.substr(0, comma);
        }
        const auto index = ParseNumber<size_t>(Trim(item));
        const auto columns = width.empty() ? std::optional<int>(0) : ParseNumber<int>(width);
        if (!index || *index >= count || !columns)
            return std::nullopt;

        std::string text = values[*index].ToText(pattern);
        const size_t length = Utf16Length(text), wanted = static_cast<size_t>(std::min(std::abs(*columns), 1000));
        if (length < wanted)
            text.insert(*columns < 0 ? text.size() : 0, wanted - length, ' ');
        out += text;
        at = end;
    }
    return out;
}

}
