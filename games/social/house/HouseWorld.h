#pragma once

#include <string_view>
#include <vector>

#include "engine/world/Component.h"
#include "engine/world/Object.h"
#include "games/social/session/SocialSpaceRunner.h"
#include "platform/logic/HouseLayout.h"

namespace Zuvo::Games::Social
{

/// The one room of a player's house, with a door in its front wall (−z), and what the owner has put there.
class HouseWorld final : public Component
{
public:
    static constexpr float Tile = 1.2f;    ///< Metres.
    static constexpr int Grid = 12;        ///< Tiles a side.
    static constexpr float WallHeight = 3.2f;
    static constexpr float Half = Grid * Tile / 2;
    // The ground around it, x and z
    static constexpr Vec2 YardMin{-12.2f, -16.2f};
    static constexpr Vec2 YardMax{12.2f, 12.2f};

    /// A point on the plan, counted in tiles, on the floor: a whole number is a tile's corner.
    static Vec3 TileCenter(float x, float z) { return {x * Tile - Half, 0, z * Tile - Half}; }
    /// Just inside the door, where no furniture may stand: nine places, used in turn.
    static Vec3 Entrance(int index);

    /// Instead of the room that stood before. Returns its seats.
    std::vector<SeatSpot> Build(const std::vector<Platform::Logic::Placement>& items, std::string_view theme);

    void Destroyed() override;

private:
    Ref<Object> _room;
};

}
