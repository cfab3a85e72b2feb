#pragma once

#include <optional>

#include "games/scp/hud/MapPicture.h"
#include "games/scp/hud/Markers.h"
#include "games/scp/hud/ScpMoment.h"

namespace Zuvo::Games::Scp
{

/// The site around the player, north up, with what the team has seen. What matters most stays at its edge when it lies further.
class Minimap
{
public:
    static constexpr float Window = 90;    ///< Metres that are seen at most.

    /// `longest`: of its sides, in panel units.
    Minimap(Element& slot, const SiteMap& map, float longest);

    void Refresh(const ScpMoment& m);

    // Where it stands, in metres of the site: its west edge, and how far it lies from the north
    const Vec2& Corner() const { return *_corner; }

private:
    Vec2 PointOf(const Vec3& place) const { return Vec2(place.x, static_cast<float>(_map.Spec.Depth()) - place.z) * _scale; }
    void Follow(const Vec3& place);
    void PlaceKept(Element& dot, const Vec3& place, float size, const Vec3& from) const;
    void MarkItems(const ScpMoment& m, const Vec3& from);
    void MarkCameras(const ScpMoment& m);
    void MarkTeam(const ScpMoment& m);

    const SiteMap& _map;
    MapPicture _picture;
    const Vec2 _view;                ///< Metres.
    const float _scale;              ///< Panel units a metre.
    Ref<Element> _content, _panel, _exit, _me;
    std::optional<Markers> _markers;
    std::optional<Vec2> _corner;
};

}
