#pragma once

#include "games/scp/logic/match/SiteRecords.h"
#include "games/scp/site/looks/SiteShell.h"

namespace Zuvo::Games::Scp
{

/// Doors that slide or swing, each with a lamp that is red while nobody gets through.
class DoorViews
{
public:
    explicit DoorViews(SiteShell& shell);

    void Set(int id, Logic::DoorState state);
    bool WantsOpen(int id) const { return id >= 0 && id < std::ssize(_doors) && _doors[static_cast<size_t>(id)].Want; }
    /// All stand at once as they should.
    void Snap();
    void Update(float dt, bool powered);

private:
    static constexpr float Speed = 1.8f, GateSpeed = 0.45f;    ///< Share of the whole way in a second.

    struct Door
    {
        const Logic::SiteDoor* Place = nullptr;
        Object* A = nullptr;       ///< The two panels, or the two hinges. None in the cabinet maze.
        Object* B = nullptr;
        Object* Shut = nullptr;    ///< Both as one, which is how most doors are seen.
        MeshRenderer* Lamp = nullptr;
        float Open = 0.0f;
        bool Want = false, Locked = false, Hinged = false;
    };

    void Build(SiteShell& shell, Door& door);
    static void Place(const Door& door);

    std::vector<Door> _doors;
    std::shared_ptr<Material> _red, _dark;
};

}
