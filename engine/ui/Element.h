#pragma once

#include <chrono>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "engine/ui/Rect.h"
#include "engine/ui/StyleSheet.h"
#include "engine/ui/UiEvent.h"
#include "engine/world/Ref.h"

namespace Zuvo
{

class DrawBuilder;
class Layouter;
class VectorPainter;
class Panel;
class Texture;

/// A call that an element makes later, and only while it is on a panel. Its time stands still while the app is away.
class ScheduledCall
{
public:
    void Cancel() { _waiting = false; }
    /// Starts it anew, also when it has run or was cancelled.
    void Again(std::chrono::duration<double> delay);
    bool IsWaiting() const { return _waiting; }

private:
    friend class Element;
    friend class Panel;

    Ref<Element> _owner;
    std::function<void()> _call;
    double _delay = 0.0;
    double _due = 0.0;
    uint32_t _pass = 0;
    bool _waiting = false;
};

/// A box of the UI. Its parent holds it; so may anybody who wants to put it back later. Everything else keeps a `Ref` or a
/// plain reference: a handler that captured the `shared_ptr` of an element above it would keep the whole tree alive.
class Element : public Tracked, public std::enable_shared_from_this<Element>
{
public:
    Element() = default;
    explicit Element(std::initializer_list<std::string_view> classes);
    virtual ~Element();

    std::string Name;       ///< For finding it; several elements may share one.
    std::string Tooltip;

    virtual ElementKind Kind() const { return ElementKind::Box; }

    // Tree. Later children lie on top. A scroll view passes all of this on to its content.
    template <typename T>
    T& Add(std::shared_ptr<T> child)
    {
        T& added = *child;
        Insert(ChildCount(), std::move(child));
        return added;
    }
    /// An element that is somewhere already moves.
    void Insert(size_t index, std::shared_ptr<Element> child);
    /// From its parent; does nothing without one.
    void Remove();
    void Clear();
    void BringToFront();
    size_t ChildCount() const { return Content()._children.size(); }
    Element& Child(size_t index) const { return *Content()._children[index]; }
    /// −1 when it isn't a child.
    int IndexOf(const Element& child) const;
    Element* Parent() const { return _parent; }
    /// Also true for the element itself.
    bool IsWithin(const Element& other) const;

    /// The first below this one, in tree order, of that kind, class and name; empty asks for nothing.
    template <typename T = Element>
    T* Find(std::string_view className, std::string_view name = {}) const
    {
        T* first = nullptr;
        Search<T>(ClassNames::Id(className), name, [&](T& found)
        {
            first = &found;
            return true;
        });
        return first;
    }
    /// All of them, added to the caller's list.
    template <typename T = Element>
    void FindAll(std::vector<T*>& into, std::string_view className = {}, std::string_view name = {}) const
    {
        Search<T>(ClassNames::Id(className), name, [&](T& found)
        {
            into.push_back(&found);
            return false;
        });
    }

    // Style
    void AddClass(std::string_view name) { ToggleClass(name, true); }
    void RemoveClass(std::string_view name) { ToggleClass(name, false); }
    void ToggleClass(std::string_view name, bool on);
    bool HasClass(std::string_view name) const { return HasClass(ClassNames::Id(name)); }
    bool HasClass(ClassId name) const;
    const std::vector<ClassId>& ClassIds() const { return _classes; }
    /// Writes inline values.
    InlineStyle Style() { return InlineStyle(*this); }
    /// What theme, parents and inline values made of it at the last style pass.
    const ResolvedStyle& Resolved() const { return _style; }
    /// Where a fade has got to.
    float ShownOpacity() const { return _shownOpacity; }
    void SetImage(std::shared_ptr<Texture> image);
    const std::shared_ptr<Texture>& Image() const { return _image; }
    /// Draws what the element shows besides its box; runs again whenever its size or colour changes.
    void SetDrawing(std::function<void(VectorPainter&)> drawing);
    void Repaint();

    // Behaviour
    /// Off: pointers pass through the element itself, though not through its children.
    void SetPickable(bool pickable) { _pickable = pickable; }
    void SetEnabled(bool enabled);
    bool IsEnabledSelf() const { return _enabled; }
    /// Together with all its parents.
    bool IsEnabled() const;
    void SetFocusable(bool focusable) { _focusable = focusable; }
    bool IsFocusable() const { return _focusable; }
    /// Displayed and visible, with all its parents, on a panel.
    bool IsShown() const;
    bool HasStates(uint8_t states) const;
    /// Made by a control for itself: a track, a thumb, a placeholder.
    bool IsPart() const { return _isPart; }

    /// None while it is not on screen: the test after every wait.
    Panel* GetPanel() const { return _panel; }
    bool IsPanelRoot() const { return _panel && !_parent; }
    void Focus();
    void Blur();
    bool HasFocus() const;

    // Pointers: whoever captures one gets its moves and its end, wherever it goes
    void Capture(int pointer);
    void ReleaseCapture(int pointer);
    bool HasCapture(int pointer) const;

    // Events
    using Handler = std::function<void(UiEvent&)>;
    /// For as long as the element lives.
    void On(UiEventKind what, Handler handler, Phase phase = Phase::BubbleUp) { Slot(what, phase).Always(std::move(handler)); }
    /// Until the subscription ends; a handler may end its own.
    [[nodiscard]] Subscription Listen(UiEventKind what, Handler handler, Phase phase = Phase::BubbleUp)
    {
        return Slot(what, phase).Subscribe(std::move(handler));
    }
    /// Once, after that long, and not before a layout has seen what this frame changes.
    std::shared_ptr<ScheduledCall> Later(std::chrono::duration<double> delay, std::function<void()> call);

    // Geometry, in panel units; all zero before the first layout
    /// In the parent.
    const Rect& Layout() const { return _layout; }
    /// Inside border and padding, in its own space.
    Rect ContentRect() const;
    /// On the panel, scrolled and transformed, not cut off by anything.
    Rect WorldBound() const;
    Vec2 ToPanel(const Vec2& local) const { return WorldTransform() * local; }
    Vec2 ToLocal(const Vec2& panel) const;
    Transform2D WorldTransform() const;

    /// How wide its own text or picture is when nothing limits it, and how high at a width. Borders and padding excluded.
    virtual Vec2 MeasureContent(float /*width: NaN for no limit*/) { return Vec2(0.0f); }
    /// The narrowest that still shows whole words.
    virtual float NarrowestContent() { return 0.0f; }

protected:
    friend class DrawBuilder;
    friend class InlineStyle;
    friend class Layouter;
    friend class Panel;
    friend class ScheduledCall;

    /// Where children go.
    virtual Element& Content() { return *this; }
    const Element& Content() const { return const_cast<Element*>(this)->Content(); }
    /// What a control does by itself, after handlers on the way down and before its own on the way up.
    virtual void React(UiEvent&) {}
    /// After layout, for those who asked with `SettleLater`: places that depend on sizes.
    virtual void Settle() {}
    void SettleLater();
    /// Once a frame while it returns true, for those who asked with `Animate`.
    virtual bool Advance(float /*seconds*/) { return false; }
    void Animate();
    /// The resolved style has changed; `shape` when text has to be laid out anew.
    virtual void StyleChanged(bool /*shape*/) {}
    /// What it shows by itself, on top of its box.
    virtual void DrawContent(DrawBuilder&) {}

    void SetState(ElementState state, bool on);
    /// Something a control is made of; pointers pass through it.
    static void AddPart(Element& to, std::shared_ptr<Element> part, std::string_view className);
    void MarkLayout();
    void MarkStyle();
    void RedrawPanel() const;

    /// Moves an element without a layout: how scrolling works.
    static void Shift(Element& element, const Vec2& by);

private:
    enum StyleMark : uint8_t
    {
        StyleOwn = 1,      ///< This element.
        StyleTree = 2,     ///< And all below it.
        StyleBelow = 4     ///< Somebody below it.
    };

    /// What an element answered to the layout: its size at a width. Asked with NaN, it chose the width itself.
    struct Measured
    {
        float Asked = 0.0f;
        float Width = 0.0f, Height = 0.0f;
        float MinHeight = 0.0f;    ///< Left when everything that scrolls or clips has given way.
    };

    /// Hands each match below this element to `visit`, until that returns true; says whether it did.
    template <typename T, typename Visit>
    bool Search(ClassId className, std::string_view name, const Visit& visit) const
    {
        for (const auto& child : _children)
        {
            if ((className == ClassNames::None || child->HasClass(className)) && (name.empty() || child->Name == name))
                if (T* found = dynamic_cast<T*>(child.get()); found && visit(*found))
                    return true;
            if (child->template Search<T>(className, name, visit))
                return true;
        }
        return false;
    }
    Event<UiEvent&>& Slot(UiEventKind what, Phase phase);
    bool Listens(UiEventKind what, Phase phase) const
    {
        return (_listens >> (static_cast<int>(what) * 2 + static_cast<int>(phase))) & 1;
    }
    void Raise(UiEvent& event, Phase phase);
    bool TakesClicks() const;
    void InsertHere(size_t index, std::shared_ptr<Element> child);
    void MarkStyle(StyleMark mark);
    void MarkStatesBelow(uint8_t states);
    /// From its own space to its parent's, scrolling included.
    Transform2D ToParent() const;

    struct EventSlot
    {
        UiEventKind What;
        Phase When;
        std::unique_ptr<Event<UiEvent&>> Handlers;
    };

    Element* _parent = nullptr;
    Panel* _panel = nullptr;
    std::vector<std::shared_ptr<Element>> _children;
    std::vector<ClassId> _classes;
    std::vector<StyleValue> _inline;
    std::vector<EventSlot> _slots;
    std::vector<std::shared_ptr<ScheduledCall>> _calls;
    std::shared_ptr<Texture> _image;
    std::function<void(VectorPainter&)> _drawing;
    uint64_t _listens = 0;

    ResolvedStyle _style;
    float _shownOpacity = 1.0f;     // on its way to the resolved one
    float _fadeFrom = 1.0f;
    double _fadeStart = 0.0;
    Rect _layout;
    Vec2 _shift{0.0f};

    // The layout's memory
    std::array<Measured, 4> _measured;
    uint8_t _measuredCount = 0;
    uint8_t _measuredNext = 0;
    float _narrowest = -1.0f;       // negative when unknown
    Vec2 _arranged{-1.0f};          // the size its children were last arranged for

    uint8_t _styleMarks = StyleTree;
    uint8_t _states = 0;
    bool _styled = false;
    bool _layoutStale = true;       // here or below
    bool _ownHeight = true;         // not just its content's: shares of it mean something
    bool _pickable = true;
    bool _enabled = true;
    bool _focusable = false;
    bool _fading = false;
    bool _isPart = false;
    bool _settles = false;
    bool _animates = false;

    // What its own drawing came to
    struct Painted;
    std::shared_ptr<Painted> _painted;
    bool _repaints = true;
};

inline Vec2 UiEvent::Local() const { return Current->ToLocal(Position); }

/// For errors: its type and its classes, as in `Button.btn--primary`.
std::string Describe(const Element& element);

}
