#pragma once

#include <string_view>

#include "base/Math.h"
#include "engine/device/Keys.h"

namespace Zuvo
{

class Element;

enum class UiEventKind : uint8_t
{
    PointerDown,
    PointerMove,
    PointerUp,
    PointerCancel,      ///< The finger is gone without having come up: a call, another app.
    CaptureLost,        ///< Somebody else holds the pointer now, or its holder was hidden. Only to the holder.
    PointerEnter,       ///< Only to the element itself.
    PointerLeave,       ///< Only to the element itself.
    Wheel,
    Click,
    KeyDown,
    TextInput,
    FocusIn,
    FocusOut,
    GeometryChanged,    ///< Size or place in the parent, after layout. Only to the element itself.
    Attached,           ///< To a panel. Only to the element itself.
    Detached,           ///< From its panel. Only to the element itself.
    Count
};

/// The way down from the root to the target, or back up.
enum class Phase : uint8_t
{
    TrickleDown,
    BubbleUp
};

struct UiEvent
{
    explicit UiEvent(UiEventKind what, int pointer = -1, const Vec2& position = Vec2(0.0f))
        : What(what), Pointer(pointer), Position(position)
    {
    }

    const UiEventKind What;
    Element* Target = nullptr;     ///< What was hit, or has the focus.
    Element* Current = nullptr;    ///< The element whose handler is running.

    const int Pointer;             ///< 0 is the mouse, fingers count from 1.
    const Vec2 Position;           ///< Panel units.
    float Steps = 0.0f;            ///< Steps of the wheel; up is positive.
    Key Which = Key::None;
    bool Shift = false;
    bool Control = false;
    std::string_view Text;

    /// The position as the current element sees it: its own top left corner is 0, 0.
    Vec2 Local() const;

    /// Keeps the event from all elements that come later on its way. Stopped on the way down, it never reaches its target.
    void Stop() { _stopped = true; }
    bool IsStopped() const { return _stopped; }

private:
    bool _stopped = false;
};

}
