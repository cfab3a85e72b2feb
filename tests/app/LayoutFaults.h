#pragma once

#include <string>
#include <vector>

#include <fmt/format.h>

#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

namespace Zuvo::Shell
{

/// What a careful eye would find on a screen: words that are cut off, things that stick out of their box, buttons that lie on each
/// other, keys without a text.
class LayoutFaults
{
public:
    explicit LayoutFaults(const Element& root) : _view(root.WorldBound()) { Look(root, _view, false); }

    std::vector<std::string> Found;

private:
    static constexpr float Slack = 1.5f;

    void Say(const TextElement& text, std::string_view what) { Found.push_back(fmt::format("'{}' {}", text.Text(), what)); }

    static bool IsKey(std::string_view text)
    {
        return text.find('.') != std::string_view::npos &&
               text.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_.") == std::string_view::npos &&
               text.find_first_of("abcdefghijklmnopqrstuvwxyz") != std::string_view::npos;
    }

    /// `visible` is what the elements around leave to be seen; `sideways`: the player can scroll to the rest.
    void Look(const Element& element, const Rect& visible, bool sideways)
    {
        if (!element.IsShown() && !element.IsPanelRoot())
            return;
        const Rect box = element.WorldBound();
        const bool scrolls = element.Kind() == ElementKind::ScrollView;
        if (const auto* text = dynamic_cast<const TextElement*>(&element); text && !text->Text().empty())
            LookAtText(const_cast<TextElement&>(*text), box, visible, sideways);
        if (element.Kind() == ElementKind::Button && box.Intersects(visible))
            LookAtNeighbours(element, box.Intersection(visible));
        Rect inside = scrolls || element.Resolved().Overflow == Overflow::Hidden ? visible.Intersection(box) : visible;
        for (size_t i = 0; i < element.ChildCount(); ++i)
            Look(element.Child(i), inside, scrolls ? static_cast<const ScrollView&>(element).Range().x > 0.0f : sideways);
    }

    void LookAtText(TextElement& text, const Rect& box, const Rect& visible, bool sideways)
    {
        const bool wraps = text.Resolved().WhiteSpace == WhiteSpace::Normal;
        const Vec2 room = text.ContentRect().Size(), needs = text.MeasureText(text.Text(), wraps ? room.x + 0.01f : 1e9f);
        if (IsKey(text.Text()))
            Say(text, "is a key without a text");
        if (needs.x > room.x + Slack && text.Tooltip.empty())    // What has one may be cut.
            Say(text, fmt::format("needs {:.0f} and has {:.0f} in width", needs.x, room.x));
        if (needs.y > room.y + Slack)
            Say(text, fmt::format("needs {:.0f} and has {:.0f} in height", needs.y, room.y));
        if (!sideways && box.Intersects(visible) && (box.X < visible.X - Slack || box.Right() > visible.Right() + Slack))
            Say(text, "sticks out at the side");
    }

    void LookAtNeighbours(const Element& button, const Rect& box)
    {
        for (const auto& [other, area] : _buttons)
            if (const Rect both = box.Intersection(area); both.Width > Slack && both.Height > Slack)
                Found.push_back(fmt::format("buttons '{}' and '{}' lie on each other", static_cast<const TextElement&>(button).Text(),
                                            static_cast<const TextElement&>(*other).Text()));
        _buttons.emplace_back(&button, box);
    }

    const Rect _view;
    std::vector<std::pair<const Element*, Rect>> _buttons;
};

}
