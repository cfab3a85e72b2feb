#pragma once

#include <memory>

#include "app/studios/posters/Stages.h"
#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/views/SiteView.h"

namespace Zuvo::Shell
{

/// A generated site, shown at one moment.
struct StagedSite
{
    StagedSite(Object& root, Games::Scp::Logic::SiteMap map, float light, bool blackout);

    std::shared_ptr<Games::Scp::Logic::SiteMap> Map;
    Games::Scp::SiteView* View;
};

/// The longest lit corridor of an anomaly's site: where most of them are met. Distances are along it from where one stands, to the
/// right, and up.
class Hall
{
public:
    struct Wanted
    {
        std::string_view Game;
        int Stage;                ///< The first one to try.
        bool Blackout = false;
        int Length = 0;           ///< Tiles that are enough.
    };

    Hall(Object& root, const Wanted& wanted);

    Vec3 Way(float along, float right = 0.0f, float up = 0.0f) const { return _along * along + _right * right + Up * up; }
    Vec3 At(float along, float right = 0.0f, float up = 0.0f) const { return _start + Way(along, right, up); }
    /// `most` metres away, but at least `before` metres short of the corridor's end.
    Vec3 End(float before, float most, float right = 0.0f) const { return At(std::min(Length - before, most), right); }
    float Heading() const { return HeadingOf(_along); }

    Games::Scp::SiteView& View() const { return *_site->View; }
    const Games::Scp::Logic::SiteMap& Map() const { return *_site->Map; }
    /// Lamps shine where the picture is; the air is the corridor's own.
    Shot Photograph(const Vec3& eye, const Vec3& target, float fieldOfView, Shot rest = {}) const;

    float Length = 0.0f;          ///< Metres, 16 at most.

private:
    std::shared_ptr<StagedSite> _site;
    bool _blackout;
    Vec3 _start{0.0f}, _along = Forward, _right = Right;
};

/// An anomaly's model on an object of its own.
template <typename Model>
decltype(auto) Place(Object& root, const Vec3& position, float yaw)
{
    Object& place = root.AddChild("Anomaly");
    place.SetLocalPose(position, AngleAxis(yaw, Up));
    return Model::Build(place);
}

inline void Bend(Object* joint, const Vec3& turn)
{
    joint->SetLocalRotation(Euler(turn));
}

}
