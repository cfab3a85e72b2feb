/*
 * Keeps the element tree with its classes, states, inline styles and listeners, and works out
 * where an element lies. Most changes only leave a mark for later: MarkStyle for the style,
 * MarkLayout for sizes and order, RedrawPanel for looks alone. Parents hold their children by
 * shared pointers, while the way back to the parent or the panel may be null, so elements can be
 * built and changed outside a panel.
 */
#include "engine/ui/Element.h"

#include "engine/ui/Panel.h"
#include "engine/world/Guarded.h"

namespace Zuvo
{

Element::Element(std::initializer_list<std::string_view> classes)
{
    for (const std::string_view name : classes)
        AddClass(name);
}

Element::~Element()
{
    // Others may still hold the children, which must not point to a parent that is gone.
    for (const auto& child : _children)
        child->_parent = nullptr;
}

std::string Describe(const Element& element)
{
    std::string text = TypeName(typeid(element));
    for (const ClassId name : element.ClassIds())
        text += "." + ClassNames::Text(name);
    return text;
}

// Tree

void Element::Insert(size_t index, std::shared_ptr<Element> child)
{
    Content().InsertHere(index, std::move(child));
}

void Element::InsertHere(size_t index, std::shared_ptr<Element> child)
{
    // The child leaves its old place first, so within the same parent `index` counts the list
    // without it: moving A in A, B, C to 2 gives B, C, A.
    child->Remove();
    child->_parent = this;
    // After the new parent is set, as the mark climbs from there.
    child->MarkStyle(StyleTree);
    _children.insert(_children.begin() + static_cast<ptrdiff_t>(std::min(index, _children.size())), child);
    MarkLayout();
    // Comes last, when the child is linked in already.
    if (_panel)
        _panel->Enter(*child);
}

void Element::Remove()
{
    if (!_parent)
        return;
    // The parent's list may hold the last reference, and erasing it would destroy this element in
    // the middle of the call.
    const std::shared_ptr<Element> alive = shared_from_this();
    Element& parent = *std::exchange(_parent, nullptr);
    std::erase(parent._children, alive);
    parent.MarkLayout();
    if (_panel)
        _panel->Leave(*this);
}

void Element::Clear()
{
    while (ChildCount() > 0)
        Child(ChildCount() - 1).Remove();
}

void Element::BringToFront()
{
    if (!_parent || _parent->_children.back().get() == this)
        return;
    auto& siblings = _parent->_children;
    const auto at = std::find(siblings.begin(), siblings.end(), shared_from_this());
    // Moves one to the end and keeps the order of the rest: B in A, B, C, D gives A, C, D, B.
    std::rotate(at, at + 1, siblings.end());
    _parent->MarkLayout();
}

void Element::AddPart(Element& to, std::shared_ptr<Element> part, std::string_view className)
{
    part->_isPart = true;
    part->_pickable = false;
    part->AddClass(className);
    // Goes past Content(), which is where Insert puts ordinary children.
    to.InsertHere(to._children.size(), std::move(part));
}

void Element::Shift(Element& element, const Vec2& by)
{
    // ToParent adds the shift on top of the layout, so a new picture is enough and nothing is
    // measured again.
    if (std::exchange(element._shift, by) != by)
        element.RedrawPanel();
}

int Element::IndexOf(const Element& child) const
{
    for (size_t i = 0; i < ChildCount(); ++i)
        if (&Child(i) == &child)
            return static_cast<int>(i);
    return -1;
}

bool Element::IsWithin(const Element& other) const
{
    // An element is within itself.
    const Element* at = this;
    while (at && at != &other)
        at = at->_parent;
    return at != nullptr;
}

// Style

void Element::ToggleClass(std::string_view name, bool on)
{
    if (name.empty())
        return;
    const ClassId id = ClassNames::Id(name);
    if (HasClass(id) == on)
        return;
    if (on)
        _classes.push_back(id);
    else
        std::erase(_classes, id);
    // Without a panel there are no rules to ask, so the whole subtree is marked to be sure.
    MarkStyle(_panel && !_panel->RulesReachBelow(id) ? StyleOwn : StyleTree);
}

bool Element::HasClass(ClassId name) const
{
    return std::find(_classes.begin(), _classes.end(), name) != _classes.end();
}

bool Element::HasStates(uint8_t states) const
{
    constexpr auto Disabled = static_cast<uint8_t>(ElementState::Disabled);
    const uint8_t own = states & ~Disabled;
    // Disabled is not looked up in `_states` but asked from IsEnabled, as it also comes from the
    // elements above.
    return (_states & own) == own && (!(states & Disabled) || !IsEnabled());
}

void Element::SetState(ElementState state, bool on)
{
    const auto bit = static_cast<uint8_t>(state);
    if (((_states & bit) != 0) == on)
        return;
    _states = on ? _states | bit : _states & ~bit;
    MarkStatesBelow(bit);
}

void Element::MarkStatesBelow(uint8_t states)
{
    const bool below =
        _panel && std::any_of(_classes.begin(), _classes.end(), [&](ClassId id) { return _panel->RulesReachBelow(id, states); });
    MarkStyle(below ? StyleTree : StyleOwn);
}

void Element::MarkStyle()
{
    MarkStyle(StyleOwn);
}

void Element::MarkStyle(StyleMark mark)
{
    _styleMarks |= mark;
    // Leaves a trail from the root to the changed element. It can stop at the first one marked,
    // because those above it were marked at the same time.
    for (Element* at = _parent; at && !(at->_styleMarks & StyleBelow); at = at->_parent)
        at->_styleMarks |= StyleBelow;
}

void InlineStyle::Put(const StyleValue& value) const
{
    auto& values = _element._inline;
    const auto found = std::find_if(values.begin(), values.end(), [&](const StyleValue& v) { return v.Offset == value.Offset; });
    // An equal value marks nothing, so setting a style again and again costs only the search.
    // There is one value for each offset.
    if (found != values.end() && *found == value)
        return;
    if (found == values.end())
        values.push_back(value);
    else
        *found = value;
    _element.MarkStyle();
}

void InlineStyle::Remove(uint16_t offset) const
{
    if (std::erase_if(_element._inline, [&](const StyleValue& v) { return v.Offset == offset; }))
        _element.MarkStyle();
}

const StyleValue* InlineStyle::Find(uint16_t offset) const
{
    const auto& values = _element._inline;
    const auto found = std::find_if(values.begin(), values.end(), [&](const StyleValue& v) { return v.Offset == offset; });
    // Points into the list, so it holds only until the next Put or Remove.
    return found == values.end() ? nullptr : &*found;
}

void Element::SetImage(std::shared_ptr<Texture> image)
{
    if (_image == image)
        return;
    _image = std::move(image);
    RedrawPanel();
}

void Element::SetDrawing(std::function<void(VectorPainter&)> drawing)
{
    // Functions cannot be compared, so this repaints even if the same one is set again.
    _drawing = std::move(drawing);
    Repaint();
}

void Element::Repaint()
{
    // DrawBuilder clears this when it next comes to paint the drawing.
    _repaints = true;
    RedrawPanel();
}

void Element::RedrawPanel() const
{
    if (_panel)
        _panel->Redraw();
}

void Element::MarkLayout()
{
    // Where a parent is stale already, those above it are too.
    for (Element* at = this; at && (at == this || !at->_layoutStale); at = at->_parent)
    {
        // The starting element is reset even when stale already, so measurements taken since then
        // are dropped too.
        at->_layoutStale = true;
        at->_measuredCount = at->_measuredNext = 0;
        at->_narrowest = -1.0f;
    }
}

// Behaviour

void Element::SetEnabled(bool enabled)
{
    if (_enabled == enabled)
        return;
    _enabled = enabled;
    // The whole subtree, since its elements count as disabled along with this one.
    MarkStyle(StyleTree);
}

bool Element::IsEnabled() const
{
    const Element* at = this;
    while (at && at->_enabled)
        at = at->_parent;
    // The end is reached only if no element on the way up is disabled.
    return !at;
}

bool Element::IsShown() const
{
    const Element* at = this;
    while (at && at->_style.Display == Display::Flex)
        at = at->_parent;
    // Display counts all the way up, visibility only for the element itself, just as in drawing.
    return !at && _panel && _style.Visibility == Visibility::Visible;
}

void Element::Focus()
{
    if (_panel)
        _panel->SetFocus(this);
}

void Element::Blur()
{
    if (HasFocus())
        _panel->SetFocus(nullptr);
}

bool Element::HasFocus() const
{
    return _panel && _panel->Focused() == this;
}

void Element::Capture(int pointer)
{
    if (_panel)
        _panel->Capture(pointer, this);
}

void Element::ReleaseCapture(int pointer)
{
    if (HasCapture(pointer))
        _panel->Capture(pointer, nullptr);
}

bool Element::HasCapture(int pointer) const
{
    return _panel && _panel->CaptorOf(pointer) == this;
}

void Element::SettleLater()
{
    // Without a panel the flag stays clear, so a later call inside one is not lost.
    if (_panel && !std::exchange(_settles, true))
        _panel->_settling.push_back(*this);
}

void Element::Animate()
{
    if (!_panel || std::exchange(_animates, true))
        return;
    auto& animating = _panel->_animating;
    // The list is searched as well, so an entry still standing there after the flag was cleared is
    // not doubled.
    if (std::find(animating.begin(), animating.end(), this) == animating.end())
        animating.push_back(*this);
}

// Events

Event<UiEvent&>& Element::Slot(UiEventKind what, Phase phase)
{
    // Two bits for each kind: kind 5 in phase 1 is bit 11. The 64 bits have room for 32 kinds.
    _listens |= uint64_t(1) << (static_cast<int>(what) * 2 + static_cast<int>(phase));
    for (EventSlot& slot : _slots)
        if (slot.What == what && slot.When == phase)
            return *slot.Handlers;
    // Handlers are allocated singly, so references to them stay good when the list grows.
    _slots.push_back({what, phase, std::make_unique<Event<UiEvent&>>()});
    return *_slots.back().Handlers;
}

void Element::Raise(UiEvent& event, Phase phase)
{
    // Besides being quick, this keeps Slot from making an empty entry for an event nobody hears.
    if (!Listens(event.What, phase))
        return;
    event.Current = this;
    Slot(event.What, phase).Raise(event);
}

bool Element::TakesClicks() const
{
    return Kind() == ElementKind::Button || Kind() == ElementKind::Toggle || Listens(UiEventKind::Click, Phase::BubbleUp);
}

std::shared_ptr<ScheduledCall> Element::Later(std::chrono::duration<double> delay, std::function<void()> call)
{
    auto made = std::make_shared<ScheduledCall>();
    made->_owner = this;
    made->_call = std::move(call);
    _calls.push_back(made);
    made->Again(delay);
    return made;
}

void ScheduledCall::Again(std::chrono::duration<double> delay)
{
    Element* owner = _owner.Get();
    if (!owner)
        return;
    _waiting = true;
    _delay = delay.count();
    if (owner->_panel)
        owner->_panel->Schedule(*owner, *this);
}

// Geometry

Rect Element::ContentRect() const
{
    // Measured from the element's own corner. A width of 10 with 16 of padding and border gives 0,
    // not -6.
    return {_style.BorderLeft + _style.PaddingLeft, _style.BorderTop + _style.PaddingTop,
            std::max(0.0f, _layout.Width - _style.PaddingAndBorderX()),
            std::max(0.0f, _layout.Height - _style.PaddingAndBorderY())};
}

Transform2D Element::ToParent() const
{
    Transform2D made;
    made.Origin = _layout.Min() + _shift + Vec2(_style.TranslateX.Of(_layout.Width), _style.TranslateY.Of(_layout.Height));
    if (_style.Rotate != 0.0f || _style.ScaleX != 1.0f || _style.ScaleY != 1.0f)
    {
        const float angle = _style.Rotate * DegToRad, c = std::cos(angle), s = std::sin(angle);
        made.X = Vec2(c, s) * _style.ScaleX;
        made.Y = Vec2(-s, c) * _style.ScaleY;
        const Vec2 center = _layout.Size() * 0.5f;
        // Keeps the centre in place: at 100 by 40 and a scale of 2, (50, 20) would go to (100,
        // 40), so the origin moves by (-50, -20).
        made.Origin += center - (made.X * center.x + made.Y * center.y);
    }
    return made;
}

Transform2D Element::WorldTransform() const
{
    Transform2D made = ToParent();
    for (const Element* at = _parent; at; at = at->_parent)
        made = at->ToParent() * made;
    return made;
}

Rect Element::WorldBound() const
{
    return WorldTransform().Around({0.0f, 0.0f, _layout.Width, _layout.Height});
}

Vec2 Element::ToLocal(const Vec2& panel) const
{
    const Transform2D world = WorldTransform();
    // A flat transform has no inverse, so every point then maps to the corner.
    return world.IsFlat() ? Vec2(0.0f) : world.Inverse() * panel;
}

}
