#pragma once

#include <string>

#include "app/Names.h"
#include "base/Task.h"

namespace Zuvo::App::Places
{

/// Off to somebody's building plot; for an empty id to the user's own. Tells the player how that goes.
Task<> GoToPlot(App& app, std::string ownerId = {});

}
