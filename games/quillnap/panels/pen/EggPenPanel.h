#pragma once

#include "games/quillnap/panels/pen/PenIncubators.h"
#include "games/quillnap/panels/pen/PenItems.h"
#include "games/quillnap/panels/pen/PenMounts.h"
#include "games/quillnap/panels/pen/PenPets.h"

namespace Zuvo::Games::Quillnap
{

/// All that the player owns: eggs, things, mounts and pets. It opens anywhere; what can be done depends on the place.
class EggPenPanel final : public EggPanel
{
public:
    explicit EggPenPanel(EggPanels& panels);

    void Refresh(const EggAgent& me, const EggRunner& room) override;
    void Closed() override;

private:
    PenIncubators _incubators;
    PenItems _items;
    PenMounts _mounts;
    PenPets _pets;
    Label &_whereToSell, &_whereToFuse;
};

}
