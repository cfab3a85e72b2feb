#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <optional>

#include "games/quillnap/hud/NameBook.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/wire/RaceNet.h"
#include "games/quillnap/texts/EggHudFormat.h"
#include "platform/ui/session/HudWords.h"

namespace Zuvo::Games::Quillnap
{

/// As countdowns show them.
inline int WholeSeconds(double seconds) { return static_cast<int>(std::ceil(std::clamp(seconds, 0.0, 1e8))); }

/// What a text is filled with: words, or a number that is still to be written in the language's digits.
struct HudValue
{
    template <typename T>
    HudValue(const T& value)
    {
        if constexpr (std::is_arithmetic_v<T>)
            Number = static_cast<int64_t>(value);
        else
            Words = value;
    }

    std::optional<int64_t> Number;
    std::string Words;
};

/// All that it says is shorter on phones.
struct EggWords : Platform::HudWords
{
    using HudWords::HudWords;
    static constexpr size_t MostValues = 6;

    const std::shared_ptr<NameBook> Names = std::make_shared<NameBook>();

    std::string T(std::string_view key) const { return L.T(Brief(key)); }
    std::string T(std::string_view key, std::initializer_list<HudValue> values) const
    {
        std::array<std::string, MostValues> words;
        std::ranges::transform(values, words.begin(), [this](const HudValue& value) { return value.Number ? L.Number(*value.Number) : value.Words; });
        return T(key, words);
    }
    std::string T(std::string_view key, const std::array<std::string, MostValues>& words) const
    {
        return L.T(Brief(key), {words[0], words[1], words[2], words[3], words[4], words[5]});
    }
    /// m:ss, rounded up.
    std::string Time(double seconds) const { return L.Duration(static_cast<float>(std::max(0.0, seconds))); }

    /// A player's name, by their object. One who was never seen here is "somebody".
    std::string NameOf(uint64_t agent) const
    {
        const EggAgent* here = EggAgent::ById(agent);
        const std::string name = here && here->Player() ? here->Player()->NameWithTag() : "";
        return !name.empty() ? name : !Names->Of(agent).empty() ? Names->Of(agent) : L.T("quillnap.someone");
    }
    /// Racers who leave lose their object, but not their place.
    std::string NameOf(const RacerNet& racer) const
    {
        const std::string& finisher = Names->OfFinisher(racer.Place);
        return racer.Agent == 0 && !finisher.empty() ? finisher : NameOf(racer.Agent);
    }
};

}
