#include "games/scp/hud/Minimap.h"

#include "engine/ui/VectorPainter.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr float PanelSize = 7, ExitSize = 8, MySize = 14, FuseSize = 7, ThingSize = 5, FriendSize = 7;
constexpr float KeptFaded = 0.6f;

/// The player: its tip points where they look.
std::shared_ptr<Element> MakeArrow()
{
    auto arrow = Markers::Make(Clear, MySize);
    arrow->SetDrawing([](VectorPainter& painter)
    {
        const Vec2 middle = painter.Content.Center();
        painter.FillColor = White;
        painter.StrokeColor = Color(0.05f, 0.07f, 0.16f);
        painter.LineWidth = 1.5f;
        painter.Join = LineJoin::Round;
        painter.BeginPath();
        painter.MoveTo(middle + Vec2(0, -6));
        painter.LineTo(middle + Vec2(4.5f, 5));
        painter.LineTo(middle + Vec2(0, 2.5f));
        painter.LineTo(middle + Vec2(-4.5f, 5));
        painter.ClosePath();
        painter.Fill();
        painter.Stroke();
    });
    return arrow;
}

Color ColorOf(ItemKind kind)
{
    switch (kind)
    {
    case ItemKind::Fuse: return MarkerColors::Fuse;
    case ItemKind::Extinguisher: return {0.95f, 0.25f, 0.2f};
    case ItemKind::Cure: return {0.35f, 0.6f, 1};
    case ItemKind::Cupcake: return {1, 0.55f, 0.75f};
    default: return MarkerColors::Thing;
    }
}

}

Minimap::Minimap(Element& slot, const SiteMap& map, float longest)
    : _map(map), _picture(map), _view(std::min(static_cast<float>(map.Spec.Width()), Window), std::min(static_cast<float>(map.Spec.Depth()), Window)),
      _scale(longest / std::max(_view.x, _view.y))
{
    Element& window = slot.Add(Ui::Column());
    window.SetPickable(false);
    window.Style().Width(_view.x * _scale).Height(_view.y * _scale).FlexShrink(0).Overflow(Overflow::Hidden).Radius(6);
    Element& content = window.Add(Ui::Column());
    _content = content;
    content.SetPickable(false);
    content.Style().Position(Placement::Absolute).Left(0).Top(0).Width(static_cast<float>(map.Spec.Width()) * _scale)
        .Height(static_cast<float>(map.Spec.Depth()) * _scale);
    content.SetImage(_picture.Shown());
    _panel = content.Add(Markers::Make(MarkerColors::Panel, PanelSize));
    _exit = content.Add(Markers::Make(MarkerColors::Exit, ExitSize));
    Element& seen = content.Add(Ui::Column());
    seen.SetPickable(false);
    seen.Style().Fill();
    _markers.emplace(seen);
    _me = content.Add(MakeArrow());
    Follow(map.Spawns.empty() ? Vec3(map.Spec.Width(), 0, map.Spec.Depth()) / 2.0f : map.Spawns.front());
}

void Minimap::Follow(const Vec3& place)
{
    const auto edge = [](float at, float view, int all) { return std::clamp(std::nearbyint(at - view / 2), 0.0f, static_cast<float>(all) - view); };
    const Vec2 corner{edge(place.x, _view.x, _map.Spec.Width()),
                      edge(static_cast<float>(_map.Spec.Depth()) - place.z, _view.y, _map.Spec.Depth())};
    if (_corner == corner)
        return;
    _corner = corner;
    _content->Style().Translate(-corner.x * _scale, -corner.y * _scale);
}

/// At the edge, on the way from the player, when it lies outside.
void Minimap::PlaceKept(Element& dot, const Vec3& place, float size, const Vec3& from) const
{
    const Vec2 inset{size / 2}, least = *_corner * _scale + inset, most = (*_corner + _view) * _scale - inset;
    const Vec2 target = PointOf(place), start = glm::clamp(PointOf(from), least, most), way = target - start;
    const bool isInside = target == glm::clamp(target, least - inset, most + inset);
    Vec2 spot = glm::clamp(target, least, most);
    if (!isInside)
    {
        float share = 1;
        for (int axis = 0; axis < 2; ++axis)
            if (way[axis] != 0)
                share = std::min(share, ((way[axis] < 0 ? least : most)[axis] - start[axis]) / way[axis]);
        if (share > 0.001f)
            spot = start + way * share;
    }
    dot.Style().Opacity(isInside ? 1.0f : KeptFaded);
    Markers::Place(dot, spot, size);
}

void Minimap::Refresh(const ScpMoment& m)
{
    const Vec3 middle{_corner->x + _view.x / 2, 0, static_cast<float>(_map.Spec.Depth()) - _corner->y - _view.y / 2};
    const Vec3 from = m.Me ? m.Feet : middle;
    if (m.Me)
        Follow(from);
    if (m.Offers(ScpTools::Flare))
        _picture.ShowFog(m.Session.Fog);
    PlaceKept(*_panel, _map.Panel, PanelSize, from);
    PlaceKept(*_exit, _map.EscapeCenter(), ExitSize, from);
    _markers->Begin();
    MarkItems(m, from);
    MarkCameras(m);
    MarkTeam(m);
    _markers->End();
    Ui::Toggle(*_me, m.Me != nullptr);
    Markers::Place(*_me, PointOf(from), MySize);
    _me->Style().Rotate(m.View);
}

void Minimap::MarkItems(const ScpMoment& m, const Vec3& from)
{
    for (const ItemNet& item : m.Session.Items)
    {
        if (!item.Seen)
            continue;
        const bool isFuse = item.Kind == ItemKind::Fuse;
        const float size = isFuse ? FuseSize : ThingSize;
        Element& dot = _markers->Add(ColorOf(item.Kind), size, PointOf(item.Position()));
        if (isFuse)
            PlaceKept(dot, item.Position(), size, from);
    }
}

void Minimap::MarkCameras(const ScpMoment& m)
{
    for (const SiteCamera& camera : _map.Cameras)
    {
        const CameraState state = camera.Id < m.Session.Cameras.Count() ? m.Session.Cameras[camera.Id].State : CameraState::Dead;
        if (state == CameraState::Dead)
            continue;
        const Color color = state == CameraState::Watching ? Color(1, 0.25f, 0.2f)
                            : state == CameraState::Off    ? Color(0.4f, 0.4f, 0.44f)
                                                               : Color(0.35f, 0.9f, 0.45f);
        _markers->Add(color, ThingSize, PointOf(camera.Position));
    }
}

void Minimap::MarkTeam(const ScpMoment& m)
{
    for (const ScpAgent* player : m.Session.Players())
        if (m.IsOther(player) && !player->Status->Down() && !player->Status->Escaped())
            _markers->Add(MarkerColors::Friend, FriendSize, PointOf(player->Feet()));
}

}
