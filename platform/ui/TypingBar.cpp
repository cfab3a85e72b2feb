#include "platform/ui/TypingBar.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/ui/Panel.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Loc.h"
#include "platform/logic/ChatText.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{

namespace
{

TextField* FieldAround(Element* element)
{
    while (element && element->Kind() != ElementKind::TextField)
        element = element->Parent();
    return static_cast<TextField*>(element);
}

TextField* FocusedField(const Panel* panel)
{
    return panel ? FieldAround(panel->Focused()) : nullptr;
}

/// All that can be typed into in the same screen or dialog, the field itself among them.
std::vector<TextField*> FieldsBeside(TextField& field)
{
    std::vector<TextField*> fields;
    if (!field.GetPanel())
        return fields;
    const Element* top = &field;
    while (top->Parent() && top->Parent()->Parent() && !top->Parent()->Parent()->IsPanelRoot())
        top = top->Parent();
    const Element* layer = top->Parent();
    if (!layer || (layer->Name != "screens" && layer->Name != "modals"))
        return fields;
    top->FindAll(fields);
    std::erase_if(fields, [&](const TextField* found) { return found != &field && !(found->IsEnabled() && found->IsShown()); });
    return fields;
}

/// Tab goes on to the next field, with Shift to the one before, and round at the end.
void OnTab(UiEvent& event)
{
    TextField* field = event.Which == Key::Tab ? FieldAround(event.Target) : nullptr;
    if (!field)
        return;
    const std::vector<TextField*> fields = FieldsBeside(*field);
    const auto here = static_cast<size_t>(std::ranges::find(fields, field) - fields.begin()), count = fields.size();
    if (here < count)
        fields[(here + (event.Shift ? count - 1 : 1)) % count]->Focus();
}

}

bool TypingBar::IsNeeded()
{
    return Device::IsMobile() || LaunchArgs::Has("-zuvo-touch-ui");
}

TypingBar::TypingBar(Element& layer) : _layer(layer), _bar(layer.Add(Ui::Panel("typing-bar"))), _row(_bar.Add(Ui::Row()))
{
    Element& texts = _row.Add(Ui::Column("grow"));
    _name = &texts.Add(Ui::Label("", "muted", "small"));
    _text = &texts.Add(Ui::Label("", "typing-bar__text"));
    _text->Style().WhiteSpace(WhiteSpace::Normal);
    _hint = &texts.Add(Ui::Label("", "typing-bar__hint"));

    const auto next = [this]
    {
        if (TextField* field = _field ? NextField(*_field) : nullptr)
            field->Focus();
    };
    _next = &_row.Add(Ui::Button("Next", next, "btn--ghost", "btn--compact"));
    _done = &_row.Add(Ui::Button("OK", [this] { End(); }, "btn--primary", "btn--compact"));
    layer.Parent()->On(UiEventKind::KeyDown, OnTab);
    _next->SetFocusable(false);
    _done->SetFocusable(false);
    Ui::Toggle(_bar, false);
    ShowHint();
}

void TypingBar::Update()
{
    if (!IsNeeded())
        return;
    TextField* field = FocusedField(_layer.GetPanel());
    // The field itself may be gone, with its whole screen.
    if (const bool typing = field != nullptr; std::exchange(_typing, typing) != typing || _field != field)
    {
        _field = field;
        Ui::Toggle(_bar, field != nullptr);
        ShowHint();
        if (field)
            Begin(*field);
    }
    if (!field)
        return;

    ScreenKeyboard* keyboard = field->Keyboard();
    if (keyboard && keyboard->IsOpen() && !std::exchange(_caretPlaced, true))
        keyboard->Select(CodePointCount(field->Value()), 0);
    else if (keyboard && !keyboard->IsOpen() && _caretPlaced)
    {
        End();    // The phone closed its keyboard, as it does itself with the back key.
        return;
    }

    const std::string& value = field->Value();
    if (value.empty())
        _text->SetText(" ");    // keeps the line's height
    else if (!field->IsPassword())
        _text->SetText(Logic::ChatText::Directed(value));
    else
    {
        std::string bullets;
        for (size_t i = CodePointCount(value); i > 0; --i)
            bullets += "•";
        _text->SetText(bullets);
    }
}

void TypingBar::Begin(TextField& field)
{
    _caretPlaced = false;
    _name->SetText(field.Placeholder().empty() ? field.Title : field.Placeholder());
    if (const App* app = App::Instance())
    {
        _next->SetText(app->Loc.T("common.next"));
        _done->SetText(app->Loc.T("common.done"));
    }
    // Unlike screens the bar outlives a change of language.
    _row.ToggleClass("row--rtl", !Ui::RowDirection().empty());
    Ui::Toggle(*_next, NextField(field) != nullptr);
}

TextField* TypingBar::NextField(TextField& field)
{
    const std::vector<TextField*> fields = FieldsBeside(field);
    const auto here = std::ranges::find(fields, &field);
    return here == fields.end() || here + 1 == fields.end() ? nullptr : here[1];
}

bool TypingBar::End()
{
    TextField* field = FocusedField(_layer.GetPanel());
    if (!field)
        return false;
    field->GetPanel()->SetFocus(nullptr);    // closes the keyboard too
    return true;
}

void TypingBar::SetHint(TextField& field, std::string_view text, bool ok)
{
    if (!text.empty())
    {
        _hintField = field;
        _hintText = text;
        _hintOk = ok;
    }
    else if (_hintField == &field)
        _hintField = nullptr;
    ShowHint();
}

void TypingBar::ShowHint()
{
    const bool shown = _field && _hintField == _field;
    Ui::Toggle(*_hint, shown);
    if (!shown)
        return;
    _hint->SetText(_hintText);
    _hint->ToggleClass("name-check--free", _hintOk);
    _hint->ToggleClass("name-check--bad", !_hintOk);
}

}
