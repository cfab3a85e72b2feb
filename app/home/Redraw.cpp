#include "app/home/Redraw.h"

#include "engine/ui/ScrollView.h"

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

void RedrawInPlace(Element& area, const std::function<void()>& draw)
{
    const ScrollView* before = area.Find<ScrollView>("");
    const Vec2 offset = before ? before->Offset() : Vec2(0.0f);
    draw();
    if (ScrollView* page = offset.y > 0.0f ? area.Find<ScrollView>("") : nullptr)
        page->SetOffset(offset);
}

}
