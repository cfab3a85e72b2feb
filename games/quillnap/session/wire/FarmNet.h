#pragma once

#include <array>
#include <cstddef>
#include <span>
#include <string>

#include "games/quillnap/logic/economy/Shops.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap
{

/// A farm in numbers, for its owner only. Panels ask it what they may offer; the server asks the farm itself.
struct FarmNet
{
    static constexpr int OwedSlots = 8;

    double Money = 0.0;
    double IncomePerSec = 0.0;    ///< with the charm
    uint8_t Treadmill = 0;
    uint16_t Trails = 0;        ///< one bit each
    uint8_t Pen = 0;
    uint8_t Incubators = 0;
    uint8_t Lock = 0;
    uint8_t Traps = 0;
    uint8_t Rebirths = 0;
    uint8_t BestBiome = 0;
    uint16_t Discovered = 0;    ///< species
    int32_t Hatched = 0;
    int32_t Crystals = 0;
    int32_t Parasites = 0;
    int32_t Chests = 0;
    bool Sakura = false;
    int32_t Tokens = 0;
    int32_t Potions = 0;
    int32_t Charms = 0;
    int32_t Luminous = 0;
    int32_t RiftEggs = 0;
    int32_t Mastery = 0;
    float CharmLeft = 0.0f;     ///< seconds
    int32_t Samples = 0;
    uint8_t DroneParts = 0;
    int32_t SpeedBoosts = 0;
    int32_t LuckBoosts = 0;
    int32_t Serums = 0;
    int32_t LabTickets = 0;
    uint8_t LostParts = 0;      ///< bits
    bool Blaster = false;
    uint8_t Chompy = 0;         ///< bits: three crates opened, the egg given
    uint8_t LabPity = 0;
    int32_t MechPoints = 0;
    float SpeedBoostLeft = 0.0f;
    float LuckBoostLeft = 0.0f;
    uint8_t OwedCount = 0;
    std::array<uint16_t, OwedSlots> Owed{};    ///< species of gift eggs that wait for an incubator
    int32_t Butterflies = 0;
    int32_t Essences = 0;
    int32_t Stars = 0;
    bool Forest = false;
    uint8_t Tree = 0;
    bool Net = false;
    bool Lute = false;
    bool Mushrooms = false;     ///< the ring was won
    uint8_t MountCount = 0;
    double LuteReadyAt = 0.0;
    int32_t Candy = 0;
    int32_t Tickets = 0;
    uint8_t Echo = 0;           ///< bits: five memories, the egg given

    // Upgrades and income
    int BestTrail() const;
    /// Pets that the pen holds.
    int Capacity() const;
    bool CharmOn() const { return CharmLeft > 0.0f; }
    bool CanFeedFrog() const;
    bool CanBuySakura() const;
    bool IsSakuraSlot(int slot) const { return slot == 0 && Sakura; }

    // Gift eggs
    void SetOwed(std::span<const std::string> speciesIds);
    bool Owes() const { return OwedCount != 0; }
    /// -1 past the last.
    int OwedSpecies(int i) const { return i >= 0 && i < OwedCount && i < OwedSlots ? Owed[i] : -1; }

    // Fights and their shops
    int MasteryLevel() const;
    bool CanAfford(Logic::BossItem item) const { return Logic::BossShop::Price(item) <= Tokens; }
    bool CanAfford(Logic::ExperimentItem item) const { return Logic::ExperimentShop::Price(item) <= Samples; }
    double SlingDamage() const;
    /// The mech points that bring the next reward, or -1.
    int NextMechMilestone() const;

    // Vault and crates
    bool HasLostPart(int part) const { return Logic::VaultRules::HasLostPart(LostParts, part); }
    /// How many of the five parts it holds.
    int VaultParts() const;
    bool CanOpenVault() const { return !Blaster && VaultParts() == Logic::VaultRules::LostPartCount + Logic::VaultRules::DronePartsNeeded; }
    bool WantsDronePart() const { return !Blaster && DroneParts < Logic::VaultRules::DronePartsNeeded; }
    bool CrateOpened(int crate) const { return Logic::ChompyRules::Opened(Chompy, crate); }
    int CratesOpened() const { return Logic::ChompyRules::OpenedCount(Chompy); }
    bool ChompyGiven() const { return Logic::ChompyRules::Given(Chompy); }
    bool ChompyOwed() const { return Logic::ChompyRules::Owed(Chompy); }

    // Boosters
    bool SpeedBoostOn() const { return SpeedBoostLeft > 0.0f; }
    bool LuckBoostOn() const { return LuckBoostLeft > 0.0f; }
    double SpeedGainFactor() const { return SpeedBoostOn() ? Logic::Boosters::SpeedFactor : 1.0; }
    double LuckFactor() const { return LuckBoostOn() ? Logic::Boosters::LuckFactor : 1.0; }
    int BoostersHeld(Logic::BoosterKind kind) const;
    float BoostLeft(Logic::BoosterKind kind) const;

    // Forest, mounts, lute
    bool TreeBloomed() const;
    bool ShrineOpen() const { return TreeBloomed(); }
    int TreeEggs() const;
    bool CanMakeEssence() const;
    bool HasMount() const { return MountCount != 0; }
    bool CanMakeMount() const;
    bool LuteReady(double serverTime) const { return Lute && serverTime >= LuteReadyAt; }
    double LuteCooldownLeft(double serverTime) const { return Lute ? Wire::SecondsUntil(LuteReadyAt, serverTime) : 0.0; }

    // Dimension
    bool CanBuyTicket() const;
    bool CanBuyPumpkinEgg() const;
    bool HasTicket() const { return Tickets > 0; }
    bool HasMemory(int memory) const { return Logic::EchoRules::Has(Echo, memory); }
    int Memories() const { return Logic::EchoRules::Count(Echo); }
    /// The first one missing, or -1.
    int NextMemory() const { return Logic::EchoRules::Next(Echo); }
    bool EchoEggGiven() const { return Logic::EchoRules::EggGiven(Echo); }

    bool operator==(const FarmNet&) const = default;
};
static_assert(sizeof(FarmNet) == 184 && offsetof(FarmNet, Owed) == 118 && offsetof(FarmNet, LuteReadyAt) == 160);

}
