#pragma once

#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/gloamforge/logic/world/StageWorld.h"

// The two other realms, each with a builder of its own.
namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// A cavern: islands of stone in a sea of lava, under a roof.
StageWorld BuildEmber(const StageSpec& spec);
/// Isles over the void, linked by gates. The finale's are small and carry four hearts.
StageWorld BuildIsles(const StageSpec& spec);

}
