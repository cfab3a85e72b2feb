#pragma once

#include <vector>

#include "engine/physics/Collider.h"
#include "games/scp/logic/match/SiteRecords.h"
#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp
{

/// What players bump into: floors, walls, furniture and doors of a site. It stands on every machine; what is seen of the site is
/// built around it where somebody looks. Metres of its object, as in the map.
class SiteSolid final : public Component
{
public:
    static constexpr float DoorThickness = 0.3f;

    /// Once; the map must outlive it.
    void Build(const Logic::SiteMap& map);
    const Logic::SiteMap* Map() const { return _map; }

    void SetDoor(int id, Logic::DoorState state);
    /// Lets this machine's player through shut doors that will open to them: the server's word is still on its way when they get
    /// there. Call it each frame; `opens` is asked for shut doors within reach.
    void OpenAhead(const Vec3& feet, float reach, Logic::DoorTest opens);
    /// Nobody is stopped by it here and now. Panels that follow this open in time.
    bool IsOpen(int id) const;

private:
    struct Door
    {
        Ref<BoxCollider> Panel;
        Logic::DoorState State = Logic::DoorState::Closed;
        bool Ahead = false;
    };

    Object& Group(const char* name);
    void BuildHall();
    void BuildWalls(Object& walls);
    void BuildStairwell();
    void BuildShaft(Object& walls);
    void BuildDoors();
    void Settle(Door& door) const;

    const Logic::SiteMap* _map = nullptr;
    std::vector<Door> _doors;
};

}
