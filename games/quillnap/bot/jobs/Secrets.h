#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// Places that give something to whoever brings the right things: the hill's shrine, the forest's shrine, the vault by the lake.
class Secrets final : public JobFamily
{
public:
    explicit Secrets(EggBotBrain& brain) : JobFamily(brain) {}

    /// Two divine pets become one.
    bool ShrineNow();
    bool ShrineStill() const;
    void ShrineAct();

    /// Butterflies become essences.
    bool EnchantShrineNow();
    bool EnchantShrineStill() const;
    void EnchantShrineAct();

    /// All five parts open it.
    bool VaultNow();
    bool VaultStill() const;
    void VaultAct();

    void OnShrine(ActionResult result);
    void OnEnchantShrine(ActionResult result);
    void OnVault(ActionResult result);

private:
    bool HasPet(const Species& species) const;
    void PlanShrineWay();

    std::vector<Vec3> _shrineWay;          ///< Around its rocks; the last point is where the bot asks from.
    size_t _shrineStep = 0;
    Vec3 _enchantStand = Zero, _vaultStand = Zero;
    std::optional<double> _holdingSince;    ///< The hand at the vault.
    // No such errand before these times
    double _shrineAt = 0.0, _enchantAt = 0.0, _vaultAt = 0.0;
};

}
