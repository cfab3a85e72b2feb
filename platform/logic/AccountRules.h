#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Zuvo::Platform::Logic
{

enum class NameRule
{
    Ok,
    TooShort,
    TooLong,
    Characters,        ///< Something that has no place in a name.
    NoLetterOrDigit    ///< Only marks, blanks and strokes: nobody could read it out.
};

/// What may be typed at sign-in and sign-up. The problems are keys of texts, none when all is well.
namespace AccountRules
{

inline constexpr int MinPassword = 8;    ///< In UTF-16 units, as all lengths here.
inline constexpr int MaxPassword = 128;
inline constexpr int MinName = 3;
inline constexpr int MaxName = 24;
inline constexpr char16_t HalfSpace = 0x200C;    ///< Part of many Persian words.
inline constexpr char16_t Tatweel = 0x0640;
inline constexpr char16_t SmallWaw = 0x06E5;
inline constexpr char16_t SmallYeh = 0x06E6;

std::string Clean(std::string_view text);
/// Persian and Arabic digits become 0 to 9: codes and passwords are the same on every keyboard.
std::string LatinDigits(std::string_view text);
std::optional<std::string_view> EmailProblem(std::string_view raw);
std::optional<std::string_view> PasswordProblem(std::string_view password);
std::optional<std::string_view> NameProblem(std::string_view raw);
/// An empty name is fine: none was chosen.
NameRule CheckName(std::string_view raw);

}

enum class NameVerdict
{
    None,
    Free,
    Taken,
    Refused,    ///< By the backend, for what it says.
    Broken      ///< By our own rule, before anybody is asked.
};

struct NameQuestion
{
    std::string Name;
    int Ticket = 0;
};

/// Tells while a name is being typed whether it is free: waits for a pause, checks the rule, asks the backend, and hears
/// only the answer to the latest edit. The screen runs the timer and sends the question.
class NameCheck
{
public:
    static constexpr int PauseMs = 500;
    static constexpr int TakenRetries = 4;    ///< Names made by WithDigits that a guest's sign-in tries after the chosen one.

    explicit NameCheck(std::string_view ownName = {});

    /// True: (re)start the pause. False: stop it.
    bool Edit(std::string_view raw);
    /// The pause is over. What to ask, if anything.
    std::optional<NameQuestion> Due();
    // Each of these returns whether the line under the field changed.
    bool Answer(int ticket, bool available, std::string_view reason);
    bool Failed(int ticket);
    bool MarkTaken(std::string_view sent);
    void Stop();

    NameVerdict Verdict() const { return _verdict; }
    NameRule Rule() const { return _rule; }
    bool Pending() const { return _waiting || _asked >= 0; }
    /// The key of the text under the field; none for no line.
    std::optional<std::string_view> LineKey() const { return KeyFor(_verdict, _rule); }
    static std::optional<std::string_view> KeyFor(NameVerdict verdict, NameRule rule);

    /// Another name when the chosen one is taken: at most 24 characters, Persian digits behind a Persian name.
    static std::string WithDigits(std::string_view name, int number);

private:
    std::string _own;
    std::string _text;
    int _edits = 0;
    bool _waiting = false;
    int _asked = -1;
    NameVerdict _verdict = NameVerdict::None;
    NameRule _rule = NameRule::Ok;
};

}
