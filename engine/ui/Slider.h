#pragma once

#include "engine/ui/Element.h"

namespace Zuvo
{

/// Chooses a number between two ends by dragging. A finger's drag up or down scrolls what the slider lies in, and its tap goes
/// straight to a value.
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
    void Follow(const UiEvent& event);

    std::shared_ptr<Element> _fill;
    std::shared_ptr<Element> _thumb;
    float _low;
    float _high;
    float _value;
    int _pointer = -1;
    bool _waits = false;       // for the finger's direction
    Vec2 _pressedAt{0.0f};
};

}
