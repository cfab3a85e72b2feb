#pragma once

#include "engine/world/Component.h"
#include "engine/world/Object.h"

namespace Zuvo::Games::Survival
{

/// One of the eight places around the fire where a barricade can stand. It stops players and creatures while it does; what is
/// seen of it is added by whoever draws the forest.
class BarricadeView final : public Component
{
public:
    /// Across the ring, up, and thick.
    static constexpr Vec3 Size{4, 2, 0.6f};

    explicit BarricadeView(int socketId) : SocketId(socketId) {}

    const int SocketId;    ///< from 1
    Ref<Object> Built;     ///< The barricade as it is seen ...
    Ref<Object> Ghost;     ///< ... and its outline while there is none.

    /// Health from 0 to 1: it breaks from the top.
    void Set(bool built, float health);
    bool IsBuilt() const { return _blocker && _blocker->IsActiveSelf(); }

    void Created() override;

private:
    Ref<Object> _blocker;
};

}
