#pragma once

#include <tuple>

#include "games/quillnap/panels/EggPanel.h"

namespace Zuvo::Games::Quillnap
{

/// Takes the samples that shot drones leave.
class EggExperimentShopPanel final : public EggPanel
{
public:
    explicit EggExperimentShopPanel(EggPanels& panels);

    void Refresh(const EggAgent& me, const EggRunner& room) override;

private:
    void ShowSamples(const FarmNet& farm, const EggRunner& room);
    void ShowMech(const EggRunner& room);
    std::string TextOf(ExperimentItem item, bool inStock, int64_t restock) const;
    std::string ExtinctList() const;

    Label &_samples, &_mech;
    std::vector<Button*> _wares;    ///< By `ExperimentItem`.
    Label &_note, &_held;

    EggShown<std::tuple<int, RaidStage, int64_t>> _drawnSamples;
    EggShown<std::pair<int, int64_t>> _drawnMech;    ///< Its arena or -1, seconds until it comes.
    /// Samples, speed boosters, luck boosters, serums, seconds until the next Experiment 001, whether an incubator is free, whether here.
    EggShown<std::tuple<int, int, int, int, int64_t, bool, bool>> _drawn;
};

}
