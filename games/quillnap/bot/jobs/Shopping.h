#pragma once

#include <array>
#include <deque>

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// What a bot makes of its money and pets: which ones earn, which are sold or fused, what is bought next, and when it pays to begin
/// anew. Everything but fusing and the rebirth works from anywhere.
class Shopping final : public JobFamily
{
public:
    explicit Shopping(EggBotBrain& brain) : JobFamily(brain) {}

    /// One step, every now and then. `maySell`: it stands at home with nothing else to do there.
    void Step(bool maySell);
    void EquipSoon() { _nextEquip = 0.0; }

    bool FuseNow();
    bool FuseStill() const { return _fuse && PetOf(_fuse->PetId); }
    void FuseAct();
    /// The fuse that it is working on needs this pet.
    bool Reserved(const PetNet& pet) const;

    bool RebirthNow();
    bool RebirthStill() const;

    /// Null for none.
    const PetNet* PetOf(int id) const;

    void OnBuy(ActionResult result);
    void OnSell(ActionResult result) { _self.Tally.Sold += result == ActionResult::Ok; }
    void OnFuse(ActionResult result);

private:
    /// Three alike become one of the next star.
    struct Fuse
    {
        int PetId;       ///< The best of them.
        int Species, Star;
        double Gain;     ///< In income a second of the pets that the pen holds.
    };

    bool EquipBest();
    bool Sell();
    bool BuySakura();
    void BuyNext();
    bool Buy(BuyItem item);
    bool Useful(BuyItem item, double money) const;
    /// The cheapest of them that is worth buying now.
    std::optional<BuyItem> Cheapest(std::span<const BuyItem> items, double money, double atMost) const;
    /// The next gate is what keeps the bot from better eggs.
    bool SpeedLimited() const;
    /// Money that it keeps for the next rebirth.
    double RebirthReserve() const;
    bool RebirthPays() const;
    std::optional<Fuse> BestFuse() const;
    /// Income a second of the best pets that the pen holds, without three of them and with one more.
    double TopIncome(const std::array<int, 3>& without, double extra) const;

    double _nextStep = 0.0, _nextEquip = 0.0, _nextFuseCheck = 0.0;
    std::optional<Fuse> _fuse;
    int _lastSold = 0;
    double _lastSoldAt = -100.0;
    std::array<double, 8> _notBefore{};    ///< When an item may be bought again, after it was refused.
    std::deque<BuyItem> _asked;            ///< Purchases whose answer is due, oldest first.
    mutable std::vector<double> _incomes;
};

}
