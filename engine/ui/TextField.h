#pragma once

#include "base/Text.h"
#include "engine/device/KeyboardKind.h"
#include "engine/ui/Label.h"

namespace Zuvo
{

class TextField;

/// The phone's keyboard on the screen while a field uses it. Text and selection are the field's own.
class ScreenKeyboard
{
public:
    explicit ScreenKeyboard(TextField& field) : _field(field) {}

    /// Phones have one; desktops don't.
    static bool Exists();

    bool IsOpen() const;
    void Close();
    const std::string& Text() const;
    void Select(size_t start, size_t length);

private:
    TextField& _field;
};

/// A line of text to type, or several. Places and lengths count code points.
class TextField final : public Element
{
public:
    explicit TextField(std::string_view placeholder = {}, std::initializer_list<std::string_view> classes = {});

    /// Old and new text, at every edit and whenever code sets another one.
    Event<const std::string&, const std::string&> ValueChanged;

    /// Names the field where it has no placeholder.
    std::string Title;
    /// The keyboard that a phone shows for it. A field that masks its text always gets that for passwords.
    KeyboardKind Expects = KeyboardKind::Text;

    const std::string& Value() const { return _value; }
    void SetValue(std::string_view value) { Change(std::string(value), CodePointCount(value), true); }
    void SetValueSilently(std::string_view value) { Change(std::string(value), CodePointCount(value), false); }

    const std::string& Placeholder() const { return _placeholder->Text(); }
    bool IsPassword() const { return _password; }
    void SetPassword(bool password);
    /// In 16-bit units, as the services count. More can't be typed.
    void SetMaxLength(size_t units) { _maxLength = units; }
    void SetMultiline(bool multiline);

    /// The caret stands behind the last letter selected.
    void Select(size_t start, size_t length);
    size_t Caret() const { return _caret; }

    /// None unless the field has the focus on a device with such a keyboard.
    ScreenKeyboard* Keyboard() const { return _keyboard.get(); }

    ElementKind Kind() const override { return ElementKind::TextField; }

protected:
    void React(UiEvent& event) override;
    void Settle() override;
    bool Advance(float seconds) override;
    void DrawContent(DrawBuilder& builder) override;

private:
    void Change(std::string value, size_t caret, bool tell);
    void Replace(size_t from, size_t to, std::string_view with);
    void ReplaceSelection(std::string_view with) { Replace(std::min(_caret, _anchor), std::max(_caret, _anchor), with); }
    void MoveCaret(size_t place, bool select);
    void HandleKey(UiEvent& event);
    size_t PlaceAt(const Vec2& local) const;
    const std::vector<ShapedText::Line>& Lines() const;
    Vec2 TextOrigin() const;
    float LineLeft(const ShapedText::Line& line) const;
    void ShowTexts();

    std::string _value;
    std::shared_ptr<Element> _view;    // clips a text that is longer than the field
    std::shared_ptr<Label> _input;
    std::shared_ptr<Label> _placeholder;
    std::unique_ptr<ScreenKeyboard> _keyboard;
    size_t _maxLength = 64;
    size_t _caret = 0;
    size_t _anchor = 0;                // the selection's other end
    int _selecting = -1;               // the pointer that does
    float _blink = 0.0f;
    bool _password = false;
    bool _multiline = false;
};

}
