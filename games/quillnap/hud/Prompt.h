#pragma once

#include "games/quillnap/controls/EggLocalControls.h"
#include "games/quillnap/hud/HudMoment.h"

namespace Zuvo::Games::Quillnap
{

/// A number in a prompt, and what it stands for.
struct PromptValue
{
    enum class Is : uint8_t
    {
        Number, Seconds,
        Tenths,              ///< An amount in tenths.
        Species, Monster,    ///< An egg's: nobody knows what is in a monster's.
        Rarity,
        Owner,              ///< The plot's owner.
        Player,             ///< By their object.
        Memory,             ///< Where it lies.
    };

    PromptValue(int64_t number = 0) : Number(number) {}
    PromptValue(Is kind, int64_t number) : Kind(kind), Number(number) {}

    Is Kind = Is::Number;
    int64_t Number;

    bool operator==(const PromptValue&) const = default;
};

/// What the player could do where they stand, or why not. Found each frame, so it holds no text: that is written when the prompt
/// differs from the one before.
struct Prompt
{
    /// Named to players with a keyboard.
    enum class Key : uint8_t { None, Use, Shoot, Mount };

    const char* Text = nullptr;     ///< Its key; null when there is nothing to say.
    std::array<PromptValue, EggWords::MostValues> Values{};
    Key With = Key::None;
    bool IsInfested = false;        ///< The egg that it is about.

    explicit operator bool() const { return Text != nullptr; }
    bool operator==(const Prompt&) const = default;

    static Prompt For(const HudMoment& m, const EggLocalControls& hands);
    std::string ToText(const HudMoment& m, bool namesKeys) const;
};

}
