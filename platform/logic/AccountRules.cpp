/*
 * Checks what is typed at sign-in and sign-up, and follows a name from keystroke to verdict.
 * NameCheck is a small state machine: Edit notes the text and says whether to wait, Due applies
 * the rule and hands out a question, and Answer or Failed closes it. The number of the edit serves
 * as the ticket, so an answer to an older text is dropped. Texts are trimmed before they are
 * compared.
 */
#include "platform/logic/AccountRules.h"

#include <algorithm>

#include "base/Text.h"
#include "platform/logic/Letters.h"

namespace Zuvo::Platform::Logic
{

namespace
{

/// False for letters, as Unicode counts them, that show as nothing, as a filler or as a bare mark.
bool IsSeen(char16_t c)
{
    struct Range
    {
        char16_t First, Last;
    };
    static constexpr Range Unseen[] = {{0x037A, 0x037A}, {AccountRules::Tatweel, AccountRules::Tatweel},
                                       {0x0674, 0x0674}, {AccountRules::SmallWaw, AccountRules::SmallYeh},
                                       {0x115F, 0x1160}, {0x3164, 0x3164},
                                       {0xFFA0, 0xFFA0}, {0xFC5E, 0xFC63},
                                       {0xFCF2, 0xFCF4}, {0xFE70, 0xFE72},
                                       {0xFE74, 0xFE74}, {0xFE76, 0xFE7F},
                                       {0xFF9E, 0xFF9F}};
    // Both ends of a range belong to it.
    return std::none_of(std::begin(Unseen), std::end(Unseen), [c](Range r) { return c >= r.First && c <= r.Last; });
}

constexpr bool IsHigh(char16_t c) { return c >= 0xD800 && c < 0xDC00; }

}

std::string AccountRules::Clean(std::string_view text) { return std::string(Trim(text)); }

std::string AccountRules::LatinDigits(std::string_view text)
{
    // In UTF-32 a digit is one element, so it can be replaced in place: U+06F3 less U+06F0 is 3,
    // which gives '3'. A replaced digit lies below both ranges and isn't touched again.
    std::u32string letters = ToUtf32(text);
    for (char32_t& letter : letters)
        for (const char32_t zero : {U'٠', U'۰'})
            if (letter >= zero && letter <= zero + 9)
                letter = U'0' + (letter - zero);
    return FromUtf32(letters);
}

std::optional<std::string_view> AccountRules::EmailProblem(std::string_view raw)
{
    // One @ between 1 to 64 characters and a domain of 1 to 190, a dot and 2 or more.
    const std::u16string mail = ToUtf16(Trim(raw));
    const size_t at = mail.find(u'@');
    bool fits = at != std::u16string::npos && at >= 1 && at <= 64 && mail.find(u'@', at + 1) == std::u16string::npos &&
                std::none_of(mail.begin(), mail.end(), [](char16_t c) { return IsWhiteSpace(c); });
    if (fits)
    {
        const size_t dot = mail.find(u'.', at + 2);
        fits = dot != std::u16string::npos && dot - at - 1 <= 190 && mail.size() - dot > 2;
    }
    return fits ? std::nullopt : std::optional<std::string_view>("error.bad_request.email");
}

std::optional<std::string_view> AccountRules::PasswordProblem(std::string_view password)
{
    // Not trimmed: blanks at the ends are part of the password and count.
    const auto length = static_cast<int>(Utf16Length(password));
    return length >= MinPassword && length <= MaxPassword ? std::nullopt
                                                          : std::optional<std::string_view>("error.bad_request.password");
}

std::optional<std::string_view> AccountRules::NameProblem(std::string_view raw)
{
    // One text serves for every broken rule; NameCheck tells them apart.
    return CheckName(raw) == NameRule::Ok ? std::nullopt : std::optional<std::string_view>("error.bad_request.displayname");
}

NameRule AccountRules::CheckName(std::string_view raw)
{
    const std::u16string name = ToUtf16(Trim(raw));
    if (name.empty())
        return NameRule::Ok;
    int count = 0;
    bool readable = false;
    for (const char16_t c : name)
    {
        ++count;
        // A high surrogate never counts as a letter here. A letter that IsSeen turns down is
        // allowed, but doesn't make the name readable.
        if (!IsHigh(c) && IsLetterOrDigit(c))
            readable |= IsSeen(c);
        else if (c != u' ' && c != u'-' && c != u'_' && c != HalfSpace && !IsCombiningMark(c))
            return NameRule::Characters;
    }
    // A forbidden character has already won over these, and length comes before readability: "--"
    // is too short, "---" has no letter or digit.
    return count < MinName   ? NameRule::TooShort
           : count > MaxName ? NameRule::TooLong
           : readable        ? NameRule::Ok
                             : NameRule::NoLetterOrDigit;
}

// Cleaned like the typed text, since Edit compares the two.
NameCheck::NameCheck(std::string_view ownName) : _own(AccountRules::Clean(ownName)) {}

bool NameCheck::Edit(std::string_view raw)
{
    const std::string text = AccountRules::Clean(raw);
    // Nothing but blanks at the ends has changed, so the verdict and an open question stay valid.
    if (text == _text)
        return _waiting;
    _text = text;
    _rule = NameRule::Ok;
    _verdict = NameVerdict::None;
    _edits += 1;
    // Forgets the open question: if edit 1 was asked and edit 2 follows, Answer(1) finds -1 and
    // changes nothing.
    _asked = -1;
    // An empty field and the user's own name need no question.
    _waiting = !text.empty() && text != _own;
    return _waiting;
}

std::optional<NameQuestion> NameCheck::Due()
{
    if (!_waiting)
        return std::nullopt;
    // Cleared first, so that a second call for the same edit asks nothing.
    _waiting = false;
    _rule = AccountRules::CheckName(_text);
    if (_rule != NameRule::Ok)
    {
        _verdict = NameVerdict::Broken;
        return std::nullopt;
    }
    _asked = _edits;
    return NameQuestion{_text, _edits};
}

bool NameCheck::Answer(int ticket, bool available, std::string_view reason)
{
    if (ticket != _asked || ticket != _edits)
        return false;
    _asked = -1;
    // Of the reasons for a name that isn't available, "invalid" alone means refused; the others
    // show as taken.
    _verdict = available ? NameVerdict::Free : reason == "invalid" ? NameVerdict::Refused : NameVerdict::Taken;
    return true;
}

bool NameCheck::Failed(int ticket)
{
    if (ticket != _asked)
        return false;
    _asked = -1;
    // Without an answer there is nothing to say, so the line under the field goes away.
    _verdict = NameVerdict::None;
    return true;
}

bool NameCheck::MarkTaken(std::string_view sent)
{
    const std::string name = AccountRules::Clean(sent);
    // The field may have been edited since the name was sent; the verdict then belongs to another
    // text.
    if (name.empty() || name != _text)
        return false;
    _waiting = false;
    _rule = NameRule::Ok;
    // An answer still on its way can't replace this verdict.
    _asked = -1;
    _verdict = NameVerdict::Taken;
    return true;
}

void NameCheck::Stop()
{
    // Text and verdict stay; a late answer is ignored.
    _waiting = false;
    _asked = -1;
}

std::optional<std::string_view> NameCheck::KeyFor(NameVerdict verdict, NameRule rule)
{
    switch (verdict)
    {
    case NameVerdict::None: return std::nullopt;
    case NameVerdict::Free: return "name_check.free";
    case NameVerdict::Taken: return "name_check.taken";
    case NameVerdict::Refused: return "name_check.refused";
    // The rule decides the words for this one.
    case NameVerdict::Broken: break;
    }
    switch (rule)
    {
    case NameRule::TooShort: return "name_check.too_short";
    case NameRule::TooLong: return "name_check.too_long";
    case NameRule::NoLetterOrDigit: return "name_check.letter";
    default: return "name_check.characters";
    }
}

std::string NameCheck::WithDigits(std::string_view raw, int number)
{
    std::u32string name = ToUtf32(Trim(raw));
    // Any character of the Arabic block is enough, so an Arabic name gets these digits too.
    const bool persian = std::any_of(name.begin(), name.end(), [](char32_t c) { return c >= 0x0600 && c <= 0x06FF; });
    const char32_t zero = persian ? 0x06F0 : U'0';
    // Brings any number into 0 to 9999, negative ones included: -7 becomes 9993.
    number = (number % 10000 + 10000) % 10000;
    std::u32string digits;
    // Four digits with leading zeros: 42 gives 0042.
    for (const int unit : {1000, 100, 10, 1})
        digits.push_back(zero + static_cast<char32_t>(number / unit % 10));

    // 24 less a blank and 4 digits leaves 19 characters for the name. The smaller of the two sizes
    // keeps a short name from being filled up.
    name.resize(std::min<size_t>(name.size(), AccountRules::MaxName - 1 - digits.size()));
    // The cut may end on a blank or stroke, which would stand oddly before the added one. If
    // nothing remains, the digits alone are the name.
    while (!name.empty() &&
           (name.back() == U' ' || name.back() == U'_' || name.back() == U'-' || name.back() == AccountRules::HalfSpace))
        name.pop_back();
    return FromUtf32(name.empty() ? digits : name + U' ' + digits);
}

}
