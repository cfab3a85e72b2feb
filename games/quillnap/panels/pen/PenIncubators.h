#pragma once

#include <tuple>

#include "games/quillnap/panels/SecondTap.h"
#include "games/quillnap/panels/pen/PenRow.h"

namespace Zuvo::Games::Quillnap
{

/// The farm's eggs, one row for each incubator.
class PenIncubators
{
public:
    explicit PenIncubators(EggPanel& panel);

    void Refresh(const EggAgent& me, const EggRunner& room, bool home);
    void Forget();

private:
    struct Row
    {
        PenRow Look;
        Button &Hatch, &Luminous;
        EggShown<std::tuple<IncubatorNet, int64_t, bool>> Drawn;    ///< The egg, its seconds, whether the place is the sakura one.
    };

    void AddRow(int slot);
    /// What hatches from the last one jumps out behind the panel, and often behind the player.
    void LookAt(const EggAgent& me, int slot) const;
    void ShowEgg(Row& row, int slot, const IncubatorNet& egg, int64_t seconds, bool sakura) const;
    std::string TextOf(int slot, const IncubatorNet& egg, int64_t seconds, bool sakura) const;

    EggPanel& _panel;
    Label& _title;
    Element& _list;
    Label& _note;
    std::vector<Row> _rows;
    SecondTap<int> _makesLuminous;
    std::optional<int> _hatches;    ///< The incubator whose egg was woken last.
    EggShown<std::pair<int, int>> _drawnTitle;
};

}
