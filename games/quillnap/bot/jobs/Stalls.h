#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// Errands to the plaza: the frog that eats parasites, the altar, the laboratory, and the two shops that take no money. Each walks to
/// a stand, asks from there, and lets the stall be for a while when it is refused.
class Stalls final : public JobFamily
{
public:
    explicit Stalls(EggBotBrain& brain) : JobFamily(brain) {}

    bool FrogNow();
    bool FrogStill() const { return _view.Farm.CanFeedFrog(); }
    void FrogAct();

    /// Three pets for a rift egg.
    bool AltarNow();
    bool AltarStill();
    void AltarAct();
    bool Offerable(const PetNet& pet) const;
    /// Pets that could be offered aren't sold meanwhile.
    bool KeepForAltar() const;

    bool BossShopNow();
    bool BossShopStill() const { return !_view.Carrying(); }
    void BossShopAct();

    bool ExperimentShopNow();
    bool ExperimentShopStill() const { return !_view.Carrying(); }
    void ExperimentShopAct();

    /// Three low eggs for one of the laboratory's.
    bool LabNow();
    bool LabStill();
    void LabAct();

    void OnFrog(ActionResult result);
    void OnOffer(ActionResult result);
    void OnBossShop(ActionResult result);
    void OnExperimentShop(ActionResult result);
    void OnLabOffer(ActionResult result);

private:
    using Three = std::array<int, 3>;

    static Vec3 StandAt(StallKind stall);
    bool IsNear(StallKind stall) const;
    /// True when the bot stands there, and may ask.
    bool GoTo(StallKind stall, double& notBefore, std::string_view name);
    /// A refusal that the bot puts up with: it asks once more.
    bool AsksAgain(ActionResult result);

    std::optional<Three> PickOffer() const;
    std::optional<Three> PickLab() const;
    double LabValue(int biome) const;
    std::optional<BossItem> NextBossItem() const;
    std::optional<ExperimentItem> NextExperimentItem() const;
    /// In the farm's album, or about to be.
    bool Knows(const Species& species) const;

    Vec3 _frogStand = Zero;
    // No such errand before these times
    double _frogAt = 0.0, _altarAt = 0.0, _bossShopAt = 0.0, _experimentShopAt = 0.0, _labAt = 0.0;
    int _testBuys = 0;    ///< Experiment items that a test wanted, one bit each.
    ExperimentItem _experimentAsked{};
};

}
