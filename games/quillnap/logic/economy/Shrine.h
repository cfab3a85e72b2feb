#pragma once

#include "games/quillnap/logic/farm/FarmState.h"
#include "games/quillnap/logic/economy/Species.h"

/// The hill's shrine makes one Aetheron of a light and a shadow pet.
namespace Zuvo::Games::Quillnap::Logic::Shrine
{

inline constexpr float Reach = 3.0f;

/// Null where a farm has none.
struct Pair
{
    const PetRecord* Archon = nullptr;
    const PetRecord* Burner = nullptr;

    explicit operator bool() const { return Archon && Burner; }
};

/// The farm's best of each.
Pair Pick(const FarmState& farm);
/// The pet of a species that earns most; null for none.
const PetRecord* Best(const FarmState& farm, const Species& species);
inline bool CanFuse(const FarmState& farm) { return static_cast<bool>(Pick(farm)); }
/// The better of each quality.
PetRecord Fuse(const PetRecord& a, const PetRecord& b, int id);

}
