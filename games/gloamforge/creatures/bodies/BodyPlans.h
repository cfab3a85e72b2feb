#pragma once

#include "games/gloamforge/creatures/Rig.h"
#include "games/gloamforge/creatures/skins/CreatureSkin.h"

/// How each creature is built, box by box. Animators know the bones by their names.
namespace Zuvo::Games::Gloamforge::BodyPlans
{

Rig Hisser();
Rig BoneArcher();
Rig Weaver();
Rig Watcher();
Rig NightFlyer();
Rig Bat();
Rig Listener();
Rig Wailer();
Rig FlameSpirit();
Rig BlackBone();
Rig Shell();

}
