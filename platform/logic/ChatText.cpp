#include "platform/logic/ChatText.h"

#include <algorithm>

#include "base/Text.h"
#include "platform/logic/Letters.h"

namespace Zuvo::Platform::Logic
{

namespace
{

constexpr std::u16string_view Endings[] = {u"com", u"net", u"org",  u"ir", u"io", u"gg",   u"me",   u"xyz",    u"app",
                                           u"dev", u"co",  u"info", u"ru", u"tk", u"link", u"site", u"online", u"top"};

constexpr int MostMarks = 4;    ///< On one letter. A tower of them would cover the lines above.

constexpr bool IsBlank(char32_t c) { return c == u'\t' || c == u'\n' || c == u'\r' || c == u' '; }

constexpr bool IsForbidden(char32_t c)
{
    return c < 0x20 || (c >= 0x7F && c <= 0x9F) || (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069) || c == 0xFEFF;
}

constexpr bool IsJoiner(char16_t c) { return c == 0x200C || c == 0x200D; }

/// Signs that are drawn as nothing and take no room: a mark after one stands on the letter before it.
constexpr bool IsInvisible(char32_t c)
{
    return c == 0xAD || c == 0x61C || c == 0x180E || (c >= 0x200B && c <= 0x200F) || c == 0x2028 || c == 0x2029 || (c >= 0x2060 && c <= 0x206F) ||
           (c >= 0xFFF0 && c <= 0xFFFC) || (c >= 0x1BCA0 && c <= 0x1BCA3) || (c >= 0x1D173 && c <= 0x1D17A) ||
           (c >= 0xE0000 && c <= 0xE0FFF) || c == 0xFFFF || (c >= 0x1F3FB && c <= 0x1F3FF);    // Skin tones: emoji have one colour.
}

bool IsWordUnit(char16_t c) { return IsLetterOrDigit(c) || IsCombiningMark(c) || c == u'_' || IsJoiner(c); }

/// A word begins or ends between the unit at `at` and the one before it.
bool IsBoundary(std::u16string_view text, size_t at)
{
    const bool before = at > 0 && IsWordUnit(text[at - 1]);
    return before != (at < text.size() && IsWordUnit(text[at]));
}

constexpr bool IsHostUnit(char16_t c) { return (c >= u'a' && c <= u'z') || (c >= u'0' && c <= u'9') || c == u'-'; }

/// "name.com": two or more host characters that start at a word's edge, a dot and a known ending that ends a word.
bool IsHostAround(std::u16string_view text, size_t dot)
{
    const bool ends = std::any_of(std::begin(Endings), std::end(Endings),
                                  [&](std::u16string_view ending) {
                                      return text.substr(dot + 1).starts_with(ending) &&
                                             IsBoundary(text, dot + 1 + ending.size());
                                  });
    for (size_t at = dot; ends && at > 0 && IsHostUnit(text[at - 1]);)
        if (--at + 2 <= dot && IsBoundary(text, at))
            return true;
    return false;
}

}

bool ChatText::HasLink(std::string_view input)
{
    const std::u16string text = ToUtf16(ToLowerAscii(input));
    for (const std::u16string_view start : {u"http://", u"https://", u"www."})
        if (text.find(start) != std::u16string::npos)
            return true;
    for (size_t dot = text.find(u'.'); dot != std::u16string::npos; dot = text.find(u'.', dot + 1))
        if (IsHostAround(text, dot))
            return true;
    return false;
}

int ChatText::CodePoints(std::string_view text) { return static_cast<int>(CodePointCount(text)); }

std::optional<std::string> ChatText::Clean(std::string_view input, int maxLength)
{
    std::u32string line;
    bool blank = false;
    int marks = 0;
    for (const char32_t c : ToUtf32(input))
    {
        if (IsBlank(c))
            blank = !line.empty();
        if (IsBlank(c) || IsForbidden(c))
            continue;
        const bool isMark = c <= 0xFFFF && IsCombiningMark(static_cast<char16_t>(c));
        marks = isMark ? marks + 1 : IsInvisible(c) ? marks : 0;
        if (marks > MostMarks)
            continue;
        if (blank)
            line.push_back(u' ');
        line.push_back(c);
        blank = false;
    }
    std::string text = FromUtf32(line);
    if (text.empty() || CodePoints(text) > maxLength || HasLink(text))
        return std::nullopt;
    return text;
}

std::string ChatText::Directed(std::string_view text)
{
    return Isolate(Replace(text, "\n", "\u2069\n\u2068"));
}

std::string ChatText::Said(std::string_view name, std::string_view text)
{
    return Isolate(name) + ": " + Directed(text);
}

}
