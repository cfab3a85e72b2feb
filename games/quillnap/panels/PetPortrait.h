#pragma once

#include "engine/ui/Element.h"

namespace Zuvo::Games::Quillnap
{

/// The face of a species in the colour of its rarity, as on the valley's boards.
class PetPortrait final : public Element
{
public:
    static constexpr float Side = 44.0f;

    explicit PetPortrait(float side = Side);

    void Show(int species);
    /// The picture for a pet that nobody knows yet.
    void ShowEgg();

private:
    int _cell = -1;
};

}
