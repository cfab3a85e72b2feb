#pragma once

#include "games/scp/session/SiteNet.h"
#include "games/scp/site/looks/SiteShell.h"
#include "games/scp/views/LightPool.h"

namespace Zuvo::Games::Scp
{

/// Cameras under the ceiling. They sweep, follow whoever they have seen, or hang dead.
class CameraViews
{
public:
    explicit CameraViews(SiteShell& shell);
    void Set(std::span<const CameraNet> cameras, float elapsed, float dt);

private:
    struct Dome
    {
        const SiteCamera* Camera;
        Object* Head;
        MeshRenderer* Led;
        float Yaw;
    };
    std::vector<Dome> _domes;
};

/// Gates that strike whoever walks through them. Their coils blink ever faster first.
class TeslaViews
{
public:
    explicit TeslaViews(SiteShell& shell);
    void Set(std::span<const TeslaNet> teslas, float elapsed);

private:
    struct Gate
    {
        const TeslaGate* Place;
        MeshRenderer* Coils;
        Object* Arcs;
        Light* Glow;
        bool Charging = false, Firing = false;
        double Since = 0.0;    ///< When it began to charge.
    };
    std::vector<Gate> _gates;
    std::shared_ptr<Material> _cold, _hot;
};

/// Rooms that players flood with acid from a panel beside the door.
class AcidViews
{
public:
    explicit AcidViews(SiteShell& shell);
    void Set(std::span<const AcidNet> acid, float elapsed);

private:
    struct Room
    {
        const AcidRoom* Place;
        MeshRenderer* Lamp;
        Object* Flood;
        Object* Drops;
        bool Alarm = false, Flooding = false;
        double Since = 0.0;    ///< When the flood began.
    };
    void Build(SiteShell& shell, const AcidRoom& place);

    std::vector<Room> _rooms;
    std::shared_ptr<Material> _ready, _filling, _alarm, _off, _liquid, _drop;
    Light* _light = nullptr;
    float _fall = 0.0f;        ///< Metres that drops fall.
};

}
