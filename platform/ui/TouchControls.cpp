#include "platform/ui/TouchControls.h"

#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/ui/Panel.h"
#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/FirstTime.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/logic/StickRest.h"
#include "platform/logic/TapPick.h"
#include "platform/ui/Tips.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

namespace StickRest = Logic::StickRest;

namespace
{

constexpr float KnobSize = 84.0f;
constexpr float Pitch = TouchControls::ButtonSize + TouchControls::ButtonGap;    ///< From one button to the next.
constexpr float RippleSize = 56.0f;
constexpr float StickSide = 0.42f;    ///< Share of the width where a thumb calls the stick.
constexpr float SprintAt = 0.95f;     ///< Share of the stick's radius.
constexpr float HintSeconds = 6.0f;
constexpr float NearEdge = 12.0f;     ///< Panel units from the left or right edge, where a finger finds no more glass.
constexpr float EdgeTurn = 300.0f;    ///< Panel units a second by which a finger held at the edge goes on turning the view.
constexpr int LongPresses = 3;        ///< Without a tap, before somebody is told that tapping is enough.

float Usable(float scale)
{
    return std::clamp(scale, 0.7f, 1.5f);
}

/// With its middle at `center`.
void PlaceRound(Element& element, const Vec2& center, float size)
{
    element.Style().Left(center.x - size * 0.5f).Top(center.y - size * 0.5f).Width(size).Height(size);
}

void Say(const char* key)
{
    if (App* app = App::Instance(); app && UiRoot::Instance())
        UiRoot::Instance()->Toast(app->Loc.T(key));
}

/// Whether the element keeps its own presses, so that they move neither stick nor view.
bool IsControl(const Element* element, const Element* stopAt)
{
    for (; element && element != stopAt; element = element->Parent())
        switch (element->Kind())
        {
        case ElementKind::Button:
        case ElementKind::TextField:
        case ElementKind::ScrollView:
        case ElementKind::Slider:
        case ElementKind::Toggle:
            return true;
        default:
            for (const std::string_view name : {TouchControls::ControlClass, std::string_view("slot"), std::string_view("list-item"),
                                                std::string_view("card"), std::string_view("touch-btn"), std::string_view("modal"),
                                                std::string_view("chat")})
                if (element->HasClass(name))
                    return true;
        }
    return false;
}

/// Shows something of its own, so that a touch on it doesn't mean the world behind.
bool CoversView(const Element& element)
{
    const ResolvedStyle& style = element.Resolved();
    constexpr float Faint = 0.05f;
    return dynamic_cast<const TextElement*>(&element) || element.Image() || element.HasClass("panel") ||
           element.HasClass("hud-panel") || style.Background.A > Faint || (style.BorderTop > 0.0f && style.BorderColorTop.A > Faint);
}

/// A round button. Held by as many fingers as like to; whatever ends them, it is let go.
class TouchButton final : public Element
{
public:
    TouchButton(TouchControls::ButtonSpec spec, ZuvoInput& input, float scale)
        : _input(input), _scale(scale), _pressed(std::move(spec.Pressed)), _held(std::move(spec.Held))
    {
        const float size = TouchControls::ButtonSize * scale;
        AddClass("touch-btn");
        AddClass(Tips::HeldClass);
        Name = std::move(spec.Id);
        Style().Width(size).Height(size).Radius(size * 0.5f);
        Style().Right(TouchControls::Edge + Pitch * scale * spec.Slot.x).Bottom(TouchControls::Edge + Pitch * scale * spec.Slot.y);
        if (spec.Icon == IconId::None)
            _word = &Add(Ui::Label(spec.Label));
        else
        {
            _icon = &Add(Ui::Styled(std::make_shared<IconView>(spec.Icon), "touch-btn__icon"));
            Tooltip = std::move(spec.Label);
        }
        _badge = &Add(Ui::Label("", "touch-btn__badge"));
        SetBadge(spec.Badge);
        for (size_t i = 0; i < ChildCount(); ++i)
            Child(i).SetPickable(false);
    }

    void SetLabel(std::string_view label)
    {
        if (_word)
            _word->SetText(label);
        else
            Tooltip = label;
    }
    void SetIcon(IconId icon)
    {
        if (_icon)
            _icon->SetIcon(icon);
    }
    void SetBadge(std::string_view badge) { Ui::SetLine(*_badge, badge); }

protected:
    void React(UiEvent& event) override
    {
        switch (event.What)
        {
        case UiEventKind::PointerDown:
            Capture(event.Pointer);
            _fingers.push_back({event.Pointer, event.Position, event.Position});
            AddClass("touch-btn--pressed");
            if (_pressed)
                _pressed();
            if (_held && _fingers.size() == 1)
                _held(true);
            _input.SetActive(ActiveInput::Touch);
            break;
        case UiEventKind::PointerMove:
            Look(event);
            break;
        case UiEventKind::PointerUp:
        case UiEventKind::PointerCancel:
        case UiEventKind::CaptureLost:
            LetGo(event.Pointer);
            break;
        default:
            return;
        }
        event.Stop();
    }
    /// At the screen's edge the view goes on turning. Sideways only: below the lowest buttons thumbs rest on the edge.
    bool Advance(float seconds) override
    {
        const float width = GetPanel() ? GetPanel()->Root().Layout().Width : 0.0f;
        float way = 0.0f;
        for (const Holder& finger : _fingers)
            if (finger.Turns)
                way += finger.Last.x > width - NearEdge ? 1.0f : finger.Last.x < NearEdge ? -1.0f : 0.0f;
        _input.TouchLookDelta.x += way * EdgeTurn * seconds;
        return way != 0.0f;
    }

private:
    struct Holder
    {
        int Pointer;
        Vec2 Start, Last;        ///< On the panel.
        bool Turns = false;      ///< Has strayed further than a tap: its moves turn the view.
    };

    /// Players who shoot or dig aim with the same thumb.
    void Look(const UiEvent& event)
    {
        const auto finger = std::ranges::find(_fingers, event.Pointer, &Holder::Pointer);
        if (finger == _fingers.end())
            return;
        const Vec2 moved = event.Position - std::exchange(finger->Last, event.Position);
        if (finger->Turns)
            _input.TouchLookDelta += Vec2(moved.x, -moved.y);
        else
            finger->Turns = glm::distance(event.Position, finger->Start) > Logic::TapRule::Slop * _scale;
        if (finger->Turns)
            Animate();
    }

    void LetGo(int pointer)
    {
        if (std::erase_if(_fingers, [pointer](const Holder& finger) { return finger.Pointer == pointer; }) == 0 || !_fingers.empty())
            return;
        RemoveClass("touch-btn--pressed");
        if (_held)
            _held(false);
    }

    ZuvoInput& _input;
    const float _scale;
    const std::function<void()> _pressed;
    const std::function<void(bool)> _held;
    Label* _word = nullptr;
    IconView* _icon = nullptr;
    Label* _badge;
    std::vector<Holder> _fingers;
};

/// The one that was added last.
TouchButton* Find(const Element& buttons, std::string_view id)
{
    for (size_t i = buttons.ChildCount(); i-- > 0;)
        if (buttons.Child(i).Name == id)
            return static_cast<TouchButton*>(&buttons.Child(i));
    return nullptr;
}

}

float TouchControls::Reach(int buttons, float scale)
{
    return Edge + Pitch * Usable(scale) * static_cast<float>(buttons);
}

bool TouchControls::AreWanted(const ZuvoInput& input)
{
    return Device::IsMobile() || input.Active() == ActiveInput::Touch;
}

TouchControls::TouchControls(ZuvoInput& input, Element& parent, float scale)
    : _input(input), _parent(parent), _scale(Usable(scale)), _stickBase(_layer->Add(Ui::Column("stick-base"))),
      _stickKnob(_layer->Add(Ui::Column("stick-knob")))
{
    parent.AddClass("hud--touch");
    parent.Insert(0, _layer);
    _stickBase.SetPickable(false);
    _stickKnob.SetPickable(false);
    PlaceStickAtRest();

    UiRoot* root = UiRoot::Instance();
    _buttons->SetPickable(false);
    (root ? root->Overlay() : parent).Add(_buttons);

    // On the way down: before the pressed thing itself hears of it.
    const auto down = [this](UiEvent& event) { OnAnyDown(event); };
    _listening.push_back(parent.Listen(UiEventKind::PointerDown, down, Phase::TrickleDown));
    if (root)
    {
        _listening.push_back(root->Column().Layer.Listen(UiEventKind::PointerDown, down, Phase::TrickleDown));
        root->Column().AttachTouch(*this);
        _listening.push_back(root->Root().Listen(UiEventKind::Click, [this](UiEvent& click)
        {
            if (click.Target != _layer.get())
                _lastClick = LastClick(click);
        }, Phase::TrickleDown));
    }
    const auto on = [this](UiEventKind what, Element::Handler handler)
    { _listening.push_back(_layer->Listen(what, std::move(handler))); };
    on(UiEventKind::PointerMove, [this](UiEvent& event) { OnMove(event); });
    on(UiEventKind::PointerUp, [this](UiEvent& event) { OnUp(event); });
    on(UiEventKind::PointerCancel, [this](UiEvent& event) { Release(event.Pointer); });
    on(UiEventKind::CaptureLost, [this](UiEvent& event) { Release(event.Pointer); });
    on(UiEventKind::GeometryChanged, [this](UiEvent&) { PlaceStickAtRest(); });
}

TouchControls::~TouchControls()
{
    _listening.clear();
    if (_parent)
        _parent->RemoveClass("hud--touch");
    if (UiRoot* root = UiRoot::Instance())
        root->Column().DetachTouch(*this);
    _layer->Remove();
    _buttons->Remove();
    _input.TouchMove = Vec2(0.0f);
    _input.TouchSprint = _input.TouchSprintButton = false;
}

void TouchControls::SetVisible(bool visible)
{
    _visible = visible;
    Ui::Toggle(*_layer, visible);
    ShowButtons();
    if (visible)
        return;
    Release(_stick.Pointer);
    Release(_look.Pointer);
    _input.TouchSprintButton = false;
}

void TouchControls::SetButtonsCovered(bool covered)
{
    _covered = covered;
    ShowButtons();
}

void TouchControls::ShowButtons()
{
    Ui::Toggle(*_buttons, _visible && !_covered);
}

// The stick

void TouchControls::PositionStick(const Vec2& center, const Vec2& knob)
{
    PlaceRound(_stickBase, center, StickRest::RingSize * _scale);
    PlaceRound(_stickKnob, knob, KnobSize * _scale);
}

void TouchControls::PlaceStickAtRest()
{
    const Vec2 size = _layer->Layout().Size();
    if (!(size.x > 0.0f))
        return;
    if (_stick.Pointer < 0)
        _stickCenter = {StickRest::CenterX(size.x), StickRest::CenterY(size.y)};
    PositionStick(_stickCenter, _stickCenter);
}

Rect TouchControls::RestRing() const
{
    const auto usable = [](const Rect& box) { return box.Width >= 1.0f && box.Height >= 1.0f; };
    Rect box = _layer->WorldBound();
    if (!usable(box))
        box = _parent && _parent->GetPanel() ? _parent->GetPanel()->Root().WorldBound() : Rect();
    if (!usable(box))
        return {};
    const float size = StickRest::RingSize * _scale;
    return {box.X + StickRest::CenterX(box.Width) - size * 0.5f, box.Y + StickRest::CenterY(box.Height) - size * 0.5f, size, size};
}

// Fingers on the view

void TouchControls::Finger::Take(const UiEvent& event, bool bare)
{
    *this = {event.Pointer, event.Position, Clock::Time(), 0.0f, bare};
}

bool TouchControls::Finger::IsTap(float scale) const
{
    // Fingers are heard once a frame, so that a slow frame makes each touch seem longer.
    const double held = std::max(0.0, Clock::Time() - Since - Clock::Delta());
    return Bare && Logic::TapRule::IsTap(static_cast<float>(held), Travel, scale);
}

void TouchControls::OnAnyDown(UiEvent& event)
{
    if (!_layer->GetPanel() || _layer->Resolved().Display == Display::None ||
        (event.Target != _layer.get() && IsControl(event.Target, _parent.Get())) || _stick.Holds(event.Pointer) ||
        _look.Holds(event.Pointer))
        return;
    const Vec2 at = _layer->ToLocal(event.Position);
    const bool bare = IsOpenView(event.Target);
    _input.SetActive(ActiveInput::Touch);
    if (at.x < StickSide * _layer->Layout().Width && _stick.Pointer < 0)
    {
        _stick.Take(event, bare);
        _stickCenter = at;
        PositionStick(at, at);
    }
    else if (_look.Pointer < 0)
    {
        _look.Take(event, bare);
        _lastLook = at;
    }
    else
        return;
    _layer->Capture(event.Pointer);
    event.Stop();
}

bool TouchControls::IsOpenView(const Element* target)
{
    const Element* column = UiRoot::Instance() ? &UiRoot::Instance()->Column().Layer : nullptr;
    for (; target && !target->IsPanelRoot(); target = target->Parent())
        if (target == column || CoversView(*target))
            return false;
    return true;
}

void TouchControls::OnMove(UiEvent& event)
{
    for (Finger* finger : {&_stick, &_look})
        if (finger->Holds(event.Pointer))
            finger->Travel = std::max(finger->Travel, glm::distance(event.Position, finger->Start));

    const Vec2 at = event.Local();
    if (_stick.Holds(event.Pointer))
    {
        const float radius = StickRadius * _scale;
        Vec2 way = at - _stickCenter;
        if (const float length = glm::length(way); length > radius)
            way *= radius / length;
        PositionStick(_stickCenter, _stickCenter + way);
        const float push = glm::length(way) / radius;
        const float strength = InverseLerp(StickDeadZone, StickFullAt, push);
        _input.TouchMove = Normalize(way) * Vec2(strength, -strength);
        _input.TouchSprint = push > SprintAt;
    }
    if (_look.Holds(event.Pointer))
    {
        const Vec2 moved = at - std::exchange(_lastLook, at);
        _input.TouchLookDelta += Vec2(moved.x, -moved.y);
    }
}

void TouchControls::OnUp(UiEvent& event)
{
    const bool taps = _taps && !_lastClick.IsRepeatedBy(event);    // The second half of a double tap may find what it was for closed.
    if (taps && _stick.Holds(event.Pointer) && _stick.IsTap(_scale))
    {
        if (StickSideTaps)
            Tap(_stick.Start);
        else if (!RestRing().Contains(_stick.Start))
            Say("touch.turn_first");    // only the stick listens there
    }
    if (taps && _look.Holds(event.Pointer))
        TapOrAdvise(_look);
    Release(event.Pointer);
}

void TouchControls::Release(int pointer)
{
    if (pointer < 0)
        return;
    if (_stick.Holds(pointer))
    {
        _stick.Pointer = -1;
        _input.TouchMove = Vec2(0.0f);
        _input.TouchSprint = false;
        PlaceStickAtRest();
    }
    if (_look.Holds(pointer))
        _look.Pointer = -1;
    _layer->ReleaseCapture(pointer);
}

// Taps

/// Newcomers hold a finger on what they want to dig or take. A thumb may rest anywhere, so later only players who press long again and again, and
/// never tap, hear of it.
void TouchControls::TapOrAdvise(const Finger& finger)
{
    if (finger.IsTap(_scale))
    {
        _longPresses = 0;
        Tap(finger.Start);
    }
    else if (finger.Bare && finger.Travel <= Logic::TapRule::Slop * _scale && (FirstTime("touch.short_tap") || ++_longPresses == LongPresses))
        Say("touch.short_tap");
}

void TouchControls::Tap(const Vec2& position)
{
    const Panel* panel = _layer->GetPanel();
    const Vec2 size = panel ? panel->Root().Layout().Size() : Vec2(0.0f);
    if (size.x <= 1.0f || size.y <= 1.0f)
        return;
    const Vec2 pixels = position * Vec2(Screen::Width(), Screen::Height()) / size;
    _input.TouchTap({pixels.x, static_cast<float>(Screen::Height()) - pixels.y});

    Element& ripple = _layer->Add(Ui::Column("touch-ripple"));
    ripple.SetPickable(false);
    PlaceRound(ripple, _layer->ToLocal(position), RippleSize * _scale);
    ripple.Style().Radius(RippleSize * _scale * 0.5f);
    ripple.Later(std::chrono::milliseconds(16), [&ripple] { ripple.AddClass("touch-ripple--out"); });
    ripple.Later(std::chrono::milliseconds(420), [&ripple] { ripple.Remove(); });
}

void TouchControls::SetTaps(bool taps)
{
    _taps = taps;
    if (taps)
        HintTapsOnce();
}

/// Once on each device, when the player has had time to look round.
void TouchControls::HintTapsOnce()
{
    if (!App::Instance() || App::Instance()->Settings.TapHintShown)
        return;
    _layer->Later(std::chrono::seconds(6), [this]
    {
        App* app = App::Instance();
        if (!_taps || !app || app->Settings.TapHintShown)
            return;
        app->Settings.TapHintShown = true;
        app->Settings.Save();
        if (UiRoot* root = UiRoot::Instance())
            root->Hint(app->Loc.T("touch.tap_hint"), HintSeconds);
    });
}

// Buttons

void TouchControls::SetButtons(std::vector<ButtonSpec> specs)
{
    _buttons->Clear();
    for (ButtonSpec& spec : specs)
        _buttons->Add(std::make_shared<TouchButton>(std::move(spec), _input, _scale));
}

void TouchControls::SetButtonLabel(std::string_view id, std::string_view label)
{
    if (TouchButton* button = Find(*_buttons, id))
        button->SetLabel(label);
}

void TouchControls::SetButtonOn(std::string_view id, bool on)
{
    if (TouchButton* button = Find(*_buttons, id))
        button->ToggleClass("touch-btn--on", on);
}

void TouchControls::SetButtonDim(std::string_view id, bool dim)
{
    if (TouchButton* button = Find(*_buttons, id))
        button->ToggleClass("touch-btn--dim", dim);
}

void TouchControls::SetButtonIcon(std::string_view id, IconId icon)
{
    if (TouchButton* button = Find(*_buttons, id))
        button->SetIcon(icon);
}

void TouchControls::SetButtonBadge(std::string_view id, std::string_view badge)
{
    if (TouchButton* button = Find(*_buttons, id))
        button->SetBadge(badge);
}

void TouchControls::SetButtonVisible(std::string_view id, bool visible)
{
    if (TouchButton* button = Find(*_buttons, id))
        Ui::Toggle(*button, visible);
}

}
