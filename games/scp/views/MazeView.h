#pragma once

#include <map>
#include <set>

#include "games/scp/site/looks/SiteShell.h"
#include "games/scp/views/LightPool.h"
#include "games/scp/views/DoorViews.h"

namespace Zuvo::Games::Scp
{

/// What is special about the cabinet maze: ways out behind cabinet doors, of which one is open at a time, smashed bulbs, and
/// arrows that players draw on the floor.
class MazeView
{
public:
    explicit MazeView(SiteShell& shell);

    void Update(const DoorViews& doors, float dt);
    /// Strews glass where bulbs have been smashed since.
    void SetGlass();
    /// Marks are never wiped away.
    void AddChalk(int tile, uint8_t direction);

private:
    static constexpr float Ajar = 0.24f;    ///< How far the cabinet's doors stand open while the way out is shut.

    struct Cabinet
    {
        const Logic::MazeEntrance* Entrance;
        Object* Wall;                       ///< Stands there while another way is open.
        Object* Doors;
        Object* LeafA;
        Object* LeafB;
        Light* Room;
        float Open = 0.0f;
    };

    void Build(const Logic::MazeEntrance& entrance);

    SiteShell& _shell;
    std::vector<Cabinet> _cabinets;
    std::set<int> _strewn;                        ///< Cells.
    std::set<std::pair<int, uint8_t>> _chalk;
    std::shared_ptr<Mesh> _arrow;
};

}
