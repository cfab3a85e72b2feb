#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The stage's goal: crystals go to the beacon, and those that a player loses go back into the rock around it.
class CrystalRules final : public StageFeature
{
public:
    explicit CrystalRules(CraftStage& stage);

    ActionResult Deposit(std::string_view id);
    void LightBeacon(const CraftPlayer* by);
    void Lose(CraftPlayer& p, int count);
    /// Land that was joined to the beacon's when the island was made.
    bool OnHomeLand(int x, int z) const;

private:
    void FindHomeLand();
    bool NearBeacon(const Vec3& feet) const;
    int FromBeaconSquared(int x, int z) const;
    bool InHidingRing(int x, int z) const;
    void Hide();
    bool TryHide(const Cell& c);
    void HideOnTheIsles();
    bool IslesHideOk(const Cell& c);
    int LandTop(int x, int z) const;

    std::vector<bool> _homeLand;    ///< by column; none where all is one land
};

}
