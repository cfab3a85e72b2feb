#pragma once

#include <limits>
#include <vector>

#include "base/Math.h"
#include "games/scp/logic/site/Links.h"

// What the generator puts into a site. Every `Id` is the fixture's place in its list of the map; points lie on the floor.
namespace Zuvo::Games::Scp::Logic
{

enum class RoomKind : uint8_t
{
    Corridor,
    Room,
    Spawn,
    Exit,
    Chamber,    ///< where the anomaly is held
};

/// 9 × 9 tiles of the site.
struct SiteCell
{
    int X = 0, Z = 0;
    int Index = 0;
    RoomKind Kind = RoomKind::Corridor;
    Logic::Links Links = Logic::Links::None;    ///< always set on both cells of a pair
    bool Dark = false;                          ///< no working light
    bool Flicker = false;
    bool Glass = false;                                ///< broken glass on the floor: loud to walk on
    int Distance = std::numeric_limits<int>::max();    ///< cells to walk from the players' start; the largest int: no way

    bool IsRoom() const { return Kind != RoomKind::Corridor; }
    Vec3 Center() const { return {static_cast<float>(9 * X) + 4.5f, 0.0f, static_cast<float>(9 * Z) + 4.5f}; }
};

struct SiteDoor
{
    int Id = 0;
    int CellA = 0, CellB = 0;    ///< what it joins; the same cell for a gate
    bool AcrossX = false;        ///< it spans along x: one walks through it north or south
    Vec3 Center{};
    float Width = 0.0f;
    bool Gate = false;       ///< the way out
    bool Chamber = false;    ///< holds the anomaly until it breaks out
    std::vector<int> Tiles;
};

struct SiteLamp
{
    Vec3 Position{};
    int Cell = 0;
};

struct ItemSpot
{
    Vec3 Position{};
    int Cell = 0;
};

/// A room that can be flooded with acid.
struct AcidRoom
{
    int Id = 0;
    int Cell = 0;
    int Door = 0;
    Vec3 Panel{};
    float PanelYaw = 0.0f;
    float X0 = 0.0f, Z0 = 0.0f, X1 = 0.0f, Z1 = 0.0f;    ///< what is flooded, metres

    Vec3 Center() const { return {(X0 + X1) / 2.0f, 0.0f, (Z0 + Z1) / 2.0f}; }
    bool Contains(const Vec3& p) const { return p.x >= X0 && p.x <= X1 && p.z >= Z0 && p.z <= Z1; }
};

struct SiteMirror
{
    static constexpr float Bottom = 0.95f, Top = 2.05f;    ///< of the glass
    static constexpr float DotHeight = 1.15f;

    int Id = 0;
    int Cell = 0;
    Vec3 Center{};    ///< at the wall's foot
    Vec3 Normal{};    ///< into the room
    Vec3 Along{};
    float HalfWidth = 0.0f;
    bool Steel = false;       ///< polished steel instead of glass
    bool Specimen = false;    ///< the anomaly's own

    /// A point on the glass, `offset` metres from its middle.
    Vec3 At(float offset) const { return Center + Along * offset + Vec3(0.0f, DotHeight, 0.0f); }
    /// How far along the glass the point lies, clamped to its ends.
    float Across(const Vec3& p) const;
    /// Whether the point lies before the glass; min is the cosine of the widest angle.
    bool Faces(const Vec3& p, float min) const;
};

struct SiteCamera
{
    static constexpr float Height = 3.05f;

    int Id = 0;
    int Cell = 0;
    Vec3 Position{};
    float Yaw = 0.0f;
    float Turn = 1.0f;    ///< 1 or -1: which way it sweeps
};

struct TeslaGate
{
    int Id = 0;
    int CellA = 0, CellB = 0;
    bool AcrossX = false;
    Vec3 Center{};
    float Width = 3.0f;
    std::vector<int> Tiles;

    /// Close enough to be struck.
    bool Contains(const Vec3& p) const;
};

/// Furniture of the store that a player fits into.
struct HideSpot
{
    int Id = 0;
    int Tile = 0;
    Vec3 Position{};
    Vec3 Front{};    ///< the floor before it
    float Yaw = 0.0f;
};

}
