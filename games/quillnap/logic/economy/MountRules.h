#pragma once

#include "games/quillnap/logic/economy/Species.h"

namespace Zuvo::Games::Quillnap::Logic
{
struct PetRecord;
}

/// What riding a pet gives.
namespace Zuvo::Games::Quillnap::Logic::MountRules
{

inline constexpr int MaxMounts = 3;
inline constexpr float MaxFactor = 1.4f;
inline constexpr float Factors[] = {1.1f, 1.14f, 1.18f, 1.22f, 1.26f, 1.3f, 1.34f, 1.38f, 1.4f};    ///< of speed, by rarity
inline constexpr double JumpBonus = 0.5;        ///< metres higher
inline constexpr double UnseatSeconds = 2.0;    ///< thrown off, a player walks this long
inline constexpr float CarryShare = 0.25f, MaxCarryingFactor = 1.1f;    ///< an egg in hand leaves little of the speed

float SpeedFactor(Rarity rarity);
/// 1 for no mount and for a species that this version does not know.
float SpeedFactorOf(const PetRecord* mount);
float CarryingFactor(float factor);
float FactorNow(float factor, bool carrying);
float JumpVelocity(float jumpSpeed, float gravity, bool riding);
float JumpHeight(float velocity, float gravity);

}
