/*
 * Counts a farm's vault parts and derives from them whether the vault opens, whether drone parts
 * are still wanted and how hard a shot hits.
 */
#include "games/quillnap/logic/events/VaultRules.h"

#include <algorithm>
#include <bit>

#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/farm/FarmState.h"

namespace Zuvo::Games::Quillnap::Logic::VaultRules
{

int PartsHeld(const FarmState& farm)
{
    // Surplus drone parts can't stand in for a lost part: five drone parts and one lost part make
    // 3 + 1 = 4.
    return std::clamp(farm.Items.DroneParts, 0, DronePartsNeeded) +
           std::popcount(static_cast<unsigned>(farm.LostParts & AllLostParts));
}

bool CanOpen(const FarmState& farm) { return !farm.Blaster && PartsHeld(farm) == LostPartCount + DronePartsNeeded; }
bool WantsDronePart(const FarmState& farm) { return !farm.Blaster && farm.Items.DroneParts < DronePartsNeeded; }

double SlingDamage(const FarmState& farm)
{
    return RiftRules::SlingDamage(farm.Rebirths, farm.Mastery) * (farm.Blaster ? BlasterDamage : 1.0);
}

void GrantAllParts(FarmState& farm)
{
    farm.LostParts = AllLostParts;
    farm.Items.DroneParts = DronePartsNeeded;
}

}
