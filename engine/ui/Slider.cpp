#include "engine/ui/Slider.h"

namespace Zuvo
{

Slider::Slider(float low, float high, float value)
    : Element({"slider"}),
      _fill(std::make_shared<Element>()),
      _thumb(std::make_shared<Element>()),
      _low(low),
      _high(high),
      _value(std::clamp(value, low, high))
{
    AddPart(*this, std::make_shared<Element>(), "slider__track");
    AddPart(*this, _fill, "slider__fill");
    AddPart(*this, _thumb, "slider__thumb");
    _fill->Style().Left(0);
    ShowValue();
}

void Slider::SetValue(float value)
{
    value = std::clamp(value, _low, _high);
    if (value == _value)
        return;
    const float old = std::exchange(_value, value);
    ShowValue();
    ValueChanged.Raise(old, value);
}

/// The thumb stays inside: at the right end it stands left of it by its own width.
void Slider::ShowValue()
{
    const float share = InverseLerp(_low, _high, _value) * 100.0f;
    _fill->Style().Width(Percent(share));
    _thumb->Style().Left(Percent(share)).Translate(Percent(-share), 0);
}

void Slider::React(UiEvent& event)
{
    const bool begins = event.What == UiEventKind::PointerDown && _pointer < 0 && IsEnabled();
    if (begins)
    {
        _pointer = event.Pointer;
        Capture(event.Pointer);
    }
    if (event.Pointer != _pointer || _pointer < 0)
        return;
    if (begins || event.What == UiEventKind::PointerMove)
    {
        const float thumb = _thumb->Layout().Width, room = Layout().Width - thumb;
        if (room > 0.0f)
            SetValue(Lerp(_low, _high, (event.Local().x - thumb * 0.5f) / room));
        event.Stop();
    }
    if (event.What == UiEventKind::PointerUp || event.What == UiEventKind::PointerCancel || event.What == UiEventKind::CaptureLost)
        _pointer = -1;
}

}
