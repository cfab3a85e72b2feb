/*
 * Works out what the train means for the player right now, and words it. Of looks first at whether
 * they are aboard, then at the space they are in, and stores a state with its seconds, direction
 * and missed events. Values flattens that into numbers, so a change can be seen without writing
 * text. Each state has words in Line or in Pin but not in both: waiting in the dimension and being
 * out of reach go to Line, the rest to Pin.
 */
#include "games/quillnap/hud/TrainNews.h"

#include "games/quillnap/logic/economy/SpeedCurve.h"
#include "games/quillnap/texts/Reckoning.h"
#include "games/quillnap/texts/StatusLines.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int AtDoor = 4, AtPortal = 3;        ///< Metres from which no arrow is needed any more.
constexpr double ReachSlack = 1.1, SureReach = 40.0;

/// Whether the player gets there before the doors shut.
bool CanReach(const HudMoment& m, int metres, int seconds)
{
    // The slack forgives a slightly longer way, and up to 40 metres count as reachable at any
    // speed. At 5 metres per second, 10 seconds reach 55 metres; 4 seconds give 22, which is
    // raised to 40.
    return std::max(SpeedCurve::MetresPerSecond(m.Me.SpeedStat) * seconds * ReachSlack, SureReach) >= metres;
}

TrainNews Riding(const HudMoment& m)
{
    using Is = TrainNews::Is;
    const TrainNet& train = m.Room.Train;
    const TrainStage stage = train.StageAt(m.Now);
    if (stage == TrainStage::Out || stage == TrainStage::Back)
        return {stage == TrainStage::Out ? Is::RidesOut : Is::RidesBack, WholeSeconds(EggHudFormat::TrainArrivesIn(train, m.Now))};
    TrainNews news{Is::Aboard, WholeSeconds(train.BoardingLeft(m.Now))};
    // What the ride would miss is told just before leaving the dimension, not when boarding for
    // the way home.
    if (m.Room.TrainBoardingStation() == TrainRules::DimensionStation)
        news.Missed = m.Room.TrainMisses();
    return news;
}

TrainNews AtHollow(const HudMoment& m, double boardsIn)
{
    using Is = TrainNews::Is;
    // While the train is away the arrow leads to the portal, not to the train's door. An empty Way
    // means close enough to need no arrow, and -1 that there is no departure to tell.
    if (boardsIn > 0.0)
        return {Is::HomeAwaited, WholeSeconds(boardsIn), -1, m.Seen.Ways.Portal.Metres < AtPortal ? Way() : m.Seen.Ways.Portal};
    const Way& door = m.Seen.Ways.TrainDoor;
    return {Is::BoardsForHome, WholeSeconds(m.Room.Train->BoardingLeft(m.Now)), -1, door.Metres > AtDoor ? door : Way()};
}

TrainNews AtDimension(const HudMoment& m, double boardsIn)
{
    using Is = TrainNews::Is;
    const TrainNet& train = m.Room.Train;
    if (boardsIn > 0.0)
        return {Is::Awaited, WholeSeconds(boardsIn), m.Touch ? -1 : WholeSeconds(train.SecondsToDeparture(m.Now))};
    // Starts as out of reach and is raised to a better state below, once the door can be reached
    // in time and the player has a ticket or can buy one. At the door itself To stays empty, which
    // counts as reached.
    TrainNews news{Is::OutOfReach, WholeSeconds(train.BoardingLeft(m.Now))};
    const Way& door = m.Seen.Ways.TrainDoor;
    if (door.Metres > AtDoor)
        news.To = door;
    if ((news.To && !CanReach(m, door.Metres, news.Seconds)) || (!m.Farm.HasTicket() && !m.Farm.CanBuyTicket()))
        return news;
    news.State = m.Farm.HasTicket() ? Is::Boards : Is::NeedsTicket;
    news.Missed = m.Room.TrainMisses();
    return news;
}

}

TrainNews TrainNews::Of(const HudMoment& m)
{
    // Comes before all else, so the train's times are not asked for until the room has begun.
    if (!m.Room.HasBegun())
        return {};
    if (m.Me.OnTrain())
        return Riding(m);
    const auto boardsIn = [&m](int station) { return EggHudFormat::TrainBoardsIn(m.Room.Train, m.Now, station); };
    switch (m.Space)
    {
    case EggSpace::Dimension: return AtDimension(m, boardsIn(TrainRules::DimensionStation));
    case EggSpace::Hollow: return AtHollow(m, boardsIn(TrainRules::HollowStation));
    case EggSpace::Main: break;
    }
    return {};
}

HudText::Values TrainNews::Values() const
{
    const EggRunner::Missed missed = Missed.value_or(EggRunner::Missed());
    // The -1 tells nothing missed apart from something missed that is back in 0 seconds.
    return {static_cast<int64_t>(State), Seconds, LeavesIn, To.Sector, To.Metres, Missed ? WholeSeconds(missed.BackIn) : -1,
            static_cast<int64_t>(missed.What), WholeSeconds(missed.FirstIn)};
}

std::string TrainNews::Line(const HudMoment& m) const
{
    if (State == Is::OutOfReach)
        return m.T("quillnap.train_line_boarding", {m.Time(Seconds)});
    if (State != Is::Awaited)
        return {};
    const std::string comes = EggHudFormat::Clock(m.L, Seconds);
    // A negative LeavesIn, as on touch screens, picks the shorter text without the departure.
    return LeavesIn < 0 ? m.T("quillnap.train_line", {comes})
                        : m.T("quillnap.train_line_leaves", {comes, EggHudFormat::Clock(m.L, LeavesIn)});
}

std::string TrainNews::Pin(const HudMoment& m) const
{
    std::string text;
    switch (State)
    {
    case Is::RidesOut: text = m.T("quillnap.pin.train_out", {m.Time(Seconds)}); break;
    case Is::RidesBack: text = m.T("quillnap.pin.train_home", {m.Time(Seconds)}); break;
    case Is::Aboard: text = m.T("quillnap.pin.train_aboard", {m.Time(Seconds)}); break;
    case Is::Boards: text = m.TimeAndWay("quillnap.pin.train_board", "quillnap.pin.train_board_here", Seconds, To); break;
    case Is::NeedsTicket: text = m.T("quillnap.pin.train_ticket", {m.Time(Seconds), TrainRules::TicketPrice}); break;
    case Is::BoardsForHome: text = m.TimeAndWay("quillnap.pin.train_back", "quillnap.pin.train_back_here", Seconds, To); break;
    case Is::HomeAwaited:
        text = To ? m.T("quillnap.pin.hollow_way", {EggHudFormat::Clock(m.L, Seconds), To.Arrow(), To.Metres})
                  : m.T("quillnap.pin.hollow_way_here", {EggHudFormat::Clock(m.L, Seconds)});
        break;
    case Is::Nothing:
    case Is::OutOfReach:
    case Is::Awaited: return {};
    }
    if (!Missed)
        return text;
    // An infinite wait has no time to tell: it counts as now.
    EggRunner::Missed missed = *Missed;
    // Rounded up, so that 12.3 seconds read as 13 and a wait is not shown as over too early.
    missed.FirstIn = std::isfinite(missed.FirstIn) ? std::ceil(missed.FirstIn) : 0.0;
    return m.Joined({text, m.T("quillnap.train_back_in", {EggHudFormat::Clock(m.L, std::ceil(Missed->BackIn))}),
                                      EggHudFormat::TrainMissText(m.L, missed, m.Touch)});
}

}
