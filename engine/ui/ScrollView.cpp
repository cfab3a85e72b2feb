#include "engine/ui/ScrollView.h"

#include "engine/ui/Panel.h"

namespace Zuvo
{

namespace
{

constexpr float UnitsPerWheelStep = 80.0f;
/// How quickly a flick runs out, a second. At 3 a strong one crosses some four screens.
constexpr float Friction = 3.0f;
/// Slower is standing still, in units a second.
constexpr float StopBelow = 12.0f;
/// A finger on content that still runs faster only stops it. Slower, it hits the button that it is meant for.
constexpr float CatchAbove = 200.0f;

}

ScrollView::ScrollView(std::initializer_list<std::string_view> classes, Way way)
    : Element(classes),
      _content(std::make_shared<Element>()),
      _scroller(std::make_shared<Element>()),
      _thumb(std::make_shared<Element>()),
      _way(way)
{
    Style().Overflow(Overflow::Hidden);
    AddPart(*this, _content, {});
    _content->SetPickable(true);
    _content->Style().FlexShrink(0);
    if (way == Way::Both)
        _content->Style().AlignSelf(Align::Start).MinWidth(Percent(100));
    AddPart(*this, _scroller, "scroller");
    AddPart(*_scroller, _thumb, "scroller__thumb");

    const auto settle = [this](UiEvent&) { SettleLater(); };
    On(UiEventKind::GeometryChanged, settle);
    On(UiEventKind::Attached, settle);
    _content->On(UiEventKind::GeometryChanged, settle);
}

Vec2 ScrollView::Range() const
{
    const Vec2 room = ContentRect().Size(), content = _content->Layout().Size();
    return {_way == Way::Both ? std::max(0.0f, content.x - room.x) : 0.0f, std::max(0.0f, content.y - room.y)};
}

void ScrollView::SetOffset(const Vec2& offset)
{
    _offset = offset;
    SettleLater();
}

void ScrollView::ScrollTo(Element& element)
{
    _target = element;
    SettleLater();
}

void ScrollView::Settle()
{
    // Without a size there is nothing to clamp to yet: the wish stands.
    if (Layout().IsEmpty())
        return;

    const Rect room = ContentRect();
    if (Element* target = std::exchange(_target, nullptr).Get(); target && target->IsWithin(*_content))
    {
        const Rect at = (_content->WorldTransform().Inverse() * target->WorldTransform())
                            .Around({0.0f, 0.0f, target->Layout().Width, target->Layout().Height});
        _offset = glm::max(glm::min(_offset, at.Min()), at.Max() - room.Size());
        for (Element* above = Parent(); above; above = above->Parent())
            if (auto* view = dynamic_cast<ScrollView*>(above))
            {
                view->ScrollTo(*target);
                break;
            }
    }

    const Vec2 range = Range();
    _offset = glm::clamp(_offset, Vec2(0.0f), range);
    Shift(*_content, -_offset);

    const bool scrolls = range.y > 0.5f;
    _scroller->Style().Visibility(scrolls ? Visibility::Visible : Visibility::Hidden);
    if (scrolls)
    {
        const float share = room.Height / _content->Layout().Height;
        _thumb->Style().Height(Percent(share * 100.0f)).Translate(0, Percent(_offset.y / range.y * (1.0f / share - 1.0f) * 100.0f));
    }
}

bool ScrollView::CanPan(const Vec2& way, bool further) const
{
    const int axis = std::abs(way.x) > std::abs(way.y) ? 0 : 1;
    const float range = Range()[axis];
    if (!further)
        return range > 0.5f;
    return way[axis] > 0.0f ? _offset[axis] > 0.5f : _offset[axis] < range - 0.5f;
}

void ScrollView::BeginPan(int pointer, const Vec2& position)
{
    if (auto* before = GetPanel()->FindPointer(_pointer))    // That finger may take over again.
    {
        before->DownAt = before->Position;
        ReleaseCapture(_pointer);
    }
    Capture(pointer);
    _pointer = pointer;
    _grip = position + _offset;
    _lastOffset = _offset;
    _speed = Vec2(0.0f);
    Animate();
}

void ScrollView::React(UiEvent& event)
{
    switch (event.What)
    {
    case UiEventKind::PointerDown:
        if (auto* pointer = GetPanel()->FindPointer(event.Pointer); pointer && !pointer->Panner)
            pointer->Panner = this;
        if (_pointer < 0 && glm::length(_speed) > CatchAbove)
            return BeginPan(event.Pointer, event.Position);
        _speed = Vec2(0.0f);
        break;

    case UiEventKind::PointerMove:
        if (event.Pointer == _pointer)    // No further than the end, or the way back from beyond it would count as speed.
            SetOffset(glm::clamp(_grip - event.Position, Vec2(0.0f), Range()));
        break;

    case UiEventKind::PointerUp:
        if (event.Pointer == _pointer)
            _pointer = -1;
        break;

    case UiEventKind::PointerCancel:
    case UiEventKind::CaptureLost:
        if (event.Pointer == _pointer)
        {
            _pointer = -1;
            _speed = Vec2(0.0f);
        }
        break;

    case UiEventKind::Wheel:
        if (CanPan({0.0f, event.Steps}, true))
        {
            SetOffset(_offset - Vec2(0.0f, event.Steps * UnitsPerWheelStep));
            event.Stop();
        }
        break;

    default:
        break;
    }
}

bool ScrollView::Advance(float seconds)
{
    if (seconds <= 0.0f)
        return true;
    if (_pointer >= 0)
    {
        // The finger's speed over the last few frames: a single one says little.
        _speed += ((_offset - _lastOffset) / seconds - _speed) * 0.4f;
        _lastOffset = _offset;
        return true;
    }
    _speed *= std::exp(-Friction * seconds);
    const Vec2 wanted = _offset + _speed * seconds, possible = glm::clamp(wanted, Vec2(0.0f), Range());
    if (glm::length(_speed) < StopBelow || (possible == _offset))
    {
        _speed = Vec2(0.0f);
        return false;
    }
    SetOffset(possible);
    return true;
}

}
