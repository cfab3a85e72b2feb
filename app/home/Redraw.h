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

}
