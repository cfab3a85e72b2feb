#include "games/quillnap/panels/EggExperimentShopPanel.h"

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/texts/Reckoning.h"

namespace Zuvo::Games::Quillnap
{

using namespace EggHudFormat;

namespace
{

constexpr Color SampleColor{0.6f, 0.95f, 1};

bool CanBuy(const FarmNet& farm, ExperimentItem item, bool freeIncubator, bool inStock)
{
    if (!farm.CanAfford(item))
        return false;
    switch (item)
    {
    case ExperimentItem::SpeedBooster: return farm.SpeedBoosts < FarmRules::MaxItems;
    case ExperimentItem::LuckBooster: return farm.LuckBoosts < FarmRules::MaxItems;
    case ExperimentItem::ScrambledSerum: return farm.Serums < FarmRules::MaxItems;
    case ExperimentItem::Experiment001: return freeIncubator && inStock;
    case ExperimentItem::Experiment013:
    case ExperimentItem::ExtinctionEgg: return freeIncubator;
    }
    return false;
}

std::vector<Button*> AddWares(EggPanel& panel)
{
    std::vector<Button*> wares;
    for (int i = 0; i < ExperimentShop::ItemCount; ++i)
    {
        const auto item = static_cast<ExperimentItem>(i);
        wares.push_back(&panel.AddButton([item] { EggPanel::Ask(&EggLocalControls::TryExperimentBuy, item); }));
    }
    return wares;
}

}

EggExperimentShopPanel::EggExperimentShopPanel(EggPanels& panels)
    : EggPanel(panels, panels.L.T("quillnap.xshop.title")), _samples(AddLine(SampleColor)), _mech(AddNote()), _wares(AddWares(*this)),
      _note(AddNote()), _held(AddLine())
{
    _samples.Style().Bold(true);
    _held.Style().MarginTop(6);
    AddNote(ExtinctList()).Style().MarginTop(6);
    AddNote(L.T("quillnap.xshop.where")).Style().MarginTop(8);
}

void EggExperimentShopPanel::Refresh(const EggAgent& me, const EggRunner& room)
{
    const FarmNet& farm = me.Farm;
    ShowSamples(farm, room);
    ShowMech(room);
    const bool here = Stands(&EggLocalControls::AtExperimentShop), free = HasFreeIncubator(me, room), inStock = room.Experiment001InStock;
    const int64_t restock = inStock ? 0 : Whole(room.Experiment001RestockIn());
    if (!_drawn.Changed({farm.Samples, farm.SpeedBoosts, farm.LuckBoosts, farm.Serums, restock, free, here}))
        return;
    for (int i = 0; i < ExperimentShop::ItemCount; ++i)
    {
        const auto item = static_cast<ExperimentItem>(i);
        _wares[i]->SetText(TextOf(item, inStock, restock));
        _wares[i]->SetEnabled(here && CanBuy(farm, item, free, inStock));
    }
    _held.SetText(L.T("quillnap.xshop.held", {N(farm.SpeedBoosts), N(farm.LuckBoosts), N(farm.Serums)}));
    const bool wantsEgg = farm.CanAfford(ExperimentItem::Experiment013) || farm.CanAfford(ExperimentItem::ExtinctionEgg);
    Say(_note, !here || (!free && wantsEgg), here ? "quillnap.xshop.need_incubator" : "quillnap.xshop.need_here");
}

void EggExperimentShopPanel::ShowSamples(const FarmNet& farm, const EggRunner& room)
{
    const RaidNet& raid = room.Raid;
    const int64_t seconds = Whole(raid.Active() ? raid.SecondsLeft(room.ServerNow()) : room.SecondsToNextRaid());
    if (_drawnSamples.Changed({farm.Samples, raid.StageKind(), seconds}))
        _samples.SetText(L.T(raid.On()        ? "quillnap.xshop.samples_raid"
                             : raid.Warning() ? "quillnap.xshop.samples_warn"
                                              : "quillnap.xshop.samples", {N(farm.Samples), Clock(L, seconds)}));
}

void EggExperimentShopPanel::ShowMech(const EggRunner& room)
{
    const RiftNet& rift = room.Rift;
    const bool fights = rift.Open() && rift.Mech() && !rift.Won() && !rift.Failed();
    const int64_t seconds = fights ? 0 : Whole(SecondsToNextBoss(&room, RiftBoss::Mech));
    if (_drawnMech.Changed({fights ? rift.Arena : -1, seconds}))
        _mech.SetText(fights ? L.T("quillnap.xshop.mech_now", {BiomeName(L, rift.Arena)})
                             : L.T("quillnap.xshop.mech_next", {Clock(L, seconds)}));
}

std::string EggExperimentShopPanel::TextOf(ExperimentItem item, bool inStock, int64_t restock) const
{
    const std::string price = Samples(L, ExperimentShop::Price(item)), lasts = L.Duration(Boosters::Seconds);
    const auto pet = [&](std::string_view key, const Species& species)
    {
        return L.T(key, {SpeciesName(L, &species), RarityName(L, species.Rarity),
                         L.Duration(static_cast<float>(Economy::ExperimentHatchSeconds(species.Rarity))), price});
    };
    switch (item)
    {
    case ExperimentItem::SpeedBooster: return L.T("quillnap.xshop.speed", {Times(L, Boosters::SpeedFactor), lasts, price});
    case ExperimentItem::LuckBooster: return L.T("quillnap.xshop.luck", {Times(L, Boosters::LuckFactor), lasts, price});
    case ExperimentItem::ScrambledSerum: return L.T("quillnap.xshop.serum", {Times(L, Mutations::Income(Mutation::Scrambled)), price});
    case ExperimentItem::Experiment013: return pet("quillnap.xshop.exp013", SpeciesCatalog::Chompy);
    case ExperimentItem::Experiment001:
        return inStock ? pet("quillnap.xshop.exp001", SpeciesCatalog::Prototype)
                       : L.T("quillnap.xshop.exp001_out", {Clock(L, restock)});
    case ExperimentItem::ExtinctionEgg:
        return L.T("quillnap.xshop.extinct",
                   {Times(L, Mutations::Income(Mutation::Skeletal)), L.Duration(Economy::ExtinctHatchSeconds), price});
    }
    return {};
}

std::string EggExperimentShopPanel::ExtinctList() const
{
    std::string list;
    for (int i = 0; i < SpeciesCatalog::ExtinctCount; ++i)
    {
        const std::string name = SpeciesName(L, &SpeciesCatalog::Extinct[i]), chance = Percent(L, ExperimentShop::ExtinctChance(i));
        list = Joined(L, {list, L.T("quillnap.xshop.extinct_item", {name, chance})});
    }
    return L.T("quillnap.xshop.extinct_list", {list});
}

}
