#pragma once

#include <memory>
#include <string>

#include "engine/ui/Label.h"

namespace Zuvo::Platform
{

class App;

/// Posts how a session ended, from its result panel. There is something to post once the rewards have come: until then it waits.
namespace ShareResultButton
{

std::shared_ptr<Button> Create(App& app, std::string sessionId);
/// The rewards are there. Harmless for none, and for one that has shared.
void Ready(Button* button);

}

}
