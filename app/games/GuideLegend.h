#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/Names.h"
#include "platform/core/ZuvoInput.h"
#include "platform/ui/Icons.h"

namespace Zuvo::Platform
{
class Loc;
}

namespace Zuvo::Shell::GuideLegend
{

struct Line
{
    IconId Icon;
    std::string Word;
    std::string Pressed;    ///< The key for it, or the mouse's button. Empty where only phones have a button.

    bool operator==(const Line&) const = default;
};

/// What a game's buttons and keys are for, in the order of its guide.
std::vector<Line> For(std::string_view gameId, const Loc& loc);
/// The same to look at, as buttons for fingers or keys for a computer. None for a game without buttons of its own.
std::shared_ptr<Element> Build(std::string_view gameId, const Loc& loc, ActiveInput hands = ActiveInput::Touch);
/// The keys that every game shares.
std::shared_ptr<Element> BuildKeys(const Loc& loc);

/// What a button says, on one line and without its count.
std::string Word(const Loc& loc, std::string_view key);

}
