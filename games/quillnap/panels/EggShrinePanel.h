#pragma once

#include <tuple>

#include "games/quillnap/panels/EggPanel.h"

namespace Zuvo::Games::Quillnap
{

/// The forest's shrine makes essences of butterflies.
class EggShrinePanel final : public EggPanel
{
public:
    explicit EggShrinePanel(EggPanels& panels);

    void Refresh(const EggAgent& me, const EggRunner& room) override;

private:
    void ShowFarm(const FarmNet& farm, bool here, bool hasRoom);

    Label& _butterflies;
    Button& _trade;
    Label &_note, &_essences, &_bloom, &_net, &_where;

    /// Butterflies, essences, tree, net, whether here, whether the farm is.
    EggShown<std::tuple<int, int, int, bool, bool, bool>> _drawn;
    EggShown<std::pair<bool, int64_t>> _drawnBloom;
};

}
