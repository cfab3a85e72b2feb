#pragma once

#include "platform/logic/HouseLayout.h"
#include "platform/records/PeopleRecords.h"

namespace Zuvo::Platform
{

/// A `Logic::Placement` as it travels.
struct PlacedItemDto
{
    std::string Item;
    int X = 0;
    int Z = 0;
    int Rot = 0;

    PlacedItemDto() = default;
    PlacedItemDto(const Logic::Placement& placed) : Item(placed.Item), X(placed.X), Z(placed.Z), Rot(placed.Rot) {}
    operator Logic::Placement() const { return {Item, X, Z, Rot}; }
};
BOOST_DESCRIBE_STRUCT(PlacedItemDto, (), (Item, X, Z, Rot))

struct HouseDto
{
    std::string OwnerId;
    UserCard Owner;
    std::string Theme;
    std::string VisitPolicy;    ///< "FRIENDS", "PARTY" or "NOBODY".
    std::vector<PlacedItemDto> Layout;
    int Version = 0;            ///< The one an edit begins with: saving names it.
    bool CanEdit = false;
};
BOOST_DESCRIBE_STRUCT(HouseDto, (), (OwnerId, Owner, Theme, VisitPolicy, Layout, Version, CanEdit))

/// An island that friends build on, as its room knows it.
struct PlotDto
{
    std::string OwnerId;
    UserCard Owner;
    JsonArray Blocks;                    ///< `{id, x, y, z, kind, rot}` each.
    int Revision = 0;                    ///< The one an edit begins with.
    std::vector<std::string> Editors;    ///< User ids.
};
BOOST_DESCRIBE_STRUCT(PlotDto, (), (OwnerId, Owner, Blocks, Revision, Editors))

struct PlotEditorsDto
{
    std::vector<std::string> Editors;    ///< User ids.
};
BOOST_DESCRIBE_STRUCT(PlotEditorsDto, (), (Editors))

/// What became of a room's edits.
struct PlotEditsResult
{
    int Revision = 0;
    std::vector<std::string> Results;    ///< "ok" or a reason, for each.
    std::vector<std::string> Editors;    ///< User ids.
    std::optional<JsonArray> Blocks;     ///< The whole plot, when the room holds something else.
};
BOOST_DESCRIBE_STRUCT(PlotEditsResult, (), (Revision, Results, Editors, Blocks))

/// The plot as its owner manages it.
struct MyPlotDto
{
    std::string VisitPolicy;
    int Revision = 0;
    std::vector<UserCard> Editors;
};
BOOST_DESCRIBE_STRUCT(MyPlotDto, (), (VisitPolicy, Revision, Editors))

struct VersionResponse
{
    int Version = 0;
};
BOOST_DESCRIBE_STRUCT(VersionResponse, (), (Version))

struct DecorDefDto
{
    std::string Id;
    int W = 0;
    int D = 0;
    std::string Layer;    ///< "floor", or else an object.
    int MaxCount = 0;
    std::optional<std::string> StoreItem;    ///< Unlocks it. None: it is free.
};
BOOST_DESCRIBE_STRUCT(DecorDefDto, (), (Id, W, D, Layer, MaxCount, StoreItem))

struct HouseGridDto
{
    int Width = 0;
    int Depth = 0;
};
BOOST_DESCRIBE_STRUCT(HouseGridDto, (), (Width, Depth))

struct TileDto
{
    int X = 0;
    int Z = 0;
};
BOOST_DESCRIBE_STRUCT(TileDto, (), (X, Z))

struct HouseCatalogDto
{
    std::optional<HouseGridDto> Grid;
    int MaxItems = 0;
    std::vector<TileDto> Entrance;
    std::vector<std::string> Themes;
    std::vector<DecorDefDto> Items;
};
BOOST_DESCRIBE_STRUCT(HouseCatalogDto, (), (Grid, MaxItems, Entrance, Themes, Items))

}
