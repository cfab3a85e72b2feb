#pragma once

#include "engine/ui/Element.h"

namespace Zuvo
{

/// Chooses a number between two ends by dragging.
class Slider final : public Element
{
public:
    Slider(float low, float high, float value);

    /// Old and new value, at every step of a drag.
    Event<float, float> ValueChanged;

    float Value() const { return _value; }
    void SetValue(float value);

    ElementKind Kind() const override { return ElementKind::Slider; }

protected:
    void React(UiEvent& event) override;

private:
    void ShowValue();

    std::shared_ptr<Element> _fill;
    std::shared_ptr<Element> _thumb;
    float _low;
    float _high;
    float _value;
    int _pointer = -1;
};

}
