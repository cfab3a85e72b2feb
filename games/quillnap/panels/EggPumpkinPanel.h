#pragma once

#include <tuple>

#include "games/quillnap/panels/EggBannerBlock.h"

namespace Zuvo::Games::Quillnap
{

/// The giant pumpkin of the hollow sells its egg for candy.
class EggPumpkinPanel final : public EggPanel
{
public:
    explicit EggPumpkinPanel(EggPanels& panels);

    void Refresh(const EggAgent& me, const EggRunner& room) override;

private:
    void ShowTrain(const EggRunner& room);

    Label& _candy;
    Button& _buy;
    Label& _note;
    std::vector<SpeciesOdds> _odds;
    Label& _train;

    EggShown<std::tuple<int, bool, bool, bool>> _drawn;    ///< Candy, whether here, whether the farm is, whether an incubator is free.
    EggShown<IndexNet> _drawnOdds;
    EggShown<std::tuple<bool, bool, int64_t>> _drawnTrain;    ///< Whether it runs, whether it boards, seconds.
};

}
