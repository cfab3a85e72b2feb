#pragma once

#include <string_view>

#include "base/Text.h"

namespace Zuvo::Shell
{

/// Whether a line on the screen is this text of the language table, with anything in place of its {0}.
inline bool Says(std::string_view line, std::string_view text)
{
    size_t at = 0;
    for (std::string_view part : Split(text, '{'))    // After the first, each begins with "0}".
    {
        part.remove_prefix(part.find('}') + 1);
        at = line.find(part, at);
        if (at == std::string_view::npos)
            return false;
        at += part.size();
    }
    return true;
}

}
