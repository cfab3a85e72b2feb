#pragma once

#include <cstdint>

namespace Zuvo::Games::Gloamforge::Logic
{

/// What a creature is seen to do. The numbers travel. Once it burns it shows nothing else, though it goes on acting.
enum class MobState : uint8_t
{
    Wander, Chase, Attack, Stunned, Crumble, Lurk, Watched, Take, Panic, Stare,    //  0
    Fuse, Aim, Leap, Angry, Carry, Swoop, Circle, Burn, Emerge, Sniff,             // 10
    Charge, Sink, Rush, Rise, Shut, Peek,                                          // 20
};

}
