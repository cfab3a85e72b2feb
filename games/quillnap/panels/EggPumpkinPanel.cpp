#include "games/quillnap/panels/EggPumpkinPanel.h"

#include <numeric>

#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/texts/Reckoning.h"

namespace Zuvo::Games::Quillnap
{

using namespace EggHudFormat;

namespace
{

constexpr Color CandyColor{1, 0.74f, 0.4f}, TrainColor{0.8f, 0.76f, 1};

std::string Info(const Loc& loc)
{
    return loc.T("quillnap.gpumpkin.info", {loc.Number(GiantPumpkin::Price), loc.Duration(GiantPumpkin::HatchSeconds),
                                            Percent(loc, Mutations::ZombifiedChance), Times(loc, Mutations::Income(Mutation::Zombified))});
}

std::vector<SpeciesOdds> AddOdds(EggPanel& panel)
{
    panel.AddHeading(panel.L.T("quillnap.gpumpkin.species"));
    std::vector<SpeciesOdds> odds;
    for (int i = 0; i < SpeciesCatalog::HollowCount; ++i)
        odds.emplace_back(panel, panel.Body);
    return odds;
}

}

EggPumpkinPanel::EggPumpkinPanel(EggPanels& panels)
    : EggPanel(panels, panels.L.T("quillnap.gpumpkin.title"), Info(panels.L)), _candy(AddLine(CandyColor)),
      _buy(AddButton([] { Ask(&EggLocalControls::TryPumpkinBuy); }, "btn--primary")), _note(AddNote()), _odds(AddOdds(*this)),
      _train(AddLine(TrainColor))
{
    _candy.Style().Bold(true).MarginTop(6);
    _train.Style().MarginTop(8);
}

void EggPumpkinPanel::Refresh(const EggAgent& me, const EggRunner& room)
{
    const int candy = me.Farm->Candy;
    const bool here = Stands(&EggLocalControls::AtGiantPumpkin), loaded = FarmIn(me, room), free = HasFreeIncubator(me, room);
    if (_drawn.Changed({candy, here, loaded, free}))
    {
        const bool enough = candy >= GiantPumpkin::Price;
        _candy.SetText(L.T("quillnap.gpumpkin.candy", {N(candy), N(GiantPumpkin::Price)}));
        _buy.SetText(enough ? L.T("quillnap.gpumpkin.buy", {N(GiantPumpkin::Price)})
                            : L.T("quillnap.gpumpkin.buy_short", {N(GiantPumpkin::Price - candy)}));
        _buy.SetEnabled(enough && here && loaded && free);
        Say(_note, !here || !loaded || !free,
            !here ? "quillnap.gpumpkin.need_here" : !loaded ? "quillnap.result.farmloading" : "quillnap.gpumpkin.need_incubator");
    }
    if (_drawnOdds.Changed(me.Index))
    {
        const double all = std::accumulate(std::begin(GiantPumpkin::Weights), std::end(GiantPumpkin::Weights), 0.0);
        for (int i = 0; i < SpeciesCatalog::HollowCount; ++i)
            _odds[i].Show(SpeciesCatalog::Hollow[i], GiantPumpkin::Weights[i] / all, me.Index->Has(SpeciesCatalog::Hollow[i].Index));
    }
    ShowTrain(room);
}

void EggPumpkinPanel::ShowTrain(const EggRunner& room)
{
    const double now = room.ServerNow(), wait = TrainBoardsIn(room.Train, now, TrainRules::HollowStation);
    const bool boards = wait <= 0.0;
    const int64_t seconds = Whole(boards ? room.Train->BoardingLeft(now) : wait);
    if (_drawnTrain.Changed({room.HasBegun(), boards, seconds}))
        Say(_train, room.HasBegun(), boards ? "quillnap.gpumpkin.train_now" : "quillnap.gpumpkin.train_next", {Clock(L, seconds)});
}

}
