#pragma once

#include <functional>
#include <memory>

#include "app/editors/levels/LevelPlan.h"

namespace Zuvo::Shell::LevelInspector
{

/// All numbers of the selected part, and what can be done with it. `changed` runs after every button.
std::shared_ptr<Element> Build(const Loc& loc, LevelDraft& draft, std::function<void()> changed);

}
