#include "platform/ui/Tips.h"

#include "engine/ui/Panel.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{

namespace
{

constexpr float Gap = 6.0f;
constexpr float NearSide = 110.0f;    ///< Icons in a column at the screen's side get theirs beside them.
constexpr std::chrono::milliseconds StaysAfterTouch{1200};

Element* OwnerOf(Element* element)
{
    while (element && element->Tooltip.empty())
        element = element->Parent();
    return element;
}

}

Tips::Tips(Element& root, Element& layer) : _layer(layer)
{
    const auto on = [&](UiEventKind what, Element::Handler handler) { root.On(what, std::move(handler), Phase::TrickleDown); };
    on(UiEventKind::PointerMove, [this](UiEvent& event) { OnMove(event); });
    on(UiEventKind::PointerDown, [this](UiEvent& event) { OnDown(event); });
    on(UiEventKind::PointerUp, [this](UiEvent& event) { OnUp(event); });
    on(UiEventKind::PointerCancel, [this](UiEvent& event) { OnUp(event); });
    on(UiEventKind::Click, [this](UiEvent& event)
    {
        if (event.Pointer == _finger && std::exchange(_answered, false))
            event.Stop();
    });
}

void Tips::OnMove(const UiEvent& event)
{
    if (event.Pointer == 0)
    {
        if (Element* owner = OwnerOf(event.Target); owner != _owner.Get())
            Await(owner);
    }
    else if (event.Pointer == _finger && !_answered && glm::distance(event.Position, _downAt) > Panel::PanAfter)
        Await(nullptr);
}

void Tips::OnDown(const UiEvent& event)
{
    Element* owner = event.Pointer == 0 ? nullptr : OwnerOf(event.Target);
    _answered = false;
    _finger = event.Pointer;
    _downAt = event.Position;
    Await(owner && !owner->HasClass(HeldClass) ? owner : nullptr);
}

void Tips::OnUp(const UiEvent& event)
{
    if (event.Pointer == 0 || event.Pointer != _finger)
        return;
    if (_wait)
        _wait->Cancel();
    if (_tip)
        _tip->Later(StaysAfterTouch, [this] { Hide(); });
}

void Tips::Await(Element* owner)
{
    Hide();
    _owner = owner;
    _wait = owner ? owner->Later(After, [this] { Show(); }) : nullptr;
}

void Tips::Show()
{
    if (!_owner || !_owner->IsShown())
        return;
    _answered = _finger > 0 && _owner->Kind() == ElementKind::Button;
    _tip = _layer.Add(Ui::Label(_owner->Tooltip, "tip"));
    _tip->SetPickable(false);
    _tip->On(UiEventKind::GeometryChanged, [this](UiEvent&) { Place(); });
}

void Tips::Hide()
{
    if (_wait)
        _wait->Cancel();
    if (_tip)
        _tip->Remove();
    _tip = nullptr;
}

void Tips::Place() const
{
    if (!_tip || !_owner)
        return;
    const Rect at = _owner->WorldBound(), panel = _layer.WorldBound();
    const Vec2 size = _tip->Layout().Size();
    Vec2 corner(at.Center().x - size.x * 0.5f, at.Y - size.y - Gap);
    if (at.Right() > panel.Right() - NearSide)
        corner = {at.X - size.x - Gap, at.Center().y - size.y * 0.5f};
    else if (at.X < panel.X + NearSide)
        corner = {at.Right() + Gap, at.Center().y - size.y * 0.5f};
    else if (corner.y < panel.Y)
        corner.y = at.Bottom() + Gap;
    corner = glm::max(glm::min(corner, panel.Max() - size), panel.Min()) - panel.Min();
    _tip->Style().Left(corner.x).Top(corner.y);
}

}
