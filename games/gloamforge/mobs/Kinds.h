#pragma once

#include <memory>

#include "games/gloamforge/session/CraftNet.h"

namespace Zuvo::Games::Gloamforge
{

class MobView;
class Surroundings;

/// A maker for each kind of view. Nobody but `MobView::Make` needs to know them apart.
namespace Kinds
{

using Maker = std::unique_ptr<MobView>(Surroundings& around, const MobNet& mob);

Maker Zombie, Animal, SilentHead, Elder;
Maker Hisser, BoneArcher, Weaver, Watcher, NightFlyer, Listener, Wailer, FlameSpirit, BlackBone, Shell;

}

}
