#pragma once

#include <string>
#include <string_view>

#include <boost/describe/enum.hpp>

namespace Zuvo::Games::Creative::Logic
{

struct PlotBlock
{
    int Id = 0;                 ///< Above 0 once it stands.
    int X = 0, Y = 0, Z = 0;    ///< Its cell.
    std::string Kind;
    int Rot = 0;               ///< Quarter turns, 0..3.

    bool operator==(const PlotBlock&) const = default;
    /// "#17 brick@3,0,4 r1"
    std::string ToString() const;
};

enum class PlotOpKind
{
    Place,
    Remove,
    Rotate
};
BOOST_DESCRIBE_ENUM(PlotOpKind, Place, Remove, Rotate)

/// One edit of a plot.
struct PlotOp
{
    PlotOpKind Op = PlotOpKind::Place;
    PlotBlock Block;      ///< Whole for a placement; else the id alone, and the new rotation.
    std::string By;       ///< The user it was made for.
    double At = 0.0;      ///< When, in seconds of whichever clock the plot's keeper uses.

    static PlotOp Place(PlotBlock block, std::string by) { return {PlotOpKind::Place, std::move(block), std::move(by)}; }
    static PlotOp Remove(int id, std::string by) { return {PlotOpKind::Remove, {.Id = id}, std::move(by)}; }
    static PlotOp Rotate(int id, int rot, std::string by) { return {PlotOpKind::Rotate, {.Id = id, .Rot = rot}, std::move(by)}; }

    /// "Place #17 by ada"
    std::string ToString() const;
};

/// How an edit went.
namespace OpResults
{

inline constexpr std::string_view Ok = "ok";
inline constexpr std::string_view BadOp = "bad_op";
inline constexpr std::string_view NotAllowed = "not_allowed";
inline constexpr std::string_view UnknownKind = "unknown_kind";
inline constexpr std::string_view BadRotation = "bad_rotation";
inline constexpr std::string_view OutOfBounds = "out_of_bounds";
inline constexpr std::string_view Spawn = "spawn";
inline constexpr std::string_view DuplicateId = "duplicate_id";
inline constexpr std::string_view Occupied = "occupied";
inline constexpr std::string_view Limit = "limit";
inline constexpr std::string_view KindLimit = "kind_limit";
inline constexpr std::string_view NotFound = "not_found";

}

}
