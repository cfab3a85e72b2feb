#pragma once

#include <array>

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

class Gates;
class LavaSurface;

/// A handful of lights for hundreds of blocks that shine: twice a second they go to those nearest to the camera. They fade from one
/// to the next, and there are never more than a chunk can show: the rest would end at its border.
class WorldLights final : public IslandDetail
{
public:
    static constexpr int TorchLights = 8;

    enum class Kind : uint8_t { Torch, Furnace, Lantern, Lava, Soul, Glow, Crying, Sea, Rod, Gate };

    /// Gates and the lava's sea know best where their light comes from.
    WorldLights(IslandView& view, const Gates& gates, const LavaSurface& lava);

    void Placed(const Logic::Cell& cell, Logic::Block block) override;
    void Removed(const Logic::Cell& cell, Logic::Block block) override { Placed(cell, block); }
    void Update() override;

private:
    /// Something that shines.
    struct Source
    {
        Logic::Cell Cell;
        Kind What = Kind::Torch;
        float Far = 0.0f;         ///< From the camera, squared, and more for what matters less.
        Vec3 Spot{0.0f};          ///< Where its light stands. Known once it is chosen.

        bool Is(const Source& other) const { return What == other.What && Cell == other.Cell; }
    };
    struct Slot
    {
        Light* Lamp = nullptr;
        Source From;
        float Level = 0.0f;       ///< 0..1: it fades in and out.
    };

    void Offer(std::span<const Logic::Cell> cells, Kind kind);
    void Choose();
    bool MayShine(const Source& source) const;
    bool IsCrowded(const Source& source) const;
    void HandOut();
    void Flicker(Slot& slot, float i) const;
    float ContrastAt(const Vec3& spot) const;
    Vec3 SpotOf(const Source& source) const;
    Vec3 OpenSpot(const Logic::Cell& cell) const;
    float IntensityOf(Kind kind, float i) const;

    const Gates& _gates;
    const LavaSurface& _lava;
    std::array<Slot, TorchLights> _slots;
    std::vector<Source> _near, _chosen;
    Every _pick;
};

}
