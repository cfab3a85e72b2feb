#pragma once

#include "engine/ui/Element.h"

namespace Zuvo
{

/// Shows a part of its content, which may be larger than the view. Children go into the content, and so do classes and sizes
/// that are meant for it. Fingers, the mouse and the wheel scroll it.
class ScrollView final : public Element
{
public:
    enum class Way
    {
        Vertical,
        Both
    };

    explicit ScrollView(std::initializer_list<std::string_view> classes = {}, Way way = Way::Vertical);

    ElementKind Kind() const override { return ElementKind::ScrollView; }

    Element& ContentBox() const { return *_content; }

    /// How far the content's corner lies outside. May be asked for at any time, also before there is content: the next
    /// layout brings it into what is possible then.
    const Vec2& Offset() const { return _offset; }
    void SetOffset(const Vec2& offset);
    void ScrollToEnd() { SetOffset({_offset.x, 1e9f}); }
    /// Until it is in sight, in all views around it as well.
    void ScrollTo(Element& element);
    /// The largest offset.
    Vec2 Range() const;

protected:
    friend class Panel;

    Element& Content() override { return *_content; }
    void React(UiEvent& event) override;
    void Settle() override;
    bool Advance(float seconds) override;

private:
    bool CanPan(const Vec2& way, bool further) const;
    void BeginPan(int pointer, const Vec2& position);

    std::shared_ptr<Element> _content;
    std::shared_ptr<Element> _scroller;
    std::shared_ptr<Element> _thumb;
    Way _way;
    Vec2 _offset{0.0f};
    Ref<Element> _target;

    int _pointer = -1;              // that pans
    Vec2 _grip{0.0f};               // the content's place under it
    Vec2 _lastOffset{0.0f};
    Vec2 _speed{0.0f};              // units a second
};

}
