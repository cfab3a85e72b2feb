#include "app/probe/UiLint.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/device/Screen.h"
#include "engine/ui/Label.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Shell
{

namespace
{

constexpr float Slack = 2.0f;               ///< Panel units that a text may lack.
constexpr float LeastVisible = 0.6f;        ///< Shares of an element's area,
constexpr float LeastOverlap = 0.2f;        ///< and of the smaller one's.
constexpr float PhoneColumnShare = 0.24f, TabletColumnShare = 0.22f;

/// What may stand in the middle of the view all the same.
constexpr std::string_view InViewClasses[] = {"hud-center-ok", "nametag",     "typing-bar", "voice-bar", "voice-people",
                                              "touch-layer",   "touch-btn",   "touch-control", "modal",  "chat"};

float Dpi()
{
    return Screen::Dpi() > 1.0f ? Screen::Dpi() : 96.0f;
}

bool Overlap(const Rect& both, float least)
{
    return both.Width > least && both.Height > least;
}

/// The panels and buttons that the column must keep off, each once.
std::vector<Element*> ColumnNeighbours(const UiRoot& ui)
{
    std::vector<Element*> all;
    std::vector<Button*> buttons;
    ui.Hud().FindAll(buttons);
    all.assign(buttons.begin(), buttons.end());
    for (const char* name : {"panel", "hud-panel"})
        ui.Hud().FindAll(all, name);
    for (const char* name : {"panel", "hud-panel", "touch-btn", "voice-bar"})
        ui.Overlay().FindAll(all, name);
    std::vector<Element*> once;
    for (Element* element : all)
        if (std::ranges::find(once, element) == once.end())
            once.push_back(element);
    return once;
}

}

UiLint::UiLint(UiRoot& ui, const std::vector<UiItem>& items, bool inPlay)
    : _ui(ui), _panel(ui.Document().Panel), _pixels(static_cast<float>(Screen::Width()) / std::max(1.0f, _panel.Size().x)),
      _millimetres(_pixels / Dpi() * 25.4f)
{
    const Element* modal = UiItems::TopModal(_panel);
    std::vector<const UiItem*> pool;
    for (const UiItem& item : items)
        if (!modal || item.E->IsWithin(*modal))
            pool.push_back(&item);
    for (const UiItem* item : pool)
    {
        if (item->Interactive() && item->E->IsEnabled())
            CheckControl(*item);
        CheckText(*item);
    }
    CheckOverlaps(pool);
    if (!inPlay)
        return;
    CheckMiddle(items);
    if (_ui.Column().Active())
        CheckColumn();
}

void UiLint::Add(std::string_view rule, const UiItem& where, std::string detail)
{
    if (Problems.size() < MaxProblems)
        Problems.push_back({rule, where, std::move(detail)});
}

// Every screen

void UiLint::CheckControl(const UiItem& item)
{
    const Element* on = _panel.Pick(item.Visible.Center());
    if (on && !on->IsWithin(*item.E) && !item.E->IsWithin(*on))
        Add("covered", item, "under " + UiItems::Describe(*on));

    const float whole = UiItems::Area(item.Full), visible = UiItems::Area(item.Visible);
    if (!item.InScroll && visible < LeastVisible * whole)
        Add("offscreen", item, fmt::format("{:.0f}% visible", visible * 100.0f / std::max(1.0f, whole)));

    const Vec2 size = item.Full.Size() * _millimetres;
    if (item.Kind != "tap" && std::min(size.x, size.y) < MinTouchMm)
        Add("small", item, fmt::format("{:.1f}x{:.1f} mm", size.x, size.y));
}

void UiLint::CheckText(const UiItem& item)
{
    auto* const text = dynamic_cast<TextElement*>(item.E);
    if (!text || text->Text().empty())
        return;
    const ResolvedStyle& style = text->Resolved();
    const Rect room = text->ContentRect();
    if (room.Width > 1.0f && room.Height > 1.0f && style.TextOverflow != TextOverflow::Ellipsis)
    {
        const bool wraps = style.WhiteSpace == WhiteSpace::Normal;
        const Vec2 needs = wraps ? text->MeasureText(text->Text(), room.Width + 1.5f) : text->MeasureText(text->Text());
        if (!wraps && needs.x > room.Width + Slack)
            Add("text-clipped", item, fmt::format("needs {:.0f} px, has {:.0f}", needs.x * _pixels, room.Width * _pixels));
        else if (needs.y > room.Height + Slack)
            Add("text-cut", item, fmt::format("needs {:.0f} px high, has {:.0f}", needs.y * _pixels, room.Height * _pixels));
    }
    const float size = style.FontSize * _pixels * 160.0f / Dpi();
    if (size > 0.0f && size < MinTextSp)
        Add("tiny-text", item, fmt::format("{:.1f} sp", size));
}

void UiLint::CheckOverlaps(const std::vector<const UiItem*>& items)
{
    for (size_t i = 0; i < items.size(); ++i)
        for (size_t j = i + 1; j < items.size(); ++j)
        {
            const UiItem &a = *items[i], &b = *items[j];
            const Rect both = a.Visible.Intersection(b.Visible);
            if (!Overlap(both, 1.0f) || a.Kind == "scroll" || b.Kind == "scroll" || a.E->IsWithin(*b.E) || b.E->IsWithin(*a.E))
                continue;
            const float share = UiItems::Area(both) / std::max(1.0f, std::min(UiItems::Area(a.Visible), UiItems::Area(b.Visible)));
            if (share >= LeastOverlap && ((a.Interactive() && b.Interactive()) || a.Kind == "text" || b.Kind == "text"))
                Add("overlap", a, fmt::format("{:.0f}% over {}", share * 100.0f, UiItems::Describe(*b.E)));
        }
}

// During play

bool UiLint::IsOpenView(const UiRoot& ui)
{
    std::vector<Element*> modals;
    ui.Hud().FindAll(modals, "modal");
    return !UiItems::TopModal(ui.Document().Panel) && std::ranges::none_of(modals, [](const Element* modal) { return UiItems::Shown(*modal); });
}

Rect UiLint::KeepClear(const Vec2& panel)
{
    return {0.25f * panel.x, 0.0f, 0.5f * panel.x, 0.72f * panel.y};
}

void UiLint::CheckMiddle(const std::vector<UiItem>& items)
{
    const Rect middle = KeepClear(_panel.Size());
    for (const UiItem& item : items)
    {
        const Rect both = item.Visible.Intersection(middle);
        if (item.Kind == "text" && Overlap(both, 1.0f) && !MayBeInView(*item.E))
            Add("in-view", item,
                fmt::format("{:.0f}x{:.0f} px in the middle (x 25-75%, y 0-72%): HUD column, or hud-center-ok", both.Width * _pixels,
                            both.Height * _pixels));
    }
}

bool UiLint::MayBeInView(const Element& element) const
{
    for (const Element* at = &element; at; at = at->Parent())
        if (at == &_ui.Column().Layer || at == &_ui.Tags() || (at->Name == "typing" && at->Parent() == &_ui.Root()) ||
            std::ranges::any_of(InViewClasses, [&](std::string_view name) { return at->HasClass(name); }))
            return true;
    return false;
}

void UiLint::CheckColumn()
{
    std::vector<Element*> boxes;
    _ui.Column().ShownBoxes(boxes);
    const TouchControls* touch = _ui.Column().Touch();
    if (touch && touch->RestRing().Height > 1.0f)
        CheckColumnOnTouch(*touch, boxes);
    CheckColumnEnd(boxes);
    CheckColumnNeighbours(boxes);

    const Rect column = _ui.Column().Box.WorldBound();
    const bool phone = _ui.Root().HasClass("compact");
    const float share = column.Width / std::max(1.0f, _panel.Size().x), most = phone ? PhoneColumnShare : TabletColumnShare;
    if (touch && share > most)
        Add("column-wide", UiItems::ItemOf(_ui.Column().Box),
            fmt::format("{:.0f}% of the width (at most {:.0f}% on a {})", share * 100.0f, most * 100.0f, phone ? "phone" : "tablet"));
}

void UiLint::CheckColumnOnTouch(const TouchControls& touch, const std::vector<Element*>& boxes)
{
    const float ring = touch.RestRing().Y, end = _ui.Column().Box.WorldBound().Bottom();
    for (Element* box : boxes)
        if (const Rect bound = box->WorldBound(); UiItems::Valid(bound) && std::min(bound.Bottom(), end) > ring + 1.0f)
            Add("column-thumb", UiItems::ItemOf(*box),
                fmt::format("reaches {:.0f} px into the stick's ring at rest (its top at {:.0f})", (std::min(bound.Bottom(), end) - ring) * _pixels,
                            ring * _pixels));
}

void UiLint::CheckColumnEnd(const std::vector<Element*>& boxes)
{
    Element& info = _ui.Column().InfoArea;
    const float infoEnd = info.WorldBound().Bottom(), end = _ui.Column().Box.WorldBound().Bottom();
    for (size_t i = 0; i < info.ChildCount(); ++i)
        for (size_t j = 0; UiItems::Shown(info.Child(i)) && j < info.Child(i).ChildCount(); ++j)
        {
            Element& line = info.Child(i).Child(j);
            const Rect bound = line.WorldBound();
            if (UiItems::Shown(line) && UiItems::Valid(bound) && bound.Bottom() > infoEnd + 1.0f)
                Add("column-overflow", UiItems::ItemOf(line),
                    fmt::format("runs {:.0f} px past the info block's cap ({:.0f} px): fit the HUD's lines", (bound.Bottom() - infoEnd) * _pixels,
                                info.Resolved().MaxHeight.Value * _pixels));
        }
    for (Element* box : boxes)
        if (const Rect bound = box->WorldBound(); box != &info && UiItems::Valid(bound) && bound.Bottom() > end + 1.0f)
            Add("column-overflow", UiItems::ItemOf(*box), fmt::format("runs {:.0f} px past the column's end", (bound.Bottom() - end) * _pixels));
}

void UiLint::CheckColumnNeighbours(const std::vector<Element*>& boxes)
{
    for (const Element* other : ColumnNeighbours(_ui))
    {
        const Rect bound = other->WorldBound();
        if (!UiItems::Shown(*other) || !UiItems::Valid(bound))
            continue;
        for (Element* box : boxes)
            if (const Rect both = box->WorldBound().Intersection(bound); Overlap(both, 4.0f))
                Add("column-over", UiItems::ItemOf(*box),
                    fmt::format("{:.0f}x{:.0f} px over {}", both.Width * _pixels, both.Height * _pixels, UiItems::Describe(*other)));
    }
}

}
