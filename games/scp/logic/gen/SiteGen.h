#pragma once

#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

/// The stage's site. Every machine gets the same one, tile for tile and id for id, because every random number comes from
/// streams seeded by `SiteSpec::Seed`: a draw more or less anywhere changes all that follows it.
SiteMap Build(const SiteSpec& spec);

}
