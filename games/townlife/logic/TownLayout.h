#pragma once

#include <utility>
#include <vector>

#include "games/townlife/logic/TownSolid.h"
#include "games/townlife/logic/TownWork.h"
#include "platform/logic/MapScale.h"

namespace Zuvo::Games::TownLife::Logic
{

namespace MapScale = Platform::Logic::MapScale;

/// The plan of the town, the same on server and clients: a round square with a fountain, lantern hooks and benches, the post and
/// the arch to the players' homes at −x, the café at +x, and a street with three houses along either side. Metres; the fountain is
/// the origin.
namespace TownLayout
{

// What players use has a number, which they name to the server
inline constexpr int PostCounter = 0;
inline constexpr int FirstDoor = 1;    ///< The first house's; the others follow.
inline constexpr int Doors = 6;
inline constexpr int CafeCounter = 7;
inline constexpr int FirstCafeStation = 8;
inline constexpr int CafeStations = 6;
inline constexpr int LanternCrateStation = 14;
inline constexpr int FirstHook = 15;
inline constexpr int HomesDoor = 21;
inline constexpr int StationCount = 22;
inline constexpr float Reach = 2.4f;

constexpr CafeStation CafeStationOf(int id) { return static_cast<CafeStation>(id - FirstCafeStation); }
constexpr int CafeStationId(CafeStation station)
{
    return station == CafeStation::Counter ? CafeCounter : static_cast<int>(station) + FirstCafeStation;
}

// Before the maps were enlarged
inline constexpr float FirstSquareRadius = 12.0f;
inline constexpr float FirstBound = 27.0f;

inline constexpr float HouseWidth = 7.0f;
inline constexpr float HouseDepth = 6.0f;
inline constexpr float HouseHeight = 3.6f;
inline constexpr float DoorStep = 1.2f;           ///< From a house's front to where its visitors stand.
inline constexpr float StreetWidth = 4.5f;
inline constexpr float LaneWidth = 3.0f;
inline constexpr float FountainRadius = 1.7f;
inline constexpr float HookPostRadius = 0.14f;
inline constexpr float BenchBehindSeat = 0.3f;
inline constexpr int Benches = 4;
inline constexpr int SpawnSpots = 12;
inline constexpr float LampPostRadius = 0.15f;
inline constexpr float LampHeight = 3.2f;
inline constexpr float NightFog = 0.024f;

inline constexpr float SquareRadius = MapScale::M(FirstSquareRadius);
inline constexpr float Bound = MapScale::M(FirstBound);    ///< Half the town's side.
inline constexpr float HouseSpacing = MapScale::M(12);
inline constexpr float HouseRowZ = MapScale::M(20);
inline constexpr float StreetZ = HouseRowZ - 3 - 3;
inline constexpr float StreetLength = MapScale::M(46);
inline constexpr float HookRadius = MapScale::M(8);
inline constexpr Vec3 PostKiosk{MapScale::M(-16.5f), 0, 0};
inline constexpr Vec3 HomesArch{MapScale::M(-16.5f), 0, MapScale::M(8)};
inline constexpr Vec3 CafeCenter{MapScale::M(17), 0, 0};
inline constexpr Vec3 LanternCrate{0, 0, MapScale::M(-4.6f)};
inline constexpr float SeatRadius = MapScale::M(10.8f);
inline constexpr float SpawnZ = MapScale::M(-10.5f);
inline constexpr int PineCount = MapScale::ByArea(30);
inline const int WispCount = MapScale::Cells(7);
inline constexpr float WispSpread = MapScale::M(20);
inline const int GarlandBulbs = MapScale::Cells(7);
inline constexpr float DayFog = static_cast<float>(0.006 / MapScale::Linear);

// Where things are
Vec3 HouseCenter(int house);
Vec3 HookPosition(int hook);
/// Under its roof.
bool IsInCafe(Vec3 place);
/// Where to head for the counter: only the side towards the square is open, so the way from beside the café leads round its corner.
Vec3 WayToCafe(Vec3 from);
/// Where players stand to use it; the origin for an unknown number.
Vec3 Station(int id);
/// Any number is a spot: they repeat after SpawnSpots.
Vec3 Spawn(int index);
Vec3 BenchCenter(int bench, float& degrees);

struct Seat
{
    Vec3 Position;
    float Facing;    ///< Heading in degrees.
};
/// Two a bench, in the order of the benches.
std::vector<Seat> SeatSpots();
std::vector<Vec3> LampSpots();
/// Places and sizes.
std::vector<std::pair<Vec3, float>> PineSpots();

/// What a finger aims at when it taps a station: an upright line above that point, and how wide it is to either side.
struct Target
{
    Vec3 Foot;
    float Height;
    float HalfWidth;
};
Target Thing(int id);

// What is solid
TownSolid CrateBox();
TownSolid KioskBox();
/// Side −1 or 1.
TownSolid ArchPillar(int side);
std::vector<TownSolid> CafeWalls();
TownSolid CounterBox();
TownSolid StationBox(int cafeStation);
TownSolid HouseBox(int house);
/// All of them, fountain, hooks and lamps too.
std::vector<TownSolid> Solids();

}

}
