#include "app/probe/UiItems.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

namespace Zuvo::Shell
{

namespace
{

constexpr float FadedOut = 0.02f;
constexpr float LeastSide = 0.5f;
constexpr size_t JoinedTextEnough = 119, DescribedTextMost = 40;    // characters
constexpr size_t MostClasses = 4;

/// Boxes that take taps by themselves.
constexpr std::string_view TapClasses[] = {"list-item", "slot", "touch-btn", "stick-base", "card"};

constexpr std::string_view KindNames[] = {"", "Element", "Label", "Button", "TextField", "ScrollView", "Slider", "Toggle"};

void AddTexts(const Element& element, std::string& joined)
{
    if (const auto* text = dynamic_cast<const TextElement*>(&element);
        text && !text->Text().empty() && (joined.empty() || CodePointCount(joined) <= JoinedTextEnough))
        joined.append(joined.empty() ? "" : " | ").append(text->Text());
    for (size_t i = 0; i < element.ChildCount(); ++i)
        AddTexts(element.Child(i), joined);
}

struct Walker
{
    std::vector<UiItem> Items;
    bool Clips;

    void Walk(Element& element, Rect clip, bool inScroll)
    {
        const ResolvedStyle& style = element.Resolved();
        if (style.Display == Display::None || style.Visibility == Visibility::Hidden || element.ShownOpacity() <= FadedOut)
            return;
        const Rect box = element.WorldBound(), visible = box.Intersection(clip);
        const std::string_view kind = UiItems::KindOf(element);
        if (!kind.empty() && visible.Width > LeastSide && visible.Height > LeastSide)
            Items.push_back({&element, kind, UiItems::TextOf(element), box, visible, inScroll});
        if (kind == "button" || kind == "field" || kind == "toggle" || kind == "slider")
            return;
        if (element.Kind() == ElementKind::ScrollView)
        {
            if (Clips)
                clip = clip.Intersection(element.WorldTransform().Around(element.ContentRect()));
            inScroll = true;
        }
        for (size_t i = 0; i < element.ChildCount(); ++i)
            Walk(element.Child(i), clip, inScroll);
    }
};

}

bool UiItem::Interactive() const
{
    constexpr std::string_view Kinds[] = {"button", "field", "toggle", "slider", "tap"};
    return std::ranges::find(Kinds, Kind) != std::end(Kinds);
}

UiItem UiItems::ItemOf(Element& element)
{
    const std::string_view kind = KindOf(element);
    const Rect box = element.WorldBound();
    return {&element, kind.empty() ? "box" : kind, TextOf(element), box, box};
}

std::vector<UiItem> UiItems::Walk(Panel& panel)
{
    Walker walker{.Clips = true};
    walker.Walk(panel.Root(), {0.0f, 0.0f, panel.Size().x, panel.Size().y}, false);
    return std::move(walker.Items);
}

std::vector<UiItem> UiItems::WalkEverything(Panel& panel)
{
    constexpr float Far = 1e6f;
    Walker walker{.Clips = false};
    walker.Walk(panel.Root(), {-Far, -Far, 2.0f * Far, 2.0f * Far}, false);
    return std::move(walker.Items);
}

std::string_view UiItems::KindOf(const Element& element)
{
    switch (element.Kind())
    {
    case ElementKind::Button:
        return "button";
    case ElementKind::TextField:
        return "field";
    case ElementKind::Toggle:
        return "toggle";
    case ElementKind::Slider:
        return "slider";
    case ElementKind::ScrollView:
        return "scroll";
    default:
        break;
    }
    if (std::ranges::any_of(TapClasses, [&](std::string_view name) { return element.HasClass(name); }))
        return "tap";
    const auto* text = dynamic_cast<const TextElement*>(&element);
    return text && !text->Text().empty() ? "text" : "";
}

std::string UiItems::TextOf(const Element& element)
{
    if (const auto* field = dynamic_cast<const TextField*>(&element))
        return field->Value().empty() ? "[" + field->Placeholder() + "]" : field->IsPassword() ? "***" : field->Value();
    if (const auto* toggle = dynamic_cast<const Toggle*>(&element))
        return (toggle->Value() ? "[x] " : "[ ] ") + toggle->Text();
    if (const auto* text = dynamic_cast<const TextElement*>(&element); text && !text->Text().empty())
        return text->Text();
    std::string joined;
    AddTexts(element, joined);
    if (element.Tooltip.empty())
        return joined;
    return joined.empty() ? element.Tooltip : element.Tooltip + " | " + joined;
}

std::vector<std::string> UiItems::ClassesOf(const Element& element)
{
    std::vector<std::string> names;
    for (const ClassId id : element.ClassIds())
        if (names.size() < MostClasses)
            names.push_back(ClassNames::Text(id));
    return names;
}

std::string UiItems::Describe(const Element& element)
{
    std::string described(KindNames[static_cast<size_t>(element.Kind())]);
    if (!element.Name.empty())
        described += "#" + element.Name;
    for (const std::string& name : ClassesOf(element))
        described += "." + name;
    std::u32string text = ToUtf32(TextOf(element));
    if (text.size() > DescribedTextMost)
        text = text.substr(0, DescribedTextMost) + U"…";
    return text.empty() ? described : described + " '" + FromUtf32(text) + "'";
}

bool UiItems::Shown(const Element& element)
{
    for (const Element* at = &element; at; at = at->Parent())
        if (at->ShownOpacity() <= FadedOut)
            return false;
    return element.IsShown();
}

Element* UiItems::TopModal(const Panel& panel)
{
    const Element* layer = panel.Root().Find("", "modals");
    return layer && layer->ChildCount() > 0 ? &layer->Child(layer->ChildCount() - 1) : nullptr;
}

bool UiItems::IsBelow(const Element& element, const Element* above)
{
    return above && &element != above && element.IsWithin(*above);
}

}
