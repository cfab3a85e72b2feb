#pragma once

#include "engine/ui/Element.h"

namespace Zuvo::Platform
{

/// Every picture that the interface shows instead of a word. The numbers are fixed.
enum class IconId
{
    None,
    Jump, Sprint, Interact, Strike, Ping, Shoot, Fire, Build, Place, Remove,
    Rotate, Undo, Redo, Freeze, Dig, NextSlot, Craft, Flashlight, Blink, Goggles,
    Spray, Glasses, Scream, Acid, Smash, Hide, Seal, Led, Phone, PhoneOff,
    Answer, Chalk, Flare, Chat, Leave, Mic, Hear, Sound, Home, Upgrade,
    Photo, Invite, Wave, Dance, Cheer, Spirit, Clues, Tap, Eat, Pumpkin,
    Trap, Pen, Shop, Index, Sling, Mount, Lute, Boost, Skin, Cheat
};

namespace Icons
{

inline constexpr int Count = static_cast<int>(IconId::Cheat);

/// As large as fits, in the middle. An unknown icon draws nothing.
void Draw(VectorPainter& painter, IconId icon, const Rect& rect, const Color& color);

}

/// Shows an icon in its text colour, as large as the theme makes the class "icon". Presses go to what lies below.
class IconView final : public Element
{
public:
    explicit IconView(IconId icon);

    IconId Icon() const { return _icon; }
    void SetIcon(IconId icon);

private:
    IconId _icon;
};

}
