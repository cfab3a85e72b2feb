#pragma once

#include <string>

#include "base/Task.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Creative
{

/// Off to somebody's building plot; for an empty id to the user's own. Tells the player how that goes.
Task<> GoToPlot(Platform::App& app, std::string ownerId = {});

}
