#pragma once

#include <string>

#include "engine/ui/Element.h"
#include "engine/ui/ShapedText.h"

namespace Zuvo
{

/// Where the glyphs of a text lie, ready to be drawn again and again.
struct TextQuads;

/// Whatever shows a text of its own: labels and buttons. The text is shown as it is, markup too.
class TextElement : public Element
{
public:
    using Element::Element;
    ~TextElement() override;

    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);

    /// The size of some text in this element's font, in panel units; wrapped to a width, if one is given.
    Vec2 MeasureText(std::string_view text, float width = std::numeric_limits<float>::infinity());

    /// The text, shaped in its present style.
    const ShapedText& Shape();
    /// From the left of the content box to a line that leaves `room`. One that is too long begins where reading begins.
    float Indent(float room) const;
    Vec2 MeasureContent(float width) override;
    float NarrowestContent() override;

protected:
    void StyleChanged(bool shape) override;
    void DrawContent(DrawBuilder& builder) override;
    /// From the top of the content box to the text, when there is room left.
    virtual float Lead(float /*room*/) const { return 0.0f; }

private:
    friend class DrawBuilder;

    Vec2 SizeOf(const ShapedText& shape, float width) const;

    std::string _text;
    ShapedText _shape;
    bool _shaped = false;
    std::unique_ptr<TextQuads> _quads;
};

class Label final : public TextElement
{
public:
    explicit Label(std::string_view text = {}, std::initializer_list<std::string_view> classes = {});

    ElementKind Kind() const override { return ElementKind::Label; }
};

/// Takes clicks and keeps them: what lies above it never sees them. Its text stands in the middle of its height.
class Button final : public TextElement
{
public:
    explicit Button(std::string_view text = {}, std::function<void()> click = nullptr,
                    std::initializer_list<std::string_view> classes = {});

    ElementKind Kind() const override { return ElementKind::Button; }

protected:
    void React(UiEvent& event) override;
    float Lead(float room) const override { return room * 0.5f; }

private:
    std::function<void()> _click;
};

}
