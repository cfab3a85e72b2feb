#pragma once

#include <functional>

namespace Zuvo
{
class Element;
}

namespace Zuvo::Shell
{

/// Draws an area anew as soon as nobody presses anything in it: a button that is replaced under a finger never hears of its tap.
void RedrawWhenFree(Element& area, std::function<void()> draw);
/// Draws an area that scrolls anew, as far down as the player has got.
void RedrawInPlace(Element& area, const std::function<void()>& draw);

}
