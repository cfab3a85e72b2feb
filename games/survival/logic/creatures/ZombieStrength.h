#pragma once

namespace Zuvo::Games::Survival::Logic
{

/// Factors of a zombie's numbers.
struct ZombieStrength
{
    float Health = 1;
    float Damage = 1;
    float Speed = 1;
};

}
