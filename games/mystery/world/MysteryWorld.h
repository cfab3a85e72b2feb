#pragma once

#include <vector>

#include "engine/graphics/Light.h"
#include "engine/world/Component.h"
#include "engine/world/Object.h"
#include "games/mystery/logic/StationPlan.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Games::Mystery
{

using namespace Logic;
using Platform::PrimitiveType;
using Platform::Scenery;

/// The station as it stands in the scene, made from its plan. Servers get what is solid; where somebody looks there are lamps,
/// furniture and a landscape as well.
class MysteryWorld final : public Component
{
public:
    static constexpr float WallThickness = 0.3f;

    /// Once: a scene keeps its station.
    void Build(const StationPlan& plan);
    const StationPlan* Plan() const { return _plan; }

    /// The lamps are out, as far as this player sees.
    bool Dark = false;

    void Update() override;

private:
    struct Lamp
    {
        Ref<Light> Source;
        float Intensity;    ///< When all is well.
    };
    /// Where a wall has a door.
    struct Gap
    {
        float From, To;
    };
    /// One side of a room or corridor.
    struct Side
    {
        float From, To;
        float Line;     ///< On the other axis.
        bool AlongX;
    };

    Color Accent(int zone) const;
    void BuildRoom(const Room& room);
    void BuildCorridor(const Corridor& c);
    void BuildTable();
    void BuildSpots();
    std::vector<Gap> DoorsAlong(const Room& room, const Side& side) const;
    void BuildSide(const Side& side, const std::vector<Gap>& gaps, const Color& accent);
    void BuildWall(const Side& side, const Color& accent);
    void AddSolid(const char* name, const Vec3& center, const Vec3& size) const;
    void AddLamp(const Vec3& position, float range, const Color& tint, float intensity);
    void BuildShades();

    const StationPlan* _plan = nullptr;
    bool _visuals = false;
    Scenery _parts;    ///< Parts of the room or corridor that is being built.
    std::vector<Lamp> _lamps;
    std::vector<Vec3> _shades;    ///< The floor lamps' shades, while building.
    Ref<Object> _shadesShown;
    float _time = 0.0f;
};

}
