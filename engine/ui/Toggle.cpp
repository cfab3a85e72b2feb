#include "engine/ui/Toggle.h"

namespace Zuvo
{

Toggle::Toggle(std::string_view text, bool value) : Element({"toggle"}), _text(std::make_shared<Label>(text))
{
    const auto box = std::make_shared<Element>();
    AddPart(*this, box, "toggle__box");
    AddPart(*box, std::make_shared<Element>(), "toggle__mark");
    AddPart(*this, _text, "toggle__text");
    SetFocusable(true);
    SetValue(value);
}

void Toggle::SetValue(bool value)
{
    if (value == _value)
        return;
    _value = value;
    SetState(ElementState::Checked, value);
    ValueChanged.Raise(!value, value);
}

void Toggle::React(UiEvent& event)
{
    if (event.What != UiEventKind::Click)
        return;
    event.Stop();
    SetValue(!_value);
}

/// The box stands where the text begins.
void Toggle::StyleChanged(bool shape)
{
    if (shape)
        Style().FlexDirection(Resolved().Direction == TextDirection::RightToLeft ? FlexDirection::RowReverse : FlexDirection::Row);
}

}
