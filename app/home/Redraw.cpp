#include "app/home/Redraw.h"

#include "engine/ui/Element.h"

namespace Zuvo::Shell
{

namespace
{

bool IsPressed(const Element& area)
{
    if (area.HasStates(static_cast<uint8_t>(ElementState::Active)))
        return true;
    for (size_t i = 0; i < area.ChildCount(); ++i)
        if (IsPressed(area.Child(i)))
            return true;
    return false;
}

}

void RedrawWhenFree(Element& area, std::function<void()> draw)
{
    if (!IsPressed(area))
        return draw();
    area.Later(std::chrono::milliseconds(50), [&area, draw = std::move(draw)] { RedrawWhenFree(area, draw); });
}

}
