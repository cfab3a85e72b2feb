#pragma once

#include <tuple>

#include "games/quillnap/panels/pen/PenRow.h"

namespace Zuvo::Games::Quillnap
{

/// Pets that carry the player.
class PenMounts
{
public:
    explicit PenMounts(EggPanel& panel);

    void Refresh(const EggAgent& me, const EggRunner& room);

private:
    void Build(const std::vector<PetNet>& mounts, int ridden, int chosen);

    EggPanel& _panel;
    Label& _title;
    Element& _list;
    Label &_lockout, &_note;
    EggShown<std::tuple<std::vector<PetNet>, int, int>> _drawn;    ///< Mounts, the one that is ridden, the one that comes next.
    EggShown<int64_t> _drawnLockout;
};

}
