#pragma once

#include "engine/ui/Label.h"

namespace Zuvo
{

/// A check box with its text.
class Toggle final : public Element
{
public:
    explicit Toggle(std::string_view text = {}, bool value = false);

    /// Old and new value.
    Event<bool, bool> ValueChanged;

    bool Value() const { return _value; }
    void SetValue(bool value);
    const std::string& Text() const { return _text->Text(); }
    void SetText(std::string_view text) { _text->SetText(text); }

    ElementKind Kind() const override { return ElementKind::Toggle; }

protected:
    void React(UiEvent& event) override;
    void StyleChanged(bool shape) override;

private:
    std::shared_ptr<Label> _text;
    bool _value = false;
};

}
