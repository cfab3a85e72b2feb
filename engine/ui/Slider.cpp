#include "engine/ui/Slider.h"

#include "engine/ui/Panel.h"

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

void Slider::Follow(const UiEvent& event)
{
    const float thumb = _thumb->Layout().Width, room = Layout().Width - thumb;
    if (room > 0.0f)
        SetValue(Lerp(_low, _high, (event.Local().x - thumb * 0.5f) / room));
}

void Slider::React(UiEvent& event)
{
    const bool isMine = event.Pointer >= 0 && event.Pointer == _pointer;
    switch (event.What)
    {
    case UiEventKind::PointerDown:
        if ((_pointer >= 0 && !_waits) || !IsEnabled())
            return;
        _pointer = event.Pointer;
        _pressedAt = event.Position;
        _waits = event.Pointer != 0;
        if (_waits)
            return;    // The press goes on to the view that may scroll.
        Capture(event.Pointer);
        Follow(event);
        event.Stop();
        break;

    case UiEventKind::PointerMove:
        if (!isMine)
            return;
        if (_waits)
        {
            const Vec2 way = glm::abs(event.Position - _pressedAt);
            if (way.x < way.y || glm::length(way) <= Panel::PanAfter)
                return;
            _waits = false;
            Capture(event.Pointer);
        }
        Follow(event);
        event.Stop();
        break;

    case UiEventKind::PointerUp:
        if (isMine && _waits && glm::distance(event.Position, _pressedAt) <= Panel::PanAfter)
            Follow(event);
        [[fallthrough]];
    case UiEventKind::PointerCancel:
    case UiEventKind::CaptureLost:
        if (isMine)
            _pointer = -1;
        break;

    case UiEventKind::PointerLeave:
        if (isMine && _waits)
            _pointer = -1;
        break;

    default:
        break;
    }
}

}
