#pragma once

#include "platform/ui/LastClick.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{

class ZuvoInput;

/// Plays by touch: a stick that comes up under the thumb on the left, a drag elsewhere that looks round, round buttons in the right
/// corner, and short touches on the open view that games take as taps. A thumb that holds a button turns the view too.
/// Everything but the buttons' own actions arrives in `ZuvoInput`, where games read it like keys. Lives as long as its game's HUD.
class TouchControls
{
public:
    /// Whatever carries this class keeps its own presses: they move neither stick nor view.
    static constexpr std::string_view ControlClass = "touch-control";

    // Panel units at scale 1
    static constexpr float StickRadius = 80.0f;      ///< As far as the knob goes.
    static constexpr float StickDeadZone = 0.1f;     ///< Share of the radius within which nobody moves.
    static constexpr float StickFullAt = 0.7f;       ///< Share of the radius from which on the player moves at full speed.
    static constexpr float ButtonSize = 96.0f;
    static constexpr float ButtonGap = 14.0f;
    static constexpr float Edge = 20.0f;             ///< From the screen's edges to the corner button; never scaled.

    struct ButtonSpec
    {
        std::string Id;                      ///< For the setters below.
        std::string Label;                   ///< Its text, or the tooltip of an icon.
        IconId Icon = IconId::None;
        std::string Badge;
        Vec2 Slot{0.0f};                     ///< Steps to the left and up from the corner.
        std::function<void()> Pressed;
        std::function<void(bool)> Held;      ///< True when it goes down, false when it is let go.
    };

    /// Whether a game built now is played by touch.
    static bool AreWanted(const ZuvoInput& input);
    /// How far this many buttons, side by side or one above the other, reach in from the screen's edge, with the gap behind them. For what
    /// a HUD puts beside them.
    static float Reach(int buttons, float scale);
    /// Nothing of the interface is seen there: a tap or click on it means the world behind.
    static bool IsOpenView(const Element* target);

    /// Over a game HUD's root. The scale is the player's choice, `DeviceSettings::TouchControlScale`.
    TouchControls(ZuvoInput& input, Element& parent, float scale);
    ~TouchControls();
    TouchControls(const TouchControls&) = delete;
    TouchControls& operator=(const TouchControls&) = delete;

    float Scale() const { return _scale; }
    /// Holds the controls, below everything else of the HUD.
    Element& Layer() const { return *_layer; }
    /// Where the stick waits, on the panel: games keep it free. Empty before the first layout.
    Rect RestRing() const;

    /// Hidden controls let go of everything.
    void SetVisible(bool visible);
    /// Something lies where the round buttons are: they make way for it, and the stick stays.
    void SetButtonsCovered(bool covered);

    /// Short touches on the open view become taps in the world.
    bool Taps() const { return _taps; }
    void SetTaps(bool taps);
    bool StickSideTaps = true;    ///< Whether touches on the left side, where the stick comes up, can be taps too.

    /// Replaces all buttons.
    void SetButtons(std::vector<ButtonSpec> specs);
    // Unknown ids are ignored
    void SetButtonLabel(std::string_view id, std::string_view label);
    void SetButtonOn(std::string_view id, bool on);
    void SetButtonDim(std::string_view id, bool dim);
    void SetButtonIcon(std::string_view id, IconId icon);
    void SetButtonBadge(std::string_view id, std::string_view badge);
    void SetButtonVisible(std::string_view id, bool visible);

private:
    /// A finger on the view.
    struct Finger
    {
        int Pointer = -1;        ///< −1 while free.
        Vec2 Start{0.0f};        ///< On the panel.
        double Since = 0.0;
        float Travel = 0.0f;     ///< Furthest from the start.
        bool Bare = false;       ///< Began on the open view.

        bool Holds(int pointer) const { return pointer >= 0 && Pointer == pointer; }
        void Take(const UiEvent& event, bool bare);
        bool IsTap(float scale) const;
    };

    void OnAnyDown(UiEvent& event);
    void OnMove(UiEvent& event);
    void OnUp(UiEvent& event);
    void Release(int pointer);
    void ShowButtons();
    void PlaceStickAtRest();
    void PositionStick(const Vec2& center, const Vec2& knob);
    void TapOrAdvise(const Finger& finger);
    void Tap(const Vec2& position);
    void HintTapsOnce();

    ZuvoInput& _input;
    Ref<Element> _parent;
    const float _scale;
    bool _taps = false;
    bool _visible = true, _covered = false;

    std::shared_ptr<Element> _layer = Ui::Column("touch-layer");
    std::shared_ptr<Element> _buttons = Ui::Column("touch-layer");
    Element& _stickBase;
    Element& _stickKnob;
    std::vector<Subscription> _listening;

    Finger _stick, _look;
    int _longPresses = 0;         ///< Since the last tap.
    LastClick _lastClick;
    Vec2 _stickCenter{0.0f};    ///< In the layer.
    Vec2 _lastLook{0.0f};
};

}
