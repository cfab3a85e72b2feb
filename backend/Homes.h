#pragma once

#include "backend/Core.h"
#include "platform/records/HouseRecords.h"

namespace Zuvo::Backend
{

/// Houses and building plots: what stands there, and who may come in.
namespace Homes
{

bool MayVisitHouse(Database& db, const std::string& owner, const std::string& visitor);
bool MayVisitPlot(Database& db, const std::string& owner, const std::string& visitor);
/// The same for a map that is somebody's house, plot or camp.
bool MayVisit(Database& db, std::string_view map, const std::string& visitor);
HouseDto HouseOf(Core& core, const std::string& owner, const std::string& viewer);
PlotDto PlotOf(Database& db, const std::string& owner);
std::vector<std::string> EditorsOf(Database& db, const std::string& owner);

/// Ends the guest's visit to whatever the owner has open.
void ShowOut(Core& core, const std::string& owner, const std::string& guest);
/// Whoever is on the way to that house, plot or camp and may no longer come loses the seat; with a `guest` only that one.
void TurnBack(Core& core, const std::string& map, const std::string& guest = {});

JsonObject Catalogue(Call& call);
HouseDto MyHouse(Call& call);
HouseDto House(Call& call);
VersionResponse SaveLayout(Call& call);
HouseDto ChangeHouse(Call& call);
OkResponse InviteToHouse(Call& call);

MyPlotDto MyPlot(Call& call);
MyPlotDto ChangePlot(Call& call);
MyPlotDto AddEditor(Call& call);
MyPlotDto RemoveEditor(Call& call);
}

}
