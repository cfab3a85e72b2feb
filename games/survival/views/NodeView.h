#pragma once

#include "engine/world/Object.h"
#include "games/survival/logic/forest/ForestScatter.h"
#include "games/survival/session/SurvivalNetState.h"

namespace Zuvo::Games::Survival
{

class TreesToChop;

/// Something to chop, pick or open, as it is seen now.
class NodeView
{
public:
    NodeView(const NodeSpec& spec, Object& root, TreesToChop& trees);

    int NodeId() const { return _state.NodeId; }
    NodeKind Kind() const { return _state.Kind; }
    ChestTier Tier() const { return _state.Tier; }
    Vec3 Position() const { return _place->Position(); }
    /// A tree of which only the stump is left.
    bool Felled() const { return Kind() == NodeKind::Tree && IsEmpty(); }
    bool IsOpen() const { return Kind() == NodeKind::Chest && IsEmpty() && !_state.Absent; }

    void Set(const NodeNetState& state);
    /// There is something to take: how large its glint is, or 0.
    float Sparkle() const;

private:
    bool IsEmpty() const { return _state.Remaining == 0; }
    void MakeVisual();
    void MakeChest();

    Ref<Object> _place;
    TreesToChop& _trees;
    NodeNetState _state;
    bool _isKnown = false;      ///< What was open before the player came makes no sound.
    Ref<Object> _visual;
    Ref<Object> _lid;           ///< A chest's lid.
};

}
