#pragma once

#include <boost/describe/class.hpp>

namespace Zuvo::Platform
{

/// What the backend keeps of the egg farm, in short.
struct EggFarmSummaryDto
{
    bool Exists = false;
    int Rebirths = 0;
    int BestBiome = 0;
    int Pets = 0;
    int Discovered = 0;
    int Hatched = 0;
};
BOOST_DESCRIBE_STRUCT(EggFarmSummaryDto, (), (Exists, Rebirths, BestBiome, Pets, Discovered, Hatched))

}
