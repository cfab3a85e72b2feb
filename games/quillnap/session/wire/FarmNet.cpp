/*
 * Answers questions about a farm by handing its plain fields to the rule classes, so prices,
 * limits and levels stay defined there. `SetOwed` is the one method here that changes the farm.
 */
#include "games/quillnap/session/wire/FarmNet.h"

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/events/RiftRules.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

int FarmNet::BestTrail() const { return Economy::BestTrail(Trails); }
int FarmNet::Capacity() const { return Economy::PenCapacity(Pen); }
bool FarmNet::CanFeedFrog() const { return Parasites >= Economy::FrogFeed; }
bool FarmNet::CanBuySakura() const { return Crystals >= Economy::CrystalPrice(*this, BuyItem::Sakura); }

void FarmNet::SetOwed(std::span<const std::string> speciesIds)
{
    // Gifts past the eighth are left out: ten ids give a count of 8.
    OwedCount = static_cast<uint8_t>(std::min<size_t>(speciesIds.size(), OwedSlots));
    // Clears old entries past the new count, which the defaulted `==` would otherwise still
    // compare.
    Owed = {};
    for (int i = 0; i < OwedCount; ++i)
        Owed[i] = static_cast<uint16_t>(SpeciesCatalog::Index(speciesIds[i]));    // an unknown one, -1, becomes `NoSpecies`
}

int FarmNet::MasteryLevel() const { return RiftRules::MasteryLevel(Mastery); }

double FarmNet::SlingDamage() const
{
    return RiftRules::SlingDamage(Rebirths, Mastery) * (Blaster ? VaultRules::BlasterDamage : 1.0);
}

int FarmNet::NextMechMilestone() const
{
    // Takes the first milestone strictly above the points, so one just reached is passed over.
    // This relies on ascending milestones.
    const auto next = std::ranges::find_if(MechRules::Milestones, [this](int points) { return points > MechPoints; });
    return next == std::end(MechRules::Milestones) ? -1 : *next;
}

int FarmNet::VaultParts() const
{
    // The cap stops spare drone parts from standing in for a lost part, and keeps the sum within
    // the total that `CanOpenVault` compares for equality.
    return std::min<int>(DroneParts, VaultRules::DronePartsNeeded) + HasLostPart(0) + HasLostPart(1);
}

int FarmNet::BoostersHeld(BoosterKind kind) const
{
    // Any other kind counts as none held.
    return kind == BoosterKind::Speed ? SpeedBoosts : kind == BoosterKind::Luck ? LuckBoosts : 0;
}
float FarmNet::BoostLeft(BoosterKind kind) const
{
    return kind == BoosterKind::Speed ? SpeedBoostLeft : kind == BoosterKind::Luck ? LuckBoostLeft : 0.0f;
}

bool FarmNet::TreeBloomed() const { return Tree >= EnchantedTree::Bloomed; }
int FarmNet::TreeEggs() const { return std::min<int>(Tree, EnchantedTree::EggsNeeded); }
bool FarmNet::CanMakeEssence() const { return ShrineOpen() && Butterflies >= EnchantRules::ButterfliesPerEssence; }
bool FarmNet::CanMakeMount() const { return Stars >= 1 && MountCount < MountRules::MaxMounts; }
bool FarmNet::CanBuyTicket() const { return Candy >= TrainRules::TicketPrice; }
bool FarmNet::CanBuyPumpkinEgg() const { return Candy >= GiantPumpkin::Price; }

}
