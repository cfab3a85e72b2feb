#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/Event.h"
#include "base/Text.h"

namespace Zuvo::Platform
{

/// The user's language: Persian, or English, which also fills what the Persian table lacks. All visible text is asked for by
/// key; a key without a text shows itself.
class Loc
{
public:
    explicit Loc(std::string_view language);

    /// "fa" or "en".
    const std::string& Language() const { return _language; }
    bool IsRtl() const { return _language == "fa"; }
    /// "en" is English, everything else Persian.
    void SetLanguage(std::string_view language);
    Event<> Changed;

    std::string T(std::string_view key) const;
    /// With {0}, {1}… filled in as they come: numbers go through Number first. A text that doesn't fit its values is
    /// returned unfilled.
    std::string T(std::string_view key, std::initializer_list<FormatValue> values) const;
    /// For keys made from data: the second one always exists.
    std::string TOr(std::string_view key, std::string_view fallbackKey) const;
    bool Has(std::string_view key) const;

    /// In the language's digits.
    std::string Number(int64_t n) const;
    /// m:ss, rounded up.
    std::string Duration(float seconds) const;
    /// Between the parts of one line.
    std::string_view Sep() const { return IsRtl() ? "، " : " · "; }

private:
    struct Hash
    {
        using is_transparent = void;
        size_t operator()(std::string_view key) const { return std::hash<std::string_view>()(key); }
    };
    using Table = std::unordered_map<std::string, std::string, Hash, std::equal_to<>>;

    static Table Load(std::string_view language);
    const std::string* Find(std::string_view key) const;
    std::string Digits(std::string text) const;

    Table _english;
    Table _persian;
    std::string _language;
};

}
