#include "games/quillnap/panels/EggShrinePanel.h"

#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/farm/FarmRules.h"

namespace Zuvo::Games::Quillnap
{

using namespace EggHudFormat;

namespace
{

constexpr Color ButterflyColor{0.72f, 0.94f, 1}, EssenceColor{0.86f, 0.78f, 1};
constexpr int Needed = EnchantRules::ButterfliesPerEssence;

std::string Info(const Loc& loc)
{
    return loc.T("quillnap.shrine.info", {Times(loc, Mutations::Income(EnchantRules::Enchanted)), loc.Number(Needed)});
}

}

EggShrinePanel::EggShrinePanel(EggPanels& panels)
    : EggPanel(panels, panels.L.T("quillnap.shrine.title"), Info(panels.L)), _butterflies(AddLine(ButterflyColor)),
      _trade(AddButton([] { Ask(&EggLocalControls::TryShrineTrade); }, "btn--primary")), _note(AddNote()),
      _essences(AddLine(EssenceColor)), _bloom(AddNote()), _net(AddNote()), _where(AddNote())
{
    _butterflies.Style().Bold(true).MarginTop(6);
    _essences.Style().MarginTop(6);
    _where.Style().MarginTop(8);
}

void EggShrinePanel::Refresh(const EggAgent& me, const EggRunner& room)
{
    const FarmNet& farm = me.Farm;
    const bool here = Stands(&EggLocalControls::AtEnchantShrine), loaded = FarmIn(me, room);
    if (_drawn.Changed({farm.Butterflies, farm.Essences, farm.Tree, farm.Net, here, loaded}))
        ShowFarm(farm, here, loaded);

    const bool out = room.ButterfliesOn();
    const int64_t seconds = Whole(out ? room.ButterfliesSecondsLeft() : room.SecondsToNextButterflies());
    if (_drawnBloom.Changed({out, seconds}))
        _bloom.SetText(L.T(out ? "quillnap.shrine.bloom_on" : "quillnap.shrine.bloom_next", {Clock(L, seconds)}));
}

void EggShrinePanel::ShowFarm(const FarmNet& farm, bool here, bool loaded)
{
    const bool open = farm.ShrineOpen(), enough = farm.Butterflies >= Needed, hasRoom = farm.Essences < FarmRules::MaxItems;
    _butterflies.SetText(L.T("quillnap.shrine.butterflies", {N(farm.Butterflies)}));
    Offer(_trade, open, enough && here && loaded && hasRoom);
    _trade.SetText(enough ? L.T("quillnap.shrine.trade", {N(Needed)}) : L.T("quillnap.shrine.trade_short", {N(Needed - farm.Butterflies)}));
    Say(_essences, open || farm.Essences > 0, "quillnap.shrine.essences", {N(farm.Essences)});
    Say(_net, open && farm.Net, "quillnap.shrine.net");
    Say(_where, open, "quillnap.shrine.where");

    if (open)
        Say(_note, !here || !hasRoom, here ? "quillnap.shrine.max" : "quillnap.shrine.need_here");
    else
        Say(_note, true, farm.TreeEggs() < EnchantedTree::EggsNeeded ? "quillnap.shrine.shut" : "quillnap.shrine.shut_ready",
            {N(farm.TreeEggs()), N(EnchantedTree::EggsNeeded)});
}

}
