#pragma once

#include <string_view>
#include <vector>

#include "engine/world/Object.h"

namespace Zuvo::Games::Social
{

struct Furniture;

struct FurnitureSpot
{
    const Furniture& What;
    Vec3 Position;
    float Heading;
};

/// What is seen of a house: walls and floor in the theme's style, the furniture, lamplight, and the night outside.
namespace HouseScenery
{

void Build(Object& room, const std::vector<FurnitureSpot>& furniture, std::string_view theme);

}

}
