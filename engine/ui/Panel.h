#pragma once

#include <memory>
#include <vector>

#include "engine/device/DeviceEvents.h"
#include "engine/ui/Element.h"

namespace Zuvo
{

class PanelDrawing;
class RenderTexture;
class ScrollView;

/// How large things are, and where they are drawn.
struct PanelSettings
{
    Vec2 ReferenceSize{1600.0f, 900.0f};    ///< On a screen of that many pixels a panel unit is one pixel.
    float Match = 0.5f;                     ///< 0 keeps the reference's width on other screens, 1 its height, 0.5 is halfway.

    std::shared_ptr<RenderTexture> Target;    ///< Laid out for this texture and drawn into it; none: the screen.
    bool ClearTarget = false;                 ///< Off: over what the target holds already.
    Color ClearColor = Clear;
};

/// A tree of elements on the screen. A frame goes: `Receive` what fingers and keys did, then everybody's own work, then
/// `Update` (scheduled calls, styles, layout, geometry events) and `Draw`.
class Panel
{
public:
    /// Units, 1.3 mm on phones. A finger that strays less still presses what it went down on; one that strays more scrolls.
    static constexpr float PanAfter = 12.0f;

    Panel();
    ~Panel();
    Panel(const Panel&) = delete;
    Panel& operator=(const Panel&) = delete;

    PanelSettings Settings;

    /// As large as the panel. Its own background is never drawn: what lies behind the panel shows.
    Element& Root() const { return *_root; }
    /// Later sheets win over earlier ones.
    void AddStyleSheet(std::shared_ptr<const StyleSheet> sheet);

    void Receive(const std::vector<DeviceEvent>& events);
    /// Every finger and button is taken as gone: the app went to the background.
    void CancelPointers();
    /// Real time in seconds. Whoever changes things in a geometry event sees them laid out in the same frame, a few times over.
    void Update(double time);
    void Draw();

    /// The target's or the screen's size, in panel units.
    Vec2 Size() const { return Pixels() / Scale(); }
    /// Pixels in a panel unit.
    float Scale() const;

    /// The topmost element that takes pointers there, or none.
    Element* Pick(const Vec2& position) const;
    Element* Focused() const { return _focused.Get(); }
    void SetFocus(Element* element);

    /// Brings the resolved styles up to date at once, for those who measure before the next frame.
    void ResolveStyles();

    /// True when layout and looks are as they were at the last `Draw`.
    bool IsUnchanged() const { return !_redraw; }

private:
    friend class DrawBuilder;
    friend class Element;
    friend class PanelDrawing;
    friend class ScheduledCall;
    friend class ScrollView;

    /// A mouse or finger.
    struct Pointer
    {
        int Id = -1;
        Vec2 Position{0.0f};
        Vec2 DownAt{0.0f};
        bool IsDown = false;
        bool Taken = false;                  ///< Somebody captured it since it went down.
        Ref<Element> Captor;
        Ref<Element> Taker;                  ///< The last one that did.
        Ref<Element> Pressed;                ///< What it went down on.
        Ref<Element> Held;                   ///< What looks pressed because of it.
        Ref<ScrollView> Panner;              ///< The view that may turn this pointer's drag into scrolling.
        std::vector<Ref<Element>> Over;      ///< What it is over, the deepest first.
    };

    // The tree tells
    void Enter(Element& top);
    void Leave(Element& top);
    void Schedule(Element& owner, ScheduledCall& call);
    void Redraw() { _redraw = true; }
    bool RulesReachBelow(ClassId name) const;
    bool RulesReachBelow(ClassId name, uint8_t states) const;

    // Styles
    void ResolveBelow(Element& element, bool all);
    void Resolve(Element& element);

    // A frame
    Vec2 Pixels() const;
    void RunCalls();
    void AdvanceAnimations(float seconds);
    void AdvanceFades();
    void Layout();
    void EndHidden();

    // Events. PanelEvents.cpp
    void Send(UiEvent& event, Element& target);
    void SendAlone(UiEventKind what, Element& target, int pointer = -1);
    static void GoUp(UiEvent& event, Element& at);
    Pointer& PointerOf(int id);
    Pointer* FindPointer(int id);
    void Handle(const PointerEvent& event);
    void MoveOver(Pointer& pointer, Element* deepest);
    static Element* ClickTarget(Element* element);
    void Hold(Pointer& pointer, Element* pressed);
    void Press(Pointer& pointer, Element* target);
    void TryPan(Pointer& pointer);
    void Click(Pointer& pointer, Element* releasedOn);
    void End(Pointer& pointer);
    void Capture(int pointer, Element* captor);
    Element* CaptorOf(int pointer) const;
    void FocusByPress(Element* target);

    std::shared_ptr<Element> _root;
    std::vector<std::shared_ptr<const StyleSheet>> _sheets;
    std::unique_ptr<PanelDrawing> _drawing;
    std::unique_ptr<Layouter> _layouter;

    double _time = 0.0;
    uint32_t _pass = 0;             // layouts so far
    bool _redraw = true;
    Vec2 _size{0.0f};

    std::vector<Ref<Element>> _calling;
    std::vector<Ref<Element>> _settling;
    std::vector<Ref<Element>> _animating;
    std::vector<Ref<Element>> _fading;
    std::vector<Ref<Element>> _moved;    // have geometry handlers and a new layout

    std::vector<std::unique_ptr<Pointer>> _pointers;
    Ref<Element> _focused;
    bool _shift = false;
    bool _control = false;
    std::vector<std::vector<std::shared_ptr<Element>>> _paths;    // one for each event on its way, kept for the next ones
    size_t _sending = 0;
};

}
