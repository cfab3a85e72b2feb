#include "engine/ui/Label.h"

#include "engine/ui/DrawBuilder.h"
#include "engine/ui/Panel.h"

namespace Zuvo
{

TextElement::~TextElement() = default;

void TextElement::SetText(std::string_view text)
{
    if (_text == text)
        return;
    _text = text;
    _shaped = false;
    _quads.reset();
    MarkLayout();
    RedrawPanel();
}

void TextElement::StyleChanged(bool shape)
{
    if (!shape)
        return;
    _shaped = false;
    _quads.reset();
    if (!_text.empty())
        MarkLayout();
}

const ShapedText& TextElement::Shape()
{
    if (!std::exchange(_shaped, true))
        _shape.Shape(_text, Resolved().Bold != 0, Resolved().Direction);
    return _shape;
}

float TextElement::Indent(float room) const
{
    const ResolvedStyle& s = Resolved();
    const bool right = room < -0.01f ? s.Direction == TextDirection::RightToLeft : s.Alignment == TextAlign::Right;
    return s.Alignment == TextAlign::Center ? room * 0.5f : right ? room : 0.0f;
}

Vec2 TextElement::SizeOf(const ShapedText& shape, float width) const
{
    static std::vector<ShapedText::Line> lines;
    const float size = Resolved().FontSize;
    if (width < shape.Widest() * size)
        shape.Wrap(width / size, lines);
    else
        shape.Lines(lines);
    float widest = 0.0f;
    for (const ShapedText::Line& line : lines)
        widest = std::max(widest, line.Width);
    return Vec2(widest, static_cast<float>(lines.size()) * Fonts::LineHeight) * size;
}

Vec2 TextElement::MeasureText(std::string_view text, float width)
{
    if (text.empty())
        return Vec2(0.0f);
    if (GetPanel())
        GetPanel()->ResolveStyles();
    if (text == _text)
        return SizeOf(Shape(), width);
    ShapedText shape;
    shape.Shape(text, Resolved().Bold != 0, Resolved().Direction);
    return SizeOf(shape, width);
}

Vec2 TextElement::MeasureContent(float width)
{
    if (_text.empty())
        return Vec2(0.0f);
    const bool wraps = Resolved().WhiteSpace == WhiteSpace::Normal && !std::isnan(width);
    return SizeOf(Shape(), wraps ? width : std::numeric_limits<float>::infinity());
}

float TextElement::NarrowestContent()
{
    if (_text.empty())
        return 0.0f;
    return (Resolved().WhiteSpace == WhiteSpace::Normal ? Shape().LongestWord() : Shape().Widest()) * Resolved().FontSize;
}

void TextElement::DrawContent(DrawBuilder& builder)
{
    if (!_text.empty())
        builder.DrawText(*this);
}

Label::Label(std::string_view text, std::initializer_list<std::string_view> classes) : TextElement(classes)
{
    SetText(text);
}

Button::Button(std::string_view text, std::function<void()> click, std::initializer_list<std::string_view> classes)
    : TextElement(classes), _click(std::move(click))
{
    SetText(text);
    SetFocusable(true);
}

void Button::React(UiEvent& event)
{
    if (event.What != UiEventKind::Click)
        return;
    event.Stop();
    // The click may throw the button away, and this function's own object with it.
    if (const auto click = _click)
        click();
}

}
