#pragma once

#include "games/scp/hud/Markers.h"
#include "games/scp/hud/Meters.h"

// What some sites have in place of a map, or beside it.
namespace Zuvo::Games::Scp
{

/// The stairwell from the side: how deep everything is.
class StairGauge
{
public:
    StairGauge(Element& slot, const ScpWords& say, const SiteMap& map, float height);

    void Refresh(const ScpMoment& m);

private:
    void Mark(const Color& color, float size, float depth, float aside);

    const SiteMap& _map;
    const float _height;
    std::optional<Markers> _markers;
};

/// The cabinet maze has no map: the closer by foot the way out, the better the reception.
class DoorRadio
{
public:
    static constexpr double Every = 0.5;    ///< Seconds between two searches for the way.

    DoorRadio(Meters& meters, Element& lines, const ScpWords& say);

    void Refresh(const ScpMoment& m);

    /// 0..1: how near the panel is.
    static float Signal(const ScpMoment& m);
    static std::string_view Reading(float signal);

private:
    Ref<Element> _fill;
    Ref<Label> _reading;
    double _next = 0;
};

/// A round scope that lights up where something moved.
class MotionTracker
{
public:
    static constexpr float Range = 14;    ///< Metres.

    MotionTracker(Element& lines, const ScpWords& say);

    /// Each frame.
    void Update(const ScpMoment& m);

private:
    const float _size;
    Ref<Element> _blip;
    std::vector<std::pair<uint16_t, Vec3>> _seen;    ///< Jumpers by id, where they were last.
    double _blipUntil = 0;
};

}
