#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/Names.h"
#include "platform/ui/Icons.h"

namespace Zuvo::Platform
{
class Loc;
}

namespace Zuvo::App::GuideLegend
{

struct Line
{
    IconId Icon;
    std::string Word;

    bool operator==(const Line&) const = default;
};

/// What each touch button of a game is for, in the order of its guide.
std::vector<Line> For(std::string_view gameId, const Loc& loc);
/// The same to look at; none for a game without buttons of its own.
std::shared_ptr<Element> Build(std::string_view gameId, const Loc& loc);

/// The tool that an anomaly game is about; none for other games.
IconId SignOf(std::string_view gameId);

/// What a button says, on one line and without its count.
std::string Word(const Loc& loc, std::string_view key);

}
