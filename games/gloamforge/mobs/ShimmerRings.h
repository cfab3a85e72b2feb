#pragma once

#include <array>

#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Gloamforge
{

class Surroundings;

/// Rings that widen in the air and fade: what a listener's roar looks like.
class ShimmerRings
{
public:
    struct Ring
    {
        Vec3 At{0.0f};
        Vec3 Facing{0.0f, 0.0f, 1.0f};
        Vec3 Drift{0.0f};          ///< Metres a second.
        float Delay = 0.0f;        ///< Seconds before it shows.
        float Life = 0.4f;         ///< Seconds.
        float From = 0.3f, To = 1.1f;    ///< Radii.
        float Alpha = 0.75f;
        Color Tint{0.6f, 1.0f, 0.95f};
        bool Burst = false;        ///< Throws up the ground when it shows.
    };

    explicit ShimmerRings(Object& root) : _root(root) {}

    /// When too many are in the air, the oldest makes room.
    void Shimmer(const Ring& ring);
    void Update(const Surroundings& around);
    int Count() const { return static_cast<int>(std::ranges::count_if(_slots, [](const Slot& slot) { return slot.Age >= 0.0f; })); }

private:
    struct Slot
    {
        Ring Now;
        float Age = -1.0f;          ///< Below 0: free.
        Object* Place = nullptr;    ///< Made when first needed.
        MeshRenderer* Renderer = nullptr;
    };

    Slot& NextSlot();
    void Draw(Slot& slot) const;

    Object& _root;
    std::array<Slot, 28> _slots;
    size_t _next = 0;
};

}
