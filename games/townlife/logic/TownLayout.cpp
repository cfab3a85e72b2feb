/*
 * Turns the town's plan into positions: where things stand, where a player stands to use a
 * numbered station, what a tap aims at, and what blocks the way. Nothing here keeps state between
 * calls. Station is the hub: Thing starts from its result for most targets, and CounterBox and
 * StationBox place the café's furniture relative to it, so moving a café station takes its target
 * and its solid along. Solids gathers the single shapes into one list.
 */
#include "games/townlife/logic/TownLayout.h"

#include <cmath>
#include <string>

#include "platform/logic/PlazaLayout.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::TownLife::Logic
{

namespace
{

// Hooks hang at 30, 90, 150 degrees and so on, so each bench sits midway between two of them.
constexpr float BenchAngles[TownLayout::Benches] = {60, 120, 240, 300};
constexpr float StreetLampX[] = {MapScale::M(-18), MapScale::M(-6), MapScale::M(6), MapScale::M(18)};
constexpr float SquareLampAngles[] = {113, 293};
constexpr float HalfBench = 0.55f;    // from a bench's middle to each of its seats
constexpr float SpawnGap = 0.9f;
constexpr int SpawnColumns = 4;

Vec3 OnRing(float degrees, float radius, float y = 0.0f)
{
    const auto [x, z] = Platform::Logic::PlazaLayout::OnRing(degrees, radius);
    return {x, y, z};
}

/// From a house towards its street.
float StreetSide(const Vec3& house)
{
    return house.z > 0.0f ? -1.0f : 1.0f;
}

}

// Houses 0 to 2 form the row at +z and 3 to 5 the one at −z. The column is house % 3 − 1: house 5
// gives 1, so it stands one spacing towards +x.
Vec3 TownLayout::HouseCenter(int house)
{
    return {HouseSpacing * static_cast<float>(house % 3 - 1), 0, house < 3 ? HouseRowZ : -HouseRowZ};
}

Vec3 TownLayout::HookPosition(int hook)
{
    return OnRing(static_cast<float>(hook * 60 + 30), HookRadius);
}

bool TownLayout::IsInCafe(Vec3 place)
{
    // Height is ignored. The limits lie close to the walls of CafeWalls: the back one ends at
    // 4.75, and the side ones begin at 6.25.
    const Vec3 off = glm::abs(place - CafeCenter);
    return off.x <= 4.8f && off.z <= 6.3f;
}

Vec3 TownLayout::WayToCafe(Vec3 from)
{
    constexpr float SideWall = 6.4f, WallEnds = -5.6f;    // From the café's middle, with room for shoulders.
    const Vec3 counter = Station(CafeCounter), off = from - CafeCenter, way = counter - from;
    // Level with the café no side wall is in between. Past this check way.z cannot be 0, as the
    // counter lies only 4.4 from the middle, so the division below holds.
    if (std::abs(off.z) <= SideWall)
        return counter;
    // Where the straight way meets the line of the nearer side wall. From 10 m north of the
    // middle, way is (−2.4, −14.4) and a quarter of it is done at the wall, so passesAt is −0.6:
    // that hits the wall, and the way leads to the corner (−7, 7) instead. From that corner it
    // comes out near −6.8, clear of the wall, and the next call returns the counter.
    const float wall = std::copysign(SideWall, off.z), passesAt = off.x + way.x * (wall - off.z) / way.z;
    return passesAt > WallEnds ? CafeCenter + Vec3(-7.0f, 0, std::copysign(7.0f, off.z)) : counter;
}

Vec3 TownLayout::Station(int id)
{
    if (id >= FirstDoor && id < FirstDoor + Doors)
    {
        // Door numbers start at 1 and houses at 0. Visitors stand 3 + 1.2 = 4.2 m from the house's
        // middle, on the street side.
        const Vec3 house = HouseCenter(id - FirstDoor);
        return house + Vec3(0, 0, StreetSide(house) * (HouseDepth / 2 + DoorStep));
    }
    if (id >= FirstCafeStation && id < FirstCafeStation + CafeStations)
        return CafeCenter + Vec3(2.4f, 0, 1.6f * static_cast<float>(id - FirstCafeStation) - 4);
    if (id >= FirstHook && id < HomesDoor)
        return HookPosition(id - FirstHook);
    switch (id)
    {
    case PostCounter: return PostKiosk + Vec3(2.2f, 0, 0);
    case CafeCounter: return CafeCenter + Vec3(-2.4f, 0, -4.4f);
    case LanternCrateStation: return LanternCrate;
    case HomesDoor: return HomesArch + Vec3(2.2f, 0, 0);
    default: return Zero;
    }
}

Vec3 TownLayout::Spawn(int index)
{
    // The second modulo brings negative numbers into range: −1 % 12 is −1, and adding 12 makes it
    // spot 11.
    const int spot = (index % SpawnSpots + SpawnSpots) % SpawnSpots;
    // Four columns centred on x = 0, with later rows further towards −z. Spot 5 is column 1 of row
    // 1: x = −0.45, z = SpawnZ − 0.9.
    return {(static_cast<float>(spot % SpawnColumns) - 1.5f) * SpawnGap, 0.05f,
            SpawnZ - static_cast<float>(spot / SpawnColumns) * SpawnGap};
}

// The bench must be 0 to 3, as it indexes BenchAngles directly. Also hands back the bench's angle
// on the ring through degrees.
Vec3 TownLayout::BenchCenter(int bench, float& degrees)
{
    degrees = BenchAngles[bench];
    return OnRing(degrees, SeatRadius + BenchBehindSeat);
}

std::vector<TownLayout::Seat> TownLayout::SeatSpots()
{
    std::vector<Seat> seats;
    for (const float degrees : BenchAngles)
    {
        // A quarter turn further on the ring gives the direction along the bench, so its two seats
        // lie 0.55 m to either side of the middle. Both take the heading from the middle to the
        // fountain, and so face the same way.
        const Vec3 middle = OnRing(degrees, SeatRadius, 0.05f), along = OnRing(degrees + 90, HalfBench);
        for (const float side : {1.0f, -1.0f})
            seats.push_back({middle + along * side, HeadingOf(-middle)});
    }
    return seats;
}

std::vector<Vec3> TownLayout::LampSpots()
{
    std::vector<Vec3> lamps;
    for (const float side : {-1.0f, 1.0f})
        for (const float x : StreetLampX)
            lamps.push_back({x, 0, side * (StreetZ - 0.5f)});
    for (const float degrees : SquareLampAngles)
        lamps.push_back(OnRing(degrees, SquareRadius - 1.2f));
    return lamps;
}

std::vector<std::pair<Vec3, float>> TownLayout::PineSpots()
{
    // The fixed seed gives the same pines on every run. The order of the draws counts too: place,
    // distance from the edge, then size. Another draw in between would move the trees after it.
    Platform::Logic::SimRandom random(3);
    std::vector<std::pair<Vec3, float>> pines;
    for (int i = 0; i < PineCount; ++i)
    {
        // Once around the town's edge, a side after the other
        const float around = random.NextFloat() * 4, side = std::floor(around);
        // Pines stand 0.7 to 2.5 m inside the bound. The fraction of around runs along the side
        // from −out to out: 2.25 is side 2 with along = −out / 2, which places the tree at x = out
        // / 2, z = −out.
        const float out = Bound - (1.8f * random.NextFloat() + 0.7f), along = out * (2 * (around - side) - 1);
        const Vec3 places[] = {{along, 0, out}, {out, 0, -along}, {-along, 0, -out}, {-out, 0, along}};
        pines.push_back({places[static_cast<size_t>(side)], 0.6f * random.NextFloat() + 0.7f});
    }
    return pines;
}

TownLayout::Target TownLayout::Thing(int id)
{
    const Vec3 station = Station(id);
    if (id >= FirstDoor && id < FirstDoor + Doors)
    {
        const Vec3 house = HouseCenter(id - FirstDoor);
        return {house + Vec3(0, 0, StreetSide(house) * (HouseDepth / 2 + 0.15f)), 2.4f, 3};
    }
    // StationBox begins 0.8 m from where the player stands, so this aims just in front of it.
    if (id >= FirstCafeStation && id < FirstCafeStation + CafeStations)
        return {station + Vec3(0.65f, 0, 0), 1.4f, 0.55f};
    if (id >= FirstHook && id < HomesDoor)
        return {station, 2.6f, 0.45f};
    switch (id)
    {
    case PostCounter: return {PostKiosk + Vec3(0.85f, 0, 0), 2.4f, 1.5f};
    // Above its top: lower, the counter itself would hide it from outside the café.
    case CafeCounter: return {station + Vec3(0.4f, 1, -0.7f), 0.2f, 1.2f};
    case LanternCrateStation: return {station + Vec3(0, 0.72f, -0.9f), 0.5f, 0.6f};
    case HomesDoor: return {HomesArch, 2.8f, 1.1f};
    default: return {station, 1.2f, 0.5f};
    }
}

// Solids

TownSolid TownLayout::CrateBox()
{
    // The player stands at LanternCrate itself. The box is set back 0.9 m, which leaves 0.55 m in
    // front of it.
    return TownSolid::Box("Crate", LanternCrate + Vec3(0, 0, -0.9f), 1.1f, 0.7f, 0.7f);
}

TownSolid TownLayout::KioskBox()
{
    return TownSolid::Box("PostKiosk", PostKiosk + Vec3(-0.4f, 0, 0), 2.2f, 3, 2.4f);
}

TownSolid TownLayout::ArchPillar(int side)
{
    // The pillars' middles are 2.2 m apart and each is 0.4 m thick, so 1.8 m stay open between
    // them.
    return TownSolid::Box(side < 0 ? "HomeArchL" : "HomeArchR", HomesArch + Vec3(0, 0, 1.1f * static_cast<float>(side)), 0.4f,
                          0.4f, 2.8f);
}

std::vector<TownSolid> TownLayout::CafeWalls()
{
    return {TownSolid::Box("CafeBack", CafeCenter + Vec3(4.6f, 0, 0), 0.3f, 12.6f, 3.2f),
            TownSolid::Box("CafeSideS", CafeCenter + Vec3(0, 0, -6.4f), 9.2f, 0.3f, 3.2f),
            TownSolid::Box("CafeSideN", CafeCenter + Vec3(0, 0, 6.4f), 9.2f, 0.3f, 3.2f)};
}

TownSolid TownLayout::CounterBox()
{
    return TownSolid::Box("Counter", Station(CafeCounter) + Vec3(0.4f, 0, -1.1f), 2.4f, 0.6f, 1);
}

TownSolid TownLayout::StationBox(int cafeStation)
{
    return TownSolid::Box("Station" + std::to_string(cafeStation), Station(FirstCafeStation + cafeStation) + Vec3(1.15f, 0, 0),
                          0.7f, 1.2f, 1);
}

TownSolid TownLayout::HouseBox(int house)
{
    return TownSolid::Box("House" + std::to_string(house), HouseCenter(house), HouseWidth, HouseDepth, HouseHeight);
}

std::vector<TownSolid> TownLayout::Solids()
{
    std::vector<TownSolid> solids{TownSolid::Post("Fountain", Zero, FountainRadius, 1), CrateBox(), KioskBox(), ArchPillar(-1),
                                  ArchPillar(1)};
    for (int hook = 0; hook < HomesDoor - FirstHook; ++hook)
        solids.push_back(TownSolid::Post("Hook" + std::to_string(hook), HookPosition(hook), HookPostRadius, 2.6f));
    // The returned vector lives until the loop ends, so its elements can be moved from.
    for (TownSolid& wall : CafeWalls())
        solids.push_back(std::move(wall));
    solids.push_back(CounterBox());
    for (int i = 0; i < CafeStations; ++i)
        solids.push_back(StationBox(i));
    for (int house = 0; house < Doors; ++house)
        solids.push_back(HouseBox(house));
    // Lamps share one name, so a name alone does not tell them apart.
    for (const Vec3& lamp : LampSpots())
        solids.push_back(TownSolid::Post("Lamp", lamp, LampPostRadius, LampHeight));
    return solids;
}

}
