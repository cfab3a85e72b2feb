#pragma once

#include <string>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/ui/Label.h"

namespace Zuvo::Platform
{
class Loc;
}

/// Lines about how far the player has got in a game, filled in when the backend has answered.
namespace Zuvo::App::GameRecords
{

/// What the backend keeps of the egg farm.
struct EggFarmSummaryDto
{
    bool Exists = false;
    int Rebirths = 0;
    int BestBiome = 0;
    int Pets = 0;
    int Discovered = 0;
    int Hatched = 0;
};

Task<> FillRecord(App& app, Ref<Label> line, std::string gameId);
Task<> FillEggFarm(App& app, Ref<Label> line);

/// None when nobody could be asked.
std::string EggFarmLine(const Loc& loc, const EggFarmSummaryDto* farm);

}
