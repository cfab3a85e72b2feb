#pragma once

#include "games/scp/hud/ScpMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Scp
{

/// What comes over the eyes: fear, frost, dots, goggles, closed lids, the inside of a wardrobe.
class Veils
{
public:
    static constexpr int DotCount = 44;
    static constexpr float FearPace = 0.8f;    ///< Share of its whole strength that it gains in a second.

    Veils(Element& hud, const ScpWords& say);

    /// Each frame. `danger` 0..1; `blinkedAt` by the world's clock.
    void Update(const ScpMoment& m, float danger, double blinkedAt, float seconds);
    /// When the results come.
    void Lift();

private:
    void ShowDots(int level);

    Element& _dark;
    Element& _frost;
    Element& _dots;
    Element& _goggles;
    Element& _lids;
    Element& _wardrobe;
    std::vector<std::pair<Element*, float>> _eyeDots;    ///< With their sizes.
    float _fear = 0;
};

}
