/*
 * Applies edits to one map in memory and keeps whole copies of it as history. An edit calls
 * `Record` before it touches `_map`, because that stores the state to go back to, and `Step` later
 * swaps such copies in and out. Placed and moved parts pass through `SnapIn`, while rules on
 * paths, speeds and the map as a whole stay with `UserMapRules::Check`. With recording on, `Move`
 * and `Change` end in `Settle`, which puts loose markers back on a deck; a drag without recording
 * needs `Record` before it and `Land` after it.
 */
#include "games/parkour/logic/maps/UserMapEditor.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

namespace Zuvo::Games::Parkour::Logic
{

using namespace UserMapRules;

namespace
{

/// To the next multiple, halves to the even one, as sliders do it.
float RoundTo(float v, float perUnit, float lo, float hi)
{
    // With `perUnit` 20 the steps are 0.05: 0.63 becomes 12.6, then 13, then 0.65. The clamp comes
    // last so that rounding can't leave the range.
    return std::clamp(std::nearbyint(v * perUnit) / perUnit, lo, hi);
}

/// None where the part isn't, or can't be stood on.
std::optional<float> TopOver(const MapPart& part, float x, float z)
{
    const bool turned = part.R % 2 != 0;
    // The edges count as part of the deck, so a point exactly on the rim is carried.
    const bool isThere = PartKind::IsSolid(part.T) && std::abs(x - part.X) <= (turned ? part.D : part.W) / 2 &&
                         std::abs(z - part.Z) <= (turned ? part.W : part.D) / 2;
    return isThere ? std::optional(part.Y + part.H / 2) : std::nullopt;
}

// The bounds passed in are themselves multiples of the grid, so clamping after snapping can't take
// a value off it again.
float SnapIn(float v, float lo, float hi)
{
    return std::clamp(UserMapEditor::Snap(v), lo, hi);
}

// Runs after a caller's own change, which may have written anything into the part. A mover's way
// is only snapped here; one that is too long or too fast stays and is reported by `Check`.
void Normalize(MapPart& part)
{
    part.X = SnapIn(part.X, MinX, MaxX);
    part.Y = SnapIn(part.Y, MinY, MaxY);
    part.Z = SnapIn(part.Z, MinZ, MaxZ);
    if (PartKind::IsSolid(part.T))
    {
        part.W = SnapIn(part.W, MinSize, MaxSize);
        part.D = SnapIn(part.D, MinSize, MaxSize);
        part.H = SnapIn(part.H, MinHeight, MaxHeight);
        // The remainder of a negative number is negative in C++, hence the added 4: -1 becomes 3.
        part.R = (part.R % 4 + 4) % 4;
    }
    if (part.T == PartKind::Mover)
    {
        for (float* way : {&part.Dx, &part.Dy, &part.Dz})
            *way = UserMapEditor::Snap(*way);
        part.Period = RoundTo(part.Period, 2, MinPeriod, MaxPeriod);
    }
    else if (part.T == PartKind::Blinker)
    {
        part.Period = RoundTo(part.Period, 2, MinBlinkPeriod, MaxBlinkPeriod);
        part.On = RoundTo(part.On, 20, MinOn, MaxOn);
    }
    else if (part.T == PartKind::Sweeper)
    {
        part.Len = SnapIn(part.Len, MinArm, MaxArm);
        // Only the amount is limited and the direction is put back afterwards: -200 becomes -150,
        // not the lower bound.
        const float turn = RoundTo(std::abs(part.Speed), 0.1f, MinTurn, MaxTurn);
        part.Speed = part.Speed < 0 ? -turn : turn;
    }
}

}

float UserMapEditor::Snap(float v)
{
    // Halves go away from zero: 0.25 becomes 0.5 and -0.25 becomes -0.5.
    return std::round(v / Grid) * Grid;
}

// Edits

MapPart UserMapEditor::NewPart(std::string_view kind, float x, float z) const
{
    MapPart part{.T = std::string(kind), .X = SnapIn(x, MinX, MaxX), .Z = SnapIn(z, MinZ, MaxZ)};
    // On empty ground the top counts as 10.5. A platform then gets its centre at 10 and, being 1
    // high, ends flush with that top; a marker stands at 10.5 itself.
    const float top = FloorAt(part.X, part.Z).value_or(DefaultFloorY + 0.5f);
    part.Y = Snap(PartKind::IsSolid(kind) ? top - 0.5f : top);
    if (kind == PartKind::Platform)
        part.W = part.D = 4, part.H = 1;
    else if (PartKind::IsSolid(kind))
        part.W = part.D = 3, part.H = 0.5f;
    if (kind == PartKind::Mover)
        part.Dx = 6, part.Period = 4;
    else if (kind == PartKind::Blinker)
        part.Period = 3, part.On = 0.6f;
    else if (kind == PartKind::Sweeper)
        part.Len = 3, part.Speed = 90;
    return part;
}

int UserMapEditor::Add(std::string_view kind, float x, float z)
{
    // Checked before `Record`, so an unknown kind leaves the history as it was.
    if (std::find(PartKind::All.begin(), PartKind::All.end(), kind) == PartKind::All.end())
        throw std::invalid_argument("unknown part " + std::string(kind));
    MapPart part = NewPart(kind, x, z);
    Record();
    auto place = _map.Parts.end();
    // For other kinds `place` stays at the end and the part is appended. An existing start or
    // finish is overwritten where it is, so the indices of all parts stay valid.
    if (kind == PartKind::Spawn || kind == PartKind::Finish)
        place = std::find_if(_map.Parts.begin(), _map.Parts.end(), [&](const MapPart& one) { return one.T == kind; });
    if (place == _map.Parts.end())
        place = _map.Parts.insert(place, std::move(part));
    else
        *place = std::move(part);
    return static_cast<int>(place - _map.Parts.begin());
}

void UserMapEditor::Move(int i, float x, float z, bool record)
{
    if (!Valid(i))
        return;
    if (record)
        Record();
    _map.Parts[i].X = SnapIn(x, MinX, MaxX);
    _map.Parts[i].Z = SnapIn(z, MinZ, MaxZ);
    // Needed for drags, where `Record` doesn't run on each move.
    _dirty = true;
    if (record)
        Land(i);
}

void UserMapEditor::Change(int i, const std::function<void(MapPart&)>& change, bool record)
{
    if (!Valid(i))
        return;
    if (record)
        Record();
    MapPart& part = _map.Parts[i];
    // Remembered from before the change, so that `Settle` can tell a new place from a new height.
    // A marker that was only raised or lowered keeps the height it was given.
    const float x = part.X, z = part.Z;
    change(part);
    Normalize(part);
    _dirty = true;
    if (record)
        Settle(i, part.X != x || part.Z != z);
}

void UserMapEditor::Settle(int i, bool placed)
{
    for (int k = 0; k < std::ssize(_map.Parts); ++k)
    {
        MapPart& marker = _map.Parts[k];
        if (marker.T != PartKind::Spawn && marker.T != PartKind::Checkpoint && marker.T != PartKind::Finish)
            continue;
        const auto carries = [&marker](const MapPart& part)
        {
            // Half a grid step of tolerance, because markers snap and tops needn't: a box 0.5 high
            // at 10 has its top at 10.25, and its marker stands at 10.5.
            const auto top = TopOver(part, marker.X, marker.Z);
            return top && std::abs(*top - marker.Y) <= Grid / 2;
        };
        // Any deck at the marker's height will do, not just the highest, so building a roof above
        // a marker doesn't lift it. Where there is no floor at all, the marker keeps its height.
        const bool isLoose = k == i ? placed : std::none_of(_map.Parts.begin(), _map.Parts.end(), carries);
        if (const auto floor = isLoose ? FloorAt(marker.X, marker.Z) : std::nullopt)
            marker.Y = Snap(*floor);
    }
}

void UserMapEditor::Rotate(int i)
{
    Change(i, [](MapPart& part) { part.R = (part.R + 1) % 4; });
}

void UserMapEditor::Remove(int i)
{
    if (!Valid(i))
        return;
    Record();
    _map.Parts.erase(_map.Parts.begin() + i);
}

int UserMapEditor::Duplicate(int i)
{
    if (!Valid(i) || _map.Parts[i].T == PartKind::Spawn || _map.Parts[i].T == PartKind::Finish)
        return -1;
    Record();
    MapPart copy = _map.Parts[i];
    // Shifted so that the copy doesn't hide the original; at the border the clamp shortens the
    // shift, from 39 to 40 for example. A copied checkpoint becomes the last in the order.
    copy.X = SnapIn(copy.X + 2, MinX, MaxX);
    copy.Z = SnapIn(copy.Z + 2, MinZ, MaxZ);
    _map.Parts.push_back(std::move(copy));
    return static_cast<int>(_map.Parts.size()) - 1;
}

void UserMapEditor::Rename(const std::string& name)
{
    if (name == _map.Name)
        return;
    Record();
    _map.Name = name;
}

void UserMapEditor::Replace(UserMap map)
{
    Record();
    _map = std::move(map);
}

// History

void UserMapEditor::Record()
{
    // Must run before the change. A new edit also drops the redo list, whose maps followed from a
    // state that is now left behind.
    _undo.push_back(_map);
    if (_undo.size() > MaxHistory)
        _undo.erase(_undo.begin());
    _redo.clear();
    _dirty = true;
}

bool UserMapEditor::Step(std::vector<UserMap>& from, std::vector<UserMap>& to)
{
    if (from.empty())
        return false;
    // The present map goes onto the other list, which makes the step reversible. `Record` isn't
    // used here, since it would clear the redo list.
    to.push_back(std::exchange(_map, std::move(from.back())));
    from.pop_back();
    _dirty = true;
    return true;
}

// Questions

std::optional<float> UserMapEditor::FloorAt(float x, float z) const
{
    std::optional<float> floor;
    // An empty optional compares less than any value, so parts that aren't below the point drop
    // out by themselves.
    for (const MapPart& part : _map.Parts)
        floor = std::max(floor, TopOver(part, x, z));
    return floor;
}

int UserMapEditor::CheckpointNumber(int i) const
{
    if (!Valid(i) || _map.Parts[i].T != PartKind::Checkpoint)
        return 0;
    // The range includes part `i` itself, which makes the first checkpoint number 1.
    return static_cast<int>(std::count_if(_map.Parts.begin(), _map.Parts.begin() + i + 1,
                                          [](const MapPart& part) { return part.T == PartKind::Checkpoint; }));
}

}
