#pragma once

#include <functional>
#include <optional>

#include "games/parkour/logic/maps/UserMapRules.h"

namespace Zuvo::Games::Parkour::Logic
{

/// What the level editor does to a map: every edit lands on the grid and inside the volume, and can be undone. Players may pass
/// through maps that break rules; `Problem` tells them. An index that names no part does nothing.
class UserMapEditor
{
public:
    static constexpr size_t MaxHistory = 60;
    static constexpr float DefaultFloorY = 10.0f;    ///< Where nothing is built yet.

    explicit UserMapEditor(UserMap map) : _map(std::move(map)) {}

    const UserMap& Map() const { return _map; }
    std::optional<UserMapRules::Problem> Problem() const { return UserMapRules::Check(_map); }
    /// Edited since the last save.
    bool Dirty() const { return _dirty; }
    void MarkSaved() { _dirty = false; }
    /// Another map, without a past.
    void Reset(UserMap map) { *this = UserMapEditor(std::move(map)); }

    /// Onto whatever is built there. A second start or finish takes the place of the first. Returns its index; throws
    /// std::invalid_argument for an unknown kind.
    int Add(std::string_view kind, float x, float z);
    /// Dragging calls `Record` once, then `Move` or `Change` without recording, so that one undo takes the whole drag back.
    void Move(int i, float x, float z, bool record = true);
    void Change(int i, const std::function<void(MapPart&)>& change, bool record = true);
    /// A drag of that part is over: what runners start from or touch doesn't stay below or above its deck.
    void Land(int i) { Settle(i, true); }
    void Rotate(int i);
    void Remove(int i);
    /// The copy's index, or −1 for what there is only one of.
    int Duplicate(int i);
    void Rename(const std::string& name);
    /// Another map, as one edit.
    void Replace(UserMap map);

    /// Everything after it is one step to undo.
    void Record();
    bool CanUndo() const { return !_undo.empty(); }
    bool CanRedo() const { return !_redo.empty(); }
    bool Undo() { return Step(_undo, _redo); }
    bool Redo() { return Step(_redo, _undo); }

    /// The highest top over a point of the ground; none where nothing is built.
    std::optional<float> FloorAt(float x, float z) const;
    /// From 1; 0 for what is no checkpoint.
    int CheckpointNumber(int i) const;

    /// To the nearest half metre.
    static float Snap(float v);

private:
    bool Valid(int i) const { return i >= 0 && i < static_cast<int>(_map.Parts.size()); }
    MapPart NewPart(std::string_view kind, float x, float z) const;
    /// Puts markers on the floor: part `i` when it has a new place, others when the deck below them has moved.
    void Settle(int i, bool placed);
    bool Step(std::vector<UserMap>& from, std::vector<UserMap>& to);

    UserMap _map;
    std::vector<UserMap> _undo;    ///< Oldest first.
    std::vector<UserMap> _redo;
    bool _dirty = false;
};

}
