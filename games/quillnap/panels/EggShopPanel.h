#pragma once

#include <tuple>

#include "games/quillnap/panels/EggPanel.h"

namespace Zuvo::Games::Quillnap
{

/// Upgrades for the farm, and the way to start over.
class EggShopPanel final : public EggPanel
{
public:
    explicit EggShopPanel(EggPanels& panels);

    void Refresh(const EggAgent& me, const EggRunner& room) override;

private:
    struct Ware
    {
        BuyItem Item;
        Button& Buy;
    };

    Ware AddWare(BuyItem item);
    void TellPrice(BuyItem item) const;
    void ShowWares(const FarmNet& farm);
    std::string TextOf(const FarmNet& farm, BuyItem item) const;
    void ShowSakura(const FarmNet& farm, const EggRunner& room);
    void ShowRebirth(const FarmNet& farm, bool here);
    void AskRebirth() const;

    // From top to bottom
    Label& _money;
    Ware _treadmill, _trail;
    Label& _trailNow;
    Ware _pen, _incubator, _trap, _lock;
    Label &_crystals, &_sakuraInfo;
    Button& _sakura;
    Label &_rebirthInfo, &_rebirthNeeds;
    Button& _rebirth;
    Label &_rebirthWhere, &_tokens, &_samples;

    EggShown<std::pair<int64_t, int64_t>> _drawnMoney;              ///< Money, tenths of income.
    EggShown<std::tuple<int, int, int, int, int, int, int>> _drawnWares;
    EggShown<std::tuple<int, bool, bool, int64_t>> _drawnSakura;    ///< Crystals, owned, whether it blooms, seconds.
    EggShown<std::tuple<int, bool, bool>> _drawnRebirth;            ///< Rebirths, whether the next is earned, whether here.
    EggShown<std::pair<int, int>> _drawnPurses;
};

}
