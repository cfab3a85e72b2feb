#pragma once

#include <functional>
#include <memory>

#include "app/Names.h"
#include "platform/ui/GameFacts.h"

/// The stages of a game as buttons, to choose one.
namespace Zuvo::Shell::StageList
{

/// Scrolls to the stage that comes next. `choose` hears what is tapped.
std::shared_ptr<Element> Build(App& app, const GameStages& stages, std::function<void(int stage)> choose);

}
