#pragma once

#include <tuple>

#include "games/quillnap/panels/EggBannerBlock.h"

namespace Zuvo::Games::Quillnap
{

/// Takes the tokens that fights at the rift bring.
class EggBossShopPanel final : public EggPanel
{
public:
    explicit EggBossShopPanel(EggPanels& panels);

    void Refresh(const EggAgent& me, const EggRunner& room) override;

private:
    void ShowTokens(const FarmNet& farm, const EggRunner& room);
    std::string TextOf(const FarmNet& farm, BossItem item, int banner) const;

    Label& _tokens;
    std::vector<Button*> _wares;    ///< By `BossItem`.
    Label &_note, &_held;
    EggBannerBlock _banner;

    EggShown<std::tuple<int, int, int64_t>> _drawnTokens;    ///< Tokens, the boss's arena or -1, seconds until it comes.
    /// Tokens, potions, charms, luminous eggs, traps, banner, whether an incubator is free, whether here.
    EggShown<std::tuple<int, int, int, int, int, int, bool, bool>> _drawn;
};

}
