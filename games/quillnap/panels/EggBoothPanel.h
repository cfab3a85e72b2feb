#pragma once

#include <tuple>

#include "games/quillnap/panels/EggPanel.h"

namespace Zuvo::Games::Quillnap
{

/// Tickets for the phantom express, and its timetable.
class EggBoothPanel final : public EggPanel
{
public:
    explicit EggBoothPanel(EggPanels& panels);

    void Refresh(const EggAgent& me, const EggRunner& room) override;

private:
    void ShowFarm(const FarmNet& farm, bool here, bool loaded);
    void ShowTrain(const EggRunner& room);
    void ShowWayBack(const EggRunner& room);

    Label& _candy;
    Button& _buy;
    Label &_note, &_tickets, &_when, &_back, &_miss;

    EggShown<std::tuple<int, int, bool, bool>> _drawn;        ///< Candy, tickets, whether here, whether the farm is.
    EggShown<std::tuple<bool, bool, int64_t>> _drawnTrain;    ///< Whether it runs, whether it boards, seconds.
    /// Whether it runs, seconds until it is back, what is missed, and in how many seconds.
    EggShown<std::tuple<bool, int64_t, ExpressMiss, int64_t>> _drawnBack;
};

}
