#pragma once

#include <array>
#include <string_view>
#include <vector>

#include <boost/describe/enum.hpp>

#include "base/Color.h"
#include "base/Math.h"
#include "games/mystery/logic/MysteryTypes.h"
#include "games/mystery/logic/Station.h"

namespace Zuvo::Games::Mystery::Logic
{

/// A rectangle of the ground.
struct Area
{
    float MinX = 0, MaxX = 0, MinZ = 0, MaxZ = 0;

    static Area Around(float cx, float cz, float hx, float hz) { return {cx - hx, cx + hx, cz - hz, cz + hz}; }

    Vec3 Center() const { return {(MinX + MaxX) * 0.5f, 0.0f, (MinZ + MaxZ) * 0.5f}; }
    float Width() const { return MaxX - MinX; }
    float Depth() const { return MaxZ - MinZ; }
    /// Its edges belong to it.
    bool Contains(const Vec3& p, float margin = 0.0f) const
    {
        return p.x >= MinX - margin && p.x <= MaxX + margin && p.z >= MinZ - margin && p.z <= MaxZ + margin;
    }
};

struct Room
{
    int Zone;
    Logic::Area Area;
};

/// Straight, between two rooms.
struct Corridor
{
    int A, B;
    Logic::Area Area;
    bool AlongZ;

    bool Joins(int zone) const { return A == zone || B == zone; }
    int OtherEnd(int zone) const { return A == zone ? B : A; }
};

enum class SpotKind : uint8_t
{
    Console,    ///< A task of the crew.
    Fix,        ///< Where a sabotage is mended.
    Chore,      ///< Something for spirits.
    Bell        ///< Calls everybody to a meeting.
};
BOOST_DESCRIBE_ENUM(SpotKind, Console, Fix, Chore, Bell)

/// Where players work. Its place in the plan's list is its number everywhere.
struct Spot
{
    SpotKind Kind;
    std::string_view Id;    ///< The task's or chore's id; the name of the sabotage; "bell".
    int Zone;
    Vec3 Position;
};

/// What surrounds a station.
enum class OutsideKind : uint8_t { Polar, DeepSea, Orbital, Desert, Mountain };

/// Colours, light and sound of a station. "Dark" is what the crew gets while the lights are sabotaged.
struct StationLook
{
    OutsideKind Outside = OutsideKind::Polar;
    Color Ground, Floor, Wall, Steel;
    std::array<Color, Station::ZoneCount> ZoneColors;

    // Lamps of the rooms
    Color LightTint;
    float LightAccent = 0.25f;       ///< Share of the zone's colour in them.
    float LightIntensity = 2.2f;

    Color Ambient, DarkAmbient;
    float FogDensity = 0.0f, DarkFogDensity = 0.0f;
    Color Fog;

    Color Moon;
    float MoonIntensity = 0.0f, DarkMoonIntensity = 0.0f;
    float MoonPitch = 0.0f, MoonYaw = 0.0f;    ///< Degrees.

    // The ground outside
    float GroundX = 0.0f, GroundZ = 0.0f, GroundWidth = 0.0f, GroundDepth = 0.0f;

    std::string_view MusicStyle;     ///< Empty for a station without music of its own.
    std::string_view Ambience;
};

/// One station, whole: rooms, corridors, where to work and how it looks. Never changes once it is made.
class StationPlan
{
public:
    /// Each link becomes a corridor; its rooms must lie side by side. Throws std::invalid_argument when they don't.
    StationPlan(std::string_view id, std::vector<Room> rooms, const std::vector<Int2>& links, const Vec3& table, const Vec3& spawnCenter,
                std::vector<Spot> spots, const StationLook& look);

    std::string_view Id;
    std::vector<Room> Rooms;
    std::vector<Corridor> Corridors;
    Vec3 Table;
    Vec3 SpawnCenter;
    std::vector<Spot> Spots;
    StationLook Look;
    Area Bounds;    ///< The area around all rooms.

    /// Throws std::out_of_range for a zone without a room.
    const Room& RoomOf(int zone) const;
    /// With the most doors: whoever goes from room to room comes through here.
    const Room& BusiestRoom() const;
    const Spot* Find(SpotKind kind, std::string_view id) const;
    /// Where that sabotage is mended, or none.
    const Spot* FixFor(SabotageKind kind) const;

    // Eight places each, by a number that may go on beyond
    Vec3 Spawn(int index) const;
    /// At the table, looking at its middle.
    Vec3 Seat(int index, float& facingDegrees) const;

    /// In a corridor the nearer of its two rooms; −1 outside.
    int ZoneAt(const Vec3& p) const;
    bool Inside(const Vec3& p, float margin = 0.0f) const;

    // Ways: StationRoutes.cpp
    /// The points to walk to one after the other: through the doors and around the table. Empty when there is no way.
    std::vector<Vec3> Route(const Vec3& from, Vec3 to) const;
    /// The zones on the shortest way, both ends among them; empty when there is none.
    std::vector<int> RoomPath(int start, int goal) const;
    std::vector<int> Neighbours(int zone) const;
    /// Where the corridor meets that room.
    Vec3 Doorway(int zone, const Corridor& c) const;

private:
    Corridor Link(int a, int b) const;
    int RoomContaining(const Vec3& p) const;
    std::vector<int> ZonesTouching(const Vec3& p) const;
    const Corridor& CorridorFrom(const Vec3& p, int room) const;
    const Corridor& Between(int a, int b) const;
    void AddAroundTable(std::vector<Vec3>& into, const Vec3& from, const Vec3& to, int depth) const;
};

}
