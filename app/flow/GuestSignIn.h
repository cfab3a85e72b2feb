#pragma once

#include <string>

#include "app/Names.h"
#include "base/Task.h"

namespace Zuvo::Shell::GuestSignIn
{

/// Signs a new guest in, with digits behind the name when it is taken. For those who can't choose another: bots and probes.
Task<> WithName(App& app, std::string name, std::string language);

}
