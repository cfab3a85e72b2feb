#include "app/editors/levels/LevelPlan.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "base/Text.h"
#include "engine/ui/Panel.h"
#include "platform/core/Loc.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Shell
{

using Course::MapPart;
using Course::UserMapEditor;
namespace PartKind = Course::PartKind;
namespace Rules = Course::UserMapRules;

namespace
{

constexpr float Zooms[] = {3.0f, 4.5f, 6.0f, 9.0f, 12.0f};    ///< Pixels a metre.
constexpr float Width = Rules::MaxX - Rules::MinX, Depth = Rules::MaxZ - Rules::MinZ;
constexpr int GridStep = 5, StrongStep = 20;

constexpr float MarkerRadius = 0.9f;
constexpr float PickRadius = 1.2f;         ///< Reach of markers and of a sweeper's pivot: thumbs are large.
constexpr float HandleReach = 18.0f;       ///< Pixels, like the one below.
constexpr float DragFrom = 6.0f;           ///< Less is a tap that trembled.
constexpr float SmallestLabelled = 26.0f;
constexpr Color SweptGround = Color::Hex(0xF0A878, 0.35f);

struct Footprint
{
    float W, D;
};
Footprint FootprintOf(const MapPart& part)
{
    return part.R % 2 != 0 ? Footprint{part.D, part.W} : Footprint{part.W, part.D};
}

/// Those on top come last.
int LayerOf(const MapPart& part)
{
    return PartKind::IsSolid(part.T) ? 0 : part.T == PartKind::Sweeper ? 1 : 2;
}

}

std::string FormatNumber(const Loc& loc, float value)
{
    std::string text = fmt::format("{:.2f}", std::nearbyint(static_cast<double>(value) * 100.0) / 100.0);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.')
        text.pop_back();
    if (text == "-0")
        text = "0";
    if (!loc.IsRtl())
        return text;
    std::string persian;
    for (const char c : text)
        AppendUtf8(persian, c == '.' ? U'٫' : c == '-' ? U'-' : U'۰' + (c - '0'));
    return persian;
}

LevelPlan::LevelPlan(const Loc& loc, LevelDraft& draft, std::function<void()> changed)
    : Root(std::make_shared<ScrollView>(std::initializer_list<std::string_view>{"grow", "lvl-scroll"}, ScrollView::Way::Both)), _loc(loc),
      _draft(draft), _changed(std::move(changed))
{
    BuildCanvas();
}

// Pixels and metres

float LevelPlan::Scale() const { return Zooms[_zoom]; }
float LevelPlan::PxX(float x) const { return (x - Rules::MinX) * Scale(); }
float LevelPlan::PxY(float z) const { return (Rules::MaxZ - z) * Scale(); }
Vec2 LevelPlan::ToMap(const Vec2& canvas) const { return {canvas.x / Scale() + Rules::MinX, Rules::MaxZ - canvas.y / Scale()}; }

Vec2 LevelPlan::OnCanvas(const UiEvent& event) const
{
    const ResolvedStyle& style = _canvas->Resolved();
    return _canvas->ToLocal(event.Position) - Vec2(style.BorderLeft, style.BorderTop);
}

// What is seen

void LevelPlan::BuildCanvas()
{
    Root->Clear();
    auto canvas = Ui::Column("lvl-canvas");
    canvas->Style().Width(Width * Scale()).Height(Depth * Scale()).FlexShrink(0);
    const auto line = [&](float left, float top, float width, float height, bool strong)
    {
        Element& made = canvas->Add(Ui::Column(strong ? "lvl-grid--strong" : "lvl-grid"));
        made.SetPickable(false);
        made.Style().Position(Placement::Absolute).Left(left).Top(top).Width(width).Height(height);
    };
    for (int x = static_cast<int>(Rules::MinX); x <= static_cast<int>(Rules::MaxX); x += GridStep)
        line(PxX(static_cast<float>(x)), 0, 1, Depth * Scale(), x % StrongStep == 0);
    for (int z = static_cast<int>(Rules::MinZ); z <= static_cast<int>(Rules::MaxZ); z += GridStep)
        line(0, PxY(static_cast<float>(z)), Width * Scale(), 1, z % StrongStep == 0);
    Element& parts = canvas->Add(Ui::Column());
    parts.SetPickable(false);
    parts.Style().Fill();

    canvas->On(UiEventKind::PointerDown, [this](UiEvent& event) { OnDown(event); });
    canvas->On(UiEventKind::PointerMove, [this](UiEvent& event) { OnMove(event); });
    canvas->On(UiEventKind::PointerUp, [this](UiEvent& event) { OnUp(event); });
    canvas->On(UiEventKind::Click, [this](UiEvent& event) { OnClick(event); });
    canvas->On(UiEventKind::CaptureLost, [this](UiEvent&) { EndDrag(); });
    canvas->On(UiEventKind::PointerCancel, [this](UiEvent&) { EndDrag(); });
    _canvas = *canvas;
    _parts = parts;
    Root->Add(canvas);
}

void LevelPlan::DrawParts()
{
    _parts->Clear();
    _views.clear();
    const auto problem = _draft.Editor.Problem();
    const auto& parts = _draft.Editor.Map().Parts;
    for (int layer = 0; layer < 3; ++layer)
        for (int i = 0; i < std::ssize(parts); ++i)
        {
            if (LayerOf(parts[i]) != layer)
                continue;
            auto view = PartView(i, parts[i]);
            view->ToggleClass("lvl-part--bad", problem && problem->Part == i);
            view->ToggleClass("lvl-part--selected", i == _draft.Selected);
            _views[i] = _parts->Add(view);
        }
}

std::shared_ptr<Element> LevelPlan::PartView(int index, const MapPart& part) const
{
    auto view = Ui::Column("lvl-part", "lvl-part--" + part.T);
    view->SetPickable(false);
    PlacePart(*view, part);
    const bool solid = PartKind::IsSolid(part.T);
    const auto inside = [&](std::string_view className) -> Element&
    {
        Element& made = view->Add(Ui::Column(className));
        made.SetPickable(false);
        return made;
    };
    if (part.T == PartKind::Mover)    // Where its way ends.
    {
        const auto [w, d] = FootprintOf(part);
        inside("lvl-ghost").Style().Position(Placement::Absolute).Left(part.Dx * Scale()).Top(-part.Dz * Scale()).Width(w * Scale()).Height(d * Scale());
    }
    if (part.T == PartKind::Sweeper)    // Fingers reach for what looks solid: the pivot that they can grab, not how far the arm sweeps.
    {
        view->Style().Background(SweptGround);
        const float radius = std::min(part.Len, PickRadius) * Scale();
        inside("lvl-part--sweeper").Style().Position(Placement::Absolute).Width(2 * radius).Height(2 * radius).Radius(radius);
    }
    if (solid && index == _draft.Selected)    // While taps place parts, nobody can grab it.
        Ui::Toggle(inside("lvl-handle"), _draft.Tool.empty());
    view->Add(Ui::Label(LabelOf(index, part), "lvl-part__label", solid ? "lvl-part__label--corner" : "")).SetPickable(false);
    return view;
}

std::string LevelPlan::LabelOf(int index, const MapPart& part) const
{
    if (part.T == PartKind::Sweeper)
        return part.Speed < 0.0f ? "‹‹" : "››";
    if (part.T == PartKind::Checkpoint)
        return _loc.Number(_draft.Editor.CheckpointNumber(index));
    if (!PartKind::IsSolid(part.T))
        return _loc.T("level.mark." + part.T);
    const auto [w, d] = FootprintOf(part);
    const std::string top = std::min(w, d) * Scale() >= SmallestLabelled ? FormatNumber(_loc, part.Y + part.H / 2) : "";
    return part.T == PartKind::Mover ? top + " ‹›" : top;
}

void LevelPlan::Place(Element& element, float left, float top, float w, float d) const
{
    element.Style().Position(Placement::Absolute).Left(PxX(left)).Top(PxY(top)).Width(std::max(w * Scale(), 4.0f)).Height(std::max(d * Scale(), 4.0f));
}

void LevelPlan::PlacePart(Element& element, const MapPart& part) const
{
    if (PartKind::IsSolid(part.T))
    {
        const auto [w, d] = FootprintOf(part);
        return Place(element, part.X - w / 2, part.Z + d / 2, w, d);
    }
    const float radius = part.T == PartKind::Sweeper ? part.Len : MarkerRadius;
    Place(element, part.X - radius, part.Z + radius, 2 * radius, 2 * radius);
    element.Style().Radius(radius * Scale());
}

void LevelPlan::ScrollToStart()
{
    const auto& parts = _draft.Editor.Map().Parts;
    const auto spawn = std::ranges::find(parts, PartKind::Spawn, &MapPart::T);
    const float z = spawn == parts.end() ? 0.0f : spawn->Z;
    Root->Later({}, [this, z]
    {
        const Vec2 view = ViewSize();
        Root->SetOffset({std::max(0.0f, PxX(0) - view.x / 2), std::max(0.0f, PxY(z) - 0.7f * view.y)});
    });
}

void LevelPlan::Zoom(int step)
{
    const int zoom = std::clamp<int>(_zoom + step, 0, std::size(Zooms) - 1);
    if (zoom == _zoom)
        return;
    const Vec2 half = ViewSize() / 2.0f, middle = ToMap(Root->Offset() + half);
    _zoom = zoom;
    BuildCanvas();
    DrawParts();
    Root->SetOffset(Vec2(PxX(middle.x), PxY(middle.y)) - half);
}

// Fingers

int LevelPlan::HitTest(const Vec2& at) const
{
    const auto& parts = _draft.Editor.Map().Parts;
    for (const int layer : {2, 1})
        for (int i = static_cast<int>(parts.size()) - 1; i >= 0; --i)
            if (LayerOf(parts[i]) == layer && glm::distance(at, Vec2(parts[i].X, parts[i].Z)) <= PickRadius)
                return i;

    int best = -1;
    float smallest = 0.0f;
    for (int i = 0; i < std::ssize(parts); ++i)
    {
        const auto [w, d] = FootprintOf(parts[i]);
        if (LayerOf(parts[i]) != 0 || std::abs(at.x - parts[i].X) > w / 2 || std::abs(at.y - parts[i].Z) > d / 2)
            continue;
        if (best < 0 || w * d < smallest)
        {
            best = i;
            smallest = w * d;
        }
    }
    return best;
}

void LevelPlan::OnDown(UiEvent& event)
{
    if (_draft.Locked)
        return;
    const Vec2 p = OnCanvas(event);
    _downAt = p;
    if (!_draft.Tool.empty())    // The finger may still want to scroll.
        return;
    if (const MapPart* part = _draft.Part(); part && PartKind::IsSolid(part->T))
    {
        const auto [w, d] = FootprintOf(*part);
        const Vec2 corner(PxX(part->X + w / 2), PxY(part->Z + d / 2)), middle(PxX(part->X), PxY(part->Z));
        if (glm::distance(p, corner) <= std::min(HandleReach, glm::distance(p, middle)))    // Else small parts could only grow, never move.
            return BeginDrag(event, true, {part->X - w / 2, part->Z - d / 2});
    }
    const Vec2 at = ToMap(p);
    if (const int hit = HitTest(at); hit != _draft.Selected)
    {
        _draft.Selected = hit;
        _changed();
    }
    if (const MapPart* part = _draft.Part())
        BeginDrag(event, false, at - Vec2(part->X, part->Z));
}

void LevelPlan::BeginDrag(UiEvent& event, bool resize, const Vec2& grab)
{
    _resizing = resize;
    _pointer = event.Pointer;
    _grab = grab;
    _recorded = false;
    _canvas->Capture(event.Pointer);
    event.Stop();
}

void LevelPlan::OnMove(UiEvent& event)
{
    if (event.Pointer != _pointer || !_draft.Part())
        return;
    const Vec2 p = OnCanvas(event);
    if (!_recorded)
    {
        if (glm::distance(p, _downAt) < DragFrom)
            return;
        _draft.Editor.Record();
        _recorded = true;
    }
    const Vec2 at = ToMap(p);
    if (_resizing)
        Resize(at);
    else
        _draft.Editor.Move(_draft.Selected, at.x - _grab.x, at.y - _grab.y, false);
    if (const auto view = _views.find(_draft.Selected); view != _views.end() && view->second)
        PlacePart(*view->second, *_draft.Part());
}

void LevelPlan::Resize(const Vec2& to)
{
    _draft.Editor.Change(_draft.Selected, [&](MapPart& part)
    {
        const auto side = [](float length) { return std::clamp(UserMapEditor::Snap(length), Rules::MinSize, Rules::MaxSize); };
        const float w = side(to.x - _grab.x), d = side(to.y - _grab.y);
        const bool turned = part.R % 2 != 0;
        part.W = turned ? d : w;
        part.D = turned ? w : d;
        part.X = _grab.x + w / 2;
        part.Z = _grab.y + d / 2;
    }, false);
}

/// Places what is chosen.
void LevelPlan::OnClick(UiEvent& event)
{
    const Vec2 p = OnCanvas(event);
    if (_draft.Locked || _draft.Tool.empty() || glm::distance(p, _downAt) > Panel::PanAfter)
        return;
    const Vec2 at = ToMap(p);
    _draft.Selected = _draft.Editor.Add(_draft.Tool, at.x, at.y);
    _changed();
}

void LevelPlan::OnUp(UiEvent& event)
{
    if (event.Pointer != _pointer)
        return;
    if (_canvas->HasCapture(event.Pointer))
        _canvas->ReleaseCapture(event.Pointer);
    EndDrag();
}

void LevelPlan::EndDrag()
{
    if (_pointer < 0)
        return;
    _pointer = -1;
    _resizing = false;
    if (!std::exchange(_recorded, false))
        return;
    _draft.Editor.Land(_draft.Selected);
    _changed();
}

}
