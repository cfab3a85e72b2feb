#pragma once

#include <cstdint>

namespace Zuvo::Games::Gloamforge::Logic
{

/// Every creature of the game. The numbers travel.
enum class MobKind : uint8_t
{
    Zombie, SilentHead, Pig, Cow, Sheep, Chicken, Hisser, BoneArcher, Weaver, Watcher,               //  0
    NightFlyer, Listener, Wailer, FlameSpirit, BlackBone, EmberBoar, Shell, ElderSilent,             // 10
};

}
