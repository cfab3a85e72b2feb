#pragma once

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// Houses and building plots: what stands there, and who may come in.
namespace Homes
{

bool MayVisitHouse(Database& db, const std::string& owner, const std::string& visitor);
bool MayVisitPlot(Database& db, const std::string& owner, const std::string& visitor);
JsonObject HouseOf(Core& core, const std::string& owner, const std::string& viewer);
JsonObject PlotOf(Database& db, const std::string& owner);
JsonArray EditorsOf(Database& db, const std::string& owner);

/// Ends the guest's visit to whatever the owner has open.
void ShowOut(Core& core, const std::string& owner, const std::string& guest);

JsonObject Catalogue(Call& call);
JsonObject MyHouse(Call& call);
JsonObject House(Call& call);
JsonObject SaveLayout(Call& call);
JsonObject ChangeHouse(Call& call);
JsonObject InviteToHouse(Call& call);

JsonObject MyPlot(Call& call);
JsonObject ChangePlot(Call& call);
JsonObject AddEditor(Call& call);
JsonObject RemoveEditor(Call& call);

}

}
