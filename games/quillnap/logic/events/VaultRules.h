#pragma once

#include "base/Math.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct FarmState;

/// The lake's vault holds a blaster. It opens with two lost parts of the valley and three parts of drones.
namespace VaultRules
{
inline constexpr int LostPartCount = 2, AllLostParts = 3;    ///< the mask of both
inline constexpr int LostPartBiomes[] = {1, 3};
inline constexpr int DronePartsNeeded = 3;
inline constexpr float LostPartReach = 1.5f, GlintRange = 15.0f;
inline constexpr int VaultBiome = 2;
inline constexpr float Reach = 3.0f;
inline constexpr double HoldSeconds = 2;
inline constexpr double BlasterDamage = 1.5;
inline constexpr int SplashEvery = 4;    ///< shots
inline constexpr float SplashRadius = 3.0f;
inline constexpr double SplashShare = 0.5;

constexpr bool HasLostPart(int mask, int part) { return part >= 0 && part < LostPartCount && (mask >> part & 1) != 0; }
/// How many of the five parts a farm holds.
int PartsHeld(const FarmState& farm);
bool CanOpen(const FarmState& farm);
bool WantsDronePart(const FarmState& farm);
/// What one hit of the farm's slingshot or blaster does.
double SlingDamage(const FarmState& farm);
void GrantAllParts(FarmState& farm);
}

}
