#pragma once

namespace Zuvo
{
class Element;
}

namespace Zuvo::Shell
{

/// Where a screen leaves the world behind it in sight: the widest gap between its panels.
struct OpenView
{
    float Middle = 0.5f;    ///< Share of the width, from the left.
    float Width = 1.0f;

    static OpenView Of(const Element& screen);
};

}
