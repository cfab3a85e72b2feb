#include "games/social/house/HouseWorld.h"

#include "engine/graphics/Environment.h"
#include "games/social/house/HouseFurniture.h"
#include "games/social/house/HouseScenery.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Solids.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

Vec3 HouseWorld::Entrance(int index)
{
    return TileCenter(static_cast<float>(index % 3 - 1) * 0.7f + 6, static_cast<float>(index / 3 % 3) * 0.8f + 1.2f) + Up * 0.1f;
}

std::vector<SeatSpot> HouseWorld::Build(const std::vector<Logic::Placement>& items, std::string_view theme)
{
    if (_room)
        _room->DestroyNow();
    Object& room = Owner().AddChild("Room");
    _room = room;

    struct
    {
        const char* Name;
        Vec3 Center, Size;
    } const solids[] = {
        {"Ground", {0, -0.1f, -2}, {24.4f, 0.2f, 28.4f}},
        {"WallBack", {0, WallHeight / 2, Half}, {14.7f, WallHeight, 0.3f}},
        {"WallLeft", {-Half, WallHeight / 2, 0}, {0.3f, WallHeight, 14.7f}},
        {"WallRight", {Half, WallHeight / 2, 0}, {0.3f, WallHeight, 14.7f}},
        // The doorway between them is 2.4 m wide
        {"WallFrontL", {-4.2f, WallHeight / 2, -Half}, {6, WallHeight, 0.3f}},
        {"WallFrontR", {4.2f, WallHeight / 2, -Half}, {6, WallHeight, 0.3f}},
    };
    for (const auto& solid : solids)
        Solids::Box(room, solid.Name, solid.Center, solid.Size);
    // Nobody walks off the edge of the world. The fence is drawn low: cameras look over it.
    const std::pair<Vec3, Vec3> fences[] = {
        {{0, 1.5f, YardMin.y}, {24.4f, 3, 0.3f}},
        {{0, 1.5f, YardMax.y}, {24.4f, 3, 0.3f}},
        {{YardMin.x, 1.5f, -2}, {0.3f, 3, 28.4f}},
        {{YardMax.x, 1.5f, -2}, {0.3f, 3, 28.4f}},
    };
    for (const auto& [center, size] : fences)
        Solids::Box(room, "Fence", center, size).SetLayer(ZuvoLayers::Barricade());

    std::vector<SeatSpot> seats;
    std::vector<FurnitureSpot> spots;
    for (const Logic::Placement& placed : items)
    {
        const Furniture& furniture = Furniture::Of(placed.Item);
        const bool across = placed.Rot % 2 != 0;
        const float w = static_cast<float>(across ? furniture.D : furniture.W),
                    d = static_cast<float>(across ? furniture.W : furniture.D);
        const Vec3 middle = TileCenter(static_cast<float>(placed.X) + w / 2, static_cast<float>(placed.Z) + d / 2);
        const float heading = static_cast<float>(placed.Rot) * 90.0f;
        const Quat turn = AngleAxis(heading, Up);
        if (furniture.Solid)
            Solids::Box(room, placed.Item, middle + Up * (furniture.Height / 2),
                        {static_cast<float>(furniture.W) * Tile * 0.85f, furniture.Height,
                         static_cast<float>(furniture.D) * Tile * 0.85f},
                        turn);
        for (const Vec3& seat : furniture.Seats)
            seats.push_back({middle + turn * seat + Up * 0.05f, heading + 180.0f});
        spots.push_back({furniture, middle, heading});
    }
    if (!Platform::Build::Headless())
        HouseScenery::Build(room, spots, theme);
    return seats;
}

void HouseWorld::Destroyed()
{
    Environment::Fog.Enabled = false;
}

}
