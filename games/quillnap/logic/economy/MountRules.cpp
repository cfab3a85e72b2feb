/*
 * Computes how a mount changes its rider's speed and jump. The speed factor comes from the pet's
 * rarity and shrinks while an egg is carried; 1 means no change.
 */
#include "games/quillnap/logic/economy/MountRules.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/farm/FarmState.h"

namespace Zuvo::Games::Quillnap::Logic::MountRules
{

float SpeedFactor(Rarity rarity)
{
    const auto i = static_cast<size_t>(rarity);
    return i < std::size(Factors) ? Factors[i] : MaxFactor;
}

float SpeedFactorOf(const PetRecord* mount)
{
    const Species* species = mount ? SpeciesCatalog::ById(mount->S) : nullptr;
    return species ? SpeedFactor(species->Rarity) : 1.0f;
}

float CarryingFactor(float factor)
{
    return factor > 1.0f ? std::min(1.0f + CarryShare * (factor - 1.0f), MaxCarryingFactor) : 1.0f;
}

float FactorNow(float factor, bool carrying)
{
    // Written as a negation so that a factor that is not a number also gives 1.
    if (!(factor > 1.0f))
        return 1.0f;
    return carrying ? CarryingFactor(factor) : factor;
}

float JumpVelocity(float jumpSpeed, float gravity, bool riding)
{
    if (!riding)
        return jumpSpeed;
    // Height is v²/2g, so adding 2g times the bonus to v² lifts the peak by 0.5 m under any
    // gravity: at speed 10 and gravity 10, from 5 to 5.5.
    return static_cast<float>(std::sqrt(double(jumpSpeed) * jumpSpeed + 2.0 * std::abs(double(gravity)) * JumpBonus));
}

float JumpHeight(float velocity, float gravity)
{
    return gravity == 0.0f ? 0.0f : velocity * velocity / (2.0f * std::abs(gravity));
}

}
