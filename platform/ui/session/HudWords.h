#pragma once

#include "platform/core/Loc.h"

namespace Zuvo::Platform
{

/// How a HUD speaks: the player's language, and shorter texts on phones. Games derive theirs from it and add the names of what they have.
class HudWords
{
public:
    HudWords(const Loc& loc, bool touch) : L(loc), Touch(touch) {}

    const Loc& L;
    const bool Touch;

    std::string T(std::string_view key) const { return L.T(key); }
    std::string T(std::string_view key, std::initializer_list<FormatValue> values) const { return L.T(key, values); }
    std::string N(int64_t number) const { return L.Number(number); }
    /// The key of the shorter text, where there is one and a phone has little room.
    std::string Brief(std::string_view key) const
    {
        std::string shorter = std::string(key) + ".short";
        return Touch && L.Has(shorter) ? shorter : std::string(key);
    }

    /// Another part of a line. Either may be empty.
    void Join(std::string& line, std::string_view part) const { line.append(line.empty() || part.empty() ? "" : L.Sep()).append(part); }
    std::string Joined(std::initializer_list<std::string> parts) const
    {
        std::string line;
        for (const std::string& part : parts)
            Join(line, part);
        return line;
    }
};

}
