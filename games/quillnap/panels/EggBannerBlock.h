#pragma once

#include <array>
#include <tuple>

#include "games/quillnap/panels/EggPanel.h"

namespace Zuvo::Games::Quillnap
{

/// A species, its chance to hatch, and whether the player has found it already.
class SpeciesOdds
{
public:
    SpeciesOdds(const EggPanel& panel, Element& list);
    void Show(const Species& species, double chance, bool found);

private:
    const EggPanel& _panel;
    Element& _box;
    PetPortrait& _face;
    Label& _text;
};

/// What rift eggs or lab eggs hold at present, and for how long.
class EggBannerBlock
{
public:
    enum class Of : uint8_t { Rift, Lab };

    EggBannerBlock(EggPanel& panel, Of kind);
    void Refresh(const EggAgent& me, const EggRunner& room);

private:
    EggPanel& _panel;
    const Of _kind;
    Label& _head;
    std::vector<SpeciesOdds> _odds;
    EggShown<std::pair<int, int64_t>> _drawnHead;      ///< Banner, seconds left.
    EggShown<std::pair<int, IndexNet>> _drawnOdds;
};

}
