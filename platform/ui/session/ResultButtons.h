#pragma once

#include <functional>

#include "engine/ui/Element.h"

namespace Zuvo::Platform
{

class App;
struct StagedPlay;

/// The ways on from the end of a match.
namespace ResultButtons
{

/// Adds them to a row: play again where that can be, and back to the party. The one most players want is highlighted.
void Add(Element& row, App& app, bool playAgain = true);
/// Back to the party alone.
void AddBack(Element& row, App& app, bool isFirst);
/// What a button to a stage does. After a private room, friends stay among themselves.
std::function<void()> ToStage(App& app, const StagedPlay& play, int stage);

}

}
