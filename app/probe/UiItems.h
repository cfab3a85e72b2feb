#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/Element.h"

/// What a tool can tell of an interface that it sees from outside: which elements matter to a player, what they say, where they are.
/// All boxes are in panel units.
namespace Zuvo::Shell
{

/// An element that a player can read or use.
struct UiItem
{
    Element* E = nullptr;
    std::string_view Kind;    ///< "button", "field", "toggle", "slider", "tap", "scroll" or "text"; "box" for anything else.
    std::string Text;
    Rect Full;
    Rect Visible;             ///< What scroll views and the panel's edge leave of it.
    bool InScroll = false;

    /// A finger can do something with it.
    bool Interactive() const;
};

namespace UiItems
{

/// Whatever can be told of that element alone.
UiItem ItemOf(Element& element);
/// Every element that is shown, parents before their children. Controls are one item each, whatever they are made of.
std::vector<UiItem> Walk(Panel& panel);
/// The same with everything that is scrolled out of sight or lies off the panel.
std::vector<UiItem> WalkEverything(Panel& panel);

/// Empty for an element that is no more than a box.
std::string_view KindOf(const Element& element);
/// Its own text, or those below it. A password stays hidden.
std::string TextOf(const Element& element);
/// The first few.
std::vector<std::string> ClassesOf(const Element& element);
/// "Label#title.h1 'Hello'".
std::string Describe(const Element& element);

/// Neither it nor any of its parents is hidden or faded out.
bool Shown(const Element& element);
/// Has been laid out, and is large enough to be seen.
inline bool Valid(const Rect& box) { return box.Width >= 1.0f && box.Height >= 1.0f; }
inline float Area(const Rect& box) { return std::max(0.0f, box.Width) * std::max(0.0f, box.Height); }

/// The dialog on top, or none.
Element* TopModal(const Panel& panel);
bool IsBelow(const Element& element, const Element* above);

}

}
