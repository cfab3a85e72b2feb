/*
 * Shows the ticket counter and the timetable of the train in one panel. Refresh feeds three parts:
 * the farm's candy and tickets, the time until boarding, and the way back with what is missed
 * meanwhile. Each part keeps the values it drew last and returns early or is skipped when they are
 * the same, so a text that comes to depend on another value needs that value in the tuple too, or
 * it goes stale.
 */
#include "games/quillnap/panels/EggBoothPanel.h"

#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/PumpkinCollection.h"
#include "games/quillnap/logic/events/PumpkinHead.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/texts/Reckoning.h"
#include "games/quillnap/texts/StatusLines.h"

namespace Zuvo::Games::Quillnap
{

using namespace EggHudFormat;

namespace
{

constexpr Color CandyColor{1, 0.74f, 0.4f}, TrainColor{0.8f, 0.76f, 1}, MissColor{1, 0.62f, 0.5f};
constexpr int TicketPrice = TrainRules::TicketPrice;

std::string Info(const Loc& loc) { return loc.T("quillnap.booth.info", {loc.Number(TicketPrice), loc.Number(GiantPumpkin::Price)}); }

}

// Members are initialised in the order of their declaration, and that is the order in which these
// lines are added to the panel. Moving a field in the header moves its line.
EggBoothPanel::EggBoothPanel(EggPanels& panels)
    : EggPanel(panels, panels.L.T("quillnap.booth.title"), Info(panels.L)), _candy(AddLine(CandyColor)),
      _buy(AddButton([] { Ask(&EggLocalControls::TryBuyTicket); }, "btn--primary")), _note(AddNote()), _tickets(AddLine()),
      _when(AddLine(TrainColor)), _back(AddLine(TrainColor)), _miss(AddLine(MissColor))
{
    _candy.Style().Bold(true).MarginTop(6);
    _tickets.Style().MarginTop(6);
    _when.Style().MarginTop(6);
    _miss.Style().Bold(true);
    using namespace TrainSchedule;
    AddNote(L.T("quillnap.booth.how", {N(Whole(Period / 60)), N(Whole(BoardSeconds)), N(TicketPrice), N(Whole(WaitSeconds))}));
    // The text names only the two ends of the range, so it holds as long as the biomes between
    // them give amounts in between.
    const int firstEgg = CandyRules::PerEgg(DimensionLayout::FirstBiome), lastEgg = CandyRules::PerEgg(SpeciesCatalog::AllBiomeCount - 1);
    AddNote(L.T("quillnap.booth.where",
                {N(firstEgg), N(lastEgg), N(HeadRules::CandyMin), N(HeadRules::CandyMax), N(PumpkinCollection::Candy)})).Style().MarginTop(8);
}

void EggBoothPanel::Refresh(const EggAgent& me, const EggRunner& room)
{
    const FarmNet& farm = me.Farm;
    const bool here = Stands(&EggLocalControls::AtTicketBooth), loaded = FarmIn(me, room);
    if (_drawn.Changed({farm.Candy, farm.Tickets, here, loaded}))
        ShowFarm(farm, here, loaded);
    ShowTrain(room);
    ShowWayBack(room);
}

void EggBoothPanel::ShowFarm(const FarmNet& farm, bool here, bool loaded)
{
    const bool enough = farm.CanBuyTicket(), hasRoom = farm.Tickets < FarmRules::MaxItems;
    _candy.SetText(L.T("quillnap.booth.candy", {N(farm.Candy)}));
    // Names what is missing: at a price of 10 and with 4 candy it says 6, and the button stays
    // disabled.
    _buy.SetText(enough ? L.T("quillnap.booth.buy", {N(TicketPrice)}) : L.T("quillnap.booth.buy_short", {N(TicketPrice - farm.Candy)}));
    _buy.SetEnabled(enough && hasRoom && here && loaded);
    _tickets.SetText(farm.HasTicket() ? L.T("quillnap.booth.tickets", {N(farm.Tickets)}) : L.T("quillnap.booth.no_tickets"));
    // One reason at a time: the place, then a full stock, then the loading farm. Missing candy is
    // not among them, because the button itself tells it.
    Say(_note, !here || !hasRoom || !loaded,
        !here ? "quillnap.booth.need_here" : !hasRoom ? "quillnap.booth.max" : "quillnap.result.farmloading");
}

void EggBoothPanel::ShowTrain(const EggRunner& room)
{
    const double now = room.ServerNow(), wait = TrainBoardsIn(room.Train, now, TrainRules::DimensionStation);
    const bool boards = wait <= 0.0;
    // While the train boards, this is the time left to get on; otherwise it is the time until
    // boarding begins.
    const int64_t seconds = Whole(boards ? room.Train->BoardingLeft(now) : wait);
    if (!_drawnTrain.Changed({room.HasBegun(), boards, seconds}))
        return;
    // The second time is the departure, for a train that does not board yet: 40 seconds of waiting
    // and 30 of boarding make 70.
    Say(_when, room.HasBegun(), boards ? "quillnap.booth.boarding" : "quillnap.booth.next",
        {Clock(L, seconds), Clock(L, seconds + TrainSchedule::BoardSeconds)});
}

/// And what happens in the valley meanwhile: with the train that the player can still get, not the one that has left.
void EggBoothPanel::ShowWayBack(const EggRunner& room)
{
    // The wait is worked out on the server's clock but is only a length of time, so adding it to
    // `now` gives a moment on the room's own clock, which Misses is asked with.
    const double now = room.Elapsed(), boards = now + TrainBoardsIn(room.Train, room.ServerNow(), TrainRules::DimensionStation);
    const ExpressWarning::Overlap ride = ExpressWarning::Misses(boards, room.TrainShift());
    // Turns moments into seconds from now. The max gives 0 for something that has already begun.
    const EggRunner::Missed missed{ride.Missed, ride.BackAt - now, std::max(0.0, ride.FirstAt - now)};
    // Converting infinity to an integer is undefined, so 0 takes its place in the comparison;
    // `missed` itself keeps the infinite value for the text.
    const int64_t first = std::isfinite(missed.FirstIn) ? Whole(missed.FirstIn) : 0;
    if (!_drawnBack.Changed({room.HasBegun(), Whole(missed.BackIn), missed.What, first}))
        return;
    const std::string what = TrainMissText(L, missed, false);
    Say(_back, room.HasBegun(), "quillnap.booth.back", {Clock(L, missed.BackIn)});
    Say(_miss, room.HasBegun() && !what.empty(), "quillnap.booth.miss", {what});
}

}
