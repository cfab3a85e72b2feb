#pragma once

#include "games/gloamforge/creatures/Rig.h"

/// How the animals are built. Their bones are the body, the head, the legs from front to back, and a bird's wings.
namespace Zuvo::Games::Gloamforge::AnimalPlans
{

Rig Pig();
Rig Cow();
Rig Sheep();
Rig Chicken();
Rig EmberBoar();

}
