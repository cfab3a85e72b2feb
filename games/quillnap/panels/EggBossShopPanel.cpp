/*
 * Sells the wares of the boss shop for tokens. There is one button for each BossItem, and the
 * item's number is its place in `_wares`, so Refresh can pair text, state and button by index. The
 * token line and the banner remember for themselves what they drew, because their clocks run on
 * while the wares stay the same.
 */
#include "games/quillnap/panels/EggBossShopPanel.h"

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/texts/Reckoning.h"

namespace Zuvo::Games::Quillnap
{

using namespace EggHudFormat;

namespace
{

constexpr Color TokenColor{0.86f, 0.76f, 1};

// The tokens come first, then the limit of the item itself: a rift egg needs a free incubator, the
// others need room below their maximum. Where the player stands is left to the caller.
bool CanBuy(const FarmNet& farm, BossItem item, bool freeIncubator)
{
    if (!farm.CanAfford(item))
        return false;
    // Without a default, a compiler can warn about a new BossItem that has no case. The return
    // after the switch refuses any other value.
    switch (item)
    {
    case BossItem::FracturedPotion: return farm.Potions < FarmRules::MaxItems;
    case BossItem::RiftEgg: return freeIncubator;
    case BossItem::IncomeCharm: return farm.Charms < FarmRules::MaxItems;
    case BossItem::JamTraps: return farm.Traps < Economy::MaxTraps;
    case BossItem::LuminousEgg: return farm.Luminous < FarmRules::MaxItems;
    }
    return false;
}

std::vector<Button*> AddWares(EggPanel& panel)
{
    std::vector<Button*> wares;
    // Each button keeps its own copy of the item. A reference to `i` would outlive the loop
    // variable.
    for (int i = 0; i < BossShop::ItemCount; ++i)
        wares.push_back(&panel.AddButton([item = static_cast<BossItem>(i)] { EggPanel::Ask(&EggLocalControls::TryBossBuy, item); }));
    return wares;
}

}

// AddWares gets `*this` while the fields are still being made. That works because it takes an
// EggPanel and uses only the base, which is complete by then.
EggBossShopPanel::EggBossShopPanel(EggPanels& panels)
    : EggPanel(panels, panels.L.T("quillnap.bshop.title")), _tokens(AddLine(TokenColor)), _wares(AddWares(*this)), _note(AddNote()),
      _held(AddLine()), _banner(*this, EggBannerBlock::Of::Rift)
{
    _tokens.Style().Bold(true);
    _held.Style().MarginTop(6);
    AddNote(L.T("quillnap.bshop.where")).Style().MarginTop(8);
}

void EggBossShopPanel::Refresh(const EggAgent& me, const EggRunner& room)
{
    const FarmNet& farm = me.Farm;
    _banner.Refresh(me, room);
    ShowTokens(farm, room);
    const bool free = HasFreeIncubator(me, room), here = Stands(&EggLocalControls::AtBossShop);
    const int banner = room.BannerNow();
    // What the texts and buttons below depend on has to be in this list. The banner is in it
    // because the text of the rift egg names it.
    if (!_drawn.Changed({farm.Tokens, farm.Potions, farm.Charms, farm.Luminous, farm.Traps, banner, free, here}))
        return;
    for (int i = 0; i < BossShop::ItemCount; ++i)
    {
        const auto item = static_cast<BossItem>(i);
        _wares[i]->SetText(TextOf(farm, item, banner));
        _wares[i]->SetEnabled(here && CanBuy(farm, item, free));
    }
    _held.SetText(L.T("quillnap.bshop.held", {N(farm.Potions), N(farm.Charms), N(farm.Luminous)}));
    // Being elsewhere wins over a missing incubator, which is mentioned only to a player who could
    // pay for the rift egg.
    Say(_note, !here || (!free && farm.CanAfford(BossItem::RiftEgg)), here ? "quillnap.bshop.need_incubator" : "quillnap.bshop.need_here");
}

void EggBossShopPanel::ShowTokens(const FarmNet& farm, const EggRunner& room)
{
    const RiftNet& rift = room.Rift;
    const bool fights = rift.Open() && !rift.Mech() && !rift.Won() && !rift.Failed();
    // During a fight the seconds stay 0, and outside one the arena stays -1, so a value that is
    // not on show cannot cause a redraw.
    const int64_t seconds = fights ? 0 : Whole(SecondsToNextBoss(&room, RiftBoss::Overlord));
    const int arena = fights ? rift.Arena : -1;
    if (_drawnTokens.Changed({farm.Tokens, arena, seconds}))
        _tokens.SetText(fights ? L.T("quillnap.bshop.tokens_on", {N(farm.Tokens), BiomeName(L, arena)})
                               : L.T("quillnap.bshop.tokens_next", {N(farm.Tokens), Clock(L, seconds)}));
}

std::string EggBossShopPanel::TextOf(const FarmNet& farm, BossItem item, int banner) const
{
    const std::string price = Tokens(L, BossShop::Price(item));
    switch (item)
    {
    case BossItem::FracturedPotion: return L.T("quillnap.bshop.potion", {Times(L, Mutations::Income(Mutation::Fractured)), price});
    case BossItem::RiftEgg: return L.T("quillnap.bshop.riftegg", {BannerName(L, banner), L.Duration(Economy::RiftHatchSeconds), price});
    case BossItem::IncomeCharm:
        return L.T("quillnap.bshop.charm", {Times(L, BossShop::CharmFactor), L.Duration(BossShop::CharmSeconds), price});
    case BossItem::JamTraps:
        // At the maximum the price is left out, since CanBuy refuses the purchase anyway.
        if (farm.Traps >= Economy::MaxTraps)
            return L.T("quillnap.bshop.traps_max", {N(farm.Traps)});
        return L.T("quillnap.bshop.traps", {N(BossShop::TrapsPerBuy), N(farm.Traps), N(Economy::MaxTraps), price});
    case BossItem::LuminousEgg: return L.T("quillnap.bshop.luminous", {Times(L, Mutations::Income(Mutation::Luminous)), price});
    }
    return {};
}

}
