#pragma once

#include <string_view>

#include "games/scp/logic/match/SiteEvent.h"

namespace Zuvo::Games::Scp
{

/// As it is called in the code: for logs.
std::string_view NameOf(Logic::SiteEventKind kind);

}
